/*
 * Lays a bare window over the whole screen and removes it again in the destructor.
 */
#include "ahrs/screens/CoverWindow.h"

#include "gui/guiUtilities.h"
#include "shell/Context.h"

using namespace irr;

CoverWindow::CoverWindow(const Context& context)
    : gui_(*context.device->getGUIEnvironment()),
      window_(hold(gui_.addWindow(core::recti(0, 0, context.getScreenWidth(), context.getScreenHeight())))) {
    makeBare(*window_);
}

CoverWindow::~CoverWindow() { removeWithFocus(gui_, *window_); }

LayoutWindow::Options CoverWindow::getLayoutOptions() const {
    // On a screen of 1280 by 800 the area runs from (5, 5) to (1275, 795).
    const core::position2di margin(5, 5);
    return {.area = core::recti(margin, window_->getAbsolutePosition().LowerRightCorner - margin),
            .keepRatio = true};
}
