/*
 * Keeps a window for procedure dialogs, together with the places of the two instruments drawn over
 * it. Both constructors end in prepare(), which leaves the window hidden with default places.
 * show() and hide() are counterparts: focus, back button and both overlays are taken by the one
 * and given up by the other.
 */
#include "procedures/dialogs/ProcedureWindow.h"

#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"

using namespace irr;

ProcedureWindow::ProcedureWindow(Context& context)
    : context_(context),
      window_(hold(context.device->getGUIEnvironment()->addWindow(
          {0, 0, context.getScreenWidth(), context.getScreenHeight()}))) {
    prepare();
}

// layout_ is declared before window_ and so exists when its window is fetched here.
ProcedureWindow::ProcedureWindow(Context& context, const std::string& layout,
                                 const LayoutWindow::Options& options)
    : context_(context),
      layout_(std::in_place, context, layout, options),
      window_(hold(&layout_->getWindow())) {
    prepare();
}

void ProcedureWindow::prepare() {
    makeBare(*window_);
    window_->setVisible(false);

    constexpr s32 top = 10;
    // With a width of 1200 the side is 200 and the right edge 1195: the attitude indicator spans
    // 995 to 1195, the compass 795 to 995, both from 10 down to 210.
    const s32 width = context_.getScreenWidth(), right = width - 5, side = width / 6;
    placeInstruments({right - side, top, right, top + side},
                     {right - width / 3, top, right - side, top + side});
}

ProcedureWindow::~ProcedureWindow() { removeWithFocus(*context_.device->getGUIEnvironment(), *window_); }

// Only stores the places; show() passes them to the screen.
void ProcedureWindow::placeInstruments(const core::recti& attitude, const core::recti& compass) {
    attitude_ = attitude;
    compass_ = compass;
}

void ProcedureWindow::show(gui::IGUIElement* backButton) {
    gui::IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    window_->setVisible(true);
    gui.setFocus(window_.get());
    context_.eventReceiver->setBackButton(backButton);
    context_.screen->setAttitudeIndicatorOverlay(true, &attitude_);
    context_.screen->setCompassOverlay(true, &compass_);
}

void ProcedureWindow::hide() {
    gui::IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    // A hidden edit box would keep the keyboard up, and its focus would make the maps ignore touches.
    if (findGUIElement(window_.get(), gui.getFocus())) gui.setFocus(nullptr);
    window_->setVisible(false);
    context_.eventReceiver->setBackButton(nullptr);
    context_.screen->setAttitudeIndicatorOverlay(false, nullptr);
    context_.screen->setCompassOverlay(false, nullptr);
}
