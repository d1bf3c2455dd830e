// The scales agree with the angles to which the instruments turn their needles.

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <vector>

#include "foundation/Counted.h"

namespace {

using Image = Counted<irr::video::IImage>;

class Dials : public testing::Test {
protected:
    Image load(const std::string& name) {
        return Image(
            device->getVideoDriver()->createImageFromFile((AURILON_HOME "/media/" + name + ".png").c_str()));
    }

    /// radius: 1 at the edge of the picture; degrees clockwise from the top
    static irr::video::SColor at(const irr::video::IImage& image, double radius, double degrees) {
        // Only the width is used for the middle, so the pictures have to be square.
        const double middle = image.getDimension().Width / 2.0;
        const double angle = degrees * irr::core::DEGTORAD64;
        // Picture rows count downwards, hence the minus before the cosine. In a picture 512 wide,
        // radius 0.5 at 90 degrees is pixel (384, 256).
        return image.getPixel(irr::u32(middle * (1 + radius * std::sin(angle))),
                              irr::u32(middle * (1 - radius * std::cos(angle))));
    }

    /// How far the middle of the tick at an angle lies from there, in degrees.
    static double tickOffset(const irr::video::IImage& image, double radius, double degrees) {
        double sum = 0;
        double weights = 0;
        // Averages the offsets of the bright samples within 2.5 degrees to each side. A tick seen
        // from -0.5 to 1.5 gives 0.5. A second tick within this range would pull the mean towards
        // itself.
        for (double off = -2.5; off <= 2.5; off += 0.05) {
            const double bright = at(image, radius, degrees + off).getRed() > 128;
            sum += off * bright;
            weights += bright;
        }
        // Where nothing is bright, 180 exceeds every tolerance used here, so a missing tick fails
        // and there is no division by zero.
        return weights > 0 ? sum / weights : 180;
    }

    const Counted<irr::IrrlichtDevice> device{irr::createDevice(irr::video::EDT_NULL)};
};

// Zero points left, at 270 degrees, and every further 1500 feet per minute halves what is left of
// the half turn. So 1500 gives 270 + 90 = 360, the top, and 3000 gives 270 + 135 = 405, which is
// 45. Descents mirror this downwards.
double climbAngle(double feetPerMinute) {
    const double turned = 180 * (1 - std::exp2(-std::abs(feetPerMinute) / 1500));
    return 270 + std::copysign(turned, feetPerMinute);
}

TEST_F(Dials, HaveTicksWhereTheNeedlePoints) {
    // Each row pairs a picture with the formula for its needle and the values that must have a
    // tick. Angles may be negative or exceed 360, as they go through sine and cosine only. The
    // metric climb scale is in metres per second: 5 is about 984 feet per minute and turns the
    // needle by about 66 degrees.
    const struct {
        const char* dial;
        std::function<double(double)> angle;
        std::vector<double> values;
    } scales[] = {
        {"alt_bg", [](double hundreds) { return 36 * hundreds; }, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9}},
        {"vsi_bg", climbAngle, {0, 500, 1000, 1500, 2000, 3000, -500, -1000, -1500, -2000, -3000}},
        {"vsi_bg_m",
         [](double metres) { return climbAngle(metres * 60 / 0.3048); },
         {0, 1, 2, 5, 10, 15, -1, -2, -5, -10, -15}},
        {"acc", [](double g) { return 270 + 27 * g; }, {-5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5}},
        {"turn_bg", [](double wing) { return wing; }, {90, 110, 250, 270}},
        {"comp_bg", [](double heading) { return heading; }, {0, 10, 90, 130, 180, 240, 270, 350}},
    };
    for (const auto& [dial, angle, values] : scales) {
        const Image image = load(dial);
        ASSERT_TRUE(image) << dial;
        for (const double value : values)
            EXPECT_NEAR(tickOffset(*image, 0.8, angle(value)), 0, 0.25) << dial << ' ' << value;
    }
}

TEST_F(Dials, HaveFinerTicksBetween) {
    const Image altimeter = load("alt_bg");
    const Image compass = load("comp_bg");
    ASSERT_TRUE(altimeter && compass);
    // These ticks are read at 0.9, further out than the main ones at 0.8. The altimeter is read at
    // 4.2 of its ten parts, which is 151.2 degrees.
    EXPECT_NEAR(tickOffset(*altimeter, 0.9, 36 * 4.2), 0, 0.25);
    EXPECT_NEAR(tickOffset(*compass, 0.9, 235), 0, 0.25);
}

/// The program draws no more of them.
TEST_F(Dials, HaveSlimNeedles) {
    // The outer two fifths on either side must be fully transparent. In a picture 100 wide these
    // are columns 0 to 39 and 60 to 99, which leaves the middle fifth to the needle.
    for (const char* name : {"alt_100", "alt_1000", "alt_10000", "comp_bug"}) {
        const Image needle = load(name);
        ASSERT_TRUE(needle) << name;
        const auto [width, height] = needle->getDimension();
        int outside = 0;
        for (irr::u32 y = 0; y < height; ++y)
            for (irr::u32 x = 0; x < width * 2 / 5; ++x)
                outside += needle->getPixel(x, y).getAlpha() + needle->getPixel(width - 1 - x, y).getAlpha();
        EXPECT_EQ(outside, 0) << name;
    }
}

TEST_F(Dials, LieUnderTheRingOfTheBezel) {
    // The edge of the dial lies at this part of the bezel's radius, about 0.84.
    constexpr double Dial = 512.0 / 610;
    const Image ring = load("gauge_back_alpha");
    const Image corners = load("gauge_back_back");
    ASSERT_TRUE(ring && corners);
    for (const double degrees : {0, 45, 100, 225, 300}) {
        // Just inside the dial's edge both pictures are clear. The ring is opaque from that edge
        // out to 0.98, so no gap shows between dial and bezel.
        EXPECT_EQ(at(*ring, Dial * 0.985, degrees).getAlpha(), 0U);
        EXPECT_EQ(at(*ring, Dial, degrees).getAlpha(), 255U);
        EXPECT_EQ(at(*ring, 0.98, degrees).getAlpha(), 255U);
        EXPECT_EQ(at(*corners, Dial * 0.985, degrees).getAlpha(), 0U);
        EXPECT_EQ(at(*corners, Dial * 1.01, degrees).getAlpha(), 255U);
    }
    // The ring leaves the corner clear and the other picture fills it, so the two have to be drawn
    // together.
    EXPECT_EQ(ring->getPixel(4, 4).getAlpha(), 0U);
    EXPECT_EQ(corners->getPixel(0, 0).getAlpha(), 255U);
}

TEST_F(Dials, ShowPitchAndBankWhereTheHorizonTurns) {
    const Image horizon = load("horizon");
    const Image ring = load("horizon_back");
    ASSERT_TRUE(horizon && ring);
    const irr::u32 side = horizon->getDimension().Height;
    // The height of the picture spans 90 degrees of pitch with the horizon in the middle. A pitch
    // of 30 lies at 0.5 - 1/3, a sixth of the way down.
    const auto atPitch = [&](double degrees) {
        return horizon->getPixel(side / 2, irr::u32(side * (0.5 - degrees / 90)));
    };
    for (const double pitch : {-30, -10, -5, 5, 10, 30}) EXPECT_GT(atPitch(pitch).getRed(), 200U) << pitch;
    // At 7 degrees there is no pitch line, so the background shows: bluish above the horizon,
    // reddish below.
    EXPECT_GT(atPitch(7).getBlue(), atPitch(7).getRed());
    EXPECT_GT(atPitch(-7).getRed(), atPitch(-7).getBlue());
    // Banks to the left are written as 360 minus the angle, so 330 is the counterpart of 30.
    for (const double bank : {10, 20, 30, 60, 90, 270, 300, 330, 340, 350})
        EXPECT_NEAR(tickOffset(*ring, 0.85, bank), 0, 0.25) << bank;
    for (const double degrees : {5, 100, 200, 290}) EXPECT_EQ(at(*ring, 0.77, degrees).getAlpha(), 255U);
}

TEST_F(Dials, LightOneStepMoreForEachAngleOfAttack) {
    for (int lit = 0; lit < 7; ++lit) {
        const Image image = load("aoa" + std::to_string(lit));
        ASSERT_TRUE(image);
        const auto [width, height] = image->getDimension();
        for (int step = 0; step < 7; ++step) {
            // Step 0 is the lowest of seven equal bands, and each is read at its middle. With a
            // height of 70, step 0 is row 65 and step 6 is row 5.
            const irr::video::SColor colour = image->getPixel(width / 2, irr::u32(height * (6.5 - step) / 7));
            // Picture 0 already has its lowest step lit, and picture 6 has all seven. Strong red
            // or strong green counts as lit, so the colour may differ from step to step.
            EXPECT_EQ(colour.getRed() > 200 || colour.getGreen() > 150, step <= lit) << lit << ' ' << step;
        }
    }
}

}  // namespace
