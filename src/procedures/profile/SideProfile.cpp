#include "procedures/profile/SideProfile.h"

#include <algorithm>
#include <bit>

#include "foundation/Counted.h"
#include "foundation/clock.h"
#include "foundation/text/strings.h"
#include "graphics/engine.h"
#include "terrain/PointCall.h"
#include "terrain/terrainColor.h"

using namespace irr;

constexpr u32 rowCount = 256;

static Counted<video::IImage> makeEmptyImage(video::IVideoDriver& driver, u32 width) {
    Counted<video::IImage> image(driver.createImage(video::ECF_A8R8G8B8, {width, rowCount}));
    image->fill(0);
    return image;
}

SideProfile::SideProfile(video::IVideoDriver& driver)
    : driver_(driver),
      sideViewPoints_(std::bit_floor(std::max(driver.getScreenSize().Width, 2u))),
      texture_(driver.addTexture("sideTexture_procman", makeEmptyImage(driver, sideViewPoints_).get())) {}

SideProfile::~SideProfile() { engine::removeTexture(driver_, texture_); }

static void paintGround(video::IImage& image, const PointCall& call) {
    const float range = std::max(call.maxHeight - call.minHeight, 1.f);
    const float safeAltitude = call.maxHeight + 1000;  // from which no ground has a warning colour
    const float middle = (call.maxHeight + call.minHeight) / 2;
    for (u32 level = 0; level < rowCount; ++level) {
        const float height = call.minHeight + range * level / rowCount;
        const video::SColor color =
            calcTerrainColor(safeAltitude, height, middle, call.maxHeight, true, false);
        for (u32 column = 0; column < call.count; ++column)
            if (call.heights[column] > height) image.setPixel(column, rowCount - 1 - level, color);
    }
}

void SideProfile::show(std::unique_ptr<PointCall> call) {
    const Counted<video::IImage> image = makeEmptyImage(driver_, sideViewPoints_);
    paintGround(*image, *call);
    engine::removeTexture(driver_, texture_);
    texture_ = driver_.addTexture(convertToString(getSecs()).c_str(), image.get());
    lastPointCall_ = std::move(call);
}

std::unique_ptr<PointCall> SideProfile::takeLastPointCall() { return std::move(lastPointCall_); }

void SideProfile::forgetLastPointCall() { lastPointCall_.reset(); }
