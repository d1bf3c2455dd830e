#include "view3d/input/Controls.h"

#include "map2d/mapSecs.h"
#include "shell/Context.h"
#include "shell/IMenu.h"
#include "shell/IScreen.h"
#include "view3d/Map3D.h"
#include "view3d/scene/Viewpoint.h"

using namespace irr;

namespace view3d {

Controls::Controls(Context& context, Map3D& view, Viewpoint& viewpoint)
    : context_(context),
      view_(view),
      viewpoint_(viewpoint),
      buttons_(context),
      optionsWindow_(context),
      pinch_(viewpoint),
      drag_(viewpoint) {}

void Controls::update(const core::recti& panel) {
    constexpr double idleSecs = 3;
    panel_ = panel;
    if (!buttons_.areShown() || mapSecs() - lastTouchSecs_ <= idleSecs) return;
    viewpoint_.dragOffset.set(0, 0);
    hide();
}

bool Controls::processEvent(const SEvent& event) {
    if (event.EventType == EET_GUI_EVENT)
        return event.GUIEvent.EventType != gui::EGET_BUTTON_CLICKED || OnClick(event.GUIEvent.Caller);

    const bool isFocusElsewhere = context_.device->getGUIEnvironment()->getFocus();
    if (const std::optional<engine::Touch> touch = engine::asTouch(event)) {
        if (!isFocusElsewhere || touch->kind == engine::Touch::Up) OnTouch(*touch);
    } else if (event.EventType == EET_MOUSE_INPUT_EVENT && !isFocusElsewhere && !pinch_.ownsPointer()) {
        OnMouse(event.MouseInput);
    }
    return true;
}

void Controls::hide() {
    hideButtons();
    optionsWindow_.hide();
}

void Controls::OnPageChange() {
    hide();
    pinch_.liftAll();
}

void Controls::hideButtons() {
    buttons_.hide();
    drag_.forgetLastDrag();
}

void Controls::OnTouch(const engine::Touch& touch) {
    if (touch.kind == engine::Touch::Up && pinch_.isUnderWay()) drag_.cancel();
    pinch_.processTouch(touch, panel_);
}

void Controls::OnMouse(const SEvent::SMouseInput& mouse) {
    const core::vector2di inWindow(mouse.X, mouse.Y), point = inWindow - panel_.UpperLeftCorner;
    const bool isPress = mouse.Event == EMIE_LMOUSE_PRESSED_DOWN;
    const bool isInside =
        point.X > 0 && point.X < panel_.getWidth() && point.Y > 0 && point.Y < panel_.getHeight();
    viewpoint_.dragOffset.set(0, 0);
    if (isPress) drag_.setStart(point);
    if (isInside && (isPress || buttons_.areShown())) {
        buttons_.show(panel_);
        lastTouchSecs_ = mapSecs();
    }
    if (buttons_.areShown() && viewpoint_.getMode() == Viewpoint::Mode::Chase)
        drag_.processMouse(mouse, point, panel_.getSize(), isInside && !buttons_.isAnyAt(inWindow));
}

bool Controls::OnClick(const gui::IGUIElement* element) {
    if (const std::optional<Buttons::Button> button = buttons_.find(element)) {
        context_.device->getGUIEnvironment()->setFocus(nullptr);  // with it gestures would do nothing
        return OnButton(*button);
    }
    hideButtons();
    const ViewOptionsWindow::Answer answer = optionsWindow_.OnClick(element);
    if (answer == ViewOptionsWindow::None) return true;
    view_.saveOptions(optionsWindow_.getOptions(), answer == ViewOptionsWindow::ForAllViews);
    return false;
}

bool Controls::OnButton(Buttons::Button button) {
    lastTouchSecs_ = mapSecs();
    switch (button) {
        case Buttons::ZoomIn:
            viewpoint_.zoomIn();
            return false;
        case Buttons::ZoomOut:
            viewpoint_.zoomOut();
            return false;
        case Buttons::Center:
            viewpoint_.orbit = viewpoint_.dragOffset = core::vector2df();
            return false;
        case Buttons::QNH:
            if (IMenu* const menu = context_.screen->getMenu()) menu->showAltimeterSettings();
            break;
        case Buttons::Options:
            optionsWindow_.open(view_.getOptions());
            break;
        default:
            context_.showHelpPage("Map3D.hti");
    }
    hideButtons();
    return true;
}

}  // namespace view3d
