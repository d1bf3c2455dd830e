#include "foundation/math/isInsidePolygon.h"

bool isInsidePolygon(std::span<const irr::core::vector2d<double>> polygon,
                     irr::core::vector2d<double> point) {
    bool isInside = false;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const auto &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        // A corner at the height of the point counts as below it, so that the ray never meets one.
        if ((from.Y > point.Y) == (to.Y > point.Y)) continue;
        const double crossing = from.X + (point.Y - from.Y) / (to.Y - from.Y) * (to.X - from.X);
        if (crossing > point.X) isInside = !isInside;
    }
    return isInside;
}
