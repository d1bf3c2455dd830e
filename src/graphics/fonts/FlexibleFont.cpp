#include "graphics/fonts/FlexibleFont.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cwchar>
#include <limits>
#include <string_view>

#include "graphics/engine.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/fonts/textLayout.h"

using namespace irr;

namespace {

constexpr u32 MaxVertices = 65536;  // that 16-bit indices reach

// In units of the page's distances
constexpr f32 PixelAtScale1 = 1.0f / 8;
constexpr f32 SmoothingAtScale1 = 0.75f * PixelAtScale1;  // half of what the edge of a letter takes to fade

u32 toPixels(f64 length) {
    return static_cast<u32>(std::clamp(std::floor(length + 0.5), 0.0, f64(std::numeric_limits<u32>::max())));
}

IFontLoader::FontCharacter findSpace(const IFontLoader::Font& font) {
    const auto place = font.characters.find(L' ');
    return place != font.characters.end() ? place->second : IFontLoader::FontCharacter();
}

/// Corners: upper left, lower left, upper right, lower right.
void appendQuad(scene::SMeshBuffer& buffer, const core::vector2df (&corners)[4], const core::rectf& page,
                video::SColor color, const core::matrix4* transform) {
    const u32 first = buffer.Vertices.size();
    const core::vector2df &from = page.UpperLeftCorner, &to = page.LowerRightCorner;
    const core::vector2df places[] = {from, {from.X, to.Y}, {to.X, from.Y}, to};
    for (u32 i = 0; i < 4; ++i) {
        core::vector3df position(corners[i].X, corners[i].Y, 1);
        if (transform) transform->transformVect(position);
        buffer.Vertices.push_back({position, {0, 0, -1}, color, places[i]});
    }
    for (const u32 corner : {0, 1, 2, 2, 1, 3}) buffer.Indices.push_back(static_cast<u16>(first + corner));
}

}  // namespace

FlexibleFont::FlexibleFont(FlexibleFontManager& manager, IFontLoader::Font font)
    : manager_(manager), font_(std::move(font)), space_(findSpace(font_)) {}

/// Calls onGlyph(glyph, index in the text, x, y) for each letter, with the upper left of its place on the
/// page, and onLineEnd(width). All at scale 1.
template <class OnGlyph, class OnLineEnd>
FlexibleFont::Extent FlexibleFont::layOut(const wchar_t* text, s32 tabSize, OnGlyph onGlyph,
                                          OnLineEnd onLineEnd) const {
    const s64 tab = s64{std::max(tabSize, 1)} * std::max(space_.xAdvance, 1u);
    s64 x = 0, y = 0, width = 0;
    wchar_t previous = 1;
    for (s32 i = 0; text && text[i]; previous = text[i++]) {
        switch (text[i]) {
            case L'\n':
                onLineEnd(x);
                x = 0;
                y += font_.base;
                break;
            case L'\r':
                x = 0;
                break;
            case L'\t':
                x = (std::max<s64>(x, 0) / tab + 1) * tab;
                break;
            default: {
                const auto place = font_.characters.find(text[i]);
                const IFontLoader::FontCharacter& glyph =
                    place != font_.characters.end() ? place->second : space_;
                x += getKerning(previous, text[i]);
                onGlyph(glyph, i, x + glyph.xOffset, y + glyph.yOffset);
                x += glyph.xAdvance;
                width = std::max(width, x);
            }
        }
    }
    onLineEnd(x);
    return {width, y + font_.lineHeight};
}

FlexibleFont::Extent FlexibleFont::measure(const wchar_t* text, s32 tabSize) const {
    const auto ignore = [](auto&&...) {};
    return layOut(text, tabSize, ignore, ignore);
}

core::dimension2du FlexibleFont::getDimension(const wchar_t* text) const {
    return getDimensionWithTabs(text, getDefaultTabSize(), scale_);
}

core::dimension2du FlexibleFont::getDimensionWithTabs(const wchar_t* text, s32 tabSize,
                                                      const core::vector2df& scale) const {
    const Extent extent = measure(text, tabSize);
    return {toPixels(f64(extent.width) * scale.X), toPixels(f64(extent.height) * scale.Y)};
}

f32 FlexibleFont::calculateOptimalScale(const wchar_t* text, core::dimension2du size, s32 tabSize) const {
    const Extent extent = measure(text, tabSize < 0 ? getDefaultTabSize() : tabSize);
    return std::min(f32(size.Width) / f32(extent.width + 1), f32(size.Height) / f32(extent.height + 1));
}

s32 FlexibleFont::getCharacterFromPos(const wchar_t* text, s32 pixelX) const {
    const f64 target = std::floor(f64(pixelX) / scale_.X + 0.5);
    s32 found = -1;
    const auto onGlyph = [&](const auto&, s32 index, s64 left, s64) {
        if (found == -1 && target < f64(left)) found = index - 1;
    };
    layOut(text, getDefaultTabSize(), onGlyph, [](s64) {});
    return found;
}

s32 FlexibleFont::getKerning(wchar_t first, wchar_t second) const {
    if (font_.kernings.empty()) return 0;
    const auto place = font_.kernings.find({first, second});
    return place != font_.kernings.end() ? place->second : 0;
}

s32 FlexibleFont::getKerningWidth(const wchar_t* thisLetter, const wchar_t* previousLetter) const {
    if (!thisLetter || !previousLetter) return 0;
    return core::floor32(f32(getKerning(*previousLetter, *thisLetter)) * scale_.X + 0.5f);
}

void FlexibleFont::fillMeshBuffer(scene::SMeshBuffer& meshBuffer, const wchar_t* text, s32 tabSize,
                                  bool centerLines, video::SColor color, f32 italicGradient,
                                  const core::matrix4* transform) const {
    auto& vertices = meshBuffer.Vertices;
    const auto fits = [&] { return vertices.size() + 4 * std::wcslen(text) <= MaxVertices; };
    if (!text) text = L"";
    if (!fits()) text = L"Text too long for meshbuffer.";
    if (!fits()) {
        std::fputs("Meshbuffer full: Cannot even fill error message.\n", stderr);
        return;
    }
    const u32 length = static_cast<u32>(std::wcslen(text));
    vertices.reallocate(vertices.size() + 4 * length, false);
    meshBuffer.Indices.reallocate(meshBuffer.Indices.size() + 6 * length, false);

    const auto onGlyph = [&](const IFontLoader::FontCharacter& glyph, s32, s64 x, s64 y) {
        const f32 left = f32(x), right = f32(x + glyph.width);
        const f32 top = f32(y), bottom = f32(y + glyph.height);
        const f32 lean = f32(glyph.height) * italicGradient;
        const core::vector2df corners[] = {
            {left + lean, top}, {left, bottom}, {right + lean, top}, {right, bottom}};
        appendQuad(meshBuffer, corners, glyph.texCoords, color, transform);
    };

    const s64 centerWidth = centerLines ? measure(text, tabSize).width : 0;
    u32 lineStart = vertices.size();
    const auto onLineEnd = [&](s64 lineWidth) {
        const s64 shift = std::max<s64>(centerWidth - lineWidth, 0) / 2;
        for (; lineStart < vertices.size(); ++lineStart) vertices[lineStart].Pos.X += f32(shift);
    };

    layOut(text, tabSize, onGlyph, onLineEnd);
    setMaterial(meshBuffer.Material);
    meshBuffer.recalculateBoundingBox();
    meshBuffer.setDirty();
}

void FlexibleFont::setDefaultHalo(video::SColor color) {
    constexpr f32 pixels = 1.5f, mostOfFatness = 0.65f;  // the page ends soon after the letters
    const f32 width = std::min(pixels * PixelAtScale1 / scale_.X, mostOfFatness * fatness_);
    fatness_ -= width;
    borderSize_ = width;
    borderColor_ = color;
}

f32 FlexibleFont::keepReadable(f32 share) const {
    constexpr f32 leastLineHeight = 14;  // pixels
    return std::max(share, std::min(leastLineHeight / f32(getDimension(L"O").Height), 1.0f));
}

void FlexibleFont::setMaterial(video::SMaterial& material) const {
    material.setTexture(0, font_.texture);
    material.MaterialType = materialType_;
    material.Lighting = false;
    material.ZBuffer = video::ECFN_NEVER;
    material.ZWriteEnable = false;
    material.BackfaceCulling = false;
    video::SMaterialLayer& layer = material.TextureLayer[0];
    layer.TextureWrapU = layer.TextureWrapV = video::ETC_CLAMP;
    layer.BilinearFilter = true;
    layer.AnisotropicFilter = 0;  // changes nothing but the time: software rendering takes five times as long
    material.UseMipMaps = false;  // distances averaged for small letters leave them pale and blurred
}

void FlexibleFont::drawFontMeshBuffer(const scene::IMeshBuffer& meshBuffer, core::dimension2du textSize,
                                      const core::recti& position, bool hcenter, bool vcenter,
                                      const core::recti* clip) {
    if (meshBuffer.getIndexCount() == 0) return;
    IrrlichtDevice& device = manager_.getDevice();
    video::IVideoDriver& driver = *device.getVideoDriver();
    core::recti visible = position;
    visible.clipAgainst(driver.getViewPort());
    if (clip) visible.clipAgainst(*clip);
    const engine::ViewportScope viewport(driver, visible);
    if (!viewport) return;

    const core::position2di corner = position.UpperLeftCorner - viewport.area.UpperLeftCorner;
    core::vector2df upperLeft(f32(corner.X), f32(corner.Y));
    if (hcenter) upperLeft.X += (f32(position.getWidth()) - f32(textSize.Width) * scale_.X) / 2;
    if (vcenter) upperLeft.Y += (f32(position.getHeight()) - f32(textSize.Height) * scale_.Y) / 2;
    // On whole pixels a text is equally sharp wherever it stands.
    upperLeft.set(std::round(upperLeft.X), std::round(upperLeft.Y));

    const core::dimension2du size(viewport.area.getSize());
    camera_.setAspectRatio(f32(size.Width) / f32(size.Height));
    const core::matrix4 world =
        createOptimized2DTransform(upperLeft, scale_, 0, {0, 0}, camera_.getCameraScreenParameters(), size,
                                   camera_.getRecommendedInverseProjectionDistance());
    camera_.set2DTransforms(device, &world, true);

    const f32 meanScale = std::sqrt((scale_.X * scale_.X + scale_.Y * scale_.Y) / 2);
    // More smoothing than fatness would reach the edge of each letter's rectangle and show it.
    const f32 smoothing = std::min(SmoothingAtScale1 / meanScale, fatness_);
    manager_.setParameters({smoothing, fatness_, borderSize_, borderColor_});
    engine::drawBuffer(driver, meshBuffer, meshBuffer.getMaterial());
    camera_.reset2DTransforms(device);
}

void FlexibleFont::drawFitting(const scene::IMeshBuffer& meshBuffer, core::dimension2du textSize,
                               const core::recti& position, bool hcenter, bool vcenter,
                               const core::recti* clip) {
    const core::vector2df usual = scale_;
    const core::dimension2du size(toPixels(textSize.Width * scale_.X), toPixels(textSize.Height * scale_.Y));
    scale_ *= getFittingShare(*this, size, position.getSize());
    drawFontMeshBuffer(meshBuffer, textSize, position, hcenter, vcenter, clip);
    scale_ = usual;
}

/// A heading may go on in a line of "-" to the end of its place, wherever that is.
static bool endsWithRule(const core::stringw& text) {
    constexpr std::wstring_view rule = L"----------------";
    return std::wstring_view(text.c_str(), text.size()).ends_with(rule);
}

void FlexibleFont::draw(const core::stringw& text, const core::recti& position, video::SColor color,
                        bool hcenter, bool vcenter, const core::recti* clip) {
    meshBuffer_.Vertices.set_used(0);
    meshBuffer_.Indices.set_used(0);
    fillMeshBuffer(meshBuffer_, text.c_str(), getDefaultTabSize(), hcenter, color);
    core::recti place = position;
    if (!hcenter) {
        // Irrlicht's edit boxes give their cursor only the width of the text behind it: none at the end.
        if (text == L"_") place.LowerRightCorner.X = place.UpperLeftCorner.X + s32(getDimension(L"_").Width);
        // They round both halves of a centred text's width down, which can cost half a letter.
        ++place.LowerRightCorner.X;
    }
    const core::dimension2du size = getDimensionWithTabs(text.c_str(), getDefaultTabSize(), {1, 1});
    const bool isLetter = text.size() == 1;  // a smaller text gets a margin, which hardly leaves it any room
    if (isLetter || endsWithRule(text))
        drawFontMeshBuffer(meshBuffer_, size, place, hcenter, vcenter, clip);
    else
        drawFitting(meshBuffer_, size, place, hcenter, vcenter, clip);
}

core::dimension2du get2DDimensionFromMeshBuffer(const scene::IMeshBuffer& meshBuffer) {
    const core::vector3df extent = meshBuffer.getBoundingBox().getExtent();
    return {static_cast<u32>(extent.X), static_cast<u32>(extent.Y)};
}
