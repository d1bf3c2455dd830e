#include "map2d/MapText.h"

#include <algorithm>

#include "graphics/fonts/FlexibleFont.h"
#include "map2d/MapScene.h"
#include "shell/Context.h"

using namespace irr;

FontScope::FontScope(FlexibleFont& font)
    : font_(font),
      scale_(font.getDefaultScale()),
      fatness_(font.getDefaultFatness()),
      borderSize_(font.getDefaultBorderSize()),
      borderColor_(font.getDefaultBorderColor()) {}

FontScope::~FontScope() {
    font_.setDefaultScale(scale_);
    font_.setDefaultFatness(fatness_);
    font_.setDefaultBorderSize(borderSize_);
    font_.setDefaultBorderColor(borderColor_);
}

void FontScope::setScale(float factor) { font_.setDefaultScale(scale_ * factor); }

MapText::MapText(const MapScene& scene) : MapText(scene.context) {}

core::dimension2di MapText::measure(const wchar_t* text, float scale) const {
    const FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return {};
    return core::dimension2di(
        font->getDimensionWithTabs(text, font->getDefaultTabSize(), font->getDefaultScale() * scale));
}

float MapText::fit(const wchar_t* text, core::dimension2di size) const {
    const FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return 1;
    const core::dimension2du room(std::max(size.Width, 1), std::max(size.Height, 1));
    return font->calculateOptimalScale(text, room) / font->getDefaultScale().X;
}

void MapText::draw(const wchar_t* text, const core::recti& box, const MapTextLook& look,
                   const core::recti* clip) {
    FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return;
    FontScope scope(*font);
    scope.setScale(look.scale);
    font->setDefaultBorderSize(look.borderSize);
    font->setDefaultBorderColor(look.borderColor);

    letters_.Vertices.set_used(0);
    letters_.Indices.set_used(0);
    const int tabSize = font->getDefaultTabSize();
    font->fillMeshBuffer(letters_, text, tabSize, look.centred, look.color);
    const core::vector2di origin = context_.device->getVideoDriver()->getViewPort().UpperLeftCorner;
    const core::recti visible = (clip ? *clip : box) + origin;
    font->drawFontMeshBuffer(letters_, font->getDimensionWithTabs(text, tabSize, {1, 1}), box + origin,
                             look.centred, look.centred, &visible);
}

int MapText::drawBelow(const wchar_t* text, core::vector2di top, const MapTextLook& look) {
    const core::dimension2di size = measure(text, look.scale);
    draw(text, {top.X - size.Width, top.Y, top.X + size.Width, top.Y + size.Height}, look);
    return size.Height;
}
