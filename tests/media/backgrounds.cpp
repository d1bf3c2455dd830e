// Photos and skies are no drawings: what matters is what lies on them and how they meet.

#include <gtest/gtest.h>

#include <cmath>

#include "foundation/Counted.h"

namespace {

using Image = Counted<irr::video::IImage>;

class Backgrounds : public testing::Test {
protected:
    Image load(const std::string& file) {
        // The null driver decodes pictures without opening a window. A file that cannot be read
        // gives a null image, so the tests assert on it before use.
        return Image(device->getVideoDriver()->createImageFromFile((AURILON_HOME "/media/" + file).c_str()));
    }

    const Counted<irr::IrrlichtDevice> device{irr::createDevice(irr::video::EDT_NULL)};
};

/// 0 for black, 1 for white, in proportion to the light.
double luminance(irr::video::SColor colour) {
    // The power of 2.2 approximates the sRGB curve. A value of 128 gives about 0.22 and not 0.5.
    const auto light = [](irr::u32 value) { return std::pow(value / 255.0, 2.2); };
    // The weights add up to 1, so white gives 1.
    return 0.2126 * light(colour.getRed()) + 0.7152 * light(colour.getGreen()) +
           0.0722 * light(colour.getBlue());
}

TEST_F(Backgrounds, LetWhiteTextBeRead) {
    constexpr irr::u32 Patch = 40;  // about a letter
    for (int photo = 0; photo < 8; ++photo) {
        const Image image = load("photos/" + std::to_string(photo) + ".jpg");
        ASSERT_TRUE(image);
        ASSERT_EQ(image->getDimension(), irr::core::dimension2du(1920, 1080));
        int patches = 0;
        int unreadable = 0;
        // Five rows of 37 patches fit between these borders, 185 in all.
        for (irr::u32 top = 710; top + Patch < 945; top += Patch) {  // where the hints are written
            for (irr::u32 left = 200; left + Patch < 1720; left += Patch) {
                double light = 0;
                for (irr::u32 y = 0; y < Patch; ++y)
                    for (irr::u32 x = 0; x < Patch; ++x)
                        light += luminance(image->getPixel(left + x, top + y));
                // This is the WCAG contrast of white text on the mean light of the patch. The
                // limit of 4.5 is met up to a luminance of about 0.183.
                const double contrast = 1.05 / (light / (Patch * Patch) + 0.05);
                ++patches;
                unreadable += contrast < 4.5;
            }
        }
        // One patch in fifty may be too bright. With 185 patches the integer division allows 3.
        EXPECT_LE(unreadable, patches / 50) << photo;
    }
}

TEST_F(Backgrounds, LeaveRoomForHintsBelowTheLogo) {
    const Image logo = load("loading.png");
    ASSERT_TRUE(logo);
    const auto [width, height] = logo->getDimension();
    int visible = 0;
    // The lowest 32 percent of the rows must be fully transparent; even a faint pixel counts.
    for (irr::u32 y = height * 68 / 100; y < height; ++y)
        for (irr::u32 x = 0; x < width; ++x) visible += logo->getPixel(x, y).getAlpha() != 0;
    EXPECT_EQ(visible, 0);
}

TEST_F(Backgrounds, JoinToOneSky) {
    const Image top = load("sky_top.png");
    const Image front = load("sky_front.png");
    const Image bottom = load("sky_bottom.png");
    ASSERT_TRUE(top && front && bottom);
    const auto [width, height] = front->getDimension();
    for (irr::u32 x = 0; x < width; ++x) {
        // One pixel stands for the whole upper picture, and another for the lower one, so each
        // edge of the front has to keep to a single tone.
        EXPECT_LT(std::abs(luminance(front->getPixel(x, 0)) - luminance(top->getPixel(1, 1))), 0.01);
        EXPECT_LT(std::abs(luminance(front->getPixel(x, height - 1)) - luminance(bottom->getPixel(1, 1))),
                  0.01);
        // A third of the way down the colour must be exactly equal across the width, so that the
        // left and right edges meet there without a step.
        EXPECT_EQ(front->getPixel(x, height / 3), front->getPixel(0, height / 3));
    }
}

/// The ground repeats it without end.
TEST_F(Backgrounds, RepeatTheirGrainWithoutSeam) {
    const Image grain = load("detailmap3.jpg");
    ASSERT_TRUE(grain);
    const auto [width, height] = grain->getDimension();
    // The mean difference in luminance between two columns, taken row by row.
    const auto steps = [&](irr::u32 left, irr::u32 right) {  // from one column to another
        double sum = 0;
        for (irr::u32 y = 0; y < height; ++y)
            sum += std::abs(luminance(grain->getPixel(left, y)) - luminance(grain->getPixel(right, y)));
        return sum / height;
    };
    double inside = 0;
    double light = 0;
    for (irr::u32 x = 1; x < width; ++x) {
        inside += steps(x - 1, x) / (width - 1);
        // Light is sampled along a diagonal. The remainder keeps y inside when the picture is
        // wider than it is high.
        light += luminance(grain->getPixel(x, x % height)) / (width - 1);
    }
    // When the picture repeats, its last column lies next to its first. That step may be at most
    // 1.8 times the average one between neighbours inside.
    EXPECT_LT(steps(width - 1, 0), 1.8 * inside);
    EXPECT_GT(light, 0.5);
}

}  // namespace
