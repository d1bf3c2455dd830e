#pragma once

#include "foundation/irrlicht.h"

/// Covers the screen behind a window and takes it away after a tap beside it. The application then hears
/// EGET_MESSAGEBOX_NO with this element as caller.
class OutsideCancelWindow : public irr::gui::IGUIWindow {
public:
    /// The window becomes this element's child and keeps its place.
    OutsideCancelWindow(irr::gui::IGUIEnvironment& environment, irr::gui::IGUIWindow& window, int id);

    bool OnEvent(const irr::SEvent& event) override;

    // As a window it is the one inside.

    irr::gui::IGUIButton* getCloseButton() const override { return window_.getCloseButton(); }
    irr::gui::IGUIButton* getMinimizeButton() const override { return window_.getMinimizeButton(); }
    irr::gui::IGUIButton* getMaximizeButton() const override { return window_.getMaximizeButton(); }
    bool isDraggable() const override { return window_.isDraggable(); }
    void setDraggable(bool draggable) override { window_.setDraggable(draggable); }
    void setDrawBackground(bool draw) override { window_.setDrawBackground(draw); }
    bool getDrawBackground() const override { return window_.getDrawBackground(); }
    void setDrawTitlebar(bool draw) override { window_.setDrawTitlebar(draw); }
    bool getDrawTitlebar() const override { return window_.getDrawTitlebar(); }
    irr::core::recti getClientRect() const override { return window_.getClientRect(); }

private:
    irr::gui::IGUIWindow& window_;
    bool pressedBeside_ = false;
};
