/*
 * Draws lines, bordered boxes, arcs and a loading bar and reads the lit pixels back, or fills a
 * mesh buffer and looks at its vertices. The alias gives the shared fixture a suite name of its
 * own. Pixels stay in the window between draws, so clear() goes before a further draw in the same
 * test.
 */
#include <cmath>

#include "graphics/Canvas.h"

using namespace irr;
using video::SColor;

using DrawingShapes = Canvas;

static const SColor shapeWhite(0xFFFFFFFF);

TEST_F(DrawingShapes, LinesRunFromPointToPoint) {
    const struct {
        core::vector2di from, to;
        // The share of the width on one side of the line: 0.5 puts 2 of the 4 pixels on either
        // side, 0 puts all 4 below a line running right.
        float centerV;
        Lit expected;
    } cases[] = {
        {{100, 100}, {110, 100}, 0.5f, filled(100, 98, 110, 102)},
        {{100, 100}, {100, 110}, 0.5f, filled(98, 100, 102, 110)},
        {{100, 100}, {90, 100}, 0.5f, filled(90, 98, 100, 102)},
        {{100, 100}, {100, 90}, 0.5f, filled(98, 90, 102, 100)},
        {{100, 100}, {110, 100}, 0, filled(100, 100, 110, 104)},
        {{100, 100}, {100, 100}, 0.5f, {}},
    };
    for (const auto& c : cases) {
        clear();
        drawer.drawLine(nullptr, c.from, c.to, 4, c.centerV);
        EXPECT_EQ(lit(), c.expected) << "to " << c.to.X << ", " << c.to.Y;
    }
    // The line drops by one pixel over 1000, so near its end it covers about y 99 to 103. Drawn
    // level it would light row 98 and miss row 102.
    clear();
    drawer.drawLine(nullptr, {100, 100}, {1100, 101}, 4, 0.5f);
    EXPECT_TRUE(window.pixel(1099, 102).getRed() && !window.pixel(1099, 98).getRed()) << "nearly level";
}

TEST_F(DrawingShapes, BoxesKeepTheirCorners) {
    scene::SMeshBuffer buffer;
    Drawer2D::fillRectWithCornerMeshBuffer(buffer, {10, 10, 110, 40}, 0.25f, 8, nullptr, shapeWhite);
    // A grid of 4 by 4 vertices has 9 fields of 6 indices. The border of 8 lies outside the given
    // rectangle: 10 - 8 = 2 and 110 + 8 = 118.
    ASSERT_EQ(buffer.getVertexCount(), 16u);
    ASSERT_EQ(buffer.getIndexCount(), 54u);
    EXPECT_EQ(buffer.Vertices[0].Pos, core::vector3df(2, 2, 1));
    EXPECT_EQ(buffer.Vertices[0].TCoords, core::vector2df(0, 0));
    EXPECT_EQ(buffer.Vertices[15].Pos, core::vector3df(118, 48, 1));
    EXPECT_EQ(buffer.Vertices[15].TCoords, core::vector2df(1, 1));

    // Red corners, green in between
    video::ITexture* frame = texture("frame", {4, 4},
                                     {0xFFFF0000, 0xFF00FF00, 0xFF00FF00, 0xFFFF0000,  //
                                      0xFF00FF00, 0xFF00FF00, 0xFF00FF00, 0xFF00FF00,  //
                                      0xFF00FF00, 0xFF00FF00, 0xFF00FF00, 0xFF00FF00,  //
                                      0xFFFF0000, 0xFF00FF00, 0xFF00FF00, 0xFFFF0000});
    // Unfiltered texels keep hard edges, and a corner of 0.25 is exactly one texel of this frame.
    drawer.setFiltering(false, false, 0);
    drawer.drawRectWithCorner({10, 10, 110, 40}, 0.25f, 8, frame, shapeWhite);
    EXPECT_EQ(lit(), filled(2, 2, 118, 48));
    const SColor red(0xFFFF0000), green(0xFF00FF00);
    for (const int x : {2, 9, 110, 117})
        for (const int y : {2, 9, 40, 47}) EXPECT_EQ(window.pixel(x, y), red) << x << ", " << y;
    for (const auto& [x, y] : {std::pair(10, 2), {109, 9}, {2, 10}, {9, 39}, {60, 25}})
        EXPECT_EQ(window.pixel(x, y), green) << x << ", " << y;

    clear();
    const core::recti clip(50, 0, 100, 100);
    drawer.drawRectWithCorner({10, 10, 110, 40}, 0.25f, 8, frame, shapeWhite, &clip);
    EXPECT_EQ(lit(), filled(50, 2, 100, 48));
}

TEST_F(DrawingShapes, ArcsRunClockwiseFromTheLeft) {
    // Angle 0 is left of the centre, and since Y grows downwards, 90 is above it.
    const auto isLit = [&](float degrees, float radius) {
        const float angle = degrees * core::DEGTORAD;
        return window
                   .pixel(static_cast<int>(300 - radius * std::cos(angle)),
                          static_cast<int>(300 - radius * std::sin(angle)))
                   .getRed() > 250;
    };
    drawer.drawArc(nullptr, {300, 300}, 100, 350, 100, 5, 20, 0.1f);
    for (const float degrees : {352.0f, 0.0f, 45.0f, 98.0f}) EXPECT_TRUE(isLit(degrees, 90)) << degrees;
    for (const float degrees : {348.0f, 180.0f, 270.0f, 102.0f}) EXPECT_FALSE(isLit(degrees, 90)) << degrees;
    EXPECT_FALSE(isLit(45, 102)) << "outside the radius";
    EXPECT_FALSE(isLit(45, 78)) << "inside the width";
}

TEST_F(DrawingShapes, ArcsHavePointsAtMostOneStepApart) {
    const auto pointsOf = [&](float start, float end, float step) {
        scene::SMeshBuffer buffer;
        drawer.fillArcMeshBuffer(buffer, nullptr, {0, 0}, 100, start, end, step, shapeWhite, 4, 0, 0.5f, true,
                                 0);
        return buffer.getVertexCount() / 2;
    };
    // Both ends count: 20 degrees need at least 5 points at a step of 5, and a step of 50 still
    // leaves the 2 ends.
    EXPECT_EQ(pointsOf(350, 10, 5), 6u);
    EXPECT_EQ(pointsOf(-10, 10, 50), 2u);
    EXPECT_EQ(pointsOf(10, 370, 5), 0u);  // folded, both ends are the same
    // A step of zero or less never gets to the end, and 1e-9 would ask for 90 billion points.
    for (const float step : {0.0f, -5.0f, 1e-9f}) EXPECT_EQ(pointsOf(0, 90, step), 0u) << step;
}

TEST_F(DrawingShapes, TheLoadingBarGrowsWithTheProgress) {
    drawLoadingBar(window.device, shapeWhite, {100, 100, 200, 120}, 0.5f);
    // With 4 pixels left free on either side the bar has 104 to 196 to fill. Half of those 92 is
    // 46, so column 149 is the last one lit.
    EXPECT_EQ(window.pixel(103, 110).getRed(), 0);
    EXPECT_EQ(window.pixel(104, 104).getRed(), 255);
    EXPECT_EQ(window.pixel(149, 115).getRed(), 255);
    EXPECT_EQ(window.pixel(150, 110).getRed(), 0);
    EXPECT_EQ(window.pixel(149, 116).getRed(), 0);
    EXPECT_EQ(window.pixel(150, 100).getRed(), 255) << "the frame";
    EXPECT_EQ(lit().left, 100);
}
