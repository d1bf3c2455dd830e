#pragma once

#include "foundation/irrlicht.h"

/// The main menu, which lives as long as the panels of a layout and is made before them.
class IMenu {
public:
    virtual ~IMenu() = default;

    /// Brings captions up to date, once a frame: the user interface draws the buttons.
    virtual void render() = 0;
    /// False keeps the event from everybody else.
    virtual bool processEvent(const irr::SEvent& event) = 0;

    /// For the screen alone, see IScreen::setMenuHidden().
    virtual void setVisible(bool visible) = 0;
    /// Closes whatever has popped up.
    virtual void hideMenuWindows() = 0;
    // Both return at once.
    virtual void showAltimeterSettings() = 0;
    virtual void showPlaybackGUI() = 0;

    /// Comes from the middle of an edit of the flight plan, so it must not edit that.
    virtual void OnProcedureChanged() = 0;
    /// The calibration button takes its caption from the source of the attitude.
    virtual void OnSensorChanged() = 0;
};
