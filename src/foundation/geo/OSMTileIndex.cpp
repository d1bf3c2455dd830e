#include "foundation/geo/OSMTileIndex.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/math/angles.h"

namespace {

using std::numbers::pi;

constexpr double maxLatitude = 85.0511;  // where the square web map ends
constexpr double pixelsPerTile = 256 * 256;
constexpr int minZoom = 2;  // maps can't draw tiles wider than 90°
constexpr int maxTiles = 100;

ChartPosition getCorner(double x, double y, int zoom) {
    const double size = std::ldexp(1, zoom);
    return {x / size * 360 - 180, std::atan(std::sinh(pi * (1 - 2 * y / size))) * 180 / pi};
}

/// 0 at the northern edge of the web map, 1 at the southern.
double getMapY(double latitude) {
    const double radians = std::clamp(latitude, -maxLatitude, maxLatitude) * pi / 180;
    return (1 - std::asinh(std::tan(radians)) / pi) / 2;
}

/// The columns or rows that a stretch of the map touches. Columns go on beyond the eastern edge.
struct TileSpan {
    TileSpan(double from, double length, int zoom)
        : first(static_cast<int>(std::ldexp(from, zoom))),
          count(std::min(static_cast<int>(std::ldexp(from + length, zoom)) - first + 1, 1 << zoom)) {}

    int first;
    int count;
};

}  // namespace

ChartPosition OSMTileIndex::getNWEdge() const { return getCorner(x, y, zoom); }

ChartPosition OSMTileIndex::getSEEdge() const { return getCorner(x + 1.0, y + 1.0, zoom); }

void addBestResolutionTileIndices(std::vector<OSMTileIndex>& tiles, ChartPosition northWest,
                                  ChartPosition southEast, double share, double screenPixels, int maxZoom) {
    if (southEast.latitude > maxLatitude || northWest.latitude < -maxLatitude) return;
    const double left = Angle0to360(northWest.longitude + 180) / 360;
    const double top = getMapY(northWest.latitude);
    const double height = getMapY(southEast.latitude) - top;
    double width = (southEast.longitude - northWest.longitude) / 360;
    if (width <= 0) width += 1;
    if (!(width > 0 && height >= 0)) return;
    width = std::min(width, 1.0);

    const double bestZoom = std::log2(share * screenPixels / pixelsPerTile / (width * height)) / 2;
    int zoom = static_cast<int>(std::fmax(std::fmin(std::round(bestZoom), maxZoom), minZoom));
    const auto countTiles = [&] {
        return std::int64_t{TileSpan(left, width, zoom).count} * TileSpan(top, height, zoom).count;
    };
    while (zoom > minZoom && countTiles() > maxTiles) --zoom;

    const TileSpan columns(left, width, zoom);
    const TileSpan rows(top, height, zoom);
    for (int x = columns.first; x < columns.first + columns.count; ++x) {
        for (int y = rows.first; y < rows.first + rows.count; ++y) {
            tiles.push_back({static_cast<std::uint32_t>(x % (1 << zoom)), static_cast<std::uint32_t>(y),
                             static_cast<std::uint8_t>(zoom)});
        }
    }
}
