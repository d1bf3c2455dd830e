#include "map2d/chart/RasterScope.h"

#include "graphics/drawing/Drawer2D.h"
#include "graphics/materials/MaterialManager.h"
#include "shell/Context.h"

using namespace irr;

RasterScope::RasterScope(const MapScene& scene, bool transparent)
    : scene_(scene),
      material_(scene.drawer.getMaterialType()),
      secondTexture_(scene.drawer.getSecondTexture()) {
    scene.drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    scene.drawer.setFiltering(true, false, 0);  // they have no mip-maps, and fill the panel
    if (!transparent) return;
    scene.drawer.setMaterialType(scene.context.materialManager->getMaterialType("VertexAlpha"));
    scene.drawer.setColor({static_cast<u32>(scene.setup.chartAlpha), 255, 255, 255});
}

RasterScope::~RasterScope() {
    Drawer2D& drawer = scene_.drawer;
    setPart({0, 0, 1, 1});
    drawer.setColor(opaqueWhite);
    drawer.setMaterialType(material_);
    drawer.setSecondTexture(secondTexture_);
    drawer.setFiltering(true, true, 16);
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}

void RasterScope::setPart(const core::rectf& part) const {
    const core::vector2df from = part.UpperLeftCorner, to = part.LowerRightCorner;
    scene_.drawer.setTextureCoordinates({{from, {to.X, from.Y}, {from.X, to.Y}, to}});
}

void RasterScope::draw(video::ITexture* picture, const core::rectf& area, const core::rectf& part) const {
    setPart(part);
    scene_.drawer.draw(picture, scene_.view.turn(area.UpperLeftCorner), area.getSize(),
                       static_cast<float>(scene_.view.getTopTrack()), {0, 0});
}
