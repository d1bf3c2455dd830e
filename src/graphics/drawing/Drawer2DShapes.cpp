/*
 * Reduces lines, arcs and framed boxes to the quads, outlines and buffers of the drawer. A line is
 * a turned quad, an arc is a list of points handed to the outline code, and a box is a grid of
 * nine cells. The loading bar stands apart: it uses the driver's own rectangles and none of the
 * drawer's state.
 */
#include <algorithm>
#include <cmath>

#include "foundation/math/angles.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/drawing/vertex2D.h"

using namespace irr;

void Drawer2D::drawLine(video::ITexture* texture, const core::vector2di& from, const core::vector2di& to,
                        int width, float centerV) {
    if (from == to) return;
    // Subtracting as double keeps far-apart integer coordinates from overflowing.
    const double dx = double(to.X) - from.X, dy = double(to.Y) - from.Y;
    // y points down but angles run counter-clockwise, hence -dy. From (10, 10) to (13, 6) gives dx
    // = 3 and dy = -4: about 53 degrees and a length of 5.
    const double angle = std::atan2(-dy, dx) * core::RADTODEG64;
    const double length = std::floor(std::hypot(dx, dy) + 0.5);
    draw(texture, core::vector2df(from.X, from.Y), core::dimension2df(length, width),
         static_cast<float>(angle), {0, centerV});
}

void Drawer2D::drawArc(video::ITexture* texture, const core::vector2di& center, float radius,
                       float startAngle, float endAngle, float stepAngle, int width, float uScale) {
    // Clockwise, the right side of the arc faces the centre. An alignment of 0.01 therefore puts
    // 99% of the width inside `radius`, which is nearly the outer edge. The fade is fixed at 0.1
    // and ignores the default one.
    fillArcMeshBuffer(startShape(texture), texture, core::vector2df(center.X, center.Y), radius, startAngle,
                      endAngle, stepAngle, cornerColors_[0], width, uScale, 0.01f, true, 0.1f);
    drawShape();
}

void Drawer2D::fillArcMeshBuffer(scene::SMeshBuffer& buffer, video::ITexture* texture,
                                 const core::vector2df& center, float radius, float startAngle,
                                 float endAngle, float stepAngle, video::SColor colour, float width,
                                 float uScale, float alignment, bool sharedVertices, float aaWidth) {
    const double start = Angle0to360(startAngle);
    double end = Angle0to360(endAngle);
    // Lets the arc run on past 360: from 270 to 45 becomes 270 to 405, a sweep of 135 degrees.
    // Equal angles yield two points in one place, of which the outline code makes no band.
    if (start > end) end += 360;

    arc_.set_used(0);
    const double steps = (end - start) / stepAngle;
    if (steps >= 0 && steps < MaxVertices2D) {  // a step of 0 or less is nothing to go by
        // Rounds down and adds one, so no piece exceeds `stepAngle`: 90 degrees in steps of 20 are
        // 4.5 steps, hence 5 pieces of 18 degrees and 6 points. The test above also keeps infinity
        // and NaN out of this cast.
        const u32 pieces = static_cast<u32>(steps) + 1;
        for (u32 i = 0; i <= pieces; ++i) {
            const double angle = (start + (end - start) * i / pieces) / degreesPerRadian;
            arc_.push_back(center - core::vector2df(std::cos(angle), std::sin(angle)) * radius);
        }
    }
    fillPolygonMeshBuffer(buffer, arc_, colour, width, uScale, texture, false, alignment, sharedVertices,
                          aaWidth);
}

void Drawer2D::drawRectWithCorner(const core::rectf& inner, float textureCorner, float cornerSize,
                                  video::ITexture* texture, video::SColor colour, const core::recti* clip) {
    fillRectWithCornerMeshBuffer(startShape(texture), inner, textureCorner, cornerSize, texture, colour);
    // The clipped overload is called with a transform that changes nothing, because it shifts the
    // box into the smaller viewport.
    if (clip)
        draw2DMeshBuffer(shape_, {0, 0}, {1, 1}, 0, {0, 0}, clip);
    else
        drawShape();
}

void Drawer2D::fillRectWithCornerMeshBuffer(scene::SMeshBuffer& buffer, const core::rectf& inner,
                                            float textureCorner, float cornerSize, video::ITexture* texture,
                                            video::SColor colour) {
    const core::vector2df upperLeft = inner.UpperLeftCorner, lowerRight = inner.LowerRightCorner;
    // Grid lines of the box. An inner box from 10 to 110 with corners of 8 gives 2, 10, 110, 118;
    // a `textureCorner` of 0.25 pairs them with 0, 0.25, 0.75, 1.
    const float x[] = {upperLeft.X - cornerSize, upperLeft.X, lowerRight.X, lowerRight.X + cornerSize};
    const float y[] = {upperLeft.Y - cornerSize, upperLeft.Y, lowerRight.Y, lowerRight.Y + cornerSize};
    const float uv[] = {0, textureCorner, 1 - textureCorner, 1};

    buffer.Material.BackfaceCulling = false;
    buffer.Material.setTexture(0, texture);
    buffer.Vertices.set_used(0);
    buffer.Indices.set_used(0);
    for (u32 row = 0; row < 4; ++row)
        for (u32 column = 0; column < 4; ++column)
            buffer.Vertices.push_back(vertex2D({x[column], y[row]}, colour, {uv[column], uv[row]}));
    // Vertices lie row by row, four to a row, so a cell's lower corners are 4 further on. The cell
    // in row 1, column 2 starts at 6 and uses 6, 10, 7 and 7, 10, 11.
    for (u32 row = 0; row < 3; ++row)
        for (u32 column = 0; column < 3; ++column)
            for (const u32 corner : {0, 4, 1, 1, 4, 5})
                buffer.Indices.push_back(static_cast<u16>(4 * row + column + corner));
    buffer.setDirty();
    buffer.recalculateBoundingBox();
}

void drawLoadingBar(IrrlichtDevice& device, video::SColor colour, const core::recti& area, float progress) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    driver.draw2DRectangleOutline(area, colour);

    // A fifth of the shorter side: an area of 200 × 20 gets a margin of 4 and a bar of at most 192
    // × 12, 96 wide at a progress of 0.5.
    const s32 margin = static_cast<s32>(0.2f * std::min(area.getWidth(), area.getHeight()));
    core::recti bar(area.UpperLeftCorner + core::vector2di(margin, margin),
                    area.LowerRightCorner - core::vector2di(margin, margin));
    bar.LowerRightCorner.X = bar.UpperLeftCorner.X + static_cast<s32>(bar.getWidth() * progress);
    driver.draw2DRectangle(colour, bar);
}
