/*
 * Turns a list of points into a band of triangles with a given width. preprocessPoly() drops
 * points that are too close together and adds points beside sharp corners; buildBand() then walks
 * the result, asks across() for the band's cross-section at each end of a piece and joins the
 * sections with two triangles per piece. optimizePolygon() is a separate step that removes spikes
 * from a list in place. On screen y points down, so a positive cross product means a turn to the
 * right.
 */
#include "graphics/drawing/outlines.h"

#include <algorithm>
#include <cmath>

#include "graphics/drawing/vertex2D.h"

using namespace irr;

namespace {

using Points = core::array<core::vector2df>;

core::vector2df unit(const core::vector2df& v) {
    const float length = v.getLength();
    // A vector of length 0 is returned as it is, which avoids dividing by 0.
    return length > 0 ? v / length : v;
}

float cross(const core::vector2df& a, const core::vector2df& b) { return a.X * b.Y - a.Y * b.X; }

/// To the right on the screen.
core::vector2df normal(const core::vector2df& direction) { return {-direction.Y, direction.X}; }

/// Empties a list, but keeps its storage and makes room for `count` entries.
template <class T>
void startEmpty(core::array<T>& list, u32 count) {
    list.set_used(0);
    if (list.allocated_size() < count) list.reallocate(count);
}

/// Whether the outline turns back at `cur`, or has a neighbour right there.
bool isRemovable(const core::vector2df& prev, const core::vector2df& cur, const core::vector2df& next,
                 double tolerance) {
    const core::vector2d<double> back(double(prev.X) - cur.X, double(prev.Y) - cur.Y);
    const core::vector2d<double> ahead(double(next.X) - cur.X, double(next.Y) - cur.Y);
    const double lengths = back.getLength() * ahead.getLength();
    // For legs a and b with the angle t between them this is |a||b|(1 - cos t) / 2. It is near 0
    // when both legs point the same way, as at the tip of a spike, and largest for a straight
    // line. Legs (10, 0) and (10, 1) give about 0.25, legs (-10, 0) and (10, 0) give 100.
    return lengths < tolerance * 0.001 || lengths < 1e-6 ||
           (lengths - back.dotProduct(ahead)) / 2 < tolerance;
}

/// How far from a corner sharper than 90 degrees the band's inner edges meet, measured along its legs.
/// 0 for other corners.
float reachOfCorner(const core::vector2df& previous, const core::vector2df& corner,
                    const core::vector2df& next, float width, float alignment) {
    const core::vector2df back = unit(previous - corner);
    const core::vector2df ahead = unit(next - corner);
    // Rounding can push the product of two unit vectors slightly past 1, where acos gives NaN,
    // hence the clamp.
    const float half = std::acos(std::clamp(back.dotProduct(ahead), -1.0f, 1.0f)) / 2;
    if (half >= core::PI / 4) return 0;
    // A positive product of the two legs means the outline turns left here, so the inner side is
    // the left one, which has `alignment` of the width.
    const float innerPart = cross(back, ahead) > 0 ? alignment : 1 - alignment;
    // Half the angle and the inner width form a right triangle: 60 degrees, a width of 10 and an
    // alignment of 0.5 give 5 / tan 30° = 8.66. The lower bound keeps the result apart from 0,
    // which means "not sharp".
    return std::max(innerPart * width / std::tan(half), 0.0001f);
}

}  // namespace

void preprocessPoly(const Points& input, Points& output, float width, float alignment, bool closed) {
    const u32 n = input.size();
    // An input point yields at most three: one before the corner, the corner and one after it.
    startEmpty(output, 3 * n);
    if (n < 2) return;

    const float tooClose = width * 0.01f;
    // A closed outline starts by looking back at its last point. If that repeats the first one,
    // the first is skipped as too close and the last is added in its stead.
    core::vector2df previous = input[closed ? n - 1 : 0];
    const auto add = [&](const core::vector2df& point) {
        output.push_back(point);
        previous = point;
    };
    if (!closed) add(input[0]);

    for (u32 i = closed ? 0 : 1; i < n; ++i) {
        const core::vector2df current = input[i];
        const float distance = current.getDistanceFrom(previous);
        if (distance <= tooClose) continue;

        u32 ahead = i + 1;  // the next point elsewhere: closed outlines often repeat their first one
        while (ahead < (closed ? i + n : n) && input[ahead % n].getDistanceFrom(current) <= tooClose) ++ahead;
        // The end of an open outline has no corner; `next` would wrap round to the first point
        // there.
        const bool isEnd = !closed && ahead == n;
        const core::vector2df next = input[ahead % n];
        const float reach =
            isEnd ? 0 : reachOfCorner(previous, current, next, width, std::clamp(alignment, 0.01f, 0.99f));
        const float margin = reach + 0.0001f;
        // The leg back to the previous point is too short for an extra point, so the corner goes
        // in alone. This also catches legs folded onto each other, whose reach is infinite.
        if (reach == 0 || distance <= margin) {
            add(current);
            continue;
        }
        // The added points lie on the straight legs, where the band has its plain cross-section.
        // The slant of the mitre is thus confined to the short pieces next to the corner.
        output.push_back(current + unit(previous - current) * reach);
        add(current);
        if (next.getDistanceFrom(current) > margin) {
            add(current + unit(next - current) * reach);
        } else if (ahead < n) {  // else the outline is closed and began with it
            add(next);
            // `next` is in the output already, so the loop goes on behind it.
            i = ahead;
        }
    }
}

void optimizePolygon(Points& points, float tolerance, bool closed) {
    const s32 n = points.size();
    if (n <= 2) return;
    const s32 first = closed ? 0 : 1;
    const s32 end = closed ? n : n - 1;
    const auto before = [&](s32 i) { return points[i > 0 ? i - 1 : n - 1]; };

    // Where the next kept point is written. It never overtakes `i`, so points still to be read
    // aren't overwritten.
    s32 kept = first;
    for (s32 i = first; i < end; ++i) {
        const core::vector2df current = points[i];
        const core::vector2df next = points[(i + 1) % n];
        // Example, open with a tolerance of 0.5: (0, 0), (10, 0), (20, 0), (10, 0), (10, 10). The
        // tip (20, 0) goes, then the first (10, 0), as `next` is at the same place. The second
        // (10, 0) is a right angle and stays.
        if (isRemovable(before(kept), current, next, tolerance)) {
            // Without the tip, the points kept before may stand at the end of a spike themselves.
            while (kept > first && isRemovable(before(kept - 1), points[kept - 1], next, tolerance)) --kept;
        } else {
            points[kept++] = current;
        }
    }
    if (!closed) points[kept++] = points[n - 1];
    points.set_used(kept);
}

namespace {

core::vector2df along(const Points& outline, u32 i) { return outline[(i + 1) % outline.size()] - outline[i]; }

/// From the left to the right edge of the band at a point of its outline.
core::vector2df across(const Points& outline, u32 i, const BandShape& shape) {
    const u32 n = outline.size();
    const core::vector2df in = unit(along(outline, (i + n - 1) % n));
    const core::vector2df out = unit(along(outline, i));

    const bool hasEnds = !shape.closed || n == 2;  // two closed points: there and back, without a corner
    if (hasEnds && i == 0) return normal(out) * shape.width;
    if (hasEnds && i == n - 1) return normal(in) * shape.width;

    // The sine of the turning angle, as both are unit vectors. Near 0 the division for the mitre
    // would blow up, so the normal of the mean direction is used instead.
    const float turn = cross(in, out);
    if (std::abs(turn) <= 0.1f) return unit(normal(in + out)) * shape.width;

    // For a right turn from (1, 0) to (0, 1) with a width of 10 this is (-10, 10), the diagonal
    // that meets both edges. In a left turn both factors change so that it still runs from left to
    // right.
    const core::vector2df mitre = (out - in) * (shape.width / turn);
    const float limit = shape.width * 2.6131258f;  // reached by corners of 45 degrees
    const float length = mitre.getLength();
    return length > limit ? mitre * (limit / length) : mitre;
}

}  // namespace

void buildBand(scene::SMeshBuffer& buffer, const Points& outline, const BandShape& shape,
               video::SColor colour) {
    const u32 n = outline.size();
    const u32 pieces = n < 2 ? 0 : shape.closed ? n : n - 1;
    // Shared, a closed square takes 10 vertices, not 8: its first pair comes again at the end,
    // because `u` has run on by then. Unshared it takes 16.
    const u32 vertices = shape.sharedVertices ? 2 * pieces + 2 : 4 * pieces;
    const bool fits = vertices <= MaxVertices2D;
    startEmpty(buffer.Vertices, fits ? vertices : 0);
    startEmpty(buffer.Indices, fits ? 6 * pieces : 0);

    float u = 0;
    for (u32 i = 0; fits && i < pieces; ++i) {
        const core::vector2df piece = along(outline, i);
        const core::vector2df direction = unit(piece);
        const auto addEdges = [&](u32 at) {
            const core::vector2df& point = outline[at];
            const core::vector2df wide = across(outline, at, shape);
            const core::vector2df left = wide * -shape.alignment;
            const core::vector2df right = wide * (1 - shape.alignment);
            // At a mitre the two edges of a piece differ in length. Shifting `u` by the offset
            // along the piece keeps the texture upright: with a width of 10, an alignment of 0.5
            // and a `uScale` of 0.1, a right turn of 90 degrees ends at u + 0.5 on the left and u
            // - 0.5 on the right.
            const float straight = shape.sharedVertices ? 0 : shape.uScale;
            buffer.Vertices.push_back(
                vertex2D(point + left, colour, {u + straight * left.dotProduct(direction), 0}));
            buffer.Vertices.push_back(
                vertex2D(point + right, colour, {u + straight * right.dotProduct(direction), 1}));
        };
        if (i == 0 || !shape.sharedVertices) addEdges(i);
        // Has to stand between the two calls: addEdges() reads `u` by reference, and the far end
        // needs the advanced value.
        u += shape.uScale * piece.getLength();
        addEdges((i + 1) % n);

        // The last four vertices are the near left, near right, far left and far right of this
        // piece, whether the near pair was added now or by the piece before.
        const u32 start = buffer.Vertices.size() - 4;
        for (const u32 corner : {0, 2, 3, 0, 3, 1})
            buffer.Indices.push_back(static_cast<u16>(start + corner));
    }
    buffer.setDirty();
    buffer.recalculateBoundingBox();
}
