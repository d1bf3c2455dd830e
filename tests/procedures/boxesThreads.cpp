#include <gmock/gmock.h>

#include "foundation/clock.h"
#include "procedures/boxes/ProcedureBoxes.h"
#include "procedures/places.h"

using namespace irr;
using testing::ElementsAre;

namespace {

/// Its first vertex is its centre, the second lies ahead, the third at the upper right.
Counted<scene::SMesh> makeModel(u32 vertexCount) {
    const Counted<scene::SMeshBuffer> buffer(new scene::SMeshBuffer);
    for (u32 i = 0; i < vertexCount; ++i) buffer->Vertices.push_back({});
    buffer->Vertices[1].Pos = {0, 0, 0.5};
    buffer->Vertices[2].Pos = {0.5, 0.5, 0};
    for (u16 i = 0; i < 3; ++i) buffer->Indices.push_back(i);
    Counted<scene::SMesh> model(new scene::SMesh);
    model->addMeshBuffer(buffer.get());
    return model;
}

/// How far north of the aircraft the boxes are.
std::vector<long> getBoxes(const scene::IMesh& mesh, u32 buffer) {
    std::vector<long> boxes;
    const scene::IMeshBuffer& row = *mesh.getMeshBuffer(buffer);
    for (u32 i = 0; i < row.getIndexCount(); i += 3)
        boxes.push_back(std::lround(row.getPosition(row.getIndices()[i]).Z));
    return boxes;
}

CourseList northThrough(std::initializer_list<double> metres) {
    CourseList list;
    for (const double north : metres) list.push_back({at(0, north), 500});
    return list;
}

struct Boxes : testing::Test {
    bool build(const CourseList& course, double north) {
        return builder.build(*mesh, course, {at(50, north), 500, 20, 10});
    }
    const video::S3DVertex& getVertex(u32 i) {
        return static_cast<scene::SMeshBuffer*>(mesh->getMeshBuffer(0))->Vertices[i];
    }

    const BoxBuilder builder{makeModel(800).get()};
    const Counted<scene::SMesh> mesh = builder.createMesh();
};

}  // namespace

TEST_F(Boxes, StandEvery800MetresFromTheStartOfEachSegment) {
    ASSERT_TRUE(build(northThrough({-1600, 2000}), 0));
    EXPECT_THAT(getBoxes(*mesh, 0), ElementsAre(0, 800, 1600, 2000));
    EXPECT_THAT(getBoxes(*mesh, 1), ElementsAre(0, -800, -1600));

    ASSERT_TRUE(build(northThrough({-3000, -1800, 100, 1000}), 0));
    EXPECT_THAT(getBoxes(*mesh, 0), ElementsAre(100, 100, 900));
    EXPECT_THAT(getBoxes(*mesh, 1), ElementsAre(-200, -1000, -1800, 1000, -1800, -2600));

    ASSERT_TRUE(build(northThrough({-1e5, 1e5}), 0));
    EXPECT_EQ(getBoxes(*mesh, 0).size(), 40u);
    EXPECT_EQ(getBoxes(*mesh, 1).size(), 40u);
    EXPECT_EQ(builder.getRange(), 32000);

    EXPECT_FALSE(build(northThrough({0}), 0));
    EXPECT_FALSE(build(northThrough({0, 0}), 0));
    EXPECT_FALSE(BoxBuilder(nullptr).build(*mesh, northThrough({0, 900}), {}));
}

TEST_F(Boxes, AreTurnedSizedAndColoured) {
    ASSERT_TRUE(build({{at(50, 0), 500, 90}, {at(5000, 0), 500, 90}}, 0));
    EXPECT_TRUE(getVertex(1).Pos.equals({33, 500, 0}, 0.01f));
    EXPECT_TRUE(getVertex(2).Pos.equals({0, 505, -10}, 0.01f));
    EXPECT_EQ(getVertex(0).Color, video::SColor(255, 255, 80, 255));

    ASSERT_TRUE(
        build({{at(50, -800), 500, 358, true}, {at(50, 800), 500, 2}}, -10));  // half way across north
    EXPECT_TRUE((getVertex(1).Pos - getVertex(0).Pos).equals({0, 0, 33}, 0.01f));
    EXPECT_EQ(getVertex(0).Color, video::SColor(255, 70, 209, 255));
}

TEST(BoxThread, NeverWritesAMeshThatWaitsOrIsDrawn) {
    const Counted<IrrlichtDevice> device(createDevice(video::EDT_NULL));
    ProcedureBoxes boxes(*device->getVideoDriver(), makeModel(64).get(), std::chrono::milliseconds(1));
    const auto takeMesh = [&](double north, const CourseList* course) {
        if (!boxes.handOver(BoxRequest{at(0, north), 700}, course)) return false;
        boxes.activateMesh();
        return true;
    };

    // The plan changes during builds, and the main thread pauses for many of the thread's periods.
    const CourseList shorter = northThrough({0, 79000}), longer = northThrough({0, 159000});
    for (int round = 0, meshes = 0; meshes < 30; ++round) {
        meshes += takeMesh(0, round % 2 ? &shorter : &longer);
        EXPECT_THAT(getBoxes(*boxes.getActive().mesh, 0).size(), testing::AnyOf(meshes ? 100u : 0u, 200u));
        delay(round % 7 == 0 ? 20 : round % 2);
    }

    // Without a new course it builds again only half its range further on.
    const CourseList last = northThrough({0, 100000});
    takeMesh(0, &last);
    while (getBoxes(*boxes.getActive().mesh, 0).back() != 100000) takeMesh(0, nullptr);
    for (int i = 0; i < 20; ++i, delay(1)) EXPECT_FALSE(takeMesh(19000, nullptr));
    while (!takeMesh(21000, nullptr)) delay(1);
    EXPECT_EQ(boxes.getActive().position, at(0, 21000));
    EXPECT_EQ(boxes.getActive().altitude, 700);
}
