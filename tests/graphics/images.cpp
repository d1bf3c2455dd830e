/*
 * Checks reading an image between its pixels, against a small picture whose colours rise in even
 * steps, so that each expected mean can be worked out by hand.
 */
#include "graphics/images.h"

#include <gtest/gtest.h>

#include <limits>

#include "foundation/Counted.h"
#include "support/TestWindow.h"

using namespace irr;
using video::SColor;

TEST(Images, HaveColoursBetweenTheirPixels) {
    TestWindow window;
    const Counted<video::IImage> image(window.driver.createImage(video::ECF_A8R8G8B8, {4, 5}));
    for (u32 y = 0; y < 5; ++y)
        for (u32 x = 0; x < 4; ++x) image->setPixel(x, y, {10 * x + y, 50 * x, 51 * y, 200});

    const double nan = std::numeric_limits<double>::quiet_NaN();
    const struct {
        double x, y;
        SColor color;
        const char* why;
    } cases[] = {
        {2, 3, {23, 100, 153, 200}, "a pixel"},
        {0, 0, {0, 0, 0, 200}, "the first pixel"},
        {3, 4, {34, 150, 204, 200}, "the last pixel"},
        {1.5, 2.5, {17, 75, 127, 200}, "the mean of four, cut off"},
        {3.5, 0.5, {30, 150, 25, 200}, "beside the last column"},
        {1.25, 0, {13, 65, 12, 200}, "nearer to one"},
        {-1, -1, 0, "exactly on a pixel that there isn't"},
        {4, 2, 0, "outside"},
        {1e300, 0, 0, "far outside"},
        {nan, 0, 0, "nowhere"},
    };
    // At 1.5, 2.5 the four neighbours have the alphas 12, 22, 13 and 23, whose mean 17.5 becomes
    // 17. At 3.5, 0.5 the right-hand neighbours don't exist and are left out, so red stays 150.
    for (const auto& [x, y, color, why] : cases)
        EXPECT_EQ(getInterpolatedColor(*image, x, y).color, color.color) << why;
}
