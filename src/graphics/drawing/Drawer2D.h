#pragma once

#include <array>
#include <unordered_map>

#include "graphics/drawing/Camera2DParameterCalculator.h"
#include "graphics/drawing/CutOut.h"

/// Draws everything flat but texts: textured quads, lines, arcs, rounded boxes, outlines and filled areas.
/// Positions are pixels of the current viewport, y down; with a clip rectangle they and the clip are pixels
/// of the window. Angles are degrees, counter-clockwise. What is set stays until it is set again.
///
/// Steady drawing allocates nothing. Main thread only.
class Drawer2D {
public:
    using Points = irr::core::array<irr::core::vector2df>;

    explicit Drawer2D(irr::IrrlichtDevice& device);

    /// Forgets shaders and transforms of an earlier device. Call it before the first Drawer2D of a new one.
    static void initStaticVars();

    // How quads look. Corners: upper left, upper right, lower left, lower right.

    void setColor(irr::video::SColor color) { cornerColors_.fill(color); }
    void setColors(const std::array<irr::video::SColor, 4>& colors) { cornerColors_ = colors; }
    void setTextureCoordinates(const std::array<irr::core::vector2df, 4>& coordinates);
    /// Mirrors the current texture coordinates, so a second call undoes the first.
    void setMirroring(bool flipU, bool flipV);

    // The material of everything but outlines, which have shaders of their own.

    void setMaterialType(irr::video::E_MATERIAL_TYPE type) { material_.MaterialType = type; }
    irr::video::E_MATERIAL_TYPE getMaterialType() const { return material_.MaterialType; }
    void setTextureWrap(irr::video::E_TEXTURE_CLAMP u, irr::video::E_TEXTURE_CLAMP v);
    void setFiltering(bool bilinear, bool trilinear, int anisotropic);
    /// Texture layer 1, which some shaders read.
    void setSecondTexture(irr::video::ITexture* texture) { material_.setTexture(1, texture); }
    irr::video::ITexture* getSecondTexture() const { return material_.getTexture(1); }

    // Who draws much in a row switches the automatic reset off and resets at the end, before any 3D drawing.

    void setAutoResetTransformEnabled(bool enabled) { autoResetTransform_ = enabled; }
    void reset2DTransforms() { calculator_.reset2DTransforms(device_); }

    // Quads and lines

    /// `center` is a place on the quad, (0, 0) its upper left and (1, 1) its lower right corner: it comes to
    /// lie at `position`, and the quad turns about it.
    void draw(irr::video::ITexture* texture, const irr::core::vector2df& position,
              const irr::core::dimension2df& size, float angle, const irr::core::vector2df& center);
    void draw(irr::video::ITexture* texture, const irr::core::vector2di& position,
              const irr::core::dimension2di& size, float angle, const irr::core::vector2df& center);

    /// The same for a picture of which much is clear: draws only the rest, in the colour of the first corner.
    /// Looks at the picture once and keeps it, so it is nothing for pictures that change.
    void drawCutOut(irr::video::ITexture* texture, const irr::core::vector2df& position,
                    const irr::core::dimension2df& size, float angle, const irr::core::vector2df& center);

    /// Leaves the texture wrap at "repeat" when there is a clip rectangle.
    void draw(irr::video::ITexture* texture, const irr::core::recti& destination,
              const irr::core::recti* clip = nullptr);

    /// The texture runs along the line. `centerV` of the width lies on one side of it, 0.5 centres it.
    void drawLine(irr::video::ITexture* texture, const irr::core::vector2di& from,
                  const irr::core::vector2di& to, int width, float centerV);

    // Buffers of 2D vertices (see vertex2D.h), drawn with their own material

    void draw2DMeshBuffer(const irr::scene::IMeshBuffer& buffer);
    /// Scales and turns the buffer about its point `origin`, which comes to lie at `position`.
    void draw2DMeshBuffer(const irr::scene::IMeshBuffer& buffer, const irr::core::vector2df& position,
                          const irr::core::vector2df& scale, float angle, const irr::core::vector2df& origin,
                          const irr::core::recti* clip = nullptr);

    // Outlines: bands of `width` along the points. The texture repeats `uScale` times per pixel of length and
    // spans the width. Seen in the direction of the points, `alignment` of the width lies on the left, the
    // rest on the right. With `sharedVertices` the texture bends through the corners, else each piece has
    // its own straight part of it.

    void drawPolygon(const Points& points, irr::video::SColor colour, float width, float uScale,
                     irr::video::ITexture* texture, bool closed, float alignment, bool sharedVertices);

    /// Over which part of the width each edge of an outline fades, 0 to 0.5.
    void setDefaultPolygonAAValue(float part) { defaultPolygonAA_ = part; }
    float getDefaultPolygonAAValue() const { return defaultPolygonAA_; }

    /// Leaves the buffer empty when there is nothing to draw, or too much for one buffer.
    void fillPolygonMeshBuffer(irr::scene::SMeshBuffer& buffer, const Points& points,
                               irr::video::SColor colour, float width, float uScale,
                               irr::video::ITexture* texture, bool closed, float alignment,
                               bool sharedVertices, float aaWidth);

    /// A band along a circle, clockwise from 0 on the left over 90 at the top, through points at most
    /// `stepAngle` apart. In the colour of the first corner.
    void drawArc(irr::video::ITexture* texture, const irr::core::vector2di& center, float radius,
                 float startAngle, float endAngle, float stepAngle, int width, float uScale);

    void fillArcMeshBuffer(irr::scene::SMeshBuffer& buffer, irr::video::ITexture* texture,
                           const irr::core::vector2df& center, float radius, float startAngle, float endAngle,
                           float stepAngle, irr::video::SColor colour, float width, float uScale,
                           float alignment, bool sharedVertices, float aaWidth);

    // Areas

    /// Fills a polygon that does not cross itself. The texture starts at `textureMin` and has repeated
    /// `textureScale` times at `textureMax`.
    void drawFilledPolygon(const Points& points, irr::video::SColor colour,
                           const irr::core::vector2df& textureMin, const irr::core::vector2df& textureMax,
                           irr::video::ITexture* texture, float textureScale);

    /// A box around `inner`: the outer `textureCorner` of each side of the texture becomes corners of
    /// `cornerSize` pixels, the rest is stretched between them.
    void drawRectWithCorner(const irr::core::rectf& inner, float textureCorner, float cornerSize,
                            irr::video::ITexture* texture, irr::video::SColor colour,
                            const irr::core::recti* clip = nullptr);

    static void fillRectWithCornerMeshBuffer(irr::scene::SMeshBuffer& buffer, const irr::core::rectf& inner,
                                             float textureCorner, float cornerSize,
                                             irr::video::ITexture* texture, irr::video::SColor colour);

private:
    static void createPolygonMaterials(irr::video::IVideoDriver& driver);

    /// `shape_`, empty or not, with the drawing material.
    irr::scene::SMeshBuffer& startShape(irr::video::ITexture* texture);
    void drawShape();
    void drawInPixels(const irr::scene::IMeshBuffer& buffer, const irr::video::SMaterial& material);
    void drawTurned(const irr::scene::IMeshBuffer& buffer, const irr::video::SMaterial& material,
                    const irr::core::vector2df& position, const irr::core::vector2df& scale, float angle,
                    const irr::core::vector2df& origin);
    irr::core::recti visiblePart(const irr::core::recti& clip) const;

    irr::IrrlichtDevice& device_;
    irr::video::IVideoDriver& driver_;
    Camera2DParameterCalculator calculator_;
    bool autoResetTransform_ = true;

    irr::video::SMaterial material_;
    std::array<irr::video::SColor, 4> cornerColors_;
    std::array<irr::core::vector2df, 4> textureCoordinates_;
    float defaultPolygonAA_ = 0;

    // Shaders of outlines with and without a texture. The numbers belong to one device.
    static inline irr::video::E_MATERIAL_TYPE polyMatType_ = irr::video::EMT_TRANSPARENT_ALPHA_CHANNEL;
    static inline irr::video::E_MATERIAL_TYPE polyMatNoTexType_ = irr::video::EMT_TRANSPARENT_ALPHA_CHANNEL;

    std::unordered_map<const irr::video::ITexture*, CutOut> cutOuts_;

    // Rewritten by every drawing, kept for their storage
    irr::scene::SMeshBuffer quad_;
    irr::scene::SMeshBuffer shape_;
    Points arc_;
    Points outline_;
    Points triangles_;
};

/// Prepares a material for 2D drawing.
void set2DMaterialParams(irr::video::SMaterial& material, irr::video::E_TEXTURE_CLAMP u,
                         irr::video::E_TEXTURE_CLAMP v, irr::video::E_MATERIAL_TYPE type);

/// The frame of `area` and in it a bar that grows to the right. Needs the whole window as viewport.
void drawLoadingBar(irr::IrrlichtDevice& device, irr::video::SColor colour, const irr::core::recti& area,
                    float progress);
