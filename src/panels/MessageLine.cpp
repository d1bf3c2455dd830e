#include "panels/MessageLine.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "graphics/fonts/textLayout.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"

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

void MessageLine::set(const void* owner, std::wstring text, TimedMessages::MESSAGECOLOR level, int timeoutMs,
                      std::uint64_t nowMs) {
    if (accepting_) messages_.set(owner, std::move(text), level, timeoutMs, nowMs);
}

void MessageLine::show(const std::wstring& text, video::SColor background, video::SColor textColor,
                       int durationMs, bool closeLine, std::uint64_t nowMs) {
    if (text.empty()) return;
    if (text != text_) {
        const gui::IGUIFont& font = *context_.device->getGUIEnvironment()->getSkin()->getFont();
        const auto maxWidth = static_cast<u32>(context_.getScreenWidth() * 9 / 10);
        wrappedText_ = makeWordWrappedText(text, maxWidth, font, true, false).c_str();
        textSize_ = core::dimension2di(font.getDimension(wrappedText_.c_str()));
        text_ = text;
    }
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
    layout_ = Layout(textSize_, context_.getScreenWidth(), bottom, reserved_, closeLine_,
                     context_.getRecommendedButtonHeight());
    updateNoMouseEventBox();
    draw();
    // From frame to frame the box gets thinner, faster towards the end.
    if (leftMs <= 1000)
        background_.setAlpha(static_cast<u32>(0.5 + background_.getAlpha() * (leftMs / 1000.0)));
}

void MessageLine::draw() const {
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
    font.draw(wrappedText_, layout_.text, letters, true, true);
}

void MessageLine::setDisabled(bool disabled) {
    disabled_ = disabled;
    updateNoMouseEventBox();
}

void MessageLine::clear() {
    messages_.clear();
    hide();
}

void MessageLine::hide() {
    shown_ = false;
    pressed_ = false;
    updateNoMouseEventBox();
}

/// Elements of the user interface below the box must not get its taps.
void MessageLine::updateNoMouseEventBox() const {
    const bool felt = shown_ && !disabled_;
    if (context_.eventReceiver)
        context_.eventReceiver->setNoMouseEventBox(felt ? std::optional(layout_.box) : std::nullopt);
}

bool MessageLine::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT || !shown_ || disabled_) return true;
    const bool inside = layout_.box.isPointInside({event.MouseInput.X, event.MouseInput.Y});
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
