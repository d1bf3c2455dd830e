/*
 * Draws outlines and filled polygons through the shared buffer `shape_`. An outline is first
 * cleaned up into `outline_`, then built as a band of triangles and drawn with one of two shaders,
 * chosen by whether it has a texture. The shader numbers are static: the first drawer makes them,
 * later ones use them, and initStaticVars() makes the next drawer add them again. Filled polygons
 * are cut into triangles and keep the ordinary drawing material.
 */
#include <string>

#include "foundation/math/polygons.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/drawing/outlines.h"
#include "graphics/drawing/vertex2D.h"
#include "graphics/engine.h"
#include "graphics/materials/PolyShaderCallback.h"

using namespace irr;

static video::E_MATERIAL_TYPE addPolygonMaterial(video::IVideoDriver& driver, const std::string& defines) {
    auto* callback = new PolyShaderCallback;
    // The defines are put in front of the pixel shader's source, so one source yields both
    // variants.
    const video::E_MATERIAL_TYPE type = engine::addShader(driver, PolyShaderCallback::VertexShader,
                                                          (defines + PolyShaderCallback::PixelShader).c_str(),
                                                          *callback, video::EMT_TRANSPARENT_ALPHA_CHANNEL);
    callback->drop();  // the driver keeps it
    return type;
}

void Drawer2D::createPolygonMaterials(video::IVideoDriver& driver) {
    // The default type doubles as the mark for "not made yet". Only the textured variant is
    // tested, as both are made together.
    if (polyMatType_ != video::EMT_TRANSPARENT_ALPHA_CHANNEL) return;
    polyMatType_ = addPolygonMaterial(driver, "");
    polyMatNoTexType_ = addPolygonMaterial(driver, "#define NO_TEXTURE\n");
}

void Drawer2D::initStaticVars() {
    Camera2DParameterCalculator::initStaticVars();
    polyMatType_ = polyMatNoTexType_ = video::EMT_TRANSPARENT_ALPHA_CHANNEL;
}

void Drawer2D::drawPolygon(const Points& points, video::SColor colour, float width, float uScale,
                           video::ITexture* texture, bool closed, float alignment, bool sharedVertices) {
    fillPolygonMeshBuffer(startShape(texture), points, colour, width, uScale, texture, closed, alignment,
                          sharedVertices, defaultPolygonAA_);
    drawShape();
}

void Drawer2D::fillPolygonMeshBuffer(scene::SMeshBuffer& buffer, const Points& points, video::SColor colour,
                                     float width, float uScale, video::ITexture* texture, bool closed,
                                     float alignment, bool sharedVertices, float aaWidth) {
    buffer.Material.BackfaceCulling = false;
    // Overrides the type set with setMaterialType(). The rest of the buffer's material, apart from
    // culling, texture and shininess, is left as the caller made it.
    buffer.Material.setTexture(0, texture);
    buffer.Material.MaterialType = texture ? polyMatType_ : polyMatNoTexType_;
    // The fade travels in the shininess, so it stays with the buffer until that is drawn.
    buffer.Material.Shininess = aaWidth;
    // Empties `outline_` before it reads `points`, so the two must not be the same list. That is
    // why arcs are collected in `arc_`.
    preprocessPoly(points, outline_, width, alignment, closed);
    buildBand(buffer, outline_, {width, alignment, uScale, closed, sharedVertices}, colour);
}

void Drawer2D::drawFilledPolygon(const Points& points, video::SColor colour,
                                 const core::vector2df& textureMin, const core::vector2df& textureMax,
                                 video::ITexture* texture, float textureScale) {
    triangles_.set_used(0);
    Triangulate::Process(points, triangles_);  // what it found before it failed is worth drawing

    scene::SMeshBuffer& shape = startShape(texture);
    shape.Vertices.set_used(0);
    shape.Indices.set_used(0);
    const core::vector2df extent = textureMax - textureMin;
    for (u32 i = 0; i < triangles_.size(); ++i) {
        // The place within the texture area, per axis, so `textureMin` and `textureMax` must
        // differ in both. From (100, 100) to (300, 200) with a scale of 2, the point (200, 150) is
        // at (0.5, 0.5) and gets the coordinates (1, 1).
        const core::vector2df place = (triangles_[i] - textureMin) / extent;
        shape.Vertices.push_back(vertex2D(triangles_[i], colour, place * textureScale));
        // Triangles share no vertices here, so the indices simply count up.
        shape.Indices.push_back(static_cast<u16>(i));
    }
    drawShape();
}
