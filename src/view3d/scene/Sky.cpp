/*
 * Sets up the light and an optional sky box, and starts each frame with them. render replaces the
 * light of the last frame and then draws the box, which leaves no trace in the depth buffer. The
 * light stays on for the models until switchLightOff.
 */
#include "view3d/scene/Sky.h"

#include "map2d/chart/NoMipMapsScope.h"
#include "shell/Context.h"

using namespace irr;

// The light's initializer reads lightOffset_, which must therefore stay declared ahead of it.
Sky::Sky(const Context& context, bool useSkyBox, float modelSize)
    : context_(context),
      lightOffset_(2 * modelSize),
      light_(
          own(context.device->getSceneManager()->addLightSceneNode(nullptr, {}, {1, 1, 1}, lightOffset_))) {
    if (!useSkyBox) return;
    const NoMipMapsScope noMipMaps(*context.device->getVideoDriver());
    video::ITexture* const side = context.getPicture("media/sky_front.png");
    box_ = own(context.device->getSceneManager()->addSkyBoxSceneNode(
        context.getPicture("media/sky_top.png"), context.getPicture("media/sky_bottom.png"), side, side, side,
        side));
    forEachMaterial(*box_, [](video::SMaterial& material) {
        material.ZBuffer = video::ECFN_NEVER;  // switches the test off
        // Nothing drawn later can be hidden by the box, however near its faces are.
        material.ZWriteEnable = false;
        // A material without its matrices makes the driver allocate some in every frame.
        for (video::SMaterialLayer& layer : material.TextureLayer) layer.getTextureMatrix();
    });
}

void Sky::render(core::vector3df aircraftPlace) {
    const video::SColorf ambient(0.5f, 0.5f, 0.5f);
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    context_.device->getSceneManager()->setAmbientLight(ambient);
    driver.setAmbientLight(ambient);
    // Rendering the light node adds a dynamic light to the driver, so they would pile up from
    // frame to frame.
    driver.deleteAllDynamicLights();
    light_->setPosition(aircraftPlace + core::vector3df(0, lightOffset_, lightOffset_));
    // Undoes the switchLightOff of the last frame.
    light_->setVisible(true);
    renderNode(context_, *light_);
    if (box_) renderNode(context_, *box_);
}
