#pragma once

#include <vector>

#include "foundation/Counted.h"

/// What waits for an answer, in the order in which it opened: Irrlicht's modal screens, and dialogs that wait
/// in a loop. Irrlicht raises a window whenever something in it gets the focus. This puts it back, so whoever
/// opens something needn't know about the others.
class ModalLayers {
public:
    explicit ModalLayers(irr::gui::IGUIEnvironment& gui) : gui_(gui) {}

    /// To be called before the user interface is drawn, and before a finger looks for what lies under it.
    void keepInFront();

    /// A dialog waits from now on. What has opened since the last frame is its own: with all that opens later
    /// it stays over what was there before.
    void beginDialog();
    void endDialog();

    /// A number of what waits on top, which no other gets; 0 for nothing.
    unsigned getTop() const { return layers_.empty() ? 0 : layers_.back().number; }
    /// False for what lies behind the top one.
    bool canReach(const irr::gui::IGUIElement& element) const;

private:
    struct Layer {
        unsigned number;
        Counted<irr::gui::IGUIElement> screen;               // null for a dialog's loop
        std::vector<Counted<irr::gui::IGUIElement>> behind;  // the root's children under that dialog
    };

    void addScreens(irr::gui::IGUIElement& parent);
    bool isBehind(const Layer& dialog, const irr::gui::IGUIElement* element) const;
    void raise(const Layer& layer);

    irr::gui::IGUIEnvironment& gui_;
    std::vector<Layer> layers_;  // the oldest first
    unsigned lastNumber_ = 0;
    std::vector<Counted<irr::gui::IGUIElement>> seen_;  // the root's visible children in the last frame
};

/// Whether something modal lies in front of the element.
bool isUnderModalScreen(const irr::gui::IGUIElement& element);
