// Every picture of the installation: it decodes, has its shape, and is clear and white where it must be.

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "foundation/irrlicht.h"

namespace {

enum Trait : unsigned {
    Margin = 1,     // a clear rim of 1/32 of the height, so that smaller versions don't touch the edge
    Opaque = 2,     // no pixel lets the ground through
    Invisible = 4,  // nothing to see at all
    Hollow = 8,     // the middle is clear
    Rimless = 16,   // the outermost pixels are clear
    Tinted = 32,    // takes any colour: mostly white, and never coloured itself
};

struct Picture {
    std::string name;
    unsigned traits;
    double ratio = 1;   // width : height
    double corner = 0;  // the part of each side that holds a box's corners; what lies between is stretched
};

const Picture pictures[] = {
    // Icons of buttons
    {"sensorsIcon", Margin},
    {"gearIcon", Margin},
    {"altimeterIcon", Margin},
    {"weatherIcon", Margin},
    {"downloadChartIcon", Margin},
    {"syncIcon", Margin},
    {"logbook", Margin},
    {"helpIcon", Margin},
    {"eyeIcon", Margin},
    {"eyeIconCrossed", Margin},
    {"procArrowUp", Margin},
    {"procArrowDown", Margin},
    {"roll_left", Margin},
    {"roll_right", Margin},
    {"pitch_up", Margin},
    {"pitch_down", Margin},
    {"yaw_left", Margin},
    {"yaw_right", Margin},
    {"direct", Margin, 1.5},
    {"direct2", Margin},
    {"proc", Margin, 1.5},
    {"proc2", Margin},
    {"menu", Margin},
    {"bin", Margin},
    {"rename", Margin},
    {"tick", Margin},
    {"waiting", Margin},
    // Icons of lists
    {"ascending", Margin},
    {"descending", Margin},
    {"mkdir", Margin},
    {"file", Margin},
    {"folder", Margin},
    {"gear", Margin},
    {"tabletIcon", Margin},
    {"gnssIcon", Margin},
    {"nodrixIcon", Margin},
    {"posSimIcon", Margin},
    {"talosIcon", Margin},
    {"gdl90Icon", Margin},
    {"levilIcon", Margin},
    {"combinationIcon", Margin},
    {"pilotAwareIcon", Margin},
    {"flyboxIcon", Margin},
    {"gamepadIcon", Margin},
    // Keys
    {"change", Margin, 1.5},
    {"shift", Margin},
    {"arrow_left", Margin},
    {"arrow_right", Margin},
    {"enter", Margin},
    {"backspace", Margin, 1.25},
    {"alpha_dot", Invisible},
    // Boxes
    {"button_normal_bright", Tinted, 1, 0.164},
    {"button_normal_pressed_bright", Tinted, 1, 0.164},
    {"sunkenPaneBg", Tinted, 1, 0.2},
    {"sunkenPaneFlat", Tinted, 1, 0.33},
    {"sunkenPaneBgAlpha", Hollow, 1, 0.2},
    {"sunkenPaneBgAlphaLight", Hollow, 1, 0.2},
    {"guiRectangle", Tinted, 1, 0.4},
    {"windowBg", Tinted, 1, 0.4},
    {"windowBgBright", Tinted, 1, 0.4},
    {"windowShadow", Rimless, 1, 0.4},
    {"pfdRect", Tinted, 1, 0.3},
    {"pfdLabel", Tinted, 1, 0.3},
    {"pfdLabel2", Tinted, 1, 0.3},
    {"labelBg", Tinted, 1, 0.3},
    {"label3DBg", Tinted, 1, 0.1},
    {"label", Tinted, 1, 0.15},
    {"drawing", 0, 1, 0.22},
    {"onesegment", Tinted, 1, 0.4},
    // Fills
    {"button", Opaque | Tinted},
    {"button_pressed", Opaque | Tinted},
    {"alpha_back", Opaque},
    {"white", Opaque | Tinted},
};

struct Drop {
    void operator()(irr::IReferenceCounted* object) const { object->drop(); }
};
using Image = std::unique_ptr<irr::video::IImage, Drop>;

struct Pixels {
    const irr::video::IImage& image;
    const int width = int(image.getDimension().Width);
    const int height = int(image.getDimension().Height);

    irr::video::SColor at(int x, int y) const { return image.getPixel(irr::u32(x), irr::u32(y)); }

    int count(const std::function<bool(int x, int y)>& matches) const {
        int found = 0;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) found += matches(x, y);
        return found;
    }
    int countVisibleOutside(int rim) const {
        return count([&](int x, int y) {
            const bool outside = x < rim || y < rim || x >= width - rim || y >= height - rim;
            return outside && at(x, y).getAlpha() != 0;
        });
    }
};

bool isColoured(irr::video::SColor colour) {
    const auto [least, most] = std::minmax({colour.getRed(), colour.getGreen(), colour.getBlue()});
    return most - least > 0x20;
}

void expectTakesAnyTint(const Pixels& pixels) {
    const auto solid = [&](int x, int y) { return pixels.at(x, y).getAlpha() == 255; };
    const int all = pixels.count(solid);
    const int light =
        pixels.count([&](int x, int y) { return solid(x, y) && pixels.at(x, y).getRed() >= 0xC0; });
    EXPECT_GT(light, all / 2);
    EXPECT_EQ(pixels.count([&](int x, int y) { return solid(x, y) && isColoured(pixels.at(x, y)); }), 0);
}

void expectStretches(const Pixels& pixels, double corner) {
    const int left = int(corner * pixels.width);
    const int top = int(corner * pixels.height);
    const auto differ = [](irr::video::SColor a, irr::video::SColor b) {
        return a != b && a.getAlpha() + b.getAlpha() != 0;
    };
    const auto changesAcross = [&](int x, int y) {
        return x >= left && x < pixels.width - left &&
               differ(pixels.at(x, y), pixels.at(pixels.width / 2, y));
    };
    const auto changesDown = [&](int x, int y) {
        return y >= top && y < pixels.height - top &&
               differ(pixels.at(x, y), pixels.at(x, pixels.height / 2));
    };
    EXPECT_EQ(pixels.count(changesAcross), 0);
    EXPECT_EQ(pixels.count(changesDown), 0);
}

class Pictures : public testing::Test {
protected:
    Image load(const std::string& name) {
        return Image(
            device->getVideoDriver()->createImageFromFile((AURILON_HOME "/media/" + name + ".png").c_str()));
    }

private:
    const std::unique_ptr<irr::IrrlichtDevice, Drop> device{irr::createDevice(irr::video::EDT_NULL)};
};

TEST_F(Pictures, LookAsTheirUsersNeed) {
    for (const Picture& picture : pictures) {
        SCOPED_TRACE(picture.name);
        const Image image = load(picture.name);
        ASSERT_TRUE(image);
        const Pixels pixels{*image};
        EXPECT_NEAR(double(pixels.width) / pixels.height, picture.ratio, 0.01);

        const auto has = [&](Trait trait) { return (picture.traits & trait) != 0; };
        const auto visible = [&](int x, int y) { return pixels.at(x, y).getAlpha() != 0; };
        const auto translucent = [&](int x, int y) { return pixels.at(x, y).getAlpha() != 255; };
        EXPECT_EQ(pixels.count(visible) == 0, has(Invisible));
        EXPECT_EQ(pixels.count(translucent) == 0, has(Opaque));
        EXPECT_TRUE(!has(Hollow) || !visible(pixels.width / 2, pixels.height / 2));
        EXPECT_TRUE(!has(Margin) || pixels.countVisibleOutside(pixels.height / 32) == 0);
        EXPECT_TRUE(!has(Rimless) || pixels.countVisibleOutside(1) == 0);
        if (has(Tinted)) expectTakesAnyTint(pixels);
        if (picture.corner > 0) expectStretches(pixels, picture.corner);
    }
}

/// Smaller versions of a texture mix in the colour of clear pixels, so it has to match what is beside them.
TEST_F(Pictures, HaveNoDarkRim) {
    const Image image = load("guiRectangle");
    ASSERT_TRUE(image);
    EXPECT_EQ(image->getPixel(0, 0), irr::video::SColor(0, 255, 255, 255));
}

TEST_F(Pictures, AreAllListedHere) {
    for (const auto& entry : std::filesystem::directory_iterator(AURILON_SOURCE "/media/art")) {
        if (entry.path().extension() != ".svg") continue;
        const auto isIt = [&](const Picture& picture) { return picture.name == entry.path().stem(); };
        EXPECT_TRUE(std::any_of(std::begin(pictures), std::end(pictures), isIt)) << entry.path();
    }
}

}  // namespace
