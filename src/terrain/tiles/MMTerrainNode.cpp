/*
 * Answers how high the ground is by walking down a tree of ever smaller rectangles and reading the
 * grid of the node where the walk ends. For a single height, hlp_getHeight() descends while the
 * children are coarser than the density asked for, and comes back up where a child has a void. For
 * the highest ground, findNodeAround() picks a starting node, hlp_getHighest() spreads over the
 * children that the box touches, and findInOwnGrid() searches their grids. Grids are requested
 * from the shared cache, which on a miss calls back into loadCorrespondingData() of the node.
 */
#include "terrain/tiles/MMTerrainNode.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "terrain/tiles/TileCache.h"
#include "terrain/tiles/findHighest.h"
#include "terrain/tiles/ocean.h"
#include "terrain/tiles/tileFiles.h"

namespace {

// From 400 by 200 degrees these give nodes of 80 by 40, 16 by 8, 8 by 4, 4 by 2, 2 by 1 and at
// last 1 by 1. Node numbers follow from this table and name the tile files, so a change here
// orphans existing folders.
constexpr MMTerrainNode::Split worldSplits[] = {{5, 5}, {5, 5}, {2, 2}, {2, 2}, {2, 2}, {2, 1}};

// Counts a node with all its descendants. Above the leaves, {2, 1} gives 1 + 2 * 1 = 3; one level
// higher, {2, 2} gives 1 + 4 * 3 = 13.
int countNodes(std::span<const MMTerrainNode::Split> splits) {
    return splits.empty() ? 1 : 1 + splits[0].columns * splits[0].rows * countNodes(splits.subspan(1));
}

double calcSquareDegrees(const ChartPosition& northWest, const ChartPosition& southEast) {
    return (southEast.longitude - northWest.longitude) * (northWest.latitude - southEast.latitude);
}

/// Only the part that lies in the world counts.
double calcDensity(const ChartPosition& northWest, const ChartPosition& southEast) {
    const auto intoWorld = [](const ChartPosition& corner) {
        return ChartPosition{std::clamp(corner.longitude, 0.0, 360.0),
                             std::clamp(corner.latitude, -90.0, 90.0)};
    };
    const ChartPosition first = intoWorld(northWest), last = intoWorld(southEast);
    const double inside = calcSquareDegrees(first, last);
    // A node outside of the world has no area to divide by.
    if (inside < 0.0001) return 0;
    // The samples are reduced to the share that lies in the world. For the root that is 360 * 180
    // of 400 * 200 square degrees, or 81 %.
    return tileSide * tileSide * inside / calcSquareDegrees(northWest, southEast) /
           calcConstrainedArea(first, last);
}

/// The edge after `index` of `count` equal parts.
double divide(double from, double to, int index, int count) {
    // Siblings compute their common edge from the same arguments and get the very same number, so
    // no position falls between them. Edge 2 of 5 from 0 to 400 is 2 * 400 * 0.2 = 160.
    const double part = 1.0 / count;
    return index * to * part + (1 - index * part) * from;
}

ChartPosition normalize(const ChartPosition& position) {
    return {Angle0to360(position.longitude), Latitudinize(position.latitude)};
}

// The clamp catches places that rounding has put just past the edge of the tile.
int toIndex(float place) { return std::clamp(static_cast<int>(place), 0, tileSteps); }

std::int16_t getNearestSample(const MMData& data, float x, float y) {
    return data.at(toIndex(std::round(y)), toIndex(std::round(x)));
}

/// The value at `place` between two samples, which may be the same one.
float mix(float first, int firstPlace, float second, int secondPlace, float place) {
    // Each sample is weighted by the distance to the other one. Between 100 at place 3 and 200 at
    // place 4, place 3.25 gives 100 * 0.75 + 200 * 0.25 = 125.
    const float firstWeight = std::abs(static_cast<float>(secondPlace) - place);
    const float secondWeight = std::abs(place - static_cast<float>(firstPlace));
    const float sum = firstWeight + secondWeight;
    // On a sample both places are the same and both weights are about 0, which must not become the
    // divisor.
    return sum < 0.01f ? first : first * firstWeight / sum + second * secondWeight / sum;
}

/// Next to a void, the first of the four samples that has a height.
std::int16_t interpolateSamples(const MMData& data, float x, float y) {
    const int west = toIndex(x), east = toIndex(std::ceil(x));
    const int north = toIndex(y), south = toIndex(std::ceil(y));
    const std::array around{data.at(north, west), data.at(north, east), data.at(south, west),
                            data.at(south, east)};
    // Mixed in as a number, a void would pull the result down by thousands of metres. Four voids
    // stay a void, so that hlp_getHeight() can turn to a coarser grid.
    if (std::ranges::find(around, voidHeight) != around.end()) {
        const auto known = std::ranges::find_if(around, [](auto sample) { return sample != voidHeight; });
        return known == around.end() ? voidHeight : *known;
    }
    const float top = mix(around[0], west, around[1], east, x);
    const float bottom = mix(around[2], west, around[3], east, x);
    return static_cast<std::int16_t>(std::lround(mix(top, north, bottom, south, y)));
}

}  // namespace

MMTerrainNode::MMTerrainNode(TileCache& cache)
    : MMTerrainNode(cache, {0, 100}, {400, -100}, worldSplits, 0) {}

MMTerrainNode::MMTerrainNode(TileCache& cache, ChartPosition nwEdge, ChartPosition seEdge,
                             std::span<const Split> splits, int id)
    : cache_(cache),
      nwEdge_(nwEdge),
      seEdge_(seEdge),
      splits_(splits),
      id_(id),
      density_(calcDensity(nwEdge, seEdge)) {}

// Heights

float MMTerrainNode::getHeight(const ChartPosition& position, double requiredDensity, bool interpolate,
                               bool unavailableAsZero) {
    if (isAllOcean(id_)) return 0;
    const std::int16_t height = getRawHeight(position, requiredDensity, interpolate);
    // The walk through the tree for the sea is made only when no grid was found. A void doesn't
    // get here: it counts as 0 whatever the caller chose.
    if (height == noGrid && !unavailableAsZero && !isSea(normalize(position)))
        return std::numeric_limits<float>::infinity();
    return height == voidHeight || height == noGrid ? 0 : height;
}

std::int16_t MMTerrainNode::getRawHeight(const ChartPosition& position, double requiredDensity,
                                         bool interpolate) {
    if (!std::isfinite(position.longitude) || !std::isfinite(position.latitude)) return noGrid;
    return hlp_getHeight(normalize(position), requiredDensity, interpolate);
}

Counted<irr::video::IImage> MMTerrainNode::calculateTestImage(irr::video::IVideoDriver& driver) {
    constexpr irr::u32 black = 0xff000000, red = 0xffff0000;
    const MMData& data = cache_.requestCachedTerrainData(*this);
    Counted<irr::video::IImage> image(driver.createImage(irr::video::ECF_A8R8G8B8, {tileSide, tileSide}));
    for (int row = 0; row < tileSide; ++row)
        for (int column = 0; column < tileSide; ++column) {
            const int height = data.heights ? data.at(row, column) : voidHeight;
            // A height takes up the lower 16 bits at most, so it can't spill into red: 300 is
            // 0x012c, green 1 and blue 44. Ground below the sea is black.
            image->setPixel(column, row, height == voidHeight ? red : black | std::max(height, 0));
        }
    return image;
}

bool MMTerrainNode::contains(const ChartPosition& position) const {
    // All four edges belong to the node, so a position on a common edge lies in two siblings.
    // Callers take the first that suits.
    return nwEdge_.longitude <= position.longitude && position.longitude <= seEdge_.longitude &&
           seEdge_.latitude <= position.latitude && position.latitude <= nwEdge_.latitude;
}

/// Known without a tile: leaves without land have none.
bool MMTerrainNode::isSea(const ChartPosition& position) {
    if (isAllOcean(id_)) return true;
    for (const auto& child : getChildren())
        if (child->contains(position)) return child->isSea(position);
    // A leaf that isn't all ocean ends here, and so counts as land.
    return false;
}

/// A void in a child is filled from this node's own grid; a child without a grid is not.
std::int16_t MMTerrainNode::hlp_getHeight(const ChartPosition& position, double requiredDensity,
                                          bool interpolate) {
    for (const auto& child : getChildren()) {
        // A child that is too fine is passed over, and this node's own grid answers instead. When
        // no child is coarse enough, that holds even for the root.
        if (!child->contains(position) || !(child->density_ < requiredDensity)) continue;
        const std::int16_t height = child->hlp_getHeight(position, requiredDensity, interpolate);
        // noGrid is handed up like a height, so that the caller can tell missing data from a void.
        if (height != voidHeight) return height;
        break;
    }

    // Asked for only after the children are done, because their requests to the cache may end the
    // life of this reference.
    const MMData& data = cache_.requestCachedTerrainData(*this);
    if (!data.heights) return noGrid;
    // For latitudes both differences are negative, so steps count from the north. In a leaf from
    // 51 down to 50, latitude 50.75 is -0.25 / -1 * 1200 = 300.
    const auto toSteps = [](double value, double from, double to) {
        return static_cast<float>((value - from) / (to - from)) * tileSteps;
    };
    const float x = toSteps(position.longitude, nwEdge_.longitude, seEdge_.longitude);
    const float y = toSteps(position.latitude, nwEdge_.latitude, seEdge_.latitude);
    return interpolate ? interpolateSamples(data, x, y) : getNearestSample(data, x, y);
}

float MMTerrainNode::getHighest(const ChartPosition& middle, const GroundExtent& extent, double grain) {
    if (isAllOcean(id_)) return 0;
    if (!std::isfinite(middle.longitude) || !std::isfinite(middle.latitude))
        return std::numeric_limits<float>::infinity();
    const double longitude = Angle0to360(middle.longitude), latitude = Latitudinize(middle.latitude);
    const double metresPerLon = metresPerDegree * std::cos(latitude / degreesPerRadian);
    // Degrees of longitude shrink towards the poles, where the box would wrap around the world
    // many times. Half a turn to either side already covers the whole circle.
    const double east = std::min(extent.east / 2 / metresPerLon, 180.0),
                 north = extent.north / 2 / metresPerDegree;
    Area area{longitude - east, latitude + north,     longitude + east,
              latitude - north, grain / metresPerLon, grain / metresPerDegree};
    std::int16_t highest = findNodeAround(area).hlp_getHighest(area);
    // The tree starts at 0°, so a box across that meridian is searched a second time, one turn
    // further. A box from -2 to 4 is clipped to 0 to 4 first, then searched from 358. Since it
    // reaches at most 180° to either side, it can't stick out at both ends.
    if (area.west < 0 || area.east > 360) {
        const double turn = area.west < 0 ? 360 : -360;
        area.west += turn, area.east += turn;
        highest = std::max(highest, hlp_getHighest(area));
    }
    // voidHeight is less than noGrid, and both are less than real heights. The maximum is
    // therefore noGrid only if no height was found at all.
    if (highest == noGrid) return std::numeric_limits<float>::infinity();
    return highest == voidHeight ? 0 : highest;
}

/// The node's cells of highest points are no larger than the grain, or it has no finer data below.
bool MMTerrainNode::suits(const Area& area) const {
    // A node 2° wide has cells of 2 / 240 = 0.0083°, so it suits that grain or a larger one. With
    // a grain of 0 only leaves do.
    return isLeaf() || (seEdge_.longitude - nwEdge_.longitude <= summitSide * area.grainLon &&
                        nwEdge_.latitude - seEdge_.latitude <= summitSide * area.grainLat);
}

/// The lowest node that holds the whole area and isn't a leaf.
MMTerrainNode& MMTerrainNode::findNodeAround(const Area& area) {
    const auto endsAt = [&area](const MMTerrainNode& node) {
        // Parents of leaves end the walk, too: hlp_getHighest() must start there to be able to
        // replace bad leaves with the parent's grid.
        return node.splits_.size() <= 1 || node.suits(area);
    };
    const auto [last, parent] = lastAsked_;
    // The last node is used again only if a new walk would end there. With a larger grain its
    // parent might do already, hence the second test.
    if (last && last->contains({area.west, area.north}) && last->contains({area.east, area.south}) &&
        endsAt(*last) && !endsAt(*parent))
        return *last;
    MMTerrainNode* node = this;
    while (!endsAt(*node)) {
        const ChildRange range = node->findChildren(area);
        // The area touches several children, so this is the lowest node that holds all of it.
        if (range.firstRow != range.lastRow || range.firstColumn != range.lastColumn) break;
        lastAsked_ = {&node->getChild(range.firstRow, range.firstColumn), node};
        node = lastAsked_.node;
    }
    return *node;
}

MMTerrainNode::ChildRange MMTerrainNode::findChildren(const Area& area) const {
    const Split split = getSplit();
    const double columnsPerDeg = split.columns / (seEdge_.longitude - nwEdge_.longitude),
                 rowsPerDeg = split.rows / (nwEdge_.latitude - seEdge_.latitude);
    // Parts of the area outside of the node count for its outermost children. In the root a column
    // is 80° wide: an area from 150 to 170 gives 1.875 and 2.125, so columns 1 and 2.
    const auto toIndex = [](double place, int count) {
        return std::clamp(static_cast<int>(place), 0, count - 1);
    };
    return {toIndex((nwEdge_.latitude - area.north) * rowsPerDeg, split.rows),
            toIndex((nwEdge_.latitude - area.south) * rowsPerDeg, split.rows),
            toIndex((area.west - nwEdge_.longitude) * columnsPerDeg, split.columns),
            toIndex((area.east - nwEdge_.longitude) * columnsPerDeg, split.columns)};
}

/// Where leaves are damaged or void, their parent's grids stand in.
std::int16_t MMTerrainNode::hlp_getHighest(const Area& area) {
    if (suits(area)) return findInOwnGrid(area);
    const ChildRange range = findChildren(area);
    std::int16_t highest = voidHeight;
    for (int row = range.firstRow; row <= range.lastRow; ++row)
        for (int column = range.firstColumn; column <= range.lastColumn; ++column)
            highest = std::max(highest, getChild(row, column).hlp_getHighest(area));
    // Only parents of leaves fall back on their own grid, and only if none of the leaves touched
    // knows a height. Higher nodes needn't, as this has been done below them.
    const bool isKnown = highest != voidHeight && highest != noGrid;
    return isKnown || !getChild(0).isLeaf() ? highest : findInOwnGrid(area);
}

std::int16_t MMTerrainNode::findInOwnGrid(const Area& area) {
    const double perWidth = 1 / (seEdge_.longitude - nwEdge_.longitude),
                 perHeight = 1 / (nwEdge_.latitude - seEdge_.latitude);
    // The area becomes shares of the node's width and height, which may lie outside of 0 to 1;
    // findHighest() clips them.
    const auto findIn = [&](const HeightField& field) {
        return findHighest(
            field, (area.west - nwEdge_.longitude) * perWidth, (nwEdge_.latitude - area.north) * perHeight,
            (area.east - nwEdge_.longitude) * perWidth, (nwEdge_.latitude - area.south) * perHeight);
    };
    // The small grid spares reading the whole tile. Its values stand for the middles of cells, so
    // the first lies half a cell inside of the edge; the samples of a tile begin on the edge
    // itself.
    if (const SummitGrid* const summits = cache_.requestSummits(*this))
        return findIn({*summits, summitSide, -0.5f});
    const MMData& data = cache_.requestCachedTerrainData(*this);
    return data.heights ? findIn({*data.heights, tileSide, 0}) : noGrid;
}

// Children

const std::vector<std::unique_ptr<MMTerrainNode>>& MMTerrainNode::getChildren() {
    // Threads that ask at the same time wait until one of them has made the children. Leaves are
    // left out, as makeChildren() needs a split to take off.
    if (!isLeaf()) std::call_once(childrenMade_, [this] { makeChildren(); });
    return children_;
}

void MMTerrainNode::makeChildren() {
    const Split split = getSplit();
    const auto getCorner = [&](int row, int column) {
        return ChartPosition{divide(nwEdge_.longitude, seEdge_.longitude, column, split.columns),
                             divide(nwEdge_.latitude, seEdge_.latitude, row, split.rows)};
    };
    const std::span<const Split> below = splits_.subspan(1);
    // Each child's number leaves room for the descendants of the siblings before it. Where a child
    // has two leaves, the children of node 10 are 11, 14, 17 and 20.
    int id = id_ + 1;
    for (int row = 0; row < split.rows; ++row)
        for (int column = 0; column < split.columns; ++column, id += countNodes(below))
            children_.push_back(std::make_unique<MMTerrainNode>(cache_, getCorner(row, column),
                                                                getCorner(row + 1, column + 1), below, id));
}

int MMTerrainNode::countChildren() const { return countNodes(splits_) - 1; }

MMTerrainNode* MMTerrainNode::findFittingNode(const ChartPosition& northWest,
                                              const ChartPosition& southEast) {
    constexpr double toleranceDeg = 0.0001;
    // A box that ends at 0° or beyond gets its east edge after its west one: 359 to 0 becomes 359
    // to 360.
    double east = southEast.longitude;
    while (east < northWest.longitude) east += 360;
    for (const auto& child : getChildren()) {
        // How far each edge of the child lies outside of the box.
        const auto [least, most] = std::minmax(
            {northWest.longitude - child->nwEdge_.longitude, child->nwEdge_.latitude - northWest.latitude,
             child->seEdge_.longitude - east, southEast.latitude - child->seEdge_.latitude});
        // The box sticks out of this child. If instead it lies inside with room to spare, the
        // search goes on below: 10 to 11 within 8 to 12 leaves 2° in the west.
        if (least < -toleranceDeg) continue;
        return most <= toleranceDeg ? child.get() : child->findFittingNode(northWest, southEast);
    }
    return nullptr;
}

// The tile

MMData MMTerrainNode::loadCorrespondingData(const std::string& terrainFolder) {
    if (!loadable_) return {};
    // The array starts without defined values, so it is handed on only after a complete read.
    MMData data{std::make_unique_for_overwrite<HeightGrid>()};
    if (!loadCorrespondingData(terrainFolder, *data.heights)) return {};
    return data;
}

bool MMTerrainNode::loadCorrespondingData(const std::string& terrainFolder, HeightGrid& heights) {
    if (!loadable_) return false;
    const TileState state = readTile(getTilePath(terrainFolder, id_), heights);
    // Spares looking for the file again until the flag is reset. A corrupted file leaves the flag
    // alone and is read anew at the next request.
    if (state == TileState::Missing) loadable_ = false;
    return state == TileState::Loaded;
}

bool MMTerrainNode::saveCorrespondingData(const std::string& terrainFolder, const MMData& data) const {
    return !data.heights || writeTile(getTilePath(terrainFolder, id_), *data.heights);
}

void MMTerrainNode::resetLoadable() {
    loadable_ = true;
    // Goes through the children made so far and makes none; later ones start out loadable.
    for (const auto& child : children_) child->resetLoadable();
}
