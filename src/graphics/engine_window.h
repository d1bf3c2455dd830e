#pragma once

#include "foundation/irrlicht.h"

#include <X11/Xlib.h>

// The window as X servers, window managers and other programs know it. For this layer only; include it last,
// for the macros of X. What everybody calls is in engine.h.

/// Null without a server. Stays open until the program ends: a server that loses its last client begins anew,
/// and would refuse the window that comes next.
Display* connectToServer();

Display* displayOf(irr::video::IVideoDriver& driver);
Window windowOf(irr::video::IVideoDriver& driver);

/// At a login it may just be starting, and would leave a window that is already there without the keys. Gives
/// up after a second, since a kiosk has none.
void awaitWindowManager();

/// For a window that has just opened, before the device runs.
void introduceWindow(irr::IrrlichtDevice& device, bool fullscreen);
