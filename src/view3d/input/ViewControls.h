#pragma once

#include "view3d/input/ViewButtons.h"
#include "view3d/input/ViewOptionsWindow.h"
#include "view3d/input/gestures.h"

class Map3D;

/// What the user can do to a view, with fingers, buttons and the options window.
class ViewControls {
public:
    ViewControls(Context& context, Map3D& view, Viewpoint& viewpoint);

    /// Once a frame, with where the view is in the window. Hides the buttons after a while without a touch.
    void update(const irr::core::recti& panel);
    /// See IPanel.
    bool processEvent(const irr::SEvent& event);
    void hide();
    void OnPageChange();
    void OnFingerLost() { drag_.end(); }

private:
    void OnTouch(const engine::Touch& touch);
    bool OnMouse(const irr::SEvent::SMouseInput& mouse);
    bool OnClick(const irr::gui::IGUIElement* element);
    bool OnButton(ViewButtons::Button button);
    void hideButtons();

    Context& context_;
    Map3D& view_;
    Viewpoint& viewpoint_;
    irr::core::recti panel_;
    double lastTouchSecs_ = 0;
    ViewButtons buttons_;
    ViewOptionsWindow optionsWindow_;
    ViewPinch pinch_;
    OrbitDrag drag_;
};
