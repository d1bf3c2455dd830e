#pragma once

#include <string>

#include "foundation/irrlicht.h"

/// Writes the window's picture to "1.png", "2.png" and so on in the folder, or in the working directory when
/// there is no such folder. Writes nothing while a part of the window is off the screen.
void saveScreenshot(const std::string& folder, irr::video::IVideoDriver& driver);
