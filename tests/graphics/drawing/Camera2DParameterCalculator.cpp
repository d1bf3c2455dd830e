/*
 * Checks the camera under which drawing coordinates are pixels, by reading the driver's transforms
 * back and projecting points through them by hand. set2DTransforms() installs them only when it
 * believes they are missing, and reset2DTransforms() returns to those of the scene.
 * spoilTransforms() changes the world transform without the camera's knowledge, so that a test can
 * tell whether an installation took place. The last test needs no window and looks at the screen
 * geometry alone.
 */
#include "graphics/drawing/Camera2DParameterCalculator.h"

#include <gtest/gtest.h>

#include <cmath>

#include "support/TestWindow.h"

using namespace irr;

class Camera2D : public testing::Test {
protected:
    Camera2D() { camera.reset2DTransforms(window.device); }

    /// Where a pixel lands on the screen, -1 to 1 to the right and up.
    core::vector2df project(float x, float y) {
        f32 vertex[4] = {x, y, 1, 1};
        // Multiplied in this order, the world transform acts on the point first and the projection
        // last. The fourth component is what the result has to be divided by, and is kept in depth
        // for the tests.
        core::matrix4 all = window.driver.getTransform(video::ETS_PROJECTION);
        all *= window.driver.getTransform(video::ETS_VIEW);
        all *= window.driver.getTransform(video::ETS_WORLD);
        all.multiplyWith1x4Matrix(vertex);
        depth = vertex[3];
        return {vertex[0] / depth, vertex[1] / depth};
    }

    bool hasPixelTransforms(core::dimension2df size) {
        // Pixels count downwards but the screen's y goes up, so pixel (0, 0) belongs at (-1, 1).
        // At a width of 1280 the tolerance is less than a hundredth of a pixel.
        return project(0, 0).getDistanceFrom({-1, 1}) < 1e-5f &&
               project(size.Width, size.Height).getDistanceFrom({1, -1}) < 1e-5f;
    }

    /// What drawing something else does.
    void spoilTransforms() { window.driver.setTransform(video::ETS_WORLD, core::IdentityMatrix); }

    void set2DTransforms(bool force = false) { camera.set2DTransforms(window.device, nullptr, force); }

    TestWindow window{{1280, 720}};
    Camera2DParameterCalculator camera;
    float depth = 0;
};

TEST_F(Camera2D, CornersOfTheViewportLandInItsCorners) {
    // 1280 × 719 differs by a single row from the size before it, so even a small change of the
    // ratio has to be followed.
    for (const core::dimension2di size : {core::dimension2di(1280, 720), {1280, 719}, {3, 700}}) {
        const engine::ViewportScope viewport(window.driver, {{0, 0}, size});
        set2DTransforms();
        EXPECT_TRUE(hasPixelTransforms(core::dimension2df(size))) << size.Width << " x " << size.Height;
        EXPECT_FLOAT_EQ(depth, 2);
    }
}

TEST_F(Camera2D, InstallsItsTransformsOnlyWhenTheyAreNotThere) {
    set2DTransforms();
    spoilTransforms();
    set2DTransforms();
    // The spoiled transform is still there, which shows that the second call installed nothing.
    EXPECT_FALSE(hasPixelTransforms({1280, 720})) << "installed twice";
    set2DTransforms(true);
    EXPECT_TRUE(hasPixelTransforms({1280, 720})) << "not forced";

    spoilTransforms();
    camera.reset2DTransforms(window.device);
    set2DTransforms();
    EXPECT_TRUE(hasPixelTransforms({1280, 720})) << "not after a reset";
}

TEST_F(Camera2D, NoticesWhatOtherCamerasInstalled) {
    set2DTransforms();
    Camera2DParameterCalculator other;
    {
        const engine::ViewportScope half(window.driver, {0, 0, 640, 360});  // the same ratio
        other.set2DTransforms(window.device, nullptr, false);
        EXPECT_TRUE(hasPixelTransforms({640, 360}));
    }
    // The ratio never changed, so comparing ratios is not enough to notice that the other camera's
    // transforms were made for 640 × 360.
    set2DTransforms();
    EXPECT_TRUE(hasPixelTransforms({1280, 720}));

    const core::matrix4 shape;
    // This time the viewport is the same as well, and only the world transform is foreign.
    other.set2DTransforms(window.device, &shape, true);
    set2DTransforms();
    EXPECT_TRUE(hasPixelTransforms({1280, 720}));
}

TEST_F(Camera2D, ResetGivesBackTheCameraOfTheScene) {
    set2DTransforms();
    camera.reset2DTransforms(window.device);
    EXPECT_TRUE(window.driver.getTransform(video::ETS_WORLD).isIdentity());

    // The new camera becomes the active one of the scene, at (1, 2, 3) and looking at (4, 5, 6),
    // so its matrices cannot be mistaken for identity.
    const scene::ICameraSceneNode& active =
        *window.device.getSceneManager()->addCameraSceneNode(nullptr, {1, 2, 3}, {4, 5, 6});
    set2DTransforms();
    camera.reset2DTransforms(window.device);
    EXPECT_EQ(window.driver.getTransform(video::ETS_VIEW), active.getViewMatrix());
    EXPECT_EQ(window.driver.getTransform(video::ETS_PROJECTION), active.getProjectionMatrix());
    EXPECT_TRUE(window.driver.getTransform(video::ETS_WORLD).isIdentity());
}

TEST_F(Camera2D, ShapesAreScaledAndTurnedAboutTheirOrigin) {
    // Returns in pixels where a point of the shape lands: the shape's (10, 20) is put at (100,
    // 200), with everything around it scaled by 2 and 3 and then turned. The last two lines undo
    // the projection, from -1 to 1 back to 1280 × 720.
    const auto place = [&](float degrees, float x, float y) {
        const core::matrix4 world = createOptimized2DTransform(
            {100, 200}, {2, 3}, degrees * core::DEGTORAD, {10, 20}, camera.getCameraScreenParameters(),
            {1280, 720}, camera.getRecommendedInverseProjectionDistance());
        camera.set2DTransforms(window.device, &world, true);
        const core::vector2df projected = project(x, y);
        return core::vector2df((projected.X + 1) * 640, (1 - projected.Y) * 360);
    };
    const auto expectNear = [](core::vector2df a, core::vector2df b) {
        EXPECT_TRUE(a.getDistanceFrom(b) < 0.01f)
            << a.X << ", " << a.Y << " instead of " << b.X << ", " << b.Y;
    };
    expectNear(place(0, 10, 20), {100, 200});
    // One pixel right and one down become 2 and 3.
    expectNear(place(0, 11, 21), {102, 203});
    expectNear(place(77, 10, 20), {100, 200});
    expectNear(place(90, 11, 20), {100, 198});  // counter-clockwise: what was right is up
    // Down turns to the right and keeps its own scale of 3, so the scaling comes before the turn.
    expectNear(place(90, 10, 21), {103, 200});
}

TEST(Camera2DParameterCalculator, FollowsTheAspectRatioWhenItMattersOnly) {
    Camera2DParameterCalculator camera;
    const float width = camera.getCameraScreenParameters().xSpan.X;
    const auto ratio = [&] {
        const CameraScreenParameters& screen = camera.getCameraScreenParameters();
        // ySpan points down and is negative, hence the sign.
        return screen.xSpan.X / -screen.ySpan.Y;
    };
    // Ratios that are zero, negative, infinite or not a number are refused.
    for (const float none : {0.0f, -1.0f, std::nanf(""), INFINITY})
        EXPECT_FALSE(camera.setAspectRatio(none)) << none;
    // So close to the ratio at the start that nothing is recalculated; the width must stay exactly
    // as it was.
    EXPECT_FALSE(camera.setAspectRatio(1.7778f));
    EXPECT_EQ(camera.getCameraScreenParameters().xSpan.X, width);
    EXPECT_TRUE(camera.setAspectRatio(1.8f));
    EXPECT_NEAR(ratio(), 1.8f, 1e-6f);

    const CameraScreenParameters& screen = camera.getCameraScreenParameters();
    // The height is about 1453.1, which at a ratio of 1.8 gives a width of about 2615.6. The area
    // is centred on the axis at a distance of 1000.
    EXPECT_NEAR(screen.ySpan.Y, -2000 / 1.3763819, 1e-3);
    EXPECT_EQ(screen.upperLeft, core::vector3df(-screen.xSpan.X / 2, -screen.ySpan.Y / 2, 1000));
}
