/*
 * Maps altitudes linearly onto whole-number codes and back. Both widths share one pair of
 * functions and differ just in their highest code, which sets the step: about 2.3 m with 12 bits,
 * 0.15 m with 16.
 */
#include "charts/elements/altitudeCodes.h"

#include <algorithm>

constexpr double lowestMetres = -500, spanMetres = 9500;
constexpr unsigned highest12BitCode = 0xFFF, highest16BitCode = 0xFFFF;

static std::uint16_t encode(double metres, unsigned highestCode) {
    const double fraction = std::clamp((metres - lowestMetres) / spanMetres, 0.0, 1.0);
    // Adding 0.5 rounds to the nearest code: 0 m becomes 215.53 and thus 216, which decodes to
    // about 1.1 m.
    return static_cast<std::uint16_t>(fraction * highestCode + 0.5);
}

static double decode(unsigned code, unsigned highestCode) {
    // The highest code has all its bits set, so it also serves as the mask.
    return static_cast<double>(code & highestCode) / highestCode * spanMetres + lowestMetres;
}

std::uint16_t encode12BitAltitude(double metres) { return encode(metres, highest12BitCode); }

double decode12BitAltitude(unsigned code) { return decode(code, highest12BitCode); }

std::uint16_t encode16BitObstacleAltitude(double metres) { return encode(metres, highest16BitCode); }

double decode16BitAltitude(unsigned code) { return decode(code, highest16BitCode); }
