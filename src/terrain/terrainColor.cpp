/*
 * Colours a ground point by its height within the range of the terrain. Sea or land colour comes
 * first, then a tint for ground close to the reference altitude, and last the brightness and
 * alpha.
 */
#include "terrain/terrainColor.h"

#include <algorithm>
#include <cmath>

namespace {

using Color = irr::core::vector3d<double>;  // red, green and blue, 0 to 255

const Color sea(0, 80, 145), lowland(79, 133, 54), highland(111, 75, 0), rock(200, 200, 200);
const Color red(255, 0, 0), yellow(255, 255, 0), darkRed(166, 0, 0), darkYellow(204, 204, 0);

constexpr double dangerClearance = 30;
constexpr double cautionClearance = 183;

Color blend(const Color& from, const Color& to, double share) { return from + (to - from) * share; }

/// About 0 for the lowest ground and 1 for the highest. Flat land gets the upper half of that.
double calcLevel(double height, double minHeight, double maxHeight) {
    constexpr double flatRange = 305;
    const double range = maxHeight - minHeight;
    if (std::abs(range) >= flatRange) return maxHeight == 0 ? 0 : std::abs(height) / maxHeight;
    // With ground from 100 to 200 m, a height of 100 gives 0.5 and 200 gives 1. No range at all
    // gives 1, which avoids dividing by zero.
    return range == 0 ? 1 : std::abs((height - (minHeight - range)) / (2 * range));
}

/// Only hilly land, with a range of more than 400 m, reaches the rock.
Color calcLandColor(double level, double range) {
    const double hilliness = std::clamp((range - 400) / 100, 0.0, 1.0);
    // Up to a range of 400 m this is 1, so level 1 is pure highland. From 500 m on it is 0.4, and
    // rock is pure from level 0.8.
    const double highlandLevel = 1 - 0.6 * hilliness;
    const double rockLevel = 2 * highlandLevel;
    if (level <= highlandLevel) return blend(lowland, highland, level / highlandLevel);
    if (level <= rockLevel) return blend(highland, rock, (level - highlandLevel) / highlandLevel);
    return rock;
}

Color calcTint(double clearance, const Color& danger, const Color& caution) {
    // The share needs no upper limit, as the caller tints only up to a clearance of 183. Up to 30
    // gives danger, 106.5 an even mix and 183 caution.
    return blend(danger, caution,
                 std::max(clearance - dangerClearance, 0.0) / (cautionClearance - dangerClearance));
}

irr::u32 toByte(double value) { return static_cast<irr::u32>(std::lround(std::clamp(value, 0.0, 255.0))); }

}  // namespace

irr::video::SColor calcTerrainColor(float referenceAltitude, float height, float minHeight, float maxHeight,
                                    bool warnings, bool translucent, bool shaderSupported) {
    const bool isSea = std::abs(height) < 0.0001;
    const double level = calcLevel(height, minHeight, maxHeight);
    Color color = isSea ? sea : calcLandColor(level, maxHeight - minHeight);
    double brightness = isSea ? 1 : maxHeight > 150 ? 0.2 + 0.8 * level : 0.5 + 0.5 * level;

    const double clearance = referenceAltitude - height;
    const bool tooClose = clearance <= cautionClearance;
    // With warnings, ground above the reference altitude counts too, as its clearance is negative.
    // Without them the tint covers 183 m above and below, and only when shaders aren't supported.
    if (warnings ? tooClose : !shaderSupported && std::abs(clearance) <= cautionClearance) {
        const Color tint =
            warnings ? calcTint(clearance, red, yellow) : calcTint(std::abs(clearance), darkRed, darkYellow);
        color = blend(color, tint, 0.75);
        brightness = 0.5 + 0.5 * brightness;
    }

    irr::u32 alpha = 255;
    if (warnings && translucent) alpha = tooClose ? 192 : isSea ? 128 : 0;
    color *= brightness;
    return {alpha, toByte(color.X), toByte(color.Y), toByte(color.Z)};
}
