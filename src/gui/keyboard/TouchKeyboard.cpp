/*
 * Lays out the keys of a KeyboardDefinition in pixels and turns what happens to them into posted
 * key events. Mouse events and the repeats found while drawing both go through emitEvent, which
 * also keeps the shift state. The keys are placed once, in the constructor; render only measures
 * the line of typed text above them anew.
 */
#include "gui/keyboard/TouchKeyboard.h"

#include <algorithm>
#include <cmath>

#include "graphics/fonts/FontScope.h"
#include "gui/keyboard/typing.h"

using namespace irr;

static s32 toPixels(double value) { return static_cast<s32>(std::lround(value)); }

TouchKeyboard::TouchKeyboard(ICommonAppContext& context, video::SColor color,
                             const KeyboardDefinition& layout)
    : context_(context),
      device_(*context.getIrrlichtDevice()),
      screen_(device_.getVideoDriver()->getScreenSize()),
      preferredInputs_(layout.preferredInputs),
      color_(color) {
    const double rows = static_cast<double>(layout.rows.size());
    // The keys take at most the lower half of the screen. With 1000 by 600 pixels, 5 rows, 10
    // columns, no margin and a button height of 50, a key is min(60, 75) = 60 high and 100 wide,
    // and top_ is 300.
    const double height = std::min(screen_.Height * 0.5 / rows, context.getRecommendedButtonHeight() * 1.5);
    const double unit = screen_.Width / (layout.columns + 2 * layout.sideMargin);
    top_ = textTop_ = toPixels(screen_.Height - rows * height);
    sideMargin_ = toPixels(layout.sideMargin * unit);
    labelSize_ = {static_cast<u32>(unit * 0.75), static_cast<u32>(height * 0.75)};

    double y = top_;
    for (const std::vector<KeyDefinition>& row : layout.rows) {
        // Positions stay fractional and each edge is rounded by itself, so neighbours share an
        // edge and rounding errors do not add up along a row.
        double x = layout.sideMargin * unit;
        for (const KeyDefinition& key : row) {
            const double right = x + unit * key.width;
            keys_.emplace_back(context, key,
                               core::recti(toPixels(x), toPixels(y), toPixels(right), toPixels(y + height)));
            x = right;
        }
        y += height;
    }
}

bool TouchKeyboard::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT) return true;
    // Each key gets the event, not just the one under the finger, since a key that the finger has
    // left must let go.
    for (TouchKey& key : keys_)
        if (key.processMouseEvent(event.MouseInput)) emitEvent(key);
    return event.MouseInput.Y < top_;
}

/// Keys that type nothing which could be taken back.
static bool isControlKey(EKEY_CODE key) {
    return key == KEY_LEFT || key == KEY_RIGHT || key == KEY_RETURN || key == KEY_BACK || key == KEY_SHIFT;
}

void TouchKeyboard::emitEvent(const TouchKey& key) {
    const SEvent::SKeyInput event = key.getEvent();
    // A finger that was down elsewhere has missed its key: this one replaces what it typed.
    if (event.PressedDown && key.mousePressedDownOutside() && !isControlKey(event.Key))
        typeKey(device_, 0, KEY_BACK);
    postKey(device_, event);
    // Tapping shift and then "a" posts a press with "A"; that press already ends shift, so the
    // release carries "a". Shift itself toggles when it is let go, so a second tap turns it off.
    if (event.Key != KEY_SHIFT)
        setShift(false);
    else if (!event.PressedDown)
        setShift(!shiftActive_);
}

void TouchKeyboard::setShift(bool active) {
    shiftActive_ = active;
    for (TouchKey& key : keys_) key.setShiftPressed(active);
}

void TouchKeyboard::reset() {
    // Posted directly and not through emitEvent, so that letting go of a held shift key here does
    // not toggle shift.
    for (TouchKey& key : keys_)
        if (key.reset()) postKey(device_, key.getEvent());
}

void TouchKeyboard::render() {
    FlexibleFont& font = *context_.getFlexibleFont();
    const FontScope scale(font, font.calculateOptimalScale(L"O", labelSize_));
    for (TouchKey& key : keys_)
        if (key.render(font, color_)) emitEvent(key);

    video::SColor decoration = color_;
    decoration.setAlpha(std::min(color_.getAlpha(), 200u));
    // Measured while the font still has the size of the labels; the 4 pixels are spare room for
    // the line.
    textTop_ = top_ - static_cast<s32>(font.getDimension(L"O").Height) - 4;
    drawTypedText(device_, font, {0, textTop_, screen_.Width, top_}, decoration);
    if (sideMargin_ > 0) {
        video::IVideoDriver& driver = *device_.getVideoDriver();
        driver.draw2DRectangle(decoration, {0, top_, sideMargin_, screen_.Height});
        driver.draw2DRectangle(decoration,
                               {screen_.Width - sideMargin_, top_, screen_.Width, screen_.Height});
    }
}
