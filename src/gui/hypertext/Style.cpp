/*
 * Compares styles, and keeps sizes within limits and text colours readable on the ground.
 */
#include "gui/hypertext/Style.h"

#include <algorithm>
#include <cmath>

bool Style::operator==(const Style& other) const {
    return font == other.font && std::abs(size - other.size) < 0.01f && textColor == other.textColor &&
           ground == other.ground && boxed == other.boxed && framed == other.framed &&
           boxColor == other.boxColor && hoverColor == other.hoverColor &&
           pressedColor == other.pressedColor && centered == other.centered;
}

void Style::enlarge(double factor) {
    constexpr double smallest = 0.01, largest = 100;  // a third of a pixel, and larger than any screen
    size = static_cast<irr::f32>(std::clamp(size * factor, smallest, largest));
}

void Style::setTextColor(irr::video::SColor color) {
    constexpr float leastOnDark = 215, mostOnLight = 90;  // for a contrast of 4.5
    const float luminance = color.getLuminance();
    // The factor is the share of the old colour that stays, and white fills the rest: a luminance
    // of 55 keeps 40 / 200 = 0.2 and reaches 11 + 204 = 215.
    if (ground == Ground::Dark && luminance < leastOnDark)
        color = color.getInterpolated(0xFFFFFFFF, (255 - leastOnDark) / (255 - luminance));
    // Here black fills the rest: a luminance of 180 keeps half and reaches 90.
    if (ground == Ground::Light && luminance > mostOnLight)
        color = color.getInterpolated(0xFF000000, mostOnLight / luminance);
    textColor = color;
}
