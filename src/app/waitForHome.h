#pragma once

#include <string>

#include "foundation/irrlicht.h"

class HomeLock;

/// Says that Aurilon already runs here, until the user has read it. True when that program has ended
/// meanwhile, such as one that was just closed: this one has the home now.
[[nodiscard]] bool waitForHome(irr::IrrlichtDevice& device, const std::string& home, const HomeLock& lock);
