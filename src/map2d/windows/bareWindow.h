#pragma once

#include "foundation/Counted.h"

/// Without title bar and close button, and fixed in its place.
inline Counted<irr::gui::IGUIWindow> addBareWindow(irr::gui::IGUIEnvironment& gui,
                                                   const irr::core::recti& area) {
    Counted<irr::gui::IGUIWindow> window = hold(gui.addWindow(area));
    window->getCloseButton()->setVisible(false);
    window->setDrawTitlebar(false);
    window->setDraggable(false);
    return window;
}
