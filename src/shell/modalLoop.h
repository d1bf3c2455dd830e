#pragma once

#include <functional>

#include "foundation/irrlicht.h"

class Context;

/// A dialog that fills the screen until the user is done with it. It has to know whether it is open; all else
/// is up to it. Functions that handle events or update may open further dialogs and wait for them.
struct ModalDialog {
    std::function<bool()> isOpen;
    std::function<void(const irr::SEvent&)> processEvent = [](const irr::SEvent&) {};
    std::function<void()> update = [] {};        // once a frame, before it is drawn
    std::function<void()> renderBehind = [] {};  // under the user interface
    std::function<void()> render = [] {};        // over it, but under messages and keyboard
    irr::video::SColor background = 0xFF808080;

    /// Adapts the dialog to a screen that was rebuilt in another size. Without it the screen isn't rebuilt
    /// while the dialog is open, which therefore has to close.
    std::function<void()> OnScreenChanged = nullptr;

    /// Stays open also while a rebuild of the screen has to wait for it, or for a dialog under it.
    bool outlastsScreenChange = false;
};

/// Shows the dialog in frames in which all else stays alive, until it is closed. False when it has to be
/// closed, because the screen's size changes or the program ends.
bool runModalLoop(Context& context, const ModalDialog& dialog);
