#pragma once

#include <optional>
#include <string>

#include "charts/areas/IArea.h"
#include "foundation/geo/OSMTileIndex.h"
#include "updates/packages/Package.h"

// The names of files come from a server. One counts only when it is exactly what its numbers and fixed words
// spell, so none can lead out of its folder.

/// Whether a path that a disk names stays in the folder from which it leads.
bool isInside(const std::string& path);

bool isFileOfKind(const std::string& name, Package::Kind kind);

struct RasterChartName {
    IArea::BgType type;
    int area;
};
/// "vfr_1234.png"
std::optional<RasterChartName> parseRasterChartName(const std::string& name);

inline constexpr int highestTileZoom = 11;
/// "11_1080_713.png"
std::optional<OSMTileIndex> parseTileName(const std::string& name);
/// "11/1080/713.png", both in a tile store and in "Images/tiles/".
std::string getTileSubpath(const OSMTileIndex& tile);
