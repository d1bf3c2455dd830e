#pragma once

#include <memory>

#include "foundation/Counted.h"
#include "graphics/engine.h"
#include "gui/toolkit/FingerOnText.h"

class AggregateGUIElement;

/// Leads a finger through the user interface. What it came down on gets its moves and its release, wherever
/// it is lifted. But a stroke changes nothing: in a strip that can scroll it is the strip's, whatever control
/// it began on, a thumb follows it along its own way only, and a field opens when the finger is lifted on it.
/// Expects a steady finger, whose first move is the beginning of a stroke.
class FingerOnGUI {
public:
    explicit FingerOnGUI(irr::gui::IGUIEnvironment& gui) : gui_(gui) {}

    /// The left button's presses and releases, and the moves between them. The first one is a press.
    void follow(const irr::SEvent& event);

    /// What the finger came down on; null once that is gone, hidden, or done with the finger.
    const irr::gui::IGUIElement* getTouched() const;
    /// Whatever it came down on lets go, as if the finger had never meant it.
    void leave();

private:
    void press(const irr::SEvent& event);
    void move(const irr::SEvent& event);
    void lift(const irr::SEvent& event);
    void giveTo(AggregateGUIElement& strip);
    irr::SEvent makeLift() const;
    void leaveThumb(irr::gui::IGUIScrollBar& bar);
    void leaveField(irr::gui::IGUIElement& touched);

    irr::gui::IGUIEnvironment& gui_;
    irr::SEvent press_;
    bool hadFocus_ = false;  // what was touched, before
    irr::s32 formerThumb_ = 0;
    bool hasMovedThumb_ = false;                  // so the finger is the scroll bar's to its end
    Counted<irr::gui::IGUIElement> touched_;      // null while no finger is down
    std::unique_ptr<engine::FingerOnList> list_;  // when that is a list box
    std::unique_ptr<FingerOnText> text_;          // when that is an edit box of several lines
};
