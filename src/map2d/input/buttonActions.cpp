/*
 * Gives an event of the GUI to the map's windows first, and then, if it is a click, to its
 * buttons. A click on a button that isn't the map's ends the free mode. Of the map's own, those
 * for creating, options and help end it after they have acted, while the others return before
 * that.
 */
#include "map2d/input/buttonActions.h"

#include "map2d/MapParts.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

namespace {

void endFreeMode(MapParts& parts) {
    // While a finger is down the mode stays, since ending it would forget the finger in the middle
    // of its gesture.
    if (parts.scene.view.isFree() && !parts.scene.finger) parts.controls.endFreeMode();
}

void showDetails(MapParts& parts) {
    const int id = parts.list.getSelected();
    if (id == noChartElement) return;
    PanelManager& panels = *parts.scene.context.panelManager;
    // Hiding comes first, so that it can't take the details away again.
    panels.hideAllPanelGUI();
    panels.showDetails(id);
}

bool OnMapButton(MapParts& parts, MapButtons::Button button) {
    // The place in the middle of the view, read before any action, as ending the free mode lets
    // the map follow the aircraft again.
    const ChartPosition cross = parts.scene.view.getProjection().getBounds().getCentre();
    switch (button) {
        case MapButtons::ZoomIn:
            parts.controls.zoomIn();
            return false;
        case MapButtons::ZoomOut:
            parts.controls.zoomOut();
            return false;
        case MapButtons::Center:
            parts.controls.center();
            return false;
        case MapButtons::Next:
            parts.list.selectNext();
            parts.controls.motion.noteChange();
            return true;
        case MapButtons::Info:
            showDetails(parts);
            return true;
        case MapButtons::Direct:
            // The same button has two uses: procedures for the selected element when they are on
            // offer, otherwise the way to the cross.
            if (parts.buttons.offersProcedures())
                offerProcedures(parts.scene.context, parts.list.getSelected());
            else
                parts.longTapMenu.askForDirect(cross);
            return true;
        case MapButtons::Create:
            parts.creationWindow.open(cross);
            break;
        case MapButtons::Options:
            parts.optionsWindow.open();
            break;
        default:
            parts.scene.context.showHelpPage("Map2D.hti");
    }
    endFreeMode(parts);
    return true;
}

}  // namespace

bool processGUIEvent(MapParts& parts, const SEvent::SGUIEvent& event) {
    parts.longTapMenu.processLangTapGUIEvents(event);
    parts.creationWindow.processEvent(event);
    if (parts.optionsWindow.processEvent(event) == OptionsWindow::Applied) {
        // Options that have been applied become the configured ones, and the chart is marked as
        // changed so that it takes them up.
        parts.configured = parts.scene.options;
        parts.chart.setChartChanged(true);
        return false;
    }
    if (event.EventType != gui::EGET_BUTTON_CLICKED) return true;

    const std::optional<MapButtons::Button> button = parts.buttons.find(event.Caller);
    if (!button) {
        endFreeMode(parts);
        return true;
    }
    parts.scene.context.device->getGUIEnvironment()->setFocus(nullptr);  // with it gestures would do nothing
    return OnMapButton(parts, *button);
}
