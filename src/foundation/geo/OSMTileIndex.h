#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <tuple>
#include <vector>

#include "foundation/geo/ChartPosition.h"

/// A square of the web map, which has 2^zoom of them each way, counted from its north-western corner.
struct OSMTileIndex {
    enum class Content { IMAGE_NEEDED, WATER, LAND, ICE };

    std::uint32_t x = 0;
    std::uint32_t y = 0;
    std::uint8_t zoom = 0;

    /// Longitudes run from -180 to 180.
    ChartPosition getNWEdge() const;
    ChartPosition getSEEdge() const;

    /// No tile is known to be of one plain colour.
    Content getContent() const { return Content::IMAGE_NEEDED; }

    friend bool operator==(const OSMTileIndex&, const OSMTileIndex&) = default;
    friend bool operator<(const OSMTileIndex& a, const OSMTileIndex& b) {
        return std::tie(a.zoom, a.x, a.y) < std::tie(b.zoom, b.x, b.y);
    }
};

template <>
struct std::hash<OSMTileIndex> {
    std::size_t operator()(const OSMTileIndex& tile) const noexcept {
        return std::hash<std::uint64_t>{}(std::uint64_t{tile.zoom} << 56 ^ std::uint64_t{tile.x} << 28 ^
                                          tile.y);
    }
};

/// Appends the tiles that touch a view, at the zoom whose pictures best fill `share` of `screenPixels`; at
/// least at zoom 2, and at a lower one while they are more than 100. Longitudes run from 0 to 360; the
/// western one is the greater when the view crosses 0.
void addBestResolutionTileIndices(std::vector<OSMTileIndex>& tiles, ChartPosition northWest,
                                  ChartPosition southEast, double share, double screenPixels, int maxZoom);
