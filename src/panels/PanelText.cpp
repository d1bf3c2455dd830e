#include "panels/PanelText.h"

#include "graphics/fonts/FlexibleFont.h"
#include "shell/Context.h"

using namespace irr;

core::dimension2di PanelText::measure(const wchar_t* text) const {
    const FlexibleFont* const font = context_.getFlexibleFont();
    return font ? core::dimension2di(font->getDimension(text)) : core::dimension2di();
}

void PanelText::draw(const wchar_t* text, const core::recti& box, video::SColor color, Place place) {
    const core::dimension2di size = measure(text);
    drawScaled(text, box, color, place, size.Width > box.getWidth() || size.Height > box.getHeight());
}

void PanelText::drawScaled(const wchar_t* text, const core::recti& box, video::SColor color, Place place,
                           bool toFit) {
    FlexibleFont* const font = context_.getFlexibleFont();
    if (!font || box.getWidth() <= 0 || box.getHeight() <= 0) return;
    const core::vector2df usualScale = font->getDefaultScale();
    if (toFit)
        font->setDefaultScale(
            core::vector2df(font->calculateOptimalScale(text, core::dimension2du(box.getSize()))));
    text_ = text;
    font->draw(text_, box, color, true, place == Place::Middle);
    font->setDefaultScale(usualScale);
}
