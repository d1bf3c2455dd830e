#include "panels/MessageLine.h"

#include <algorithm>
#include <utility>

#include "graphics/fonts/textLayout.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"

using namespace irr;

MessageLine::MessageLine(Context& context) : context_(context) {}

void MessageLine::Rows::include(int otherTop, int otherBottom) {
    top = std::min(top, otherTop);
    bottom = std::max(bottom, otherBottom);
}

MessageLine::Layout::Layout(core::dimension2di textSize, int screenWidth, int bottom, const Rows& reserved,
                            bool closeLine, int buttonHeight) {
    const int left = std::max((screenWidth - textSize.Width + 1) / 2, 0);
    const int right = left + textSize.Width;
    const int closeHeight = closeLine ? buttonHeight + 10 : 0;
    const int height = textSize.Height + closeHeight;

    int end = bottom - 5;
    if (!reserved.isEmpty() && end >= reserved.top && end - height <= reserved.bottom) end = reserved.top - 5;
    end = std::max(end, height + 5);  // rather over a dialog than off the screen
    const int top = end - height;

    box = {left - 5, top - 5, right + 10, end + 5};
    text = {left, top, right, end - closeHeight};
    const int width = textSize.Width + 15;
    close = {left + width / 8, end - (buttonHeight + 1) / 2, left + 3 * width / 8, end};
}

void MessageLine::Layout::moveRight(int pixels) {
    for (core::recti* area : {&box, &text, &close}) *area += core::position2di(pixels, 0);
}

void MessageLine::Paragraph::fit(const std::wstring& newText, int newWidth, const gui::IGUIFont& font) {
    if (newText == text && newWidth == width) return;
    text = newText;
    width = newWidth;
    wrapped = makeWordWrappedText(text, static_cast<u32>(width), font, true, false).c_str();
    size = core::dimension2di(font.getDimension(wrapped.c_str()));
}

void MessageLine::show(const std::wstring& text, video::SColor background, video::SColor textColor,
                       int durationMs, bool closeLine, std::uint64_t nowMs) {
    if (text.empty()) return;
    text_ = text;
    background_ = background;
    textColor_ = textColor;
    durationMs_ = durationMs;
    closeLine_ = closeLine;
    startMs_ = nowMs;
    shown_ = true;
}

void MessageLine::render(int bottom, std::uint64_t nowMs) {
    messages_.removeExpired(nowMs);
    show(messages_.getText(), messages_.getColor(), {255, 0, 0, 0}, 1000, false, nowMs);
    if (!shown_ || disabled_) return;

    const auto leftMs = static_cast<std::int64_t>(startMs_ + durationMs_ - nowMs);
    if (leftMs < 0) {
        hide();
        return;
    }
    draw(arrange(bottom));
    // From frame to frame the box gets thinner, faster towards the end.
    if (leftMs <= 1000)
        background_.setAlpha(static_cast<u32>(0.5 + background_.getAlpha() * (leftMs / 1000.0)));
}

/// Over or under what has popped up, or beside it where it leaves no room.
const MessageLine::Paragraph& MessageLine::arrange(int bottom) {
    gui::IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    const gui::IGUIFont& font = *gui.getSkin()->getFont();
    const int width = context_.getScreenWidth(), buttonHeight = context_.getRecommendedButtonHeight();
    const core::recti popUp = findPopUp(gui);
    Rows reserved = reserved_;
    if (popUp.getArea() > 0) reserved.include(popUp.UpperLeftCorner.Y, popUp.LowerRightCorner.Y);
    paragraph_.fit(text_, width * 9 / 10, font);
    layout_ = Layout(paragraph_.size, width, bottom, reserved, closeLine_, buttonHeight);

    const int left = popUp.UpperLeftCorner.X, right = width - popUp.LowerRightCorner.X;
    const int room = std::max(left, right);
    if (!layout_.box.isRectCollided(popUp) || room < width / 5) return paragraph_;
    besidePopUp_.fit(text_, room * 9 / 10, font);
    layout_ = Layout(besidePopUp_.size, room, bottom, {}, closeLine_, buttonHeight);
    if (right > left) layout_.moveRight(popUp.LowerRightCorner.X);
    return besidePopUp_;
}

void MessageLine::draw(const Paragraph& paragraph) const {
    static const core::stringw closeCaption = L"Close";
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    gui::IGUIFont& font = *context_.device->getGUIEnvironment()->getSkin()->getFont();
    const u32 alpha = background_.getAlpha();
    const video::SColor lines(alpha, 0, 0, 0);
    video::SColor letters = textColor_;
    letters.setAlpha(alpha);

    driver.draw2DRectangle(background_, layout_.box);
    driver.draw2DRectangleOutline({layout_.box.UpperLeftCorner + core::vector2di(2, 2),
                                   layout_.box.LowerRightCorner - core::vector2di(1, 1)},
                                  lines);
    if (closeLine_) {
        driver.draw2DRectangleOutline(layout_.close, lines);
        font.draw(closeCaption, layout_.close, letters, true, true);
    }
    font.draw(paragraph.wrapped, layout_.text, letters, true, true);
}

void MessageLine::setDisabled(bool disabled) { disabled_ = disabled; }

void MessageLine::setAccepting(bool accepting) {
    messages_.setAccepting(accepting);
    if (!accepting) hide();
}

void MessageLine::hide() {
    shown_ = false;
    pressed_ = false;
}

bool MessageLine::covers(core::position2di place) const {
    return shown_ && !disabled_ && layout_.box.isPointInside(place);
}

bool MessageLine::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT || !shown_ || disabled_) return true;
    const bool inside = covers({event.MouseInput.X, event.MouseInput.Y});
    const bool wasPressed = pressed_;
    switch (event.MouseInput.Event) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            pressed_ = inside;
            return !inside;
        case EMIE_LMOUSE_LEFT_UP:
            pressed_ = false;
            if (wasPressed && inside) {
                messages_.dismiss();
                hide();
            }
            return !wasPressed;
        default:
            return !pressed_;
    }
}
