#include "view3d/input/ViewControls.h"

#include "map2d/mapSecs.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IMenu.h"
#include "shell/IScreen.h"
#include "view3d/Map3D.h"
#include "view3d/scene/Viewpoint.h"

using namespace irr;

ViewControls::ViewControls(Context& context, Map3D& view, Viewpoint& viewpoint)
    : context_(context),
      view_(view),
      viewpoint_(viewpoint),
      buttons_(context),
      optionsWindow_(context),
      pinch_(viewpoint),
      drag_(viewpoint) {}

void ViewControls::update(const core::recti& panel) {
    constexpr double idleSecs = 3;
    panel_ = panel;
    if (context_.eventReceiver->isFingerDown() || mapSecs() - lastTouchSecs_ <= idleSecs) return;
    if (buttons_.areShown()) hideButtons();
}

bool ViewControls::processEvent(const SEvent& event) {
    if (event.EventType == EET_GUI_EVENT)
        return event.GUIEvent.EventType != gui::EGET_BUTTON_CLICKED || OnClick(event.GUIEvent.Caller);

    if (const std::optional<engine::Touch> touch = engine::asTouch(event)) {
        const bool isFocusElsewhere = context_.device->getGUIEnvironment()->getFocus();
        const bool isBlocked = isFocusElsewhere || optionsWindow_.isOpen();
        if (!isBlocked || touch->kind == engine::Touch::Up) OnTouch(*touch);
    }
    return event.EventType != EET_MOUSE_INPUT_EVENT || OnMouse(event.MouseInput);
}

void ViewControls::hide() {
    hideButtons();
    optionsWindow_.hide();
}

void ViewControls::OnPageChange() {
    hide();
    pinch_.liftAll();
}

void ViewControls::hideButtons() {
    buttons_.hide();
    drag_.end();
}

void ViewControls::OnTouch(const engine::Touch& touch) {
    pinch_.processTouch(touch, panel_);
    if (pinch_.isUnderWay()) drag_.end();
}

bool ViewControls::OnMouse(const SEvent::SMouseInput& mouse) {
    const core::vector2di point = core::vector2di(mouse.X, mouse.Y) - panel_.UpperLeftCorner;
    const bool isPress = mouse.Event == EMIE_LMOUSE_PRESSED_DOWN;
    const bool isInside =
        point.X > 0 && point.X < panel_.getWidth() && point.Y > 0 && point.Y < panel_.getHeight();
    if (pinch_.ownsPointer() || optionsWindow_.isOpen()) return !isInside;
    if (isInside && (isPress || buttons_.areShown())) {
        buttons_.show(panel_);
        lastTouchSecs_ = mapSecs();
    }
    const core::dimension2di size = panel_.getSize();
    if (isPress && isInside && viewpoint_.getMode() == Viewpoint::Mode::Chase) drag_.press(point);
    if (mouse.Event == EMIE_MOUSE_MOVED) drag_.moveTo(point, size);
    if (mouse.Event == EMIE_LMOUSE_LEFT_UP) drag_.lift(point, size);
    return !isInside;
}

bool ViewControls::OnClick(const gui::IGUIElement* element) {
    if (const std::optional<ViewButtons::Button> button = buttons_.find(element)) {
        context_.device->getGUIEnvironment()->setFocus(nullptr);  // with it gestures would do nothing
        return OnButton(*button);
    }
    hideButtons();
    const ViewOptionsWindow::Answer answer = optionsWindow_.OnClick(element);
    if (answer == ViewOptionsWindow::None) return true;
    view_.saveOptions(optionsWindow_.getOptions(), answer == ViewOptionsWindow::ForAllViews);
    return false;
}

bool ViewControls::OnButton(ViewButtons::Button button) {
    lastTouchSecs_ = mapSecs();
    switch (button) {
        case ViewButtons::ZoomIn:
            viewpoint_.zoomIn();
            return false;
        case ViewButtons::ZoomOut:
            viewpoint_.zoomOut();
            return false;
        case ViewButtons::Center:
            viewpoint_.orbit = viewpoint_.dragOffset = core::vector2df();
            return false;
        case ViewButtons::QNH:
            if (IMenu* const menu = context_.screen->getMenu()) menu->showAltimeterSettings();
            break;
        case ViewButtons::Options:
            optionsWindow_.open(view_.getOptions());
            break;
        default:
            context_.showHelpPage("Map3D.hti");
    }
    hideButtons();
    return true;
}
