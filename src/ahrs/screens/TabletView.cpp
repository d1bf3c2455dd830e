/*
 * Draws the cockpit picture and over it the tablet model, turned by the given rotation. It sets
 * its own projection, view and world matrices for this and puts the driver in order afterwards, so
 * that later drawing is not affected.
 */
#include "ahrs/screens/TabletView.h"

#include <numbers>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/meshes.h"
#include "shell/Context.h"

using namespace irr;

TabletView::TabletView(Context& context)
    : context_(context),
      cockpit_(context.getPicture("media/cockpit.png")),
      tablet_(
          getMeshHWMapped(*context.device->getSceneManager(), context.getPath("media/tablet.b3d").c_str())) {}

void TabletView::render(const core::recti& place, const Matrix3x3& rotation) const {
    constexpr float scale = 6, cameraDistance = 30, fieldOfView = std::numbers::pi_v<float> / 2.5f;
    if (cockpit_) context_.drawer->draw(cockpit_, place);
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    const engine::ViewportScope viewport(driver, place);
    // The picture is drawn before this test, so it appears even without the model.
    if (!viewport || !tablet_) return;

    // Kept by value, because getTransform returns a reference and the matrices are replaced below.
    const core::matrix4 oldProjection = driver.getTransform(video::ETS_PROJECTION);
    const core::matrix4 oldView = driver.getTransform(video::ETS_VIEW);
    const float aspect = static_cast<float>(place.getWidth()) / static_cast<float>(place.getHeight());
    // The depth range is 1 to 60, with the model at 30 near its middle.
    driver.setTransform(video::ETS_PROJECTION, core::matrix4().buildProjectionMatrixPerspectiveFovLH(
                                                   fieldOfView, aspect, 1, 2 * cameraDistance));
    // Moves the model 30 units in front of a camera at the origin.
    driver.setTransform(video::ETS_VIEW, core::matrix4().setTranslation({0, 0, cameraDistance}));
    driver.setTransform(video::ETS_WORLD, Matrix3x32Matrix4x4(rotation) * core::matrix4().setScale(scale));
    for (u32 i = 0; i < tablet_->getMeshBufferCount(); ++i) {
        const scene::IMeshBuffer& buffer = *tablet_->getMeshBuffer(i);
        engine::drawBuffer(driver, buffer, buffer.getMaterial());
    }
    driver.clearZBuffer();  // messages and keyboard lie over it
    // The world matrix goes back to identity, not to its earlier value.
    driver.setTransform(video::ETS_WORLD, core::matrix4());
    driver.setTransform(video::ETS_VIEW, oldView);
    driver.setTransform(video::ETS_PROJECTION, oldProjection);
}
