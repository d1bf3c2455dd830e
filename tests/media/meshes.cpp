// Every model of the installation: it loads, and has the size, the buffers and the direction that its users
// count on.

#include <gtest/gtest.h>

#include "foundation/Counted.h"

namespace {

using irr::core::vector3df;

// Only least.X is compared with this. The -1 in the Z of the airport is therefore a real corner,
// but a model whose least X is -1 would go unmeasured.
constexpr float Any = -1;

// The number of buffers has to match exactly, while the number of vertices is an upper bound for
// each buffer.
struct Model {
    const char* name;
    vector3df least, most;  // corners; Any where the size is free
    irr::u32 buffers;
    irr::u32 mostVertices;
    bool isLit;
};

const Model models[] = {
    {"airport", {-0.5F, 0, -1}, {0.5F, 0, 0}, 2, 500, false},
    {"obstruction", {-0.5F, 0, -0.5F}, {0.5F, 1, 0.5F}, 1, 8, true},
    {"high_obstruction", {-0.5F, 0, -0.5F}, {0.5F, 1, 0.5F}, 1, 8, true},
    {"plane", {Any, Any, Any}, {Any, Any, Any}, 1, 2000, true},
    {"traffic", {Any, Any, Any}, {Any, Any, Any}, 1, 2000, false},
    {"rect", {-0.5F, -0.5F, -0.5F}, {0.5F, 0.5F, 0.5F}, 1, 64, true},  // hundreds share the indices of a
                                                                       // buffer
    {"tablet", {-2, -1.5F, -0.15F}, {2, 1.5F, 0.15F}, 1, 200, false},
};

class Meshes : public testing::Test {
protected:
    // The scene manager keeps the mesh in its cache, so the pointer is borrowed: it must not be
    // dropped and is valid only as long as the device. A model that cannot be loaded gives null.
    irr::scene::IMesh* load(const std::string& name) {
        irr::scene::IAnimatedMesh* mesh =
            device->getSceneManager()->getMesh((AURILON_HOME "/media/" + name + ".b3d").c_str());
        return mesh ? mesh->getMesh(0) : nullptr;
    }

    const Counted<irr::IrrlichtDevice> device{irr::createDevice(irr::video::EDT_NULL)};
};

// The index counts along the index list, three to a triangle, and not along the vertices. The cast
// requires buffers of plain S3DVertex, since the other vertex types are larger and would be read
// at wrong places.
const irr::video::S3DVertex& vertexOf(const irr::scene::IMeshBuffer& buffer, irr::u32 index) {
    return static_cast<const irr::video::S3DVertex*>(buffer.getVertices())[buffer.getIndices()[index]];
}

TEST_F(Meshes, FitWhereTheyAreDrawn) {
    for (const Model& model : models) {
        SCOPED_TRACE(model.name);
        const irr::scene::IMesh* mesh = load(model.name);
        ASSERT_TRUE(mesh);
        const irr::core::aabbox3df box = mesh->getBoundingBox();
        if (model.least.X != Any) {
            EXPECT_TRUE(box.MinEdge.equals(model.least, 0.002F));
            EXPECT_TRUE(box.MaxEdge.equals(model.most, 0.002F));
        }
        // This has to stop the test when it fails, because the loop below fetches as many buffers
        // as the table names.
        ASSERT_EQ(mesh->getMeshBufferCount(), model.buffers);
        for (irr::u32 i = 0; i < model.buffers; ++i) {
            const irr::scene::IMeshBuffer& buffer = *mesh->getMeshBuffer(i);
            EXPECT_LE(buffer.getVertexCount(), model.mostVertices);
            EXPECT_EQ(buffer.getMaterial().Lighting, model.isLit);
            EXPECT_EQ(buffer.getMaterial().DiffuseColor, irr::video::SColor(0xFFFFFFFF));
        }
    }
}

/// What is closed shows its outside, and its normals point there.
TEST_F(Meshes, ShowTheirOutside) {
    for (const char* name : {"plane", "traffic", "rect", "tablet"}) {
        SCOPED_TRACE(name);
        const irr::scene::IMesh* mesh = load(name);
        ASSERT_TRUE(mesh);
        const irr::scene::IMeshBuffer& buffer = *mesh->getMeshBuffer(0);
        float volume = 0;
        int wrongNormals = 0;
        for (irr::u32 i = 0; i < buffer.getIndexCount(); i += 3) {
            const vector3df a = vertexOf(buffer, i).Pos;
            const vector3df b = vertexOf(buffer, i + 1).Pos;
            const vector3df c = vertexOf(buffer, i + 2).Pos;
            // Each term is six times the signed volume between the triangle and the origin. Over a
            // closed surface they add up to six times its volume, positive when the triangles are
            // wound to face outwards. One unit cube gives 6, wherever it lies.
            volume += a.dotProduct(b.crossProduct(c));
            const vector3df outwards = (b - a).crossProduct(c - a);
            vector3df normal;
            // The sum of the three normals does as well as their mean, since only the sign of the
            // product is used.
            for (irr::u32 j = i; j < i + 3; ++j) normal += vertexOf(buffer, j).Normal;
            wrongNormals += outwards.dotProduct(normal) < 0;
        }
        EXPECT_GT(volume, 0);
        // One triangle in fifty may disagree: 500 triangles allow 10, and fewer than 50 allow
        // none.
        EXPECT_LE(wrongNormals, int(buffer.getIndexCount() / 3 / 50));  // thin edges share theirs
    }
}

TEST_F(Meshes, PointTheirNoseTheRightWay) {
    // The fin stands at the tail, so its z tells where the nose is. The search starts below the
    // models, so that the first vertex replaces the start value.
    const auto finOf = [&](const char* name) {  // the highest point of an aircraft
        vector3df highest(0, -100, 0);
        const irr::scene::IMeshBuffer& buffer = *load(name)->getMeshBuffer(0);
        for (irr::u32 i = 0; i < buffer.getVertexCount(); ++i)
            if (buffer.getPosition(i).Y > highest.Y) highest = buffer.getPosition(i);
        return highest;
    };
    // The two aircraft face opposite ways: the tail of the plane lies towards -z, that of the
    // traffic towards +z.
    EXPECT_LT(finOf("plane").Z, -3);
    EXPECT_GT(finOf("traffic").Z, 3);
}

/// Its figures are read from the threshold, at z = -1, and only they have a texture for the program to
/// change.
TEST_F(Meshes, HaveTheRunwayNumberAtItsThreshold) {
    const irr::scene::IMesh* runway = load("airport");
    ASSERT_TRUE(runway);
    EXPECT_FALSE(runway->getMeshBuffer(0)->getMaterial().getTexture(0));
    const irr::scene::IMeshBuffer& number = *runway->getMeshBuffer(1);
    for (irr::u32 i = 0; i < number.getVertexCount(); ++i) {
        EXPECT_LT(number.getPosition(i).Z, -0.8F);
        // Texture columns grow towards +x and rows towards the threshold. The top of the figures
        // thus lies further down the runway, and they stand upright for someone approaching from
        // there.
        EXPECT_EQ(number.getTCoords(i).X > 0.5F, number.getPosition(i).X > 0);
        EXPECT_EQ(number.getTCoords(i).Y > 0.5F, number.getPosition(i).Z < -0.9F);
    }
}

/// The display faces -z and shows the sky above.
TEST_F(Meshes, ShowWhichSideOfTheTabletIsUp) {
    const irr::scene::IMeshBuffer& tablet = *load("tablet")->getMeshBuffer(0);
    int sky = 0;
    for (irr::u32 i = 0; i < tablet.getIndexCount(); ++i) {
        const irr::video::S3DVertex& vertex = vertexOf(tablet, i);
        // Vertices with strong blue and little red are taken for sky. The loop runs over indices,
        // so a shared vertex is looked at more than once, which does no harm.
        if (vertex.Color.getBlue() < 150 || vertex.Color.getRed() > 100) continue;
        ++sky;
        EXPECT_GE(vertex.Pos.Y, 0);
        EXPECT_EQ(vertex.Normal.Z, -1);
    }
    // Without this the test would pass when no vertex has the colour of the sky.
    EXPECT_GT(sky, 0);
}

}  // namespace
