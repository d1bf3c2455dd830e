#include "foundation/geo/geoid.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>

#include "foundation/math/angles.h"

// The grid is public data of the United States. The build hands in its path, the assembler copies it into the
// program.
asm(R"(
    .pushsection .rodata
    .balign 2
geoidGrid:
    .incbin ")" GEOID_GRID_FILE R"("
    .popsection
)");

static_assert(std::endian::native == std::endian::little, "the grid is stored in little-endian order");

namespace {

// Every half degree: rows from 90° north to 90° south, columns from 0° to 360° east.
constexpr int rows = 361;
constexpr int columns = 721;
extern "C" const std::uint16_t geoidGrid[rows * columns] __attribute__((visibility("hidden")));

double undulation(int row, int column) { return geoidGrid[row * columns + column] / 64.0 - 500; }

}  // namespace

double getInterpolatedUndulation(double longitude, double latitude) {
    if (!std::isfinite(longitude) || !std::isfinite(latitude)) return 0;
    const double column = 2 * Angle0to360(longitude);
    const double row = 2 * (90 - Latitudinize(latitude));
    const int west = std::min(static_cast<int>(column), columns - 2);
    const int north = std::min(static_cast<int>(row), rows - 2);
    return std::lerp(std::lerp(undulation(north, west), undulation(north, west + 1), column - west),
                     std::lerp(undulation(north + 1, west), undulation(north + 1, west + 1), column - west),
                     row - north);
}

double calcMSLFromWGS84Ellipsoid(double height, double longitude, double latitude) {
    return height - getInterpolatedUndulation(longitude, latitude);
}
