/*
 * Accepts a name only when the numbers parsed from it, written out again, give exactly the same
 * text. parseNumberBetween does this for one number, and the checks for terrain, raster chart and
 * tile names are built on it, each with its own limit. isFileOfKind chooses the check for a kind
 * of package; the parsers also hand back the numbers, from which getTileSubpath can build a path.
 */
#include "updates/packages/fileNames.h"

#include "charts/areas/AreaTree.h"
#include "charts/backgrounds/bgFile.h"
#include "foundation/text/strings.h"

/// The number between the two texts, when it is written plainly and below the limit.
static std::optional<int> parseNumberBetween(std::string_view name, std::string_view before,
                                             std::string_view after, int limit) {
    if (!name.starts_with(before)) return std::nullopt;
    const int number = convertStringTo<int>(name.substr(before.size()));
    // Whatever the conversion makes of odd text, the number must spell the whole rest of the name:
    // "7.terr" passes, but "007.terr" can't equal "7.terr".
    const bool isPlain = name.substr(before.size()) == std::to_string(number).append(after);
    return isPlain && number >= 0 && number < limit ? std::optional(number) : std::nullopt;
}

bool isInside(const std::string& path) {
    // The slashes added at both ends let one search find ".." as a whole part anywhere: "a/.."
    // becomes "/a/../" and is refused, while "a..b/c" passes.
    return !path.starts_with('/') && ("/" + path + "/").find("/../") == path.npos;
}

bool isFileOfKind(const std::string& name, Package::Kind kind) {
    constexpr int terrainNodeCount = 133151;
    switch (kind) {
        case Package::Kind::Chart:
            return name == "Elements.dat" || name == "ElementOffsets.dat" || name == "Names.dat" ||
                   name == "AreaLeafes.dat";
        case Package::Kind::Terrain:
            return parseNumberBetween(name, "", ".terr", terrainNodeCount).has_value();
        case Package::Kind::Image:
            return parseRasterChartName(name).has_value();
        case Package::Kind::Tiles:
            return parseTileName(name).has_value();
        case Package::Kind::count:
            break;
    }
    return false;
}

std::optional<RasterChartName> parseRasterChartName(const std::string& name) {
    for (const IArea::BgType type : {IArea::VFR, IArea::IFR_LOW, IArea::IFR_HIGH})
        if (const auto area =
                parseNumberBetween(name, getBgTypeWord(type) + "_", ".png", AreaTree::areaCount))
            return RasterChartName{type, *area};
    return std::nullopt;
}

std::optional<OSMTileIndex> parseTileName(const std::string& name) {
    const std::vector<std::string> parts = parseSeparatedString(name, '_');
    if (parts.size() != 3 || name.ends_with('_')) return std::nullopt;
    const auto zoom = parseNumberBetween(parts[0], "", "", highestTileZoom + 1);
    if (!zoom) return std::nullopt;
    // A zoom level has 2^zoom tiles a side, so at zoom 3 both numbers run from 0 to 7. Zoom is
    // checked first because it bounds the shift, at most 1 << 11.
    const auto x = parseNumberBetween(parts[1], "", "", 1 << *zoom),
               y = parseNumberBetween(parts[2], "", ".png", 1 << *zoom);
    if (!x || !y) return std::nullopt;
    return OSMTileIndex{static_cast<std::uint32_t>(*x), static_cast<std::uint32_t>(*y),
                        static_cast<std::uint8_t>(*zoom)};
}

std::string getTileSubpath(const OSMTileIndex& tile) {
    return std::to_string(tile.zoom) + "/" + std::to_string(tile.x) + "/" + std::to_string(tile.y) + ".png";
}
