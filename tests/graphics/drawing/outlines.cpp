/*
 * Checks the steps that turn an outline into a textured band of triangles: preprocessPoly() drops
 * points that lie too close and adds some beside sharp corners, optimizePolygon() removes doubles
 * and spikes, and buildBand() fills a mesh buffer. They are tested apart, on small outlines whose
 * results can be worked out by hand. The helpers convert between the engine's arrays and
 * std::vector, on which the matchers work.
 */
#include "graphics/drawing/outlines.h"

#include <gmock/gmock.h>

#include <cmath>
#include <vector>

using namespace irr;
using testing::ElementsAre;

namespace {

using Points = core::array<core::vector2df>;

Points toOutline(std::initializer_list<core::vector2df> list) {
    Points result;
    for (const core::vector2df& point : list) result.push_back(point);
    return result;
}

std::vector<core::vector2df> all(const Points& points) {
    return {points.const_pointer(), points.const_pointer() + points.size()};
}

MATCHER_P2(IsAt, x, y, "") { return arg.getDistanceFrom(core::vector2df(x, y)) < 0.001f; }

std::vector<core::vector2df> prepared(std::initializer_list<core::vector2df> list, float width, bool closed,
                                      float alignment = 0.5f) {
    Points result;
    preprocessPoly(toOutline(list), result, width, alignment, closed);
    return all(result);
}

std::vector<core::vector2df> optimized(std::initializer_list<core::vector2df> list, float tolerance,
                                       bool closed) {
    Points result = toOutline(list);
    optimizePolygon(result, tolerance, closed);
    return all(result);
}

// Measured from the X axis towards positive Y: 60 degrees and a length of 100 give (50, 86.6).
core::vector2df towards(float degrees, float length) {
    return core::vector2df(std::cos(degrees * core::DEGTORAD), std::sin(degrees * core::DEGTORAD)) * length;
}

}  // namespace

TEST(preprocessPoly, DropsPointsThatLieTooClose) {
    EXPECT_THAT(prepared({{0, 0}, {0.03f, 0}, {50, 0}, {50, 0}, {99, 0}}, 4, false),
                ElementsAre(IsAt(0, 0), IsAt(50, 0), IsAt(99, 0)));
    // In a ring a repeated first point is a double. The one at the start goes and the one at the
    // end stays, so the result begins at (99, 0).
    EXPECT_THAT(prepared({{0, 0}, {99, 0}, {99, 99}, {0, 99}, {0, 0}}, 4, true),
                ElementsAre(IsAt(99, 0), IsAt(99, 99), IsAt(0, 99), IsAt(0, 0)));
    EXPECT_THAT(prepared({{0, 0}, {99, 0}, {98.98f, 0.02f}}, 4, false), ElementsAre(IsAt(0, 0), IsAt(99, 0)))
        << "no sharp corner at the end";
    EXPECT_EQ(prepared({{0, 0}, {0.03f, 0}}, 4, false).size(), 1u);
    EXPECT_TRUE(prepared({{0, 0}}, 4, true).empty());
}

TEST(preprocessPoly, GivesSharpCornersAPointOnEitherLeg) {
    // Half the width divided by the tangent of half the corner, about 3.46. That far along the
    // legs the inner edges of the band meet.
    const float reach = 2 / std::tan(30 * core::DEGTORAD);
    const core::vector2df leg = towards(60, reach);
    EXPECT_THAT(
        prepared({{100, 0}, {0, 0}, towards(60, 100)}, 4, false),
        ElementsAre(IsAt(100, 0), IsAt(reach, 0), IsAt(0, 0), IsAt(leg.X, leg.Y), IsAt(50, 86.6025f)));
    EXPECT_EQ(prepared({{0, 0}, {100, 0}, {50, 70}, {0, 0}}, 4, true).size(), 9u) << "first point repeated";
    EXPECT_EQ(prepared({{100, 0}, {0, 0}, {0, 100}}, 4, false).size(), 3u) << "a right angle is not sharp";
    // Here half the corner is 0 degrees, its tangent is zero too, and the reach would be endless.
    EXPECT_EQ(prepared({{100, 0}, {0, 0}, {100, 0}}, 4, false).size(), 3u) << "turned right back";
}

TEST(preprocessPoly, MeasuresTheLegsOnTheInnerSide) {
    const std::initializer_list<core::vector2df> corner = {{100, 0}, {0, 0}, towards(60, 100)};
    const float tangent = std::tan(30 * core::DEGTORAD);
    // With an alignment of 0.25 only 1 of the 4 units lies on the inner side, so the reach is 1 /
    // 0.577 = 1.73. An alignment of 2 counts as 0.99.
    EXPECT_NEAR(prepared(corner, 4, false, 0.25f)[1].X, 4 * 0.25f / tangent, 0.001f);
    EXPECT_NEAR(prepared(corner, 4, false, 2)[1].X, 4 * 0.99f / tangent, 0.001f);
}

TEST(preprocessPoly, KeepsEachPointOfARingOnce) {
    // From the last corner back to the first one it is too short a way for a point in between.
    const auto ring = prepared({{0, 0}, {100, 2}, {3, 3}}, 4, true);
    // The corner at (0, 0) has about 44 degrees and would want a point 4.97 along each leg, but
    // (3, 3) is only 4.24 away.
    EXPECT_THAT(ring, testing::Contains(IsAt(0, 0)).Times(1));
}

TEST(optimizePolygon, RemovesDoublesAndSpikesOnly) {
    EXPECT_EQ(optimized({{0, 0}, {5, 0}, {10, 0}}, 0.01f, false).size(), 3u) << "a straight run";
    // The way to (10, 0) and back encloses no area, so the tip goes and the end point stays.
    EXPECT_THAT(optimized({{0, 0}, {10, 0}, {5, 0}}, 0.01f, false), ElementsAre(IsAt(0, 0), IsAt(5, 0)));
    EXPECT_EQ(optimized({{0, 0}, {0, 0}}, 0.01f, true).size(), 2u) << "nothing to remove from";

    // Without its tip the spike is a double point.
    EXPECT_THAT(optimized({{0, 0}, {10, 0}, {10, 10}, {10, 30}, {10, 10}, {0, 10}}, 0.01f, true),
                ElementsAre(IsAt(0, 0), IsAt(10, 0), IsAt(10, 10), IsAt(0, 10)));
    EXPECT_THAT(optimized({{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}, 0.01f, true),
                ElementsAre(IsAt(10, 0), IsAt(10, 10), IsAt(0, 10), IsAt(0, 0)));
}

// Builds bands 4 wide, with a texture that advances by 0.1 per unit of length, into one buffer
// that later calls in a test fill again. Vertices come in pairs, one for either edge of the band.
class Band : public testing::Test {
protected:
    void build(std::initializer_list<core::vector2df> outline, bool closed, bool sharedVertices,
               float alignment = 0.5f) {
        buildBand(buffer, toOutline(outline), {4, alignment, 0.1f, closed, sharedVertices},
                  video::SColor(0xFF102030));
    }
    core::vector2df place(u32 vertex) const {
        return {buffer.Vertices[vertex].Pos.X, buffer.Vertices[vertex].Pos.Y};
    }
    core::vector2df texture(u32 vertex) const { return buffer.Vertices[vertex].TCoords; }

    scene::SMeshBuffer buffer;
};

TEST_F(Band, RunsAlongALine) {
    build({{0, 0}, {10, 0}}, false, true);
    ASSERT_EQ(buffer.getVertexCount(), 4u);
    ASSERT_EQ(buffer.getIndexCount(), 6u);
    EXPECT_THAT(place(0), IsAt(0, -2));
    EXPECT_THAT(place(1), IsAt(0, 2));
    EXPECT_THAT(place(2), IsAt(10, -2));
    EXPECT_THAT(place(3), IsAt(10, 2));
    EXPECT_THAT(texture(0), IsAt(0, 0));
    EXPECT_THAT(texture(3), IsAt(1, 1));
    EXPECT_EQ(buffer.Vertices[0].Pos.Z, 1);
    EXPECT_EQ(buffer.Vertices[0].Color, video::SColor(0xFF102030));

    build({{0, 0}, {10, 0}}, false, true, 0.25f);
    EXPECT_THAT(place(0), IsAt(0, -1));
    EXPECT_THAT(place(1), IsAt(0, 3));
}

TEST_F(Band, OfTwoClosedPointsRunsThereAndBack) {
    build({{0, 0}, {10, 0}}, true, true);
    ASSERT_EQ(buffer.getVertexCount(), 6u);
    ASSERT_EQ(buffer.getIndexCount(), 12u);
    EXPECT_THAT(place(2), IsAt(10, -2));
    EXPECT_THAT(place(4), IsAt(0, -2));
    // The start is repeated as a third pair, so that U can run on to 20 * 0.1 = 2 instead of
    // falling back to 0.
    EXPECT_THAT(texture(4), IsAt(2, 0));
}

TEST_F(Band, MitresItsCorners) {
    build({{0, 0}, {10, 0}, {10, 10}}, false, true);
    EXPECT_THAT(place(2), IsAt(12, -2));
    EXPECT_THAT(place(3), IsAt(8, 2));

    build({{100, 0}, {0, 0}, towards(20, 100)}, false, true);
    // A full mitre at 20 degrees would be 4 / sin(10) = 23 long. The factor is 1 / sin(22.5),
    // which is the mitre of a 45 degree corner, and the length is held there.
    EXPECT_NEAR(place(2).getDistanceFrom(place(3)), 4 * 2.6131258f, 0.001f) << "a sharp corner sticks out";
}

TEST_F(Band, TexturesEachPieceStraightWhenVerticesAreNotShared) {
    build({{0, 0}, {10, 0}, {10, 10}}, true, false);
    ASSERT_EQ(buffer.getVertexCount(), 12u);
    ASSERT_EQ(buffer.getIndexCount(), 18u);
    // The outer vertex is at X = 12, so the first piece sees it at 1.2, and the inner one at X = 8
    // gets 0.8. For the next piece, which runs down from the corner, the outer vertex lies 2
    // before its start.
    EXPECT_THAT(texture(2), IsAt(1.2f, 0));  // outer edge of the first corner, seen from before it
    EXPECT_THAT(texture(3), IsAt(0.8f, 1));
    EXPECT_THAT(texture(4), IsAt(0.8f, 0));  // and from behind it
    EXPECT_THAT(texture(5), IsAt(1.2f, 1));
    // The mitre offsets of the two vertices cancel out, which leaves twice the length (10 + 10 +
    // 14.142) * 0.1.
    EXPECT_NEAR(texture(10).X + texture(11).X, 2 * 3.41421f, 0.001f) << "the whole way round";
}

TEST_F(Band, StaysEmptyWithoutLengthAndBeyondTheRangeOfIndices) {
    build({{0, 0}, {10, 0}}, false, true);
    // A single point has to empty the buffer, not leave the band of the build before.
    build({{0, 0}}, false, true);
    EXPECT_EQ(buffer.getIndexCount(), 0u);

    const auto indices = [&](u32 count) {
        Points line;
        for (u32 i = 0; i < count; ++i) line.push_back({float(i), 0});
        buildBand(buffer, line, {4, 0.5f, 0.1f, false, true}, video::SColor(0));
        return buffer.getIndexCount();
    };
    // Indices have 16 bits: 32768 points make 65536 vertices, the last of them number 65535. One
    // more point does not fit, and the band is left out rather than wrapped round.
    EXPECT_EQ(indices(32768), 6u * 32767);
    EXPECT_EQ(buffer.Indices.getLast(), 65533);
    EXPECT_EQ(indices(32769), 0u);
}
