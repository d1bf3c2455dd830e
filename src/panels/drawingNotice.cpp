/*
 * Draws a fixed notice in a box centred on a given point, with or without a texture behind it.
 */
#include "panels/drawingNotice.h"

#include "graphics/skin/Skin.h"
#include "panels/PanelText.h"
#include "shell/Context.h"

using namespace irr;

void drawDrawingNotice(Context& context, PanelText& text, core::vector2di middle, const core::recti* clip) {
    constexpr double boxRatio = 3.0476190476190474;
    constexpr wchar_t notice[] = L"Drawing...";
    const auto width = static_cast<int>(1.25 * context.getRecommendedButtonWidth());
    // A recommended width of 128 gives a box of 160 by 52, and the text is fitted into 128 by 41.
    const core::vector2di size(width, static_cast<int>(width / boxRatio));
    const core::recti box(middle - size / 2, core::dimension2di(size));
    if (const ButtonTexture* texture = context.skin->getButtonTexture("drawing"))
        texture->drawButton(box, clip);
    text.drawInViewport(notice, box, {.scale = text.fit(notice, size * 4 / 5)}, clip);
}
