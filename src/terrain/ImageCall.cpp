/*
 * Fills the image in two passes: the first writes the heights, the second adds normals computed
 * from neighbouring heights. They can't be merged row by row as they stand, because a slope also
 * reads the row below. A HeightSampler collects the statistics during the first pass, and fill()
 * copies them into the call, even after an early stop.
 */
#include "terrain/ImageCall.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/geodesy.h"
#include "terrain/HeightSampler.h"

using namespace irr;
using Vector = core::vector3d<double>;

namespace {

constexpr int heightOffset = 12000;
constexpr u32 heightBits = 0xFFFF;

// 1500 m becomes 13500 or 0x34BC: green 0x34, blue 0xBC. The upper two bytes stay 0 until
// addSlopes().
u32 encodeHeight(float height) { return static_cast<u32>(std::lround(height) + heightOffset) & heightBits; }

// A component of 0 gives 127.5, which rounds to 128.
u32 encodeSlope(double component) {
    return static_cast<u32>(std::clamp(std::lround(255 * (0.5 + 0.5 * component)), 0L, 255L));
}

/// Adds the normals to a row whose neighbours have their heights. `step` leads from pixel to pixel, in
/// metres east and north.
void addSlopes(video::IImage& image, u32 y, const Vector& step) {
    const auto getHeight = [&image](u32 column, u32 row) {
        return static_cast<int>(image.getPixel(column, row).color & heightBits);
    };
    const core::dimension2du size = image.getDimension();
    // At a border the pixel stands in for its missing neighbour. The spans below then cover one
    // step instead of two, so the slope stays right.
    const u32 up = std::max(y, 1u) - 1, down = std::min(y + 1, size.Height - 1);
    for (u32 x = 0; x < size.Width; ++x) {
        const u32 left = std::max(x, 1u) - 1, right = std::min(x + 1, size.Width - 1);
        const double spanX = (right - left) * step.X, spanZ = (down - up) * step.Z;
        // From north to south step.Z is negative, which makes the middle component positive: the
        // normal points up.
        const Vector normal = Vector((getHeight(right, y) - getHeight(left, y)) * spanZ, -spanX * spanZ,
                                     (getHeight(x, down) - getHeight(x, up)) * spanX)
                                  .normalize();
        // The height is written back unchanged, since the next pixel and the next row still read
        // it.
        image.setPixel(x, y, encodeSlope(normal.X) << 24 | encodeSlope(normal.Z) << 16 | getHeight(x, y));
    }
}

void drawTerrain(const ImageCall& call, HeightSampler& sampler, const std::function<bool()>& mayGoOn) {
    const core::dimension2du size = call.image->getDimension();
    // A single row or column would make the step below a division by zero.
    if (size.Width <= 1 || size.Height <= 1) return;
    const Vector diagonal = ChartPosition2Vector3df64(call.northWest, call.southEast);
    const Vector step(diagonal.X / (size.Width - 1), 0, diagonal.Z / (size.Height - 1));
    const GroundExtent pixel{std::abs(step.X), std::abs(step.Z)};
    const double grain = 2 * std::min(pixel.east, pixel.north);  // finer ones can't be told apart
    for (u32 y = 0; y < size.Height && mayGoOn(); ++y) {
        for (u32 x = 0; x < size.Width; ++x) {
            const ChartPosition place =
                Vector3df642ChartPosition(call.northWest, {x * step.X, 0, y * step.Z});
            call.image->setPixel(x, y, encodeHeight(sampler.take(place, pixel, grain)));
        }
    }
    for (u32 y = 0; y < size.Height && mayGoOn(); ++y) addSlopes(*call.image, y, step);
}

}  // namespace

void ImageCall::fill(ITerrainNode& terrain, const std::function<bool()>& mayGoOn) {
    if (image->getColorFormat() != video::ECF_A8R8G8B8) return;
    HeightSampler sampler(terrain);
    drawTerrain(*this, sampler, mayGoOn);
    // If nothing was sampled, this stays true and the lowest and highest are 40000 and -40000.
    undefined = sampler.isUndefined();
    minHeight = sampler.getLowest();
    averageHeight = static_cast<float>(sampler.getAverage());
    maxHeight = sampler.getHighest();
}
