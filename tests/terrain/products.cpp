// What is made of heights: meshes, images, profiles and colours.

#include <gmock/gmock.h>

#include <numbers>
#include <random>

#include "foundation/geo/geodesy.h"
#include "terrain/ComputedGround.h"
#include "terrain/ImageCall.h"
#include "terrain/PointCall.h"
#include "terrain/meshes/TerrainMeshBuilder.h"
#include "terrain/terrainColor.h"

using namespace irr;

namespace {

class TerrainProducts : public testing::Test {
protected:
    static constexpr ChartPosition home{8.5, 47.5};
    static ChartPosition move(double east, double north) {
        return Vector3df642ChartPosition(home, {east, 0, north});
    }

    /// 2000 m at home, rising by 10 % to the east and 5 % to the north.
    void tiltGround() {
        ground.compute = [](ChartPosition position, double) {
            const auto place = ChartPosition2Vector3df64(home, position);
            return 2000 + place.X / 10 + place.Z / 20;
        };
    }
    // Ground that rises by a in X and b in Z has the normal (-a, 1, -b) before scaling: here 0.1
    // and 0.05.
    const core::vector3df tiltedNormal = core::vector3df(-0.1f, 1, -0.05f).normalize();

    const scene::SMeshBuffer& getBuffer() const {
        return static_cast<scene::SMeshBuffer&>(*mesh.mesh->getMeshBuffer(0));
    }
    const video::S3DVertex& getVertex(int index) const { return getBuffer().Vertices[index]; }
    core::triangle3df getTriangle(u32 number) const {
        const auto corner = [&](u32 i) { return getVertex(getBuffer().Indices[3 * number + i]).Pos; };
        return {corner(0), corner(1), corner(2)};
    }

    const Counted<IrrlichtDevice> device{createDevice(video::EDT_NULL)};
    ComputedGround ground;
    TerrainMeshBuilder builder{ground, *device->getSceneManager()->getMeshManipulator(), 181};
    TerrainMesh mesh;
};

}  // namespace

TEST_F(TerrainProducts, NearMeshIsDenserAtItsCentreAndDrawsInwards) {
    ASSERT_TRUE(builder.buildNearMesh(mesh, home, 500));
    EXPECT_EQ(std::tie(mesh.undefined, mesh.minHeight, mesh.averageHeight, mesh.maxHeight, mesh.center),
              std::tuple(false, 100., 100., 101., home));
    // Row 90 of 181 runs through the centre, and column 91 is the first to the east of it. Even
    // spacing would put it at 111 m and column 135 at 5000 m.
    EXPECT_NEAR(getVertex(90 * 181 + 91).Pos.X, 63.67, 0.01);
    EXPECT_NEAR(getVertex(90 * 181 + 135).Pos.X, 3529.7, 0.1);
    EXPECT_EQ(getVertex(90 * 181 + 180).Pos, core::vector3df(10000, 100, 0));
    EXPECT_EQ(getVertex(0).Pos, core::vector3df(-10000, 100, 10000));

    ASSERT_EQ(getBuffer().getIndexCount(), 6u * 180 * 180);
    // The first triangle drawn starts at a corner, 14,142 m away, the last near the centre. The
    // length includes the 100 m of height, so 150 allows 112 m on the ground.
    EXPECT_GT(getTriangle(0).pointA.getLength(), 14000);
    EXPECT_LT(getTriangle(2 * 180 * 180 - 1).pointA.getLength(), 150);
    EXPECT_GT(getTriangle(0).getNormal().Y, 0);
}

TEST_F(TerrainProducts, NearMeshLeadsTheAircraftOverAGridThatStays) {
    tiltGround();
    builder.setGridSize(926);
    // Tells where home lies within a grid cell, whatever the mesh's centre: a texture unit holds
    // 100 cells, and the centre's way east is taken off in cells of 926 m. A grid fixed to the
    // ground keeps this number.
    const auto getPlaceInCell = [this](double centreEast) {
        const double cells = getVertex(90 * 181 + 90).TCoords.X * 100 - centreEast / 926;
        return cells - std::floor(cells);
    };
    ASSERT_TRUE(builder.buildNearMesh(mesh, home, 500));
    // Corners and edges count too: they lack neighbours on one side, and their normals still have
    // to follow the slope.
    for (const int index : {0, 90, 90 * 181 + 90, 181 * 181 - 1})
        EXPECT_TRUE(getVertex(index).Normal.equals(tiltedNormal, 1e-3f)) << index;
    EXPECT_EQ(mesh.mesh->getBoundingBox(), core::aabbox3df(-10000, 500, -10000, 10000, 3500, 10000));
    const double placeInCell = getPlaceInCell(0);

    // A move of 299 m with 99 more in the last argument is not enough for a new mesh, but 101 more
    // at the same place is.
    EXPECT_FALSE(builder.buildNearMesh(mesh, move(299, 0), 599));
    ASSERT_TRUE(builder.buildNearMesh(mesh, home, 601));
    EXPECT_LT(calcDistance2(mesh.center, home), 0.01);
    const u32 verticesVersion = getBuffer().getChangedID_Vertex();
    const u32 indicesVersion = getBuffer().getChangedID_Index();
    ASSERT_TRUE(builder.buildNearMesh(mesh, move(3000, 0), 601));
    // The centre lies 150 m ahead in the direction of the move. That is 3150 / 926 = 3.4 cells, by
    // which the texture has to shift against the mesh.
    EXPECT_LT(calcDistance2(mesh.center, move(3150, 0)), 0.01);
    EXPECT_NEAR(getPlaceInCell(3150), placeInCell, 0.001);
    // The triangles join the same vertex numbers at each place, so only the vertices count as
    // changed.
    EXPECT_NE(getBuffer().getChangedID_Vertex(), verticesVersion);
    EXPECT_EQ(getBuffer().getChangedID_Index(), indicesVersion);

    ground.compute = [](ChartPosition, double) { return INFINITY; };
    // The place and the last argument are as before; without this the builder would keep the mesh
    // despite the new ground.
    builder.forgetBuilds();
    ASSERT_TRUE(builder.buildNearMesh(mesh, move(3000, 0), 601));
    EXPECT_EQ(std::tie(mesh.undefined, mesh.minHeight, mesh.maxHeight), std::tuple(true, 0., 1.));
}

TEST_F(TerrainProducts, WideMeshIsRingsWithASkirt) {
    // Makes the heights show the grain that was asked for, from 137 m to 6103 m.
    ground.computeHighest = [](ChartPosition, GroundExtent, double grain) { return grain; };
    ASSERT_TRUE(builder.buildWideMesh(mesh, home));
    ASSERT_EQ(getBuffer().getVertexCount(), 32660u);
    ASSERT_EQ(getBuffer().getIndexCount(), 194580u);
    EXPECT_NEAR(mesh.minHeight, 136.574, 0.001);
    EXPECT_NEAR(mesh.maxHeight, 6103.343, 0.001);
    // Vertex 0 belongs to the skirt at the inner edge. It hangs below its height by the mesh's
    // whole range, 6103.343 - 136.574 = 5966.769.
    EXPECT_TRUE(getVertex(0).Pos.equals({0, 136.574f - 5966.769f, 5000}, 0.01f));
    EXPECT_GT(getVertex(1).Pos.X, 0) << "clockwise";
    EXPECT_NEAR(getTriangle(0).pointA.Z, 223000, 500);
    EXPECT_GT(getTriangle(0).getNormal().Y, 0);

    ground.computeHighest = nullptr;
    tiltGround();
    EXPECT_FALSE(builder.buildWideMesh(mesh, move(0, 4390)));
    ASSERT_TRUE(builder.buildWideMesh(mesh, move(0, 4410)));
    EXPECT_LT(calcDistance2(mesh.center, move(0, 6910)), 0.01);
    for (const int index : {0, 5000, 32659})
        EXPECT_TRUE(getVertex(index).Normal.equals(tiltedNormal, 1e-3f)) << index;

    // The limit counts from the mesh's centre, now at 6910: 2520 is 4390 m behind it and 2500 is
    // 4410 m, the same distances as in the two calls above.
    EXPECT_FALSE(builder.buildWideMesh(mesh, move(0, 9400)));
    EXPECT_FALSE(builder.buildWideMesh(mesh, move(0, 2520)));
    EXPECT_TRUE(builder.buildWideMesh(mesh, move(0, 2500))) << "or its hole would show after turning back";
}

TEST_F(TerrainProducts, MeshesShowEverySummitWhereverItStands) {
    struct Needle {
        core::vector3df place;
        float height;
    };
    std::vector<Needle> needles;
    ground.computeHighest = [&](ChartPosition middle, GroundExtent extent, double) {
        const core::vector3df place = ChartPosition2Vector3df(home, middle);
        float highest = 100;
        for (const Needle& needle : needles)
            if (std::abs(needle.place.X - place.X) <= extent.east / 2 &&
                std::abs(needle.place.Z - place.Z) <= extent.north / 2)
                highest = std::max(highest, needle.height);
        return highest;
    };
    // Each needle has its own height, so an exact match can't be another's. The vertex may stand
    // aside by 50 m plus a fortieth of the distance: 77.5 m at 1100 m, 5550 m at 220 km.
    const auto isDrawn = [&](const Needle& needle) {
        const float nearby = 50 + needle.place.getLength() / 40;
        const auto& vertices = getBuffer().Vertices;
        return std::any_of(vertices.const_pointer(), vertices.const_pointer() + vertices.size(),
                           [&](const video::S3DVertex& vertex) {
                               const core::vector3df way = vertex.Pos - needle.place;
                               return vertex.Pos.Y == needle.height && std::hypot(way.X, way.Z) < nearby;
                           });
    };
    std::mt19937 random(1);
    const auto addNeedles = [&](double nearest, double farthest) {
        needles.clear();
        // Steps of 0.15 rad end at 5.85, short of a full turn, so each needle has its own
        // direction.
        for (int i = 0; i < 40; ++i) {  // never two in a cell
            const double angle = 0.15 * i, radius = std::uniform_real_distribution(nearest, farthest)(random);
            needles.push_back(
                {{f32(radius * std::sin(angle)), 0, f32(radius * std::cos(angle))}, 1000.f + i});
        }
    };
    addNeedles(1100, 9900);
    ASSERT_TRUE(builder.buildNearMesh(mesh, home, 3000));
    for (const Needle& needle : needles) EXPECT_TRUE(isDrawn(needle)) << needle.place.getLength();
    mesh = {};
    addNeedles(5200, 220000);
    ASSERT_TRUE(builder.buildWideMesh(mesh, home));
    for (const Needle& needle : needles) EXPECT_TRUE(isDrawn(needle)) << needle.place.getLength();

    mesh = {};
    needles = {{{30, 0, 30}, 2000}};
    builder.forgetBuilds();
    ASSERT_TRUE(builder.buildNearMesh(mesh, home, 3000));
    EXPECT_FALSE(isDrawn(needles[0])) << "the ground below the aircraft stays as it is";
    EXPECT_EQ(mesh.maxHeight, 2000) << "and yet he is told to fly above";
}

TEST_F(TerrainProducts, ImageHoldsHeightsAndSlopes) {
    const auto fill = [this](core::dimension2du size, video::ECOLOR_FORMAT format = video::ECF_A8R8G8B8) {
        Counted<video::IImage> image(device->getVideoDriver()->createImage(format, size));
        ImageCall call{nullptr, move(-1000, 1000), move(1000, -1000), image.get()};
        call.fill(ground, [] { return true; });
        return std::pair(call, std::move(image));
    };
    const auto getResult = [](const ImageCall& call) {
        return std::tuple(call.undefined, std::lround(call.minHeight), std::lround(call.averageHeight),
                          std::lround(call.maxHeight));
    };
    tiltGround();
    const auto [call, image] = fill({5, 3});
    EXPECT_EQ(getResult(call), std::tuple(false, 1850, 2000, 2150));
    // The top bytes hold the normal's X and Z with 128 for level: 128 - 0.099 * 128 gives 115. The
    // lower 16 bits hold the height plus 12000, so 1950 m in the north-west corner becomes 13950.
    const u32 slopes = 115u << 24 | 121u << 16;  // x -0.099, z -0.050
    EXPECT_EQ(image->getPixel(0, 0).color, slopes | 13950);
    EXPECT_EQ(image->getPixel(2, 1).color, slopes | 14000);
    EXPECT_EQ(image->getPixel(4, 2).color, slopes | 14050);

    // A single column has no distance between pixels and is not filled, which shows in a lowest
    // height above the highest.
    EXPECT_EQ(getResult(fill({1, 3}).first), std::tuple(true, 40000, 0, -40000));
    EXPECT_EQ(getResult(fill({5, 3}, video::ECF_R8G8B8).first), std::tuple(true, 0, 0, 0));
    ground.computeHighest = [](ChartPosition, GroundExtent pixel, double grain) {
        // Five columns have four gaps over 2000 m, three rows have two.
        EXPECT_NEAR(pixel.east, 500, 0.1);
        EXPECT_NEAR(pixel.north, 1000, 0.1);
        EXPECT_NEAR(grain, 1000, 0.2) << "two pixels";
        return INFINITY;
    };
    const auto [empty, flat] = fill({5, 3});
    EXPECT_EQ(getResult(empty), std::tuple(true, 0, 0, 0));
    EXPECT_EQ(flat->getPixel(1, 1).color, 0x80800000 | 12000);
}

TEST_F(TerrainProducts, ProfileHoldsTheHighestGroundOnItsWay) {
    const double apart = 1000 * std::numbers::sqrt2;  // to the north-east, through a gorge
    ground.computeHighest = [&](ChartPosition middle, GroundExtent box, double) {
        const auto place = ChartPosition2Vector3df64(home, middle);
        // The reach is how far the box extends along either diagonal. It keeps clear of the
        // gorge's walls, 40 m to each side, only if it is small and near the line.
        const double along = (place.X + place.Z) / std::numbers::sqrt2,
                     beside = std::abs(place.X - place.Z) / std::numbers::sqrt2,
                     reach = (box.east + box.north) / 2 / std::numbers::sqrt2;
        const auto holds = [&](double distance) { return std::abs(distance - along) <= reach; };
        if (beside + reach > 40) return 3000.f;
        if (along > 2.6 * apart) return INFINITY;
        return holds(1.45 * apart) ? 900.f : holds(1.55 * apart) ? 700.f : -4.f;
    };
    // The third argument is the square of half the spacing in km: 0.707² = 0.5.
    PointCall call(nullptr, 4, apart * apart / 4e6, 3 * apart);
    for (int i = 0; i < 4; ++i) call.positions[i] = move(1000 * i, 1000 * i);
    call.fillHeights(ground);
    // A point holds the highest ground up to halfway to its neighbours: 1.45 belongs to point 1,
    // 1.55 to point 2. The last one runs into missing ground and gives 0.
    EXPECT_THAT(call.heights, testing::ElementsAre(-4, 900, 700, 0));
    EXPECT_EQ(std::tie(call.minHeight, call.maxHeight), std::tuple(-4.f, 900.f));
}

TEST_F(TerrainProducts, ProfileOfALongRouteIsExactNearItsEndsOnly) {
    double exactMetres = 0;
    // A grain of 0 asks for exact ground. The route runs east along the equator, so the widths of
    // such boxes add up to the length sampled exactly, a fifth of about 3000 km.
    ground.computeHighest = [&](ChartPosition, GroundExtent box, double grain) {
        if (grain == 0) exactMetres += box.east;
        EXPECT_GE(box.north, grain) << "a summit between two boxes could count for neither";
        return 100;
    };
    const double length = 27 * metresPerDegree, halfSpacingKm = length / 511 / 2000;
    PointCall call(nullptr, 512, halfSpacingKm * halfSpacingKm, length);
    for (int i = 0; i < 512; ++i) call.positions[i] = {i * 27 / 511., 0};
    call.fillHeights(ground);
    EXPECT_NEAR(exactMetres, 600'000, 15'000);
}

TEST(TerrainColor, RunsFromGreenToGreyAndWarns) {
    // Land turns from green to grey with its place between lowest and highest, and height 0 is
    // blue. With warnings, an altitude of 900 over ground of 1000 gives red, and 1183 gives
    // yellow. Translucent, harmless land vanishes with alpha 0, while the sea keeps 128 and a
    // warning 192.
    const struct {
        float altitude, height, lowest, highest;
        bool warnings, translucent, shader;
        video::SColor color;
    } cases[] = {
        {5000, 0, 0, 1000, false, false, true, {255, 0, 80, 145}},
        {5000, 0, 0, 1000, true, true, true, {128, 0, 80, 145}},
        {5000, 0, 0, 0, true, false, true, {255, 0, 80, 145}},
        {5000, 200, 0, 1000, true, false, true, {255, 34, 37, 10}},
        {5000, 400, 0, 1000, true, true, true, {0, 58, 39, 0}},
        {5000, 1000, 0, 1000, true, false, true, {255, 200, 200, 200}},
        {5000, 100, 100, 140, true, false, true, {255, 71, 78, 20}},  // flat land
        {5000, 100, 100, 100, true, false, true, {255, 111, 75, 0}},
        {900, 1000, 0, 1000, true, true, true, {192, 241, 50, 50}},
        {1183, 1000, 0, 1000, true, false, true, {255, 241, 241, 50}},
        {1000, 1000, 0, 1000, false, false, true, {255, 200, 200, 200}},
        {817, 1000, 0, 1000, false, false, false, {255, 203, 203, 50}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(
            calcTerrainColor(c.altitude, c.height, c.lowest, c.highest, c.warnings, c.translucent, c.shader)
                .color,
            c.color.color)
            << "case " << &c - cases;
}
