/*
 * Draws outlines and filled areas with Drawer2D and checks the pixels they cover, their soft edges
 * and the way textures lie on them. Outlines have a width and a share of it on one side of the
 * line; filled areas take a rectangle that their texture is laid out in. Sizes are chosen so that
 * the expected pixels can be worked out by hand.
 */
#include "graphics/Canvas.h"

using namespace irr;
using video::SColor;

using DrawingPolygons = Canvas;

static const SColor polygonWhite(0xFFFFFFFF);

static Drawer2D::Points points(std::initializer_list<core::vector2df> list) {
    Drawer2D::Points result;
    for (const core::vector2df& point : list) result.push_back(point);
    return result;
}

TEST_F(DrawingPolygons, OutlinesCoverTheirWidth) {
    const auto line = points({{100, 100}, {200, 100}});
    // Half of the 4 pixels lie on either side of y = 100, so rows 98 to 101 are lit.
    drawer.drawPolygon(line, polygonWhite, 4, 0.1f, nullptr, false, 0.5f, true);
    EXPECT_EQ(lit(), filled(100, 98, 200, 102));
    clear();
    drawer.drawPolygon(line, polygonWhite, 4, 0.1f, nullptr, false, 1, true);
    EXPECT_EQ(lit(), filled(100, 96, 200, 100)) << "all of it on the left";
    clear();
    // Points only 0.03 pixels apart make no line.
    drawer.drawPolygon(points({{100, 100}, {100.03f, 100}}), polygonWhite, 4, 0.1f, nullptr, false, 0.5f,
                       true);
    EXPECT_EQ(lit(), Lit{});
}

TEST_F(DrawingPolygons, RingsMeetWithSquareCorners) {
    for (const bool sharedVertices : {true, false}) {
        clear();
        drawer.drawPolygon(points({{100, 100}, {200, 100}, {200, 150}, {100, 150}}), polygonWhite, 10, 0.1f,
                           nullptr, true, 0.5f, sharedVertices);
        // The outer rectangle has 110 × 60 pixels and the hole 90 × 40, which leaves 3000. A notch
        // at a corner would lower the count.
        EXPECT_EQ(lit(), (Lit{95, 95, 205, 155, 110 * 60 - 90 * 40}));
    }
}

TEST_F(DrawingPolygons, EdgesFadeOverTheGivenPartOfTheWidth) {
    // A quarter of the width of 40 makes 10 pixels of fading at each edge; the line covers y from
    // 80 to 120.
    drawer.setDefaultPolygonAAValue(0.25f);
    drawer.drawPolygon(points({{100, 100}, {200, 100}}), polygonWhite, 40, 0.1f, nullptr, false, 0.5f, true);
    // smoothstep() of 0.5, 5.5 and 9.5 pixels in 10
    EXPECT_NEAR(window.pixel(150, 80).getRed(), 2, 1);
    // The middle of this row is 5.5 pixels inside the edge, and smoothstep(0.55) is about 0.575,
    // or 147 of 255. Row 114 is its mirror image.
    EXPECT_NEAR(window.pixel(150, 85).getRed(), 147, 2);
    EXPECT_NEAR(window.pixel(150, 89).getRed(), 253, 1);
    EXPECT_EQ(window.pixel(150, 100).getRed(), 255);
    EXPECT_NEAR(window.pixel(150, 114).getRed(), 147, 2);
}

TEST_F(DrawingPolygons, TexturesRunAlongAndAcrossOutlines) {
    video::ITexture* picture = texture("band", {2, 2}, {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0xFF888888});
    drawer.setFiltering(false, false, 0);
    // At 0.02 repeats per pixel the picture is 50 pixels long: red for 25, then green for 25. Its
    // first row lies above the line, the second below.
    drawer.drawPolygon(points({{100, 100}, {200, 100}}), polygonWhite, 20, 0.02f, picture, false, 0.5f, true);
    EXPECT_EQ(window.pixel(110, 95), SColor(0xFFFF0000));
    EXPECT_EQ(window.pixel(130, 95), SColor(0xFF00FF00));
    EXPECT_EQ(window.pixel(160, 95), SColor(0xFFFF0000)) << "repeats after 50 pixels";
    EXPECT_EQ(window.pixel(110, 105), SColor(0xFF0000FF));
}

TEST_F(DrawingPolygons, FillsAreasOfEveryKind) {
    const struct {
        const char* what;
        Drawer2D::Points outline;
        // The concave outline lacks a quarter of the square: 1600 - 400. Direction, a repeated
        // first point and doubled points must not change the area, and fewer than three points
        // have none.
        int pixels;
    } cases[] = {
        {"square", points({{10, 10}, {50, 10}, {50, 50}, {10, 50}}), 1600},
        {"the other way round", points({{10, 50}, {50, 50}, {50, 10}, {10, 10}}), 1600},
        {"concave", points({{10, 10}, {50, 10}, {50, 30}, {30, 30}, {30, 50}, {10, 50}}), 1200},
        {"closed", points({{10, 10}, {50, 10}, {50, 50}, {10, 50}, {10, 10}}), 1600},
        {"doubled points", points({{10, 10}, {50, 10}, {50, 10}, {50, 50}, {10, 50}, {10, 50}}), 1600},
        {"line", points({{10, 10}, {50, 10}}), 0},
        {"point", points({{10, 10}}), 0},
        {"nothing", points({}), 0},
    };
    for (const auto& c : cases) {
        clear();
        drawer.drawFilledPolygon(c.outline, polygonWhite, {10, 10}, {50, 50}, nullptr, 1);
        EXPECT_EQ(lit().pixels, c.pixels) << c.what;
    }
}

TEST_F(DrawingPolygons, AreasCarryTheirTextureFromCornerToCorner) {
    video::ITexture* picture = texture("area", {2, 1}, {0xFFFF0000, 0xFF00FF00});
    drawer.setFiltering(false, false, 0);
    // Two repeats over 80 pixels make stripes of 20. The area reaches to 90, beyond the rectangle
    // of the texture, and the pattern goes on there: x = 85 is red again.
    drawer.drawFilledPolygon(points({{0, 0}, {90, 0}, {90, 90}, {0, 90}}), polygonWhite, {0, 0}, {80, 80},
                             picture, 2);
    for (const int x : {10, 50, 85}) EXPECT_EQ(window.pixel(x, 45), SColor(0xFFFF0000)) << x;
    for (const int x : {30, 70}) EXPECT_EQ(window.pixel(x, 45), SColor(0xFF00FF00)) << x;
}
