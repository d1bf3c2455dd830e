#pragma once

#include <string>

#include "foundation/irrlicht.h"
#include "gui/settings/IniEntry.h"

class IniFile;

// For the panels that are a box in a colour of the user's choice.

/// Asks for the colour in a panel's settings.
IniEntry getBoxColourEntry();
/// Opaque. Components that are missing are 0.
irr::video::SColor readBoxColour(const IniFile& ini, const std::string& section);

/// The colour, or black or white where it couldn't be told from the ground.
irr::video::SColor getVisibleColour(irr::video::SColor colour, irr::video::SColor ground);
/// The complement of the box's colour, as far as that can be seen on the ground.
irr::video::SColor getLabelColour(irr::video::SColor box, irr::video::SColor ground);
