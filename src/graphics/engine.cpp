#include "graphics/engine.h"

#include <GL/gl.h>

using namespace irr;
using namespace video;

static core::recti wholeTarget(const IVideoDriver& driver) {
    return {core::position2di(0, 0), core::dimension2di(driver.getCurrentRenderTargetSize())};
}

/// The material of the user interface, plain again whatever the last frame did with it. Its texture matrices
/// spare the driver new ones after each change from 2D to 3D drawing.
static void resetMaterial2D(IVideoDriver& driver) {
    for (SMaterialLayer& layer : driver.getMaterial2D().TextureLayer) {
        layer.getTextureMatrix();
        layer.BilinearFilter = false;
        layer.TrilinearFilter = false;
        layer.AnisotropicFilter = 0;
    }
    driver.enableMaterial2D();
}

void engine::beginFrame(IVideoDriver& driver, SColor clear) {
    driver.beginScene(true, true, clear);
    driver.setViewPort(wholeTarget(driver));
    resetMaterial2D(driver);
    keepScreenLit(driver);
    keepFullScreen(driver);
}

static core::recti cutToTarget(const IVideoDriver& driver, core::recti wanted) {
    wanted.clipAgainst(wholeTarget(driver));
    return wanted;
}

engine::ViewportScope::ViewportScope(IVideoDriver& driver, core::recti wanted)
    : area(cutToTarget(driver, wanted)),
      driver_(driver),
      previous_(driver.getViewPort()),
      visible_(area.getWidth() > 0 && area.getHeight() > 0) {
    if (visible_) driver_.setViewPort(area);
}

engine::ViewportScope::~ViewportScope() {
    if (visible_) driver_.setViewPort(previous_);
}

/// Null while the window is the target; the driver can't tell.
static ITexture* currentTarget = nullptr;

engine::TargetScope::TargetScope(IVideoDriver& driver, ITexture& target, std::optional<SColor> clear)
    : driver_(driver), previous_(driver.getViewPort()), outer_(currentTarget) {
    SColor colour = clear.value_or(SColor(0));
    const u32 alpha = colour.getAlpha();
    colour.set(alpha, (colour.getRed() * alpha + 127) / 255, (colour.getGreen() * alpha + 127) / 255,
               (colour.getBlue() * alpha + 127) / 255);
    currentTarget = &target;
    driver_.setRenderTarget(&target, clear.has_value(), true, colour);
    driver_.setViewPort(wholeTarget(driver_));
}

engine::TargetScope::~TargetScope() {
    currentTarget = outer_;
    driver_.setRenderTarget(outer_, false, false);
    driver_.setViewPort(wholeTarget(driver_));
    driver_.setViewPort(previous_);
}

void engine::drawNode(scene::ISceneManager& scene, scene::ISceneNode& node, u32 timeMs) {
    node.OnAnimate(timeMs);
    node.updateAbsolutePosition();
    switch (node.getType()) {
        case scene::ESNT_MESH: {
            IVideoDriver& driver = *scene.getVideoDriver();
            auto& meshNode = static_cast<scene::IMeshSceneNode&>(node);
            const scene::IMesh* mesh = meshNode.getMesh();
            if (!mesh) break;
            driver.setTransform(ETS_WORLD, node.getAbsoluteTransformation());
            for (u32 i = 0; i < mesh->getMeshBufferCount(); ++i) {
                const scene::IMeshBuffer& buffer = *mesh->getMeshBuffer(i);
                drawBuffer(driver, buffer,
                           meshNode.isReadOnlyMaterials() ? buffer.getMaterial() : node.getMaterial(i));
            }
            break;
        }
        case scene::ESNT_LIGHT: {
            auto& light = static_cast<scene::ILightSceneNode&>(node);
            light.setRadius(light.getRadius());  // takes the light along to the node's place
            node.render();
            break;
        }
        default:
            node.render();
    }
}

void engine::removeTexture(IVideoDriver& driver, ITexture* texture) {
    if (!texture) return;
    // The driver keeps pointers to what it drew with. The material now set may still name the texture, and
    // the one drawn last would make a new texture at the same address pass for the old one; 2D drawing ends
    // that.
    driver.setMaterial(SMaterial());
    driver.draw2DRectangle(SColor(0), core::recti(0, 0, 0, 0));
    driver.removeTexture(texture);
}

u32 engine::pixel(IVideoDriver& driver, s32 x, s32 y) {
    u8 rgba[4] = {};
    glReadPixels(x, static_cast<s32>(driver.getScreenSize().Height) - 1 - y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                 rgba);
    return SColor(rgba[3], rgba[0], rgba[1], rgba[2]).color;
}
