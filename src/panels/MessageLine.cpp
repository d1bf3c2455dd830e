/*
 * Draws a message box over each frame and looks for a place where it hides as little as possible.
 * Within a frame, occupied areas and aircraft are registered first; render() then fetches the
 * current message, has arrange() place the box, draws it and empties both lists, so they have to
 * be filled again for the next frame. The box moves to a new place only when its text, its usual
 * box or the occupied areas give a reason, or when an aircraft lies under it. Touches are judged
 * by the box as it was drawn last.
 */
#include "panels/MessageLine.h"

#include <algorithm>
#include <utility>

#include "graphics/fonts/textLayout.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"

using namespace irr;

/// Whoever taps on something that came within this time has meant what was there before.
static std::uint64_t getReactionMs() {
    return static_cast<std::uint64_t>(EventReceiver::doubleTapSecs * 1000);
}

MessageLine::MessageLine(Context& context) : context_(context) {}

// Empty rows begin with the largest top and a bottom of 0, so the first call simply takes over its
// values and later ones can only widen them.
void MessageLine::Rows::include(int otherTop, int otherBottom) {
    top = std::min(top, otherTop);
    bottom = std::max(bottom, otherBottom);
}

// Centres the text and stacks it upwards from the bottom. A text of 200 x 40 on a width of 800
// with the bottom at 600 gets left = 300, end = 595 and top = 555, and the box around it is {295,
// 550, 510, 600}.
MessageLine::Layout::Layout(core::dimension2di textSize, int screenWidth, int bottom, const Rows& reserved,
                            bool closeLine, int buttonHeight) {
    const int left = std::max((screenWidth - textSize.Width + 1) / 2, 0);
    const int right = left + textSize.Width;
    const int closeHeight = closeLine ? buttonHeight + 10 : 0;
    const int height = textSize.Height + closeHeight;

    int end = bottom - 5;
    // If the text would touch the reserved rows, it goes above them. With rows from 560 to 620,
    // the end of 595 becomes 555, so that the box ends at 560, just where they begin.
    if (!reserved.isEmpty() && end >= reserved.top && end - height <= reserved.bottom) end = reserved.top - 5;
    end = std::max(end, height + 5);  // rather over a dialog than off the screen
    const int top = end - height;

    box = {left - 5, top - 5, right + 10, end + 5};
    text = {left, top, right, end - closeHeight};
    const int width = textSize.Width + 15;
    // The outline takes the lower part of the extra height and spans from one eighth to three
    // eighths of the width.
    close = {left + width / 8, end - (buttonHeight + 1) / 2, left + 3 * width / 8, end};
}

void MessageLine::Layout::moveTo(core::position2di corner) {
    const core::position2di way = corner - box.UpperLeftCorner;
    for (core::recti* area : {&box, &text, &close}) *area += way;
}

// Wrapping is costly, so it is done again only for another text or width. The font isn't compared,
// which is why OnFontChanged() has to empty the paragraphs.
bool MessageLine::Paragraph::fit(const std::wstring& newText, int newWidth, const gui::IGUIFont& font) {
    if (newText == text && newWidth == width) return false;
    text = newText;
    width = newWidth;
    wrapped = makeWordWrappedText(text, static_cast<u32>(width), font, true, false).c_str();
    size = core::dimension2di(font.getDimension(wrapped.c_str()));
    return true;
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

void MessageLine::render(const core::recti& room, std::uint64_t nowMs) {
    messages_.removeExpired(nowMs);
    // Done in every frame, this restarts the clock and restores the full colour while there is a
    // message. Once the text is empty, show() returns early and the last text has 1000 ms left to
    // fade.
    show(messages_.getText(), messages_.getColor(), {255, 0, 0, 0}, 1000, false, nowMs);
    // The unsigned sum wraps around once the time is over, and the cast makes it negative: 5000 +
    // 1000 - 6200 gives -200.
    const auto leftMs = static_cast<std::int64_t>(startMs_ + durationMs_ - nowMs);
    if (leftMs < 0 && !disabled_) hide();
    if (shown_ && !disabled_) {
        const core::recti former = layout_.box;
        arrange(room, nowMs);
        // A box that still overlaps its former place keeps its time there. One that has jumped
        // clear of it starts anew, and covers() ignores fingers until the reaction time has
        // passed.
        if (!covers(former)) placeMs_ = nowMs;
        frameMs_ = nowMs;
        draw();
        // From frame to frame the box gets thinner, faster towards the end.
        if (leftMs <= 1000)
            background_.setAlpha(static_cast<u32>(0.5 + background_.getAlpha() * (leftMs / 1000.0)));
    }
    // This frame's areas become those that arrange() compares with next time. This happens without
    // a visible box too, or the lists would grow from frame to frame.
    std::swap(occupied_, formerlyOccupied_);
    occupied_.clear();
    aircraft_.clear();
}

/// Leaves the box where it is unless something has changed, and waits until things that move are at rest.
void MessageLine::arrange(const core::recti& room, std::uint64_t nowMs) {
    gui::IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    const int width = context_.getScreenWidth();
    const bool arePanelsHidden = findOccupiedAreas(gui, occupied_);
    if (arePanelsHidden) {
        std::erase_if(occupied_, [](const auto& area) { return area.kind == OccupiedArea::Value; });
        aircraft_.clear();
    }
    const Rows reserved = arePanelsHidden ? Rows() : reserved_;
    if (!reserved.isEmpty())
        occupied_.push_back({{0, reserved.top, width, reserved.bottom}, OccupiedArea::Field});

    // The widest paragraph determines the usual place, even when findPlace() has chosen a narrower
    // one to be shown.
    const bool isOtherText = paragraphs_[0].fit(text_, room.getWidth() * 9 / 10, *gui.getSkin()->getFont());
    const Layout usual(paragraphs_[0].size, room.LowerRightCorner.X, room.LowerRightCorner.Y, reserved,
                       closeLine_, context_.getRecommendedButtonHeight());
    const bool isOtherBox = isOtherText || usual.box != std::exchange(usual_, usual).box;
    const bool hasChanged = occupied_ != formerlyOccupied_;
    const bool wasChanging = std::exchange(isChanging_, hasChanged);
    // True when a movement begins and again when it ends, but not in between. If the areas differ
    // in frames 2 to 5 and are the same in frame 6, places are searched in frames 2 and 6 only.
    const bool isDue = isOtherBox || hasChanged != wasChanging;
    if (isDue) {
        // The order matters: findPlace() sets the box without any offset, and keepAside() then
        // applies the stored one to it.
        findPlace(room, reserved);
        keepAside(room);
    }
    constexpr std::uint64_t searchEveryMs = 1000;
    const auto isCovered = [this](const core::recti& aircraft) { return covers(aircraft); };
    if ((isDue || nowMs - searchMs_ >= searchEveryMs) && std::ranges::any_of(aircraft_, isCovered)) {
        searchMs_ = nowMs;
        stepAside(room);
    }
    comeBack(nowMs);
}

/// Rather breaks the text into shorter lines than to cover anything, but not only to cover less of a panel.
void MessageLine::findPlace(const core::recti& room, const Rows& reserved) {
    constexpr int percentsOfWidth[] = {90, 60, 40, 30};
    static_assert(std::size(percentsOfWidth) == std::tuple_size_v<decltype(paragraphs_)>);
    const gui::IGUIFont& font = *context_.device->getGUIEnvironment()->getSkin()->getFont();
    constexpr CoveredRoom nothing;
    CoveredRoom least;
    // In a room 1000 wide, the text is tried at 900, 600, 400 and 300 pixels until the box covers
    // nothing. The first try is taken in any case, so there is a layout even when all is occupied.
    for (std::size_t i = 0; i < paragraphs_.size() && (i == 0 || least != nothing); ++i) {
        paragraphs_[i].fit(text_, room.getWidth() * percentsOfWidth[i] / 100, font);
        Layout layout(paragraphs_[i].size, room.LowerRightCorner.X, room.LowerRightCorner.Y, reserved,
                      closeLine_, context_.getRecommendedButtonHeight());
        // Narrower texts only get taller, so the remaining widths needn't be tried.
        if (i > 0 && layout.box.getHeight() > room.getHeight()) break;
        const FreePlace place = findFreePlace(layout.box, room, occupied_);
        // A narrower box has to cover less of the controls or nothing at all. If the widest covers
        // only part of a panel, one that covers a smaller part of it is passed over.
        if (i > 0 && place.covered.controls >= least.controls && place.covered != nothing) continue;
        least = place.covered;
        layout.moveTo(place.corner);
        layout_ = layout;
        shownParagraph_ = i;
    }
}

/// As far from its place as before, so that a text that changes doesn't jump, unless that is in the way now.
void MessageLine::keepAside(const core::recti& room) {
    const core::position2di corner = layout_.box.UpperLeftCorner;
    layout_.moveTo(corner + aside_);
    // Clipping leaves the copy unchanged only if the moved box lies wholly within the room.
    // Otherwise, or if it covers an occupied area, the offset is dropped.
    core::recti seen = layout_.box;
    seen.clipAgainst(room);
    if (seen == layout_.box &&
        std::ranges::none_of(occupied_, [this](const OccupiedArea& area) { return covers(area.place); }))
        return;
    aside_.set(0, 0);
    layout_.moveTo(corner);
}

/// Where the box would soon cover it again.
core::recti MessageLine::getSurroundings(const core::recti& aircraft) const {
    const core::vector2di distance(context_.getRecommendedButtonHeight() / 2);
    return {aircraft.UpperLeftCorner - distance, aircraft.LowerRightCorner + distance};
}

void MessageLine::stepAside(const core::recti& room) {
    constexpr std::size_t mostAircraft = 100;  // the search has to end within the frame
    constexpr CoveredRoom nothing;
    // Aircraft go into a copy. In occupied_ itself, their movement would look like a change to
    // arrange() in every frame. Of 130 aircraft, the loop takes those from index 30 on.
    std::vector<OccupiedArea> areas = occupied_;
    // Those at the own height are drawn last.
    for (std::size_t i = aircraft_.size() - std::min(aircraft_.size(), mostAircraft); i < aircraft_.size();
         ++i)
        areas.push_back({getSurroundings(aircraft_[i]), OccupiedArea::Value});
    // Rather to the side or down than over what lies ahead of the aircraft
    const core::recti notAbove({room.UpperLeftCorner.X, layout_.box.UpperLeftCorner.Y},
                               room.LowerRightCorner);
    FreePlace place = findFreePlace(layout_.box, notAbove, areas);
    if (place.covered != nothing) place = findFreePlace(layout_.box, room, areas);
    // Without a place that is entirely free the box stays where it is, rather than moving from one
    // aircraft onto another.
    if (place.covered != nothing) return;
    // The box may already be aside, so the way is added: aside_ remains the whole offset, which
    // comeBack() subtracts to find the usual place.
    aside_ += place.corner - layout_.box.UpperLeftCorner;
    layout_.moveTo(place.corner);
}

void MessageLine::comeBack(std::uint64_t nowMs) {
    constexpr std::uint64_t restMs = 5000;
    const core::recti usual = layout_.box - aside_;
    const auto isThere = [&](const core::recti& aircraft) {
        return getSurroundings(aircraft).isRectCollided(usual);
    };
    // The waiting time starts over while the box isn't aside or an aircraft is near the usual
    // place. If the last one was there at 20000, the box returns at 25000.
    if (aside_ == core::vector2di() || std::ranges::any_of(aircraft_, isThere)) usualTakenMs_ = nowMs;
    if (nowMs - usualTakenMs_ < restMs) return;
    aside_.set(0, 0);
    layout_.moveTo(usual.UpperLeftCorner);
}

void MessageLine::draw() const {
    static const core::stringw closeCaption = L"Close";
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    gui::IGUIFont& font = *context_.device->getGUIEnvironment()->getSkin()->getFont();
    const u32 alpha = background_.getAlpha();
    const video::SColor lines(alpha, 0, 0, 0);
    video::SColor letters = textColor_;
    // A background alpha of 200 gives opaque letters, one of 100 gives them 200, so that they stay
    // legible longer than the box.
    letters.setAlpha(std::min(2 * alpha, 255u));  // only a fading box has translucent ones

    driver.draw2DRectangle(background_, layout_.box);
    // Red and yellow ones lie on land of their own colour.
    for (const int around : {1, 2})
        driver.draw2DRectangleOutline(
            {layout_.box.UpperLeftCorner - core::vector2di(around, around),
             layout_.box.LowerRightCorner + core::vector2di(around - 1, around - 1)},
            {alpha, 255, 255, 255});
    driver.draw2DRectangleOutline({layout_.box.UpperLeftCorner + core::vector2di(2, 2),
                                   layout_.box.LowerRightCorner - core::vector2di(1, 1)},
                                  lines);
    if (closeLine_) {
        driver.draw2DRectangleOutline(layout_.close, lines);
        font.draw(closeCaption, layout_.close, letters, true, true);
    }
    // findPlace() sets shownParagraph_ together with layout_, so these line breaks fit this
    // rectangle.
    font.draw(paragraphs_[shownParagraph_].wrapped, layout_.text, letters, true, true);
}

void MessageLine::setDisabled(bool disabled) { disabled_ = disabled; }

void MessageLine::setAccepting(bool accepting) {
    messages_.setAccepting(accepting);
    if (!accepting) hide();
}

// Emptying layout_ also makes render() treat the next box as one at a new place, so its reaction
// time starts over.
void MessageLine::hide() {
    shown_ = false;
    pressed_ = false;
    usual_ = {};  // the next message finds its place at once
    aside_.set(0, 0);
    layout_ = {};
}

bool MessageLine::covers(core::position2di place) const {
    // The time counts between drawn frames, not up to now: a place first drawn at 1000 and last at
    // 1200 has been seen for 200 ms.
    return shown_ && !disabled_ && frameMs_ - placeMs_ >= getReactionMs() && layout_.box.isPointInside(place);
}

bool MessageLine::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT || !shown_ || disabled_) return true;
    const bool inside = covers({event.MouseInput.X, event.MouseInput.Y});
    const bool wasPressed = pressed_;
    switch (event.MouseInput.Event) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            pressed_ = inside;
            // With a reaction time of 300, a press after the frame at 5000 gives 4700. The minimum
            // keeps early times from wrapping below zero: 200 gives 0.
            readMs_ = frameMs_ - std::min(frameMs_, getReactionMs());
            return !inside;
        case EMIE_LMOUSE_LEFT_UP:
            pressed_ = false;
            // A finger that slides off before its release dismisses nothing, yet the release is
            // still kept from others. After a dismissal, whatever messages_ still holds is shown
            // again by the next render().
            if (wasPressed && inside) {
                messages_.dismiss(readMs_);
                hide();
            }
            return !wasPressed;
        default:
            return !pressed_;
    }
}
