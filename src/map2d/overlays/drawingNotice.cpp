#include "map2d/overlays/drawingNotice.h"

#include "graphics/skin/Skin.h"
#include "map2d/MapScene.h"
#include "map2d/MapText.h"
#include "shell/Context.h"

using namespace irr;

constexpr double boxRatio = 3.0476190476190474;
constexpr wchar_t notice[] = L"Drawing...";

void drawDrawingNotice(const MapScene& scene, MapText& text) {
    const int width = static_cast<int>(1.25 * scene.context.getRecommendedButtonWidth());
    const int height = static_cast<int>(width / boxRatio);
    const core::recti box({(scene.view.getWidth() - width) / 2, scene.view.getHeight() / 4 - height / 2},
                          core::dimension2di(width, height));
    if (const ButtonTexture* texture = scene.context.skin->getButtonTexture("drawing"))
        texture->drawButton(box);
    text.draw(notice, box, {.scale = text.fit(notice, {width * 4 / 5, height * 4 / 5})});
}
