/*
 * Draws with Drawer2D on a black frame and reads the result back: lit() gives the rectangle
 * touched and the number of pixels in it, window.pixel() a single colour. Expecting both the
 * rectangle and the count finds gaps as well as pixels too many. Settings of the drawer last
 * beyond one drawing, so the order of the calls within a test matters. Several tests run with and
 * without the automatic reset of the transforms, which must not change the picture.
 */
#include "graphics/drawing/Drawer2D.h"

#include "graphics/Canvas.h"

using namespace irr;
using video::SColor;

using Drawing = Canvas;

static const SColor white(0xFFFFFFFF), red(0xFFFF0000), green(0xFF00FF00);

TEST_F(Drawing, QuadsCoverExactlyTheirPixels) {
    const struct {
        core::vector2df position;
        core::dimension2df size;
        // In degrees, counter-clockwise: 50 × 10 pixels turned by 90 about their upper left corner
        // at (300, 300) reach up to y = 250 and right to x = 310.
        float angle;
        // The point of the quad that lies at the position, as a part of its size. {1, 1} is the
        // lower right corner, so a quad of 50 × 10 at (300, 300) starts at (250, 290).
        core::vector2df center;
        // Empty for quads that are too thin or have a negative side.
        Lit expected;
    } cases[] = {
        {{100, 100}, {50, 10}, 0, {0, 0}, filled(100, 100, 150, 110)},
        {{300, 300}, {50, 10}, 90, {0, 0}, filled(300, 250, 310, 300)},
        {{300, 300}, {50, 10}, -90, {0, 0}, filled(290, 300, 300, 350)},
        {{300, 300}, {50, 10}, 180, {0.5f, 0.5f}, filled(275, 295, 325, 305)},
        {{300, 300}, {50, 10}, 0, {1, 1}, filled(250, 290, 300, 300)},
        {{0, 0}, {1280, 720}, 0, {0, 0}, filled(0, 0, 1280, 720)},
        {{1279, 719}, {9, 9}, 0, {0, 0}, filled(1279, 719, 1280, 720)},
        {{100, 100}, {0.00005f, 100}, 0, {0, 0}, {}},
        {{100, 100}, {100, -1}, 0, {0, 0}, {}},
    };
    for (const auto& c : cases) {
        clear();
        drawer.draw(nullptr, c.position, c.size, c.angle, c.center);
        EXPECT_EQ(lit(), c.expected) << c.position.X << ", " << c.position.Y << " turned by " << c.angle;
    }
}

TEST_F(Drawing, CornersHaveTheirOwnColoursAndTextureCoordinates) {
    video::ITexture* picture = texture("corners", {2, 1}, {red.color, green.color});
    // Without filtering, the two pixels of the picture stay pure halves of red and green.
    drawer.setFiltering(false, false, 0);
    const auto colours = [&] {
        drawer.draw(picture, core::recti(0, 0, 100, 100));
        return std::vector<SColor>{window.pixel(10, 10), window.pixel(90, 10)};
    };
    EXPECT_THAT(colours(), testing::ElementsAre(red, green));
    drawer.setMirroring(true, false);
    EXPECT_THAT(colours(), testing::ElementsAre(green, red));
    // Mirroring changes the coordinates as they stand, so the second horizontal flip undoes the
    // first. The vertical one cannot be seen in a picture with one row.
    drawer.setMirroring(true, true);
    EXPECT_THAT(colours(), testing::ElementsAre(red, green));
    // The corners go upper left, upper right, lower left, lower right. Ending at 0.5 leaves only
    // the red half.
    drawer.setTextureCoordinates({{{0, 0}, {0.5f, 0}, {0, 1}, {0.5f, 1}}});
    EXPECT_THAT(colours(), testing::ElementsAre(red, red));

    // The same order of corners as for the texture coordinates.
    drawer.setColors({SColor(0xFFFF0000), SColor(0xFF00FF00), SColor(0xFF0000FF), SColor(0xFFFFFFFF)});
    drawer.draw(nullptr, core::recti(0, 0, 100, 100));
    EXPECT_GT(window.pixel(1, 1).getRed(), 245);
    EXPECT_GT(window.pixel(98, 1).getGreen(), 245);
    EXPECT_GT(window.pixel(1, 98).getBlue(), 245);
    EXPECT_GT(window.pixel(98, 98).getAverage(), 245);
}

TEST_F(Drawing, ClippingNeitherMovesNorStretches) {
    video::ITexture* halves = texture("halves", {2, 1}, {red.color, green.color});
    drawer.setFiltering(false, false, 0);
    const core::recti destination(0, 100, 80, 180);  // red up to x = 40, then green
    const struct {
        // In pixels of the window. An empty, reversed or distant rectangle must draw nothing at
        // all.
        core::recti clip;
        Lit expected;
    } cases[] = {
        {{20, 110, 60, 200}, filled(20, 110, 60, 180)},
        {{-50, -50, 50, 150}, filled(0, 100, 50, 150)},
        {{30, 100, 3000, 3000}, filled(30, 100, 80, 180)},
        {{60, 60, 60, 200}, {}},
        {{60, 200, 90, 100}, {}},
        {{-100, 100, -10, 200}, {}},
    };
    for (const bool autoReset : {true, false}) {
        drawer.setAutoResetTransformEnabled(autoReset);
        for (const auto& c : cases) {
            clear();
            drawer.draw(halves, destination, &c.clip);
            EXPECT_EQ(lit(), c.expected) << "clip from " << c.clip.UpperLeftCorner.X;
            if (c.expected.pixels) {
                // The colours must still change at x = 40. If the picture were squeezed into the
                // visible part from 30 to 80, they would change at 55.
                EXPECT_EQ(window.pixel(39, 120), red);
                EXPECT_EQ(window.pixel(40, 120), green);
            }
            clear();
            // The next drawing has no clip and must not inherit the last one.
            drawer.draw(nullptr, core::recti(7, 8, 99, 30));
            EXPECT_EQ(lit(), filled(7, 8, 99, 30)) << "after the clip from " << c.clip.UpperLeftCorner.X;
        }
    }
}

TEST_F(Drawing, ClippedQuadsLeaveTheTextureRepeating) {
    video::ITexture* halves = texture("repeated", {2, 1}, {red.color, green.color});
    drawer.setFiltering(false, false, 0);
    drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    const core::recti nothing(0, 0, 0, 0);
    // Even a clip that leaves nothing to draw must put the texture back to repeating, although
    // clamping was set before.
    drawer.draw(halves, core::recti(0, 0, 10, 10), &nothing);
    drawer.setTextureCoordinates({{{0, 0}, {2, 0}, {0, 1}, {2, 1}}});
    drawer.draw(halves, core::recti(0, 0, 80, 10));
    // Two repeats over 80 pixels are 40 each, so x = 50 is 10 pixels into the second one and red.
    // With clamping it would be green.
    EXPECT_EQ(window.pixel(50, 5), red);
}

TEST_F(Drawing, StaysInTheViewportOfItsPanel) {
    const engine::ViewportScope panel(window.driver, {100, 100, 300, 200});
    // Without a clip, the destination counts from the corner of the panel: x from -10 to 30
    // becomes 90 to 130, of which the panel shows 100 to 130.
    drawer.draw(nullptr, core::recti(-10, 10, 30, 20));
    EXPECT_EQ(lit(), filled(100, 110, 130, 120));

    const core::recti clip(50, 50, 150, 150);  // of the window, as is the destination now
    // What remains is common to the panel, the clip and the destination: 100 to 140 in both
    // directions. The viewport of the panel has to be back afterwards.
    drawer.draw(nullptr, core::recti(0, 0, 140, 140), &clip);
    EXPECT_EQ(window.driver.getViewPort(), core::recti(100, 100, 300, 200));
    EXPECT_EQ(lit(), filled(100, 100, 140, 140));
}

TEST_F(Drawing, BuffersAreMovedScaledTurnedAndClipped) {
    scene::SMeshBuffer buffer;
    set2DMaterialParams(buffer.Material, video::ETC_REPEAT, video::ETC_REPEAT,
                        video::EMT_TRANSPARENT_ALPHA_CHANNEL);
    Drawer2D::fillRectWithCornerMeshBuffer(buffer, {10, 10, 30, 20}, 0.25f, 0, nullptr, white);
    const core::recti clip(0, 0, 110, 720);
    const struct {
        core::vector2df position, scale;
        float angle;
        // The point of the buffer that is put at the position, and about which it is scaled and
        // turned. With {10, 10} at (100, 100) and a scale of 2 and 3, the 20 × 10 pixels cover 100
        // to 140 and 100 to 130.
        core::vector2df origin;
        const core::recti* clip;
        Lit expected;
    } cases[] = {
        {{0, 0}, {1, 1}, 0, {0, 0}, nullptr, filled(10, 10, 30, 20)},
        {{100, 100}, {2, 3}, 0, {10, 10}, nullptr, filled(100, 100, 140, 130)},
        {{100, 100}, {1, 1}, 90, {10, 10}, nullptr, filled(100, 80, 110, 100)},
        {{100, 100}, {1, 1}, 0, {10, 10}, &clip, filled(100, 100, 110, 110)},
        {{110, 100}, {1, 1}, 0, {10, 10}, &clip, {}},
    };
    for (const bool autoReset : {true, false}) {
        drawer.setAutoResetTransformEnabled(autoReset);
        for (const auto& c : cases) {
            clear();
            drawer.draw2DMeshBuffer(buffer, c.position, c.scale, c.angle, c.origin, c.clip);
            EXPECT_EQ(lit(), c.expected);
            clear();
            // Without a position the buffer's own coordinates are pixels. The transform of the
            // moved buffer must not linger, even when the automatic reset is off.
            drawer.draw2DMeshBuffer(buffer);
            EXPECT_EQ(lit(), filled(10, 10, 30, 20)) << "in pixels, after a moved one";
        }
    }
}

TEST_F(Drawing, GivesTheSceneItsTransformsBack) {
    // An identity world transform is taken as the sign that the 2D transforms are gone.
    const auto isReset = [&] { return window.driver.getTransform(video::ETS_WORLD).isIdentity(); };
    const core::recti clip(0, 0, 20, 20);
    drawer.draw(nullptr, core::recti(0, 0, 10, 10));
    EXPECT_TRUE(isReset());

    drawer.setAutoResetTransformEnabled(false);
    drawer.draw(nullptr, core::recti(0, 0, 10, 10));
    EXPECT_FALSE(isReset());
    // A clipped drawing resets the transforms even with the automatic reset off; after a plain one
    // it takes a call of reset2DTransforms().
    drawer.draw(nullptr, core::recti(0, 0, 10, 10), &clip);
    EXPECT_TRUE(isReset());
    drawer.draw(nullptr, core::recti(0, 0, 10, 10));
    drawer.reset2DTransforms();
    EXPECT_TRUE(isReset());
}

TEST_F(Drawing, FadesPicturesThatWereDrawnThemselves) {
    video::ITexture* target = window.driver.addRenderTargetTexture({64, 64}, "target", video::ECF_A8R8G8B8);
    {
        // Drawing goes to the target until the end of this block. Only the upper half becomes red,
        // the rest stays clear.
        const engine::TargetScope scope(window.driver, *target, SColor(0));
        drawer.setColor(red);
        drawer.draw(nullptr, core::recti(0, 0, 64, 32));
    }
    drawer.setColor(SColor(0x80FFFFFF));
    drawer.draw(target, core::recti(100, 100, 164, 164));
    // Red at an alpha of 0x80 over black gives about 0x80. Row 110 is the tenth of the target, in
    // its red half; row 150 is the fiftieth, in the clear one.
    EXPECT_NEAR(window.pixel(130, 110).getRed(), 0x80, 1);
    EXPECT_EQ(window.pixel(130, 150).getRed(), 0) << "upside down";
}

TEST_F(Drawing, MakesItsShadersOnce) {
    // The fixture's drawer has already registered its materials, so a second one has to find and
    // share them.
    const u32 materials = window.driver.getMaterialRendererCount();
    const Drawer2D second(window.device);
    EXPECT_EQ(window.driver.getMaterialRendererCount(), materials);
}
