/*
 * Compares colours by the light they give off and picks black or white by the larger contrast;
 * alpha plays no part.
 */
#include "graphics/contrast.h"

#include <algorithm>
#include <cmath>

using namespace irr;

static double getRelativeLuminance(video::SColor colour) {
    const auto linear = [](u32 channel) {
        const double share = channel / 255.0;
        // Undoes the sRGB curve, which is a straight line near black.
        return share <= 0.04045 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(colour.getRed()) + 0.7152 * linear(colour.getGreen()) +
           0.0722 * linear(colour.getBlue());
}

double getContrast(video::SColor one, video::SColor other) {
    constexpr double glare = 0.05;
    const auto [dark, light] = std::minmax({getRelativeLuminance(one), getRelativeLuminance(other)});
    return (light + glare) / (dark + glare);
}

video::SColor getOpposite(video::SColor colour) {
    constexpr u32 black = 0xff000000, white = 0xffffffff;
    // For pure red, luminance 0.2126, black gives about 5.25 and white 4.0, so black wins.
    return getContrast(colour, black) > getContrast(colour, white) ? black : white;
}
