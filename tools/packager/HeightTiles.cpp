#include "packager/HeightTiles.h"

#include <algorithm>
#include <utility>

namespace {

/// From a tile as fine as ours or three times as fine; null for any other. Each height is the highest of
/// those around it, so that no summit gets lost; single heights far above all others, and above the water,
/// are faults. An edge takes only what lies on it, which its neighbour has too.
std::unique_ptr<HeightGrid> readHeights(const std::string& bytes) {
    for (const int fineness : {1, 3}) {
        const int steps = tileSteps * fineness, side = steps + 1;
        if (bytes.size() != sizeof(std::int16_t) * side * side) continue;
        const auto scale = [fineness, steps](int i) {
            const bool isEdge = i == 0 || i == steps;
            return isEdge ? i / fineness : std::clamp((i + fineness / 2) / fineness, 1, tileSteps - 1);
        };
        constexpr int highestSummit = 8850, steepestSummit = 300;  // above the height next to it
        auto heights = std::make_unique<HeightGrid>(), secondHeights = std::make_unique<HeightGrid>();
        heights->fill(voidHeight);
        secondHeights->fill(voidHeight);
        auto byte = bytes.begin();
        for (int row = 0; row < side; ++row)
            for (int column = 0; column < side; ++column) {
                const int high = static_cast<unsigned char>(*byte++),
                          low = static_cast<unsigned char>(*byte++);
                const auto height = static_cast<std::int16_t>(high << 8 | low);
                if (height > highestSummit) continue;
                const int i = scale(row) * tileSide + scale(column);
                (*secondHeights)[i] = std::max((*secondHeights)[i], std::min((*heights)[i], height));
                (*heights)[i] = std::max((*heights)[i], height);
            }
        for (int i = 0; i < std::ssize(*heights); ++i) {
            const std::int16_t second = (*secondHeights)[i];
            if (second != voidHeight && (*heights)[i] > std::max<int>(second, 0) + steepestSummit)
                (*heights)[i] = second;
        }
        return heights;
    }
    return nullptr;
}

/// Where dry land lies deeper than any polder.
bool isInBasin(int west, int south) {
    struct Basin {
        int west, south, east, north;
    };
    constexpr Basin basins[] = {
        {44, 36, 59, 50},      // Caspian Sea, up to Volgograd
        {35, 29, 36, 33},      // Dead Sea
        {25, 28, 31, 31},      // Qattara and Fayum
        {19, 29, 20, 30},      // Hateiba
        {40, 13, 41, 15},      // Danakil
        {42, 11, 43, 12},      // Assal
        {5, 33, 9, 35},        // the salt lakes of the Sahara
        {87, 42, 91, 44},      // Turpan
        {136, -30, 139, -27},  // Lake Eyre
        {-117, 32, -115, 37},  // Death Valley and Salton Sea
        {-72, 18, -71, 19},    // Enriquillo
        {-69, -50, -68, -49},  // San Julian
    };
    return std::ranges::any_of(basins, [west, south](const Basin& basin) {
        return west >= basin.west && west < basin.east && south >= basin.south && south < basin.north;
    });
}

/// No polder lies as deep as this.
constexpr std::int16_t lowestPolder = -8;

/// Where a lake or the sea lies at 0. Only a marsh measured by laser is that even over some hundred metres.
std::vector<bool> findWaterAtZero(const HeightGrid& heights) {
    constexpr int side = 8;
    std::vector<bool> isWater(heights.size());
    const auto isEven = [&heights](int corner) {
        for (int row = 0; row < side; ++row, corner += tileSide)
            if (std::ranges::count(&heights[corner], &heights[corner] + side, 0) < side) return false;
        return true;
    };
    for (int row = 0; row + side <= tileSide; ++row)
        for (int column = 0; column + side <= tileSide; ++column)
            if (const int corner = row * tileSide + column; isEven(corner))
                for (int i = 0; i < side; ++i)
                    std::fill_n(isWater.begin() + corner + i * tileSide, side, true);
    return isWater;
}

/// On how many a height lies: 2 in a corner.
int countEdges(int i) { return (i % tileSide % tileSteps == 0) + (i / tileSide % tileSteps == 0); }

constexpr std::array square{-tileSide - 1, -tileSide, -tileSide + 1, -1, 0, 1,
                            tileSide - 1,  tileSide,  tileSide + 1};

/// Whether the whole square of 3 x 3 heights around this one is open to the sea.
template <class IsOpen>
bool isSquareOpen(int middle, const IsOpen& isOpen) {
    return countEdges(middle) == 0 &&
           std::ranges::all_of(square, [&](int step) { return isOpen(middle + step); });
}

/// Over all that is open to it, but only where whole squares fit: the gaps that radar leaves in dikes are
/// narrower.
template <class IsOpen>
void spreadSea(std::vector<bool>& isSea, const IsOpen& isOpen) {
    std::vector<int> middles;  // of squares into which it has yet to spread
    for (int i = 0; i < std::ssize(isSea); ++i)
        if (isSea[i]) middles.push_back(i);
    while (!middles.empty()) {
        const int middle = middles.back();
        middles.pop_back();
        if (!isSquareOpen(middle, isOpen)) continue;
        for (const int step : square) {
            if (!isSea[middle + step]) middles.push_back(middle + step);
            isSea[middle + step] = true;
        }
    }
}

/// The middle of a shallow bay, which has its depth only beyond a belt at 0. A polder has a dike around it.
void fillShallows(const HeightGrid& heights, std::vector<bool>& isSea) {
    std::vector<bool> isSeen = isSea;
    std::vector<int> area;
    for (int i = 0; i < std::ssize(heights); ++i) {
        if (isSeen[i] || heights[i] >= 0) continue;
        int waters = 0, shores = 0;  // along its rim
        const auto reach = [&](int height) {
            if (isSea[height]) {
                ++waters;
            } else if (heights[height] >= 0 || heights[height] == voidHeight) {
                ++shores;
            } else if (!isSeen[height]) {
                isSeen[height] = true;
                area.push_back(height);
            }
        };
        area.clear();
        reach(i);
        for (std::size_t next = 0; next < area.size(); ++next)
            if (const int middle = area[next]; countEdges(middle) == 0)
                for (const int step : square) reach(middle + step);
        if (waters > 9 * shores)
            for (const int height : area) isSea[height] = true;
    }
}

/// A sea of 30 square kilometres: no pit is that large.
constexpr int largerThanPits = 5000;

/// The program takes a height of 0 for the sea also between a polder and its dike. So all other land is
/// raised above, but not where the sea may lie at 0, as it does beside a mine. Between its depths and the
/// shore it may lie there, too: it spreads on over heights of 0, but from there not down into a polder.
void fillSea(HeightGrid& heights, std::vector<bool>& isSea) {
    const std::vector<bool> isWater = findWaterAtZero(heights);
    const bool isLarge = std::ranges::count(isSea, true) > largerThanPits;
    const bool isLand = isLarge || std::ranges::count(isWater, true) == 0;
    const auto isOpen = [&](int i) {
        return heights[i] == 0 || (heights[i] < lowestPolder && heights[i] != voidHeight) || isSea[i];
    };
    if (isLarge) spreadSea(isSea, isOpen);
    for (int i = 0; i < std::ssize(isSea); ++i) isSea[i] = isSea[i] || isWater[i];
    fillShallows(heights, isSea);
    for (int i = 0; i < std::ssize(heights); ++i) {
        std::int16_t& height = heights[i];
        if (height == voidHeight) continue;
        if (isSea[i])
            height = 0;
        else if (isLand)
            height = std::max<std::int16_t>(height, 1);
        else if (height < lowestPolder)
            height = 0;
    }
}

/// The program takes a void for the sea, and radar leaves them in the steepest mountains. Each is closed from
/// its rim inwards, with the mean of the neighbours that have a height. On the edges alone, only from what
/// lies on them: the neighbouring tile then gets the same.
void fillVoids(HeightGrid& heights, bool onEdges) {
    std::vector<int> voids;
    for (int i = 0; i < std::ssize(heights); ++i)
        if (heights[i] == voidHeight && (!onEdges || countEdges(i) == 1)) voids.push_back(i);
    std::vector<std::pair<int, int>> rim;
    do {
        rim.clear();
        for (const int i : voids) {
            const int left = i % tileSide > 0 ? i - 1 : i, right = i % tileSide < tileSteps ? i + 1 : i;
            int sum = 0, count = 0;
            for (const int neighbour : {left, right, i - tileSide, i + tileSide}) {
                if (neighbour < 0 || neighbour >= std::ssize(heights) || heights[neighbour] == voidHeight ||
                    (onEdges && countEdges(neighbour) == 0))
                    continue;
                sum += heights[neighbour];
                ++count;
            }
            if (count > 0) rim.emplace_back(i, sum / count);
        }
        for (const auto& [i, height] : rim) heights[i] = static_cast<std::int16_t>(height);
        std::erase_if(voids, [&heights](int i) { return heights[i] != voidHeight; });
    } while (!rim.empty());
}

/// Calls with the middle of each square of 3 x 3 heights that lies along an edge, and with its three heights
/// on that.
template <class Visit>
void visitEdges(const Visit& visit) {
    constexpr int first = tileSide + 1, last = tileSteps - 1;
    for (int i = 0; i < last; ++i) {
        const int north = first + i, west = first + i * tileSide;
        const int south = north + (last - 1) * tileSide, east = west + last - 1;
        for (const auto& [middle, outwards, along] : {std::array{north, -tileSide, 1},
                                                      {south, tileSide, 1},
                                                      {west, -1, tileSide},
                                                      {east, 1, tileSide}})
            visit(middle,
                  std::array{middle + outwards - along, middle + outwards, middle + outwards + along});
    }
}

}  // namespace

bool HeightTiles::read(int westDeg, int southDeg, const std::string& bytes) {
    Tile tile{westDeg, southDeg, readHeights(bytes), {}};
    if (!tile.heights) return false;
    const bool mayHaveDepths = bytes.size() > sizeof *tile.heights && !isInBasin(westDeg, southDeg);
    mayHaveDepths ? writeOrWait(std::move(tile)) : write(std::move(tile));
    return true;
}

void HeightTiles::finish() {
    std::size_t known = 0;
    while (known < seaOnEdges_.size()) {
        known = seaOnEdges_.size();
        for (Tile& tile : std::exchange(waiting_, {})) writeOrWait(std::move(tile));
    }
    for (Tile& tile : waiting_) write(std::move(tile));
    waiting_.clear();
}

std::int64_t HeightTiles::getPlace(const Tile& tile, int height) {
    constexpr int round = 360 * tileSteps;
    const int east = tile.westDeg * tileSteps + height % tileSide;
    const int north = (tile.southDeg + 1) * tileSteps - height / tileSide;
    return std::int64_t{north} * round + (east + round) % round;
}

/// From deep places, and from neighbours, it spreads over all that lies below 0.
bool HeightTiles::findSea(Tile& tile) {
    const HeightGrid& heights = *tile.heights;
    const auto isLow = [&](int i) { return heights[i] < 0 && heights[i] != voidHeight; };
    const auto isDeep = [&](int i) { return isLow(i) && heights[i] < lowestPolder; };
    std::vector<bool>& isSea = tile.isSea;
    isSea.resize(heights.size());
    for (int i = 0; i < std::ssize(isSea); ++i) isSea[i] = isSquareOpen(i, isDeep);
    visitEdges([&](int middle, const auto& edge) {
        const auto isKnown = [&](int height) { return seaOnEdges_.contains(getPlace(tile, height)); };
        if (std::ranges::all_of(edge, isKnown) && isSquareOpen(middle, isLow)) isSea[middle] = true;
    });
    spreadSea(isSea, isLow);

    const bool isLarge = std::ranges::count(isSea, true) > largerThanPits;
    bool isComplete = true;
    visitEdges([&](int middle, const auto& edge) {
        if (!isSea[middle] && isSquareOpen(middle, isLow)) isComplete = false;
        for (const int height : edge)
            if (isLarge && isSea[height]) seaOnEdges_.insert(getPlace(tile, height));
    });
    return isComplete;
}

void HeightTiles::writeOrWait(Tile tile) {
    if (findSea(tile))
        write(std::move(tile));
    else
        waiting_.push_back(std::move(tile));
}

void HeightTiles::write(Tile tile) const {
    if (!tile.isSea.empty()) fillSea(*tile.heights, tile.isSea);
    fillVoids(*tile.heights, true);
    fillVoids(*tile.heights, false);
    sink_(tile.westDeg, tile.southDeg, *tile.heights);
}
