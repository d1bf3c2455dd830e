#include "map2d/chart/GridShape.h"

#include <algorithm>
#include <bit>
#include <cmath>

using namespace irr;

static int powerOfTwoUpTo(double value) {
    return static_cast<int>(std::bit_floor(static_cast<unsigned>(std::max(value, 1.0))));
}

GridShape GridShape::choose(core::dimension2di screen, core::dimension2di panel,
                            core::dimension2du largestTexture) {
    const int wanted = 2 * std::max(screen.Width, screen.Height);
    const int below = powerOfTwoUpTo(wanted);
    const int nearest = wanted - below < 2 * below - wanted ? below : 2 * below;
    const int aboveDiagonal = 2 * powerOfTwoUpTo(std::hypot(screen.Width, screen.Height));
    const int side = std::min({std::max(nearest, aboveDiagonal), powerOfTwoUpTo(largestTexture.Width),
                               powerOfTwoUpTo(largestTexture.Height)});

    const double turned = std::hypot(panel.Width, panel.Height) + panel.Height / 4.0;
    const auto count = [&](int pixels) {
        return std::max(
            {1, static_cast<int>(2.0 * pixels / side + 0.5), static_cast<int>(std::ceil(turned / side))});
    };
    return {side, count(panel.Width), count(panel.Height)};
}
