#pragma once

#include "gui/ICommonAppContext.h"
#include "gui/keyboard/KeyboardDefinition.h"

/// One key on the screen. Whoever owns it draws it, hands it mouse events, and posts its key event when it
/// was pressed, let go or held long enough to repeat.
class TouchKey {
public:
    TouchKey(ICommonAppContext& context, const KeyDefinition& definition, const irr::core::recti& rectangle);

    /// True when the key event changed: a finger pressed the key, was lifted from it or slid off it.
    bool processMouseEvent(const irr::SEvent::SMouseInput& mouse);
    bool isInside(const irr::SEvent::SMouseInput& mouse) const;

    /// True when a held key is to repeat.
    bool render(FlexibleFont& font, irr::video::SColor color);

    const irr::SEvent::SKeyInput& getEvent() const { return event_; }

    /// The latest mouse event came from a finger that is down somewhere else.
    bool mousePressedDownOutside() const { return downOutside_; }

    void setShiftPressed(bool pressed);

    /// Forgets fingers. True when the key event changed.
    [[nodiscard]] bool reset();

private:
    void drawLabel(FlexibleFont& font, irr::video::SColor cornerColor) const;
    bool isRepeatDue();

    Drawer2D& drawer_;
    irr::video::IVideoDriver& driver_;
    const wchar_t character_;
    const wchar_t shiftCharacter_;
    const irr::core::recti rectangle_;
    irr::video::ITexture* const icon_;  // null for a labelled key

    irr::SEvent::SKeyInput event_;
    bool downOutside_ = false;
    double pressTime_ = 0;   // toolkitSecs()
    double lastRepeat_ = 0;  // seconds after the press
};
