/*
 * Lets 2D content be drawn through a perspective camera by choosing world matrices that undo the
 * projection. The aspect ratio determines the projection and the screen's corner and spans on the
 * far plane; from these the free functions work out how large a pixel is at a given depth. The
 * size remembered for the driver is shared by all instances, so setting the transforms can be
 * skipped while nothing has changed.
 */
#include "graphics/drawing/Camera2DParameterCalculator.h"

#include <cmath>

using namespace irr;

namespace {

constexpr float FieldOfView = 1.2566371f;  // 72 degrees from top to bottom

}  // namespace

Camera2DParameterCalculator::Camera2DParameterCalculator(float aspectRatio, float nearValue, float farValue,
                                                         float aspectTolerance)
    : aspectRatio_(aspectRatio),
      nearValue_(nearValue),
      farValue_(farValue),
      aspectTolerance_(aspectTolerance) {
    // Called directly, as setAspectRatio() would find no difference from the value just stored.
    recalculate();
}

// Elements 0 and 5 are the scales of x and y before the division by depth, so far / scale is half
// the visible extent there. With far = 1000 and 16:9, half the height is about 726.5 and half the
// width 1291.6.
void Camera2DParameterCalculator::recalculate() {
    projection_.buildProjectionMatrixPerspectiveFovLH(FieldOfView, aspectRatio_, nearValue_, farValue_);
    const float halfWidth = farValue_ / projection_[0];
    const float halfHeight = farValue_ / projection_[5];
    screen_.upperLeft.set(-halfWidth, halfHeight, farValue_);
    screen_.xSpan.set(2 * halfWidth, 0, 0);
    screen_.ySpan.set(0, -2 * halfHeight, 0);
}

bool Camera2DParameterCalculator::setAspectRatio(float aspectRatio) {
    // Written as a negation so that NaN fails, too: a viewport of 0 by 0 gives NaN, and one with
    // only its height 0 gives infinity.
    if (!(aspectRatio > 0) || std::isinf(aspectRatio)) return false;
    const bool differs = std::abs(aspectRatio - aspectRatio_) > aspectTolerance_;
    aspectRatio_ = aspectRatio;
    if (differs) recalculate();
    return differs;
}

void Camera2DParameterCalculator::set2DTransforms(IrrlichtDevice& device, const core::matrix4* world,
                                                  bool force) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    const core::dimension2du size(driver.getViewPort().getSize());
    const bool changed = setAspectRatio(static_cast<float>(size.Width) / static_cast<float>(size.Height));
    // Skipped only if the driver still holds the pixel matrix for this very size; an empty memory
    // equals no size.
    if (!world && !changed && !force && pixelTransforms_ == size) return;

    driver.setTransform(video::ETS_VIEW, core::IdentityMatrix);
    driver.setTransform(video::ETS_PROJECTION, projection_);
    if (world) {
        driver.setTransform(video::ETS_WORLD, *world);
        // The driver's world matrix is no longer the one for pixels, so the next call without a
        // world has to set it again.
        pixelTransforms_.reset();
    } else {
        driver.setTransform(video::ETS_WORLD, create2DInverseProjection(
                                                  screen_, size, getRecommendedInverseProjectionDistance()));
        pixelTransforms_ = size;
    }
}

void Camera2DParameterCalculator::reset2DTransforms(IrrlichtDevice& device) {
    pixelTransforms_.reset();
    video::IVideoDriver& driver = *device.getVideoDriver();
    // Without an active camera the 2D view and projection stay set; only the world matrix is
    // replaced.
    if (const scene::ICameraSceneNode* camera = device.getSceneManager()->getActiveCamera()) {
        driver.setTransform(video::ETS_VIEW, camera->getViewMatrix());
        driver.setTransform(video::ETS_PROJECTION, camera->getProjectionMatrix());
    }
    driver.setTransform(video::ETS_WORLD, core::IdentityMatrix);
}

core::matrix4 create2DInverseProjection(const CameraScreenParameters& parameters,
                                        const core::dimension2du& screenSize, float distance) {
    return createOptimized2DTransform({0, 0}, {1, 1}, 0, {0, 0}, parameters, screenSize, distance);
}

core::matrix4 createOptimized2DTransform(const core::vector2df& position, const core::vector2df& scale,
                                         float angle, const core::vector2df& origin,
                                         const CameraScreenParameters& parameters,
                                         const core::dimension2du& screenSize, float distance) {
    const float c = std::cos(angle), s = std::sin(angle);
    // Chosen so that the scaled and turned origin ends up at position. At 90 degrees the direction
    // (1, 0) becomes (0, -1), which is up on the screen, as y points down.
    const core::vector2df shift(position.X - scale.X * origin.X * c - scale.Y * origin.Y * s,
                                position.Y + scale.X * origin.X * s - scale.Y * origin.Y * c);
    // The visible extent shrinks in proportion to depth. At distance 2 of 1000 the height of
    // 1453.1 becomes 2.906, so one of 600 pixels is about 0.0048 high. The negative ySpan turns y
    // down into y up.
    const float nearer = distance / parameters.upperLeft.Z;
    const core::vector2df pixel(nearer * parameters.xSpan.X / static_cast<float>(screenSize.Width),
                                nearer * parameters.ySpan.Y / static_cast<float>(screenSize.Height));

    // Starts as the identity, so the elements not set below add nothing.
    core::matrix4 transform;
    transform[0] = pixel.X * scale.X * c;
    transform[1] = -pixel.Y * scale.X * s;
    transform[4] = pixel.X * scale.Y * s;
    transform[5] = pixel.Y * scale.Y * c;
    // The offset is multiplied by the vertex's z, which therefore has to be 1. With no shift,
    // pixel (0, 0) lands on the upper left corner of the plane.
    transform[8] = nearer * parameters.upperLeft.X + pixel.X * shift.X;
    transform[9] = nearer * parameters.upperLeft.Y + pixel.Y * shift.Y;
    // Takes z = 1 to the plane's depth.
    transform[10] = distance;
    return transform;
}
