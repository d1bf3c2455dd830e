#include "panels/PanelText.h"

#include <algorithm>

#include "graphics/contrast.h"
#include "graphics/fonts/FontScope.h"
#include "shell/Context.h"

using namespace irr;

core::dimension2di PanelText::measure(const wchar_t* text, float scale) const {
    const FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return {};
    return core::dimension2di(
        font->getDimensionWithTabs(text, font->getDefaultTabSize(), font->getDefaultScale() * scale));
}

float PanelText::fit(const wchar_t* text, core::dimension2di size) const {
    const FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return 1;
    const core::dimension2du room(std::max(size.Width, 1), std::max(size.Height, 1));
    return font->calculateOptimalScale(text, room) / font->getDefaultScale().X;
}

void PanelText::draw(const wchar_t* text, const core::recti& box, video::SColor color, Place place) {
    const core::dimension2di size = measure(text);
    const bool fits = size.Width <= box.getWidth() && size.Height <= box.getHeight();
    write(text, box, {.color = color, .scale = fits ? 1 : fit(text, box.getSize()), .place = place});
}

void PanelText::drawShadowed(const wchar_t* text, const core::recti& box, video::SColor color) {
    draw(text, box + core::position2di(std::max(1, measure(text).Height / 20)), 0xFF000000);
    draw(text, box, color);
}

void PanelText::fill(const wchar_t* text, const core::recti& box, video::SColor color) {
    write(text, box, {.color = color, .scale = fit(text, box.getSize())});
}

void PanelText::drawInViewport(const wchar_t* text, const core::recti& box, const Look& look,
                               const core::recti* clip) {
    const core::vector2di origin = context_.device->getVideoDriver()->getViewPort().UpperLeftCorner;
    const core::recti visible = (clip ? *clip : box) + origin;
    write(text, box + origin, look, &visible);
}

void PanelText::write(const wchar_t* text, const core::recti& box, const Look& look,
                      const core::recti* clip) {
    FlexibleFont* const font = context_.getFlexibleFont();
    if (!font || box.getWidth() <= 0 || box.getHeight() <= 0) return;
    FontScope scope(*font);
    scope.setScale(look.scale);
    if (look.withHalo) font->setDefaultHalo(getOpposite(look.color));

    letters_.Vertices.set_used(0);
    letters_.Indices.set_used(0);
    const int tabSize = font->getDefaultTabSize();
    const bool centred = look.place != Place::UpperLeft;
    font->fillMeshBuffer(letters_, text, tabSize, centred, look.color);
    font->drawFontMeshBuffer(letters_, font->getDimensionWithTabs(text, tabSize, {1, 1}), box, centred,
                             look.place == Place::Middle, clip);
}
