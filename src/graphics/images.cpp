/*
 * Blends the four pixels around a place by the inverse of their distance from it, channel by
 * channel, and divides by the summed weights of those that lie in the image.
 */
#include "graphics/images.h"

#include <array>
#include <cmath>

using namespace irr;

video::SColor getInterpolatedColor(const video::IImage& image, double x, double y) {
    const core::dimension2di size(image.getDimension());
    // Beyond these no corner is in the image, and the conversions below could overflow.
    if (!(x > -2 && x < size.Width && y > -2 && y < size.Height)) return 0;

    // NaN fails the comparisons above as well, so what is converted here fits an s32.
    const s32 left = static_cast<s32>(x);
    const s32 top = static_cast<s32>(y);
    const std::array<core::vector2di, 4> corners{
        {{left, top}, {left + 1, top}, {left + 1, top + 1}, {left, top + 1}}};
    std::array<double, 4> distances;
    for (std::size_t i = 0; i < 4; ++i) distances[i] = std::hypot(corners[i].X - x, corners[i].Y - y);

    double alpha = 0, red = 0, green = 0, blue = 0, sum = 0;
    // At (0.25, 0) the first two pixels of row 0 weigh 3 to 1. Exactly on a pixel, its distance of
    // 0 is a factor in the other three weights, so its colour comes back unchanged.
    for (std::size_t i = 0; i < 4; ++i) {
        const auto [column, row] = std::pair(corners[i].X, corners[i].Y);
        if (column < 0 || column >= size.Width || row < 0 || row >= size.Height) continue;
        // 1 / distance, multiplied by all four distances so that it stays finite on a corner.
        const double weight = distances[(i + 1) % 4] * distances[(i + 2) % 4] * distances[(i + 3) % 4];
        const video::SColor color = image.getPixel(static_cast<u32>(column), static_cast<u32>(row));
        alpha += weight * color.getAlpha();
        red += weight * color.getRed();
        green += weight * color.getGreen();
        blue += weight * color.getBlue();
        sum += weight;
    }
    // The sum is 0 when the place is exactly on a corner outside the image, such as (-1, 0): the
    // other weights are 0 and that corner was skipped. Dividing would give NaN.
    if (sum == 0) return 0;
    const auto channel = [sum](double value) {
        constexpr double roundingErrors = 1e-9;  // would turn 200 into 199
        return static_cast<u32>(value / sum + roundingErrors);
    };
    return {channel(alpha), channel(red), channel(green), channel(blue)};
}
