#pragma once

#include <memory>

#include "foundation/Counted.h"
#include "graphics/engine.h"

class AggregateGUIElement;

/// Leads a finger through the user interface. What it came down on gets its moves and its release, wherever
/// it is lifted. Only a stroke on a control in a strip that can scroll is the strip's: the control then never
/// learns that it was more than touched. Expects a steady finger, whose first move is the beginning of a
/// stroke.
class FingerOnGUI {
public:
    explicit FingerOnGUI(irr::gui::IGUIEnvironment& gui) : gui_(gui) {}

    /// The left button's presses and releases, and the moves between them. The first one is a press.
    void follow(const irr::SEvent& event);

private:
    void press(const irr::SEvent& event);
    void move(const irr::SEvent& event);
    void lift(const irr::SEvent& event);
    bool isTouchedPresent() const;
    void giveTo(AggregateGUIElement& strip, const irr::SEvent& press);

    irr::gui::IGUIEnvironment& gui_;
    irr::SEvent press_;
    Counted<irr::gui::IGUIElement> touched_;      // null while no finger is down
    std::unique_ptr<engine::FingerOnList> list_;  // when that is a list box
};
