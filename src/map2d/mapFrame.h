#pragma once

#include "foundation/irrlicht.h"

struct MapParts;

/// One frame of a map, from the sensors to its last layer. The area is in pixels of the window.
void renderMapFrame(MapParts& parts, const irr::core::recti& area);
