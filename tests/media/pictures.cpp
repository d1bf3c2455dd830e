// Every picture of the installation: it decodes, has its shape, and is clear and white where it must be.

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <functional>
#include <string>

#include "foundation/Counted.h"

namespace {

// Flags to be combined with |, so each needs a bit of its own. Opaque and Invisible are checked in
// both directions: a picture without Opaque must have a pixel that isn't fully opaque, and one
// without Invisible must have a pixel that shows. The other flags only add a check where they are
// set.
enum Trait : unsigned {
    Margin = 1,     // a clear rim of 1/32 of the height, so that smaller versions don't touch the edge
    Opaque = 2,     // no pixel lets the ground through
    Invisible = 4,  // nothing to see at all
    Hollow = 8,     // the middle is clear
    Rimless = 16,   // the outermost pixels are clear
    Tinted = 32,    // takes any colour: mostly white, and never coloured itself
    Disc = 64,      // fills the circle between the edges and nothing else
    Centred = 128,  // as much to the left of the middle as to the right
};

// One row of the table below. The defaults make a short entry such as {"gearIcon", Margin} a
// square picture that isn't checked for stretching. An entry with corners has to spell out the
// ratio too, as the values are given by position.
struct Picture {
    // Without the extension when the file is a .png; a name that ends in .jpg is used as it
    // stands.
    std::string name;
    unsigned traits;
    double ratio = 1;   // width : height
    // Zero skips the check for stretching. Other values must stay below 0.5, or no pixels are left
    // between the corners to compare.
    double corner = 0;  // the part of each side that holds a box's corners; what lies between is stretched
};

// Even an entry without traits demands something: the picture must load, have the given ratio,
// show at least one pixel and have at least one that isn't fully opaque. Each .svg file in the art
// folder needs an entry here, while an entry needs no drawing of that kind. The order of the
// entries has no effect on the results.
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
    {"runArrow", Margin | Centred},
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
    // Dials
    {"gauge_back_alpha", Hollow},
    {"gauge_back_back", Hollow | Tinted},
    {"gauge_doubtful", Rimless | Hollow | Centred},
    {"gauge_old", Margin},
    {"gauge_none", Margin | Centred},
    {"horizon", Opaque},
    {"horizonbg_back", Disc},
    {"horizon_back", Hollow},
    {"horizon_top", Margin},
    {"alt_bg", Disc},
    {"vsi_bg", Disc},
    {"vsi_bg_m", Disc},
    {"acc", Disc},
    {"turn_bg", Disc},
    {"comp_bg", Disc},
    {"alt_100", Centred},
    {"alt_1000", Centred},
    {"alt_10000", Centred},
    {"turn_ball", Centred},
    {"turn_plane", Centred},
    {"comp_plane", Centred},
    {"comp_bug", Centred | Tinted},
    // Other instruments
    {"slip_bg", Centred},
    {"slip_top", Margin | Centred},
    {"slip_bot", Margin | Centred | Tinted},
    {"lamp_bg", Margin | Tinted},
    {"lamp", Margin},
    {"lamp_alt", Margin | Tinted},
    {"lamp_course", Margin | Tinted},
    {"lamp_speed", Margin | Tinted},
    {"battery2Color", Rimless | Tinted, 256.0 / 119},
    {"battery2Shadow", Rimless, 256.0 / 119},
    {"battery2Light", Rimless, 256.0 / 119},
    {"battery2Unknown", Rimless, 256.0 / 119},
    {"battery2Charging", Rimless, 256.0 / 119},
    // The map
    {"plane", Margin | Centred | Tinted},
    {"traffic", Margin | Centred},
    {"nose", 0, 8},
    {"nose_segment", Centred, 0.4},
    {"nose_segment_big", Centred, 0.25},
    {"cross", Margin | Hollow | Centred},
    {"crossGreen", Margin | Hollow | Centred},
    {"onedir", Margin | Tinted, 154.0 / 128},
    {"course", 0, 4},
    {"entry", 0, 4},
    {"proceeding", 0, 4},
    {"line", Tinted, 4},
    {"compass_bg", Margin},
    {"compass_needle", Margin},
    {"compass_needle2", Margin},
    {"lockbutton_closed", Margin},
    {"lockbutton_open", Margin},
    {"garbage", Margin | Tinted},
    {"procnob", Margin | Centred | Tinted},
    {"drag", Margin | Hollow | Centred | Tinted},
    {"zoomwidget", Rimless | Tinted, 1.0 / 8},
    {"zoomwidgetpressed", Rimless | Tinted, 1.0 / 8},
    {"osmLand", Opaque},
    {"osmWater", Opaque},
    {"osmIce", Opaque},

    // Chart elements
    {"hardSurface", Margin | Centred},
    {"softSurface", Margin | Centred},
    {"hardSurfaceTowered", Margin | Centred},
    {"softSurfaceTowered", Margin | Centred},
    {"heliportLabel", Margin | Centred},
    {"gliderLabel", Margin | Centred},
    {"seaLabel", Margin | Centred},
    {"closedLabel", Margin | Centred},
    {"georef", Margin | Centred},
    {"icaoVfr", Margin | Centred},
    {"icaoIfr", Margin | Centred},
    {"icaoSolid", Margin | Centred},
    {"icaoSoft", Margin | Centred},
    {"icaoSoft2", Margin | Centred},
    {"icaoGlider", Margin | Centred},
    {"icaoClosed", Margin | Centred},
    {"icaoHeli", Margin | Centred},
    {"icaoWater", Margin | Centred},
    {"icaoPOI", Margin | Centred},
    {"waypoint", Margin | Centred},
    {"reppoint", Margin | Centred},
    {"icaoRP", Margin | Centred},
    {"ndb", Margin | Centred},
    {"icaoNDB", Margin | Centred},
    {"privateLabel", Margin},
    {"icaoLight", Margin | Hollow},
    {"selected", Margin | Hollow | Centred},
    {"icaoMilitary", Margin | Hollow | Centred},
    {"poi", Margin | Centred | Tinted},
    {"peak", Margin | Centred | Tinted},
    {"vor", Margin | Centred | Tinted, 74.0 / 64},
    {"vordme", Margin | Centred | Tinted, 74.0 / 64},
    {"vortac", Margin | Centred | Tinted, 74.0 / 64},
    {"tacan", Margin | Centred | Tinted, 74.0 / 64},
    {"flag", Margin, 71.0 / 64},
    {"high_obstruction_white_border", Centred | Tinted},
    {"low_obstruction_white_border", Centred | Tinted},
    {"patternArrow", Tinted},
    {"helipad", Opaque},
    {"runway00", Opaque},
    {"runway01", Opaque},
    {"runway35", Opaque},
    {"rail", Opaque | Tinted, 4},
    {"airspaceLine", Tinted, 4},
    {"airspaceLineDashed", Tinted, 4},
    {"noShadeDashed", Tinted, 4},
    {"dashed", Tinted, 4},
    {"dashedStrong", Tinted, 4},
    {"airway", Tinted, 4},
    {"airspace_glow", 0, 4},
    {"glow", 0, 4},
    {"icao_CD", Tinted, 180.0 / 64},
    {"icaoRA", Tinted, 90.0 / 64},
    {"icaoTMZ", Tinted, 294.0 / 64},
    {"finalLine", Tinted, 5},
    // The weather box
    {"sun", Margin},
    {"moon", Margin},
    {"fog", Margin},
    {"light_rain", Margin | Tinted},
    {"heavy_rain", Margin | Tinted},
    {"snow", Margin | Tinted},
    {"lightning", Margin},
    {"few", Margin},
    {"scattered", Margin},
    {"broken", Margin},
    {"overcast", Margin},
    {"wind0", Rimless},
    {"wind5", Rimless},
    {"wind10", Rimless},
    {"wind15", Rimless},
    {"wind20", Rimless},
    {"wind25", Rimless},
    {"wind30", Rimless},
    {"wind35", Rimless},
    {"wind40", Rimless},
    {"wind50", Rimless},
    {"windAny", Rimless},
    // Previews
    {"attitude_preview", 0},
    {"alt_preview", 0},
    {"vsi_preview", 0},
    {"comp_preview", 0},
    {"acc_preview", 0},
    {"turn_preview", 0},
    {"speed_preview", 0},
    {"slip_preview", 0, 430.0 / 118},
    {"map_preview", Opaque},
    {"map3d_preview", Opaque},
    {"detailsPreview", Opaque},
    {"checkPreview", Opaque},
    {"glider_preview", Opaque},
    {"sidePanel", Opaque, 2},
    // Backgrounds
    {"loading", Rimless, 2},
    {"cockpit", Opaque, 4.0 / 3},
    // The 3D view and the side view
    {"terrainGradient", Opaque, 32},
    {"detailmap3.jpg", Opaque},
    {"sky_top", Opaque},
    {"sky_bottom", Opaque},
    {"sky_front", Opaque},
    {"roundline", Tinted, 0.25},
    {"whiteAA", Tinted, 4},
    {"pfdSpeedBar", Opaque | Tinted},
    {"pfd_ptr", Tinted},
    {"pfdBankBg", Rimless | Centred, 2},
    {"pfdBankArrow", Rimless | Centred, 1.0 / 8},
    {"pfdBankArrow2", Rimless | Centred, 1.0 / 8},
    {"aoa0", Rimless, 3.0 / 7},
    {"aoa1", Rimless, 3.0 / 7},
    {"aoa2", Rimless, 3.0 / 7},
    {"aoa3", Rimless, 3.0 / 7},
    {"aoa4", Rimless, 3.0 / 7},
    {"aoa5", Rimless, 3.0 / 7},
    {"aoa6", Rimless, 3.0 / 7},
    {"aoaPointer", 0, 128.0 / 48},
    {"fpshorizon", Margin | Hollow | Centred},
    {"traffic3d", Margin | Hollow | Centred},
    {"plane_side", 0, 2},
};

using Image = Counted<irr::video::IImage>;

// A view of an image that belongs to someone else, so the image must outlive it. The reference has
// to stay the first member, because the initialisers of width and height read from it.
struct Pixels {
    const irr::video::IImage& image;
    const int width = int(image.getDimension().Width);
    const int height = int(image.getDimension().Height);

    // Callers keep both coordinates inside the picture; a negative one would turn into a huge
    // unsigned number.
    irr::video::SColor at(int x, int y) const { return image.getPixel(irr::u32(x), irr::u32(y)); }

    // Runs the test on each pixel, row by row, and adds up the results, as true counts as 1. The
    // checks below compare such a count with an expected number, so a bad picture gives one
    // failure with the number of wrong pixels instead of one failure per pixel.
    int count(const std::function<bool(int x, int y)>& matches) const {
        int found = 0;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) found += matches(x, y);
        return found;
    }
    // Counts the pixels in a frame of the given thickness that aren't fully clear. With a rim of 4
    // in a picture 128 wide, columns 0 to 3 and 124 to 127 belong to the frame. A rim of 0 has no
    // pixels, so the count is then 0 whatever the picture holds.
    int countVisibleOutside(int rim) const {
        return count([&](int x, int y) {
            const bool outside = x < rim || y < rim || x >= width - rim || y >= height - rim;
            return outside && at(x, y).getAlpha() != 0;
        });
    }
};

// Greys have three equal channels, so the gap between the strongest and the weakest tells how
// coloured a pixel is. A gap of up to 32 still passes as grey: (200, 180, 170) has 30 and passes,
// (200, 180, 160) has 40 and counts as coloured. The subtraction can't wrap, as the larger value
// comes first.
bool isColoured(irr::video::SColor colour) {
    const auto [least, most] = std::minmax({colour.getRed(), colour.getGreen(), colour.getBlue()});
    return most - least > 0x20;
}

// Looks only at pixels that are nearly or fully opaque, with an alpha of at least 224, so soft
// edges and faint shadows don't matter. More than half of them must be light and none may be
// coloured. A picture without a single solid pixel fails, since 0 isn't greater than 0.
void expectTakesAnyTint(const Pixels& pixels) {
    const auto solid = [&](int x, int y) { return pixels.at(x, y).getAlpha() >= 0xE0; };
    const int all = pixels.count(solid);
    // Red alone is enough to tell a light pixel: the check for colour below allows a gap of 32 at
    // most, so with red at 192 or more, green and blue are at least 160.
    const int light =
        pixels.count([&](int x, int y) { return solid(x, y) && pixels.at(x, y).getRed() >= 0xC0; });
    EXPECT_GT(light, all / 2);
    EXPECT_EQ(pixels.count([&](int x, int y) { return solid(x, y) && isColoured(pixels.at(x, y)); }), 0);
}

// Checks that a box can be stretched between its corners without a visible change. Between the
// left and right corners each row must have one colour throughout, and between the top and bottom
// corners each column must. With a corner of 0.2 and a width of 64, left is int(12.8) = 12, so
// columns 12 to 51 are compared. The rows of the top and bottom edges take part in the first
// check, and the columns of the side edges in the second.
void expectStretches(const Pixels& pixels, double corner) {
    const int left = int(corner * pixels.width);
    const int top = int(corner * pixels.height);
    // Two fully clear pixels count as equal whatever colour they carry, because neither can be
    // seen.
    const auto differ = [](irr::video::SColor a, irr::video::SColor b) {
        return a != b && a.getAlpha() + b.getAlpha() != 0;
    };
    // Comparing with the middle column is enough: pixels that all match the same one also match
    // each other.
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

// Each pixel is judged by the distance of its centre from the middle of the picture, hence the
// 0.5. Pixels within 1 of the edge are left out, since smoothing makes them partly clear. The rest
// must be opaque inside the circle and must not be opaque outside. At a width of 256 the radius is
// 128: pixel (0, 128) lies about 127.5 away and is skipped, while the corner (0, 0) lies about 180
// away and must not be opaque. The width serves for both axes, so the picture has to be square.
void expectFillsCircle(const Pixels& pixels) {
    const double radius = pixels.width / 2.0;
    const auto differs = [&](int x, int y) {
        const double distance = std::hypot(x + 0.5 - radius, y + 0.5 - radius);
        return std::abs(distance - radius) > 1 && (pixels.at(x, y).getAlpha() == 255) != (distance < radius);
    };
    EXPECT_EQ(pixels.count(differs), 0);
}

// Compares each pixel with its mirror image in the same row: at a width of 64, column 10 pairs
// with column 53. Only a clearly visible pixel opposite a nearly clear one counts, so the wide gap
// between 64 and 192 forgives smoothed edges. Colours aren't compared. As the scan covers the full
// width, each pair is tried from both sides, and the middle column of an odd width is its own twin
// and always passes.
void expectIsCentred(const Pixels& pixels) {
    const auto hasNoTwin = [&](int x, int y) {
        return pixels.at(x, y).getAlpha() > 192 && pixels.at(pixels.width - 1 - x, y).getAlpha() < 64;
    };
    EXPECT_EQ(pixels.count(hasNoTwin), 0);
}

class Pictures : public testing::Test {
protected:
    // The result is empty when the file is missing or can't be decoded, so callers check it before
    // they use the image.
    Image load(const std::string& name) {
        const std::string file = name.ends_with(".jpg") ? name : name + ".png";
        return Image(device->getVideoDriver()->createImageFromFile((AURILON_HOME "/media/" + file).c_str()));
    }

private:
    // The null driver draws nothing but still decodes image files. GoogleTest builds a new fixture
    // for each test, so each has its own device, and the images, being locals of the test bodies,
    // are gone before it.
    const Counted<irr::IrrlichtDevice> device{irr::createDevice(irr::video::EDT_NULL)};
};

// Applies the checks that each table entry asks for. The trace adds the picture's name to every
// failure, which the helpers alone couldn't tell.
TEST_F(Pictures, LookAsTheirUsersNeed) {
    for (const Picture& picture : pictures) {
        SCOPED_TRACE(picture.name);
        const Image image = load(picture.name);
        // A picture that doesn't load ends the whole test here, because the lines below
        // dereference it. The EXPECT checks let the loop go on, so one run can report several bad
        // pictures.
        ASSERT_TRUE(image);
        const Pixels pixels{*image};
        // The tolerance leaves room for sizes that are rounded to whole pixels.
        EXPECT_NEAR(double(pixels.width) / pixels.height, picture.ratio, 0.01);

        const auto has = [&](Trait trait) { return (picture.traits & trait) != 0; };
        const auto visible = [&](int x, int y) { return pixels.at(x, y).getAlpha() != 0; };
        const auto translucent = [&](int x, int y) { return pixels.at(x, y).getAlpha() != 255; };
        // These two lines compare two truths, so they also fail when a picture has the property
        // but lacks the flag.
        EXPECT_EQ(pixels.count(visible) == 0, has(Invisible));
        EXPECT_EQ(pixels.count(translucent) == 0, has(Opaque));
        // From here on the form "not flagged, or fulfilled" checks only flagged pictures. Hollow
        // looks at a single pixel, the one in the middle.
        EXPECT_TRUE(!has(Hollow) || !visible(pixels.width / 2, pixels.height / 2));
        // The rim comes from the height even at the left and right: 4 pixels at a height of 128, 2
        // at 64. Below a height of 32 it is 0 and the check passes by itself.
        EXPECT_TRUE(!has(Margin) || pixels.countVisibleOutside(pixels.height / 32) == 0);
        EXPECT_TRUE(!has(Rimless) || pixels.countVisibleOutside(1) == 0);
        if (has(Tinted)) expectTakesAnyTint(pixels);
        if (has(Disc)) expectFillsCircle(pixels);
        if (has(Centred)) expectIsCentred(pixels);
        if (picture.corner > 0) expectStretches(pixels, picture.corner);
    }
}

/// Smaller versions of a texture mix in the colour of clear pixels, so it has to match what is beside them.
TEST_F(Pictures, HaveNoDarkRim) {
    const Image image = load("guiRectangle");
    ASSERT_TRUE(image);
    // Alpha comes first in SColor, so this is a fully clear white. The corner pixel stands for the
    // clear surroundings of the box.
    EXPECT_EQ(image->getPixel(0, 0), irr::video::SColor(0, 255, 255, 255));
}

// Goes through the drawings in the source tree rather than the installed files, so a new drawing
// without a table entry fails even if nothing else mentions it.
TEST_F(Pictures, AreAllListedHere) {
    for (const auto& entry : std::filesystem::directory_iterator(AURILON_SOURCE "/media/art")) {
        if (entry.path().extension() != ".svg") continue;
        // The stem is the file name without .svg, which is how the table writes names.
        const auto isIt = [&](const Picture& picture) { return picture.name == entry.path().stem(); };
        EXPECT_TRUE(std::any_of(std::begin(pictures), std::end(pictures), isIt)) << entry.path();
    }
}

}  // namespace
