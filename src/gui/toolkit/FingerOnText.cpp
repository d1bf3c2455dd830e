/*
 * Turns a finger's stroke into the mouse and key events that an edit box understands. While a
 * stroke runs more sideways than up or down, it marks text through a press and moves. Any other
 * move makes it scroll for good: cursor_ then remembers the cursor's place, and scrollTo puts it
 * back after each scroll. Lifting the finger completes a tap or a marking, but sends nothing after
 * scrolling.
 */
#include "gui/toolkit/FingerOnText.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <string_view>
#include <utility>

#include "graphics/engine.h"

using namespace irr;
using namespace gui;

/// What is typed first shows where the cursor is: Irrlicht tells nobody.
static std::size_t findCursor(IGUIEditBox& box) {
    SEvent key = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    key.KeyInput.Char = L'\x1';
    key.KeyInput.PressedDown = true;
    const std::wstring text = box.getText();
    box.setAutoScroll(false);
    box.OnEvent(key);
    const std::size_t cursor = std::wstring_view(box.getText()).find(key.KeyInput.Char);
    box.setText(text.c_str());
    box.setAutoScroll(true);
    // When the box does not take the character, find gives npos, and the end of the text is used
    // instead.
    return std::min(cursor, text.size());
}

/// Scrolls nothing.
static void putCursor(IGUIEditBox& box, std::size_t place) {
    SEvent toEnd = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    toEnd.KeyInput.Key = KEY_END;
    toEnd.KeyInput.Control = true;
    toEnd.KeyInput.PressedDown = true;
    const std::wstring text = box.getText();
    box.setAutoScroll(false);
    // For "hello" and place 2, the cursor goes to 5, the text "he" pulls it back to 2, and there
    // it stays when the whole text returns.
    box.OnEvent(toEnd);
    box.setText(text.substr(0, place).c_str());  // takes the cursor along
    box.setText(text.c_str());
    box.setAutoScroll(true);
}

FingerOnText::FingerOnText(IGUIEditBox& box, core::position2di place) : box_(hold(&box)), pressed_(place) {}

void FingerOnText::send(EMOUSE_INPUT_EVENT kind, core::position2di place) const {
    SEvent event = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
    event.MouseInput.Event = kind;
    event.MouseInput.X = place.X;
    event.MouseInput.Y = place.Y;
    box_->OnEvent(event);
}

void FingerOnText::move(core::position2di place) {
    const core::vector2di way = place - pressed_;
    if (!cursor_ && std::abs(way.X) > std::abs(way.Y)) return mark(place);
    if (!cursor_) {
        // Marking ends where it began, so that nothing is marked when findCursor types its
        // character, which would replace marked text.
        if (std::exchange(isMarking_, false)) send(EMIE_LMOUSE_LEFT_UP, pressed_);
        cursor_ = findCursor(*box_);
    }
    const IGUIFont& font = *box_->getActiveFont();
    // Counted from the press, not the last move: 45 pixels up with lines of 20 give row 2. The 1
    // prevents a division by zero.
    scrollTo(-way.Y /
             std::max(1, static_cast<s32>(font.getDimension(L"A").Height) + font.getKerningHeight()));
}

void FingerOnText::mark(core::position2di place) {
    if (!std::exchange(isMarking_, true)) send(EMIE_LMOUSE_PRESSED_DOWN, pressed_);
    send(EMIE_MOUSE_MOVED, {place.X, pressed_.Y});
}

/// A cursor that is put beyond the edge brings its line into view.
void FingerOnText::scrollTo(int row) {
    if (row == row_) return;
    const core::recti area = box_->getAbsolutePosition();
    const s32 left = area.UpperLeftCorner.X;
    for (; row_ < row; ++row_) send(EMIE_LMOUSE_LEFT_UP, {left, area.LowerRightCorner.Y + 1});
    for (; row_ > row; --row_) send(EMIE_LMOUSE_LEFT_UP, {left, area.UpperLeftCorner.Y - 1});
    putCursor(*box_, *cursor_);
}

bool FingerOnText::lift(core::position2di place) {
    if (cursor_) return false;
    const bool isInside = box_->getAbsolutePosition().isPointInside(place);
    if (!isMarking_) send(EMIE_LMOUSE_PRESSED_DOWN, pressed_);
    // Outside the box the marking closes at its own start, which leaves nothing marked.
    send(EMIE_LMOUSE_LEFT_UP, isInside ? core::position2di(place.X, pressed_.Y) : pressed_);
    return isInside;
}
