#pragma once

#include <string>

#include "foundation/irrlicht.h"

/// Names one of the program's own files that is missing or damaged, in a box and in the log.
void tellOfDamagedFile(irr::IrrlichtDevice& device, const std::string& path);
