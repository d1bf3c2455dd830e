#pragma once

#include "foundation/Counted.h"
#include "foundation/geo/ChartPosition.h"

/// Half the side of the near mesh, in metres.
inline constexpr double nearTerrainRange = 10000;
/// Half the side of the wide mesh's bounding box, in metres. Its vertices reach out to about 223 km.
inline constexpr double wideTerrainRange = 10258245.76766247;

/// The ground around a place, in that place's metre frame, with heights above mean sea level.
struct TerrainMesh {
    Counted<irr::scene::SMesh> mesh;  // null until it is built for the first time
    ChartPosition center;
    bool undefined = true;  // no vertex has a height; those without one lie at 0
    double minHeight = 0;
    double averageHeight = 0;
    double maxHeight = 0;  // at least 1, and at least 1 above the minimum; the near mesh's is exact
};
