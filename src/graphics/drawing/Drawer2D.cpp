/*
 * Puts flat drawings on the screen as small vertex buffers. Quads are computed corner by corner
 * into `quad_` in pixels and go through drawInPixels(); buffers to be scaled and turned keep their
 * vertices and go through drawTurned(), which gives them a world transform. Both set the 2D
 * transforms, draw and, unless the automatic reset is off, put the transforms back. Colours,
 * texture coordinates and `material_` are state that setters change and later drawings read. A
 * clip rectangle becomes a smaller viewport, so positions are shifted by its corner.
 */
#include "graphics/drawing/Drawer2D.h"

#include <cmath>

#include "foundation/math/angles.h"
#include "graphics/drawing/vertex2D.h"
#include "graphics/engine.h"

using namespace irr;

namespace {

const std::array<core::vector2df, 4> UnitQuad = {{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};

/// What blending a texture that was drawn into expects: such a texture holds colours times their alpha.
video::SColor timesAlpha(video::SColor colour) {
    const u32 alpha = colour.getAlpha();
    // Adding 127 before the division rounds to the nearest value instead of down: 101 at alpha 128
    // gives 13055 / 255 = 51, where 12928 / 255 would give 50.
    const auto times = [alpha](u32 channel) { return (channel * alpha + 127) / 255; };
    return {alpha, times(colour.getRed()), times(colour.getGreen()), times(colour.getBlue())};
}

}  // namespace

Drawer2D::Drawer2D(IrrlichtDevice& device)
    : device_(device), driver_(*device.getVideoDriver()), textureCoordinates_(UnitQuad) {
    setColor({255, 255, 255, 255});
    set2DMaterialParams(material_, video::ETC_REPEAT, video::ETC_REPEAT,
                        video::EMT_TRANSPARENT_ALPHA_CHANNEL);
    // Has to follow set2DMaterialParams(), which sets the anisotropic filter to 255 on each layer
    // and would overwrite the 16.
    setFiltering(true, true, 16);
    for (video::SMaterialLayer& layer : material_.TextureLayer) layer.LODBias = -4;  // half a step sharper

    quad_.Vertices.set_used(4);
    // Two triangles sharing the diagonal from the upper right to the lower left corner. Drawing a
    // quad rewrites the four vertices only, so these indices are set once.
    for (const u16 corner : {0, 2, 1, 1, 2, 3}) quad_.Indices.push_back(corner);
    shape_.Vertices.reallocate(MaxVertices2D);
    shape_.Indices.reallocate(6 * MaxVertices2D);
    triangles_.reallocate(MaxVertices2D);

    createPolygonMaterials(driver_);
}

void Drawer2D::setTextureCoordinates(const std::array<core::vector2df, 4>& coordinates) {
    textureCoordinates_ = coordinates;
}

void Drawer2D::setMirroring(bool flipU, bool flipV) {
    for (core::vector2df& coordinate : textureCoordinates_) {
        // Mirrors about the middle of the whole texture, not of the part in use: a part from 0.2
        // to 0.6 becomes 0.8 to 0.4.
        if (flipU) coordinate.X = 1 - coordinate.X;
        if (flipV) coordinate.Y = 1 - coordinate.Y;
    }
}

void Drawer2D::setTextureWrap(video::E_TEXTURE_CLAMP u, video::E_TEXTURE_CLAMP v) {
    for (video::SMaterialLayer& layer : material_.TextureLayer) {
        layer.TextureWrapU = u;
        layer.TextureWrapV = v;
    }
}

void Drawer2D::setFiltering(bool bilinear, bool trilinear, int anisotropic) {
    for (video::SMaterialLayer& layer : material_.TextureLayer) {
        layer.BilinearFilter = bilinear;
        layer.TrilinearFilter = trilinear;
        layer.AnisotropicFilter = static_cast<u8>(anisotropic);
    }
}

void Drawer2D::draw(video::ITexture* texture, const core::vector2df& position, const core::dimension2df& size,
                    float angle, const core::vector2df& center) {
    // Written as a negated "greater than" so that NaN sizes are turned away along with zero and
    // negative ones.
    if (!(size.Width > 0.0001f && size.Height > 0.0001f)) return;

    const double radians = angle / degreesPerRadian;
    const float c = static_cast<float>(std::cos(radians));
    const float s = static_cast<float>(std::sin(radians));
    const bool fromTarget = texture && texture->isRenderTarget();
    for (u32 k = 0; k < 4; ++k) {
        const float x = (UnitQuad[k].X - center.X) * size.Width;
        const float y = (UnitQuad[k].Y - center.Y) * size.Height;
        // With y down, this pair of signs turns counter-clockwise: at 90 degrees c is 0 and s is
        // 1, so a corner 10 to the right of the centre, (10, 0), lands at (0, -10), above it.
        quad_.Vertices[k] =
            vertex2D({position.X + x * c + y * s, position.Y - x * s + y * c},
                     fromTarget ? timesAlpha(cornerColors_[k]) : cornerColors_[k], textureCoordinates_[k]);
    }
    material_.setTexture(0, texture);
    drawInPixels(quad_, material_);
}

void Drawer2D::draw(video::ITexture* texture, const core::vector2di& position, const core::dimension2di& size,
                    float angle, const core::vector2df& center) {
    draw(texture, core::vector2df(position.X, position.Y), core::dimension2df(size.Width, size.Height), angle,
         center);
}

void Drawer2D::drawCutOut(video::ITexture* texture, const core::vector2df& position,
                          const core::dimension2df& size, float angle, const core::vector2df& center) {
    // Pictures that are drawn into can change, but a cut-out is made once and kept, so they are
    // drawn as full quads. Without a texture there is nothing to cut.
    if (!texture || texture->isRenderTarget()) {
        draw(texture, position, size, angle, center);
        return;
    }
    // Builds the cut-out only if this texture has none yet; later calls find it by the texture's
    // address. Entries stay as long as the drawer.
    CutOut& cutOut = cutOuts_.try_emplace(texture, *texture).first->second;
    material_.setTexture(0, texture);
    // The triangles lie on a square of 1 × 1, so the size serves as the scale, and `center` is
    // already in the buffer's own units.
    drawTurned(cutOut.inColor(cornerColors_[0]), material_, position, {size.Width, size.Height}, angle,
               center);
}

void Drawer2D::draw(video::ITexture* texture, const core::recti& destination, const core::recti* clip) {
    const core::vector2di corner = destination.UpperLeftCorner;
    const core::dimension2di size = destination.getSize();
    if (!clip) {
        draw(texture, corner, size, 0, {0, 0});
        return;
    }
    // Clamping keeps the filter from mixing in texels of the opposite side at the edges of the
    // texture.
    setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    if (const engine::ViewportScope visible{driver_, visiblePart(*clip)}) {
        // Positions now count from the corner of the clipped viewport: with a visible area
        // starting at (100, 50), a destination at (120, 60) is drawn at (20, 10).
        draw(texture, corner - visible.area.UpperLeftCorner, size, 0, {0, 0});
        // With the automatic reset on, draw() has done this already. Otherwise it has to happen
        // before the scope ends, so that transforms made for the small viewport don't outlive it.
        if (!autoResetTransform_) reset2DTransforms();
    }
    setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}

void Drawer2D::draw2DMeshBuffer(const scene::IMeshBuffer& buffer) {
    drawInPixels(buffer, buffer.getMaterial());
}

void Drawer2D::draw2DMeshBuffer(const scene::IMeshBuffer& buffer, const core::vector2df& position,
                                const core::vector2df& scale, float angle, const core::vector2df& origin,
                                const core::recti* clip) {
    if (!clip) {
        drawTurned(buffer, buffer.getMaterial(), position, scale, angle, origin);
    } else if (const engine::ViewportScope visible{driver_, visiblePart(*clip)}) {
        const core::vector2df offset(visible.area.UpperLeftCorner.X, visible.area.UpperLeftCorner.Y);
        drawTurned(buffer, buffer.getMaterial(), position - offset, scale, angle, origin);
        if (!autoResetTransform_) reset2DTransforms();
    }
}

void Drawer2D::drawTurned(const scene::IMeshBuffer& buffer, const video::SMaterial& material,
                          const core::vector2df& position, const core::vector2df& scale, float angle,
                          const core::vector2df& origin) {
    const core::dimension2du size(driver_.getViewPort().getSize());
    // The aspect ratio has to be set before the camera parameters and the distance are read from
    // the calculator below. It follows the current viewport, which a clip rectangle may have made
    // smaller, and needs a height above 0.
    calculator_.setAspectRatio(static_cast<float>(size.Width) / static_cast<float>(size.Height));
    const core::matrix4 world = createOptimized2DTransform(
        position, scale, static_cast<float>(angle / degreesPerRadian), origin,
        calculator_.getCameraScreenParameters(), size, calculator_.getRecommendedInverseProjectionDistance());
    calculator_.set2DTransforms(device_, &world, true);
    engine::drawBuffer(driver_, buffer, material);
    if (autoResetTransform_) reset2DTransforms();
}

void Drawer2D::drawInPixels(const scene::IMeshBuffer& buffer, const video::SMaterial& material) {
    // No world transform, because the vertices are in viewport pixels already.
    calculator_.set2DTransforms(device_, nullptr, false);
    engine::drawBuffer(driver_, buffer, material);
    if (autoResetTransform_) reset2DTransforms();
}

core::recti Drawer2D::visiblePart(const core::recti& clip) const {
    core::recti visible = driver_.getViewPort();
    // The clip can only shrink the viewport: (700, 500) to (900, 700) in a window of 800 × 600
    // leaves (700, 500) to (800, 600).
    visible.clipAgainst(clip);
    return visible;
}

void Drawer2D::drawShape() {
    // The fill methods leave the buffer without indices when there is nothing to draw.
    if (shape_.getIndexCount() > 0) draw2DMeshBuffer(shape_);
}

scene::SMeshBuffer& Drawer2D::startShape(video::ITexture* texture) {
    // A copy, so that the shader and the fade an outline sets on the shape don't leak into
    // `material_`. Vertices and indices are still those of the last shape, so whoever fills the
    // buffer has to empty it first.
    shape_.Material = material_;
    shape_.Material.setTexture(0, texture);
    return shape_;
}

void set2DMaterialParams(video::SMaterial& material, video::E_TEXTURE_CLAMP u, video::E_TEXTURE_CLAMP v,
                         video::E_MATERIAL_TYPE type) {
    material.MaterialType = type;
    material.ZBuffer = video::ECFN_NEVER;  // switches the test off
    material.ZWriteEnable = false;
    material.Lighting = false;
    material.BackfaceCulling = false;
    material.AntiAliasing = video::EAAM_SIMPLE;
    for (video::SMaterialLayer& layer : material.TextureLayer) {
        layer.BilinearFilter = true;
        layer.TrilinearFilter = true;
        layer.AnisotropicFilter = 255;
        layer.TextureWrapU = u;
        layer.TextureWrapV = v;
    }
}
