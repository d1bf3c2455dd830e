/*
 * Keeps one on-screen key as a ready-made key event and updates it from mouse input.
 * processMouseEvent and reset change its pressed state and return whether the owner has to post
 * the event, which it reads with getEvent. render draws the key from that same event and also
 * decides about repeats, so a held key repeats at most once per drawn frame.
 */
#include "gui/keyboard/TouchKey.h"

#include <algorithm>

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/FontScope.h"
#include "gui/toolkit/toolkitSecs.h"

using namespace irr;

static video::SColor darken(video::SColor color, float factor) {
    const auto part = [factor](u32 channel) {
        return static_cast<u32>(static_cast<float>(channel) * factor);
    };
    // The result is opaque whatever the alpha of the given colour. A channel of 200 becomes 150 on
    // a pressed face and 75 on that face's edge.
    return {255, part(color.getRed()), part(color.getGreen()), part(color.getBlue())};
}

TouchKey::TouchKey(ICommonAppContext& context, const KeyDefinition& definition, const core::recti& rectangle)
    : drawer_(*context.getDrawer()),
      driver_(*context.getIrrlichtDevice()->getVideoDriver()),
      character_(definition.character),
      shiftCharacter_(definition.shiftCharacter),
      rectangle_(rectangle),
      icon_(definition.texture.empty() ? nullptr
                                       : driver_.getTexture(context.getPath(definition.texture).c_str())),
      event_(engine::zeroEvent(EET_KEY_INPUT_EVENT).KeyInput) {
    event_.Char = character_;
    event_.Key = definition.keyCode;
}

bool TouchKey::isInside(const SEvent::SMouseInput& mouse) const {
    const core::position2di end = rectangle_.LowerRightCorner;  // belongs to the next key
    return rectangle_.isPointInside({mouse.X, mouse.Y}) && mouse.X < end.X && mouse.Y < end.Y;
}

bool TouchKey::processMouseEvent(const SEvent::SMouseInput& mouse) {
    if (!isInside(mouse)) {
        // Events inside the key leave this flag alone, so when a press lands here it still tells
        // whether a finger was down elsewhere just before.
        downOutside_ = mouse.isLeftPressed();
        const bool wasPressed = event_.PressedDown;
        event_.PressedDown = false;
        return wasPressed;
    }
    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN) {
        event_.PressedDown = true;
        pressTime_ = toolkitSecs();
        lastRepeat_ = 0;
        return true;
    }
    // A finger that came down elsewhere and is lifted here changes nothing, because reset()
    // returns false for a key that was not pressed.
    return mouse.Event == EMIE_LMOUSE_LEFT_UP && reset();
}

void TouchKey::setShiftPressed(bool pressed) {
    event_.Shift = pressed;
    event_.Char = pressed ? shiftCharacter_ : character_;
}

bool TouchKey::reset() {
    const bool wasPressed = event_.PressedDown;
    event_.PressedDown = downOutside_ = false;
    return wasPressed;
}

bool TouchKey::render(FlexibleFont& font, video::SColor color) {
    const video::SColor face = event_.PressedDown ? darken(color, 0.75f) : color;
    const video::SColor edge = darken(face, 0.5f);
    driver_.draw2DRectangle(face, rectangle_);
    driver_.draw2DRectangleOutline({rectangle_.UpperLeftCorner + core::position2di(1, 1),
                                    rectangle_.LowerRightCorner - core::position2di(1, 1)},
                                   edge);
    if (icon_) {
        const core::dimension2df size(icon_->getOriginalSize());
        // Clamping keeps filtering at the icon's border from picking up the opposite side. The
        // drawer is shared, so repeating is switched on again afterwards.
        drawer_.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
        drawer_.draw(icon_, makeXic(rectangle_, size.Width / size.Height));
        drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    } else {
        drawLabel(font, edge);
    }
    return isRepeatDue();
}

void TouchKey::drawLabel(FlexibleFont& font, video::SColor cornerColor) const {
    const wchar_t label[] = {event_.Char, 0}, shiftLabel[] = {shiftCharacter_, 0};
    font.draw(label, rectangle_, 0xFF000000, true, true);
    const bool isLetter = character_ >= L'a' && character_ <= L'z';
    if (event_.Shift || isLetter || !shiftCharacter_) return;

    core::recti corner(rectangle_.UpperLeftCorner + core::position2di(2, 0), rectangle_.getCenter());
    // The corner ends where the centred label begins. On a key of 100 by 80 at the origin with a
    // label 20 wide, it runs from (2, 0) to (40, 40).
    corner.LowerRightCorner.X -= static_cast<s32>(font.getDimension(label).Width / 2);
    const FontScope scale(font, font.calculateOptimalScale(shiftLabel, core::dimension2du(corner.getSize())));
    font.draw(shiftLabel, corner, cornerColor, true, true);
}

bool TouchKey::isRepeatDue() {
    if (!event_.PressedDown) return false;
    // From 1 s down to 0.1 s, the shorter the longer the key is held
    const double held = toolkitSecs() - pressTime_;
    // The interval shrinks while the key waits: the first repeat comes after about 0.76 s, and
    // from 1.5 s on the interval stays at 0.1 s.
    const double interval = std::clamp(1 - 0.9 * (held - 0.5), 0.1, 1.0);
    if (held - lastRepeat_ < interval) return false;
    lastRepeat_ = held;
    return true;
}
