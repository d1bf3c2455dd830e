/*
 * Checks which airspaces a flight path crosses, and between which samples, on a small chart that
 * the fixture itself supplies as the chart source. Each step gets a new AirspaceFill for the same
 * PointCall, so progress has to be kept in the call and not in the filler. Filling at one go and
 * filling in slices must both end in the crossings of `expected`.
 */
#include "sideview/AirspaceFill.h"

#include <gtest/gtest.h>

#include <cmath>
#include <deque>

#include "charts/IChartElementSource.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/areas/AreaNode.h"
#include "charts/elements/AirspaceElement.h"

namespace {

using Crossings = std::vector<PointCall::CrossedAirspace>;

/// Two leaves from 8° to 10° east, which both list every airspace. The path leads through both along
/// 47.5° north, with sample i at 8.005° + i × 0.01°.
class AirspaceFillTest : public testing::Test, public IChartElementSource {
protected:
    // The order of the calls gives the airspaces their ids, 0 to 8, which `expected` refers to.
    // Ids 2 to 6 must not turn up there: FIR and B are named by the predicate in fill(), TP and G
    // are not, and the second D has just two vertices and so no inside.
    AirspaceFillTest() {
        root.addChild(1);
        root.addChild(2);
        add("D", {{7.9, 47.6}, {8.2, 47.6}, {8.2, 47.4}, {7.9, 47.4}});
        add("C", {{8.5, 47.6},
                  {8.6, 47.6},
                  {8.6, 47.45},
                  {9.1, 47.45},
                  {9.1, 47.6},
                  {9.3, 47.6},
                  {9.3, 47.4},
                  {8.5, 47.4}});  // a U
        add("TP", circle(0.5, 30));
        add("FIR", circle(0.5, 30));
        add("B", circle(0.5, 30));
        add("D", {{8, 47.5}, {9, 47.5}});
        add("G", circle(4, 2001));
        add("CTR", circle(4, 2001));
        add("R", circle(0.3, 95));
        for (AreaLeaf& leaf : leaves) leaf.addElement(99, {});  // can't be read
    }
    // Id, first sample inside, first sample outside. The path meets both arms of the U: 8.5° to
    // 8.6° holds samples 50 (8.505°) to 59 (8.595°), hence 50 and 60. Airspace 7 reaches beyond
    // the end of the path, so its crossing ends with the last sample, 199.
    const Crossings expected = {{0, 0, 20}, {1, 50, 60}, {1, 110, 130}, {7, 0, 199}, {8, 70, 130}};

    static std::vector<ChartPosition> circle(double radiusDeg, int count) {
        std::vector<ChartPosition> vertices;
        for (int i = 0; i < count; ++i)
            vertices.push_back({9 + radiusDeg * std::cos(2 * M_PI * i / count),
                                47.5 + radiusDeg * std::sin(2 * M_PI * i / count)});
        return vertices;
    }

    void add(const std::string& airspaceClass, std::vector<ChartPosition> vertices) {
        AirspaceElement& airspace = airspaces.emplace_back();
        airspace.airspaceClass = airspaceClass;
        airspace.vertices = std::move(vertices);
        airspace.recalculateBoundingBox();
        ElementInfo info;
        airspace.writeStaticData(info);
        for (AreaLeaf& leaf : leaves) leaf.addElement(int(airspaces.size()) - 1, info);
    }

    static std::unique_ptr<PointCall> makeCall(double latitude = 47.5) {
        auto call = std::make_unique<PointCall>(nullptr, 200, 1, 150000);
        for (unsigned i = 0; i < call->count; ++i) call->positions[i] = {8.005 + i * 0.01, latitude};
        return call;
    }

    AirspaceFill fill(PointCall& call) {
        return {*this, [](const std::string& name) { return name == "FIR" || name == "B"; }, call};
    }

    IChartElement* getChartElement(int id) override {
        return id < std::ssize(airspaces) ? &airspaces[id] : nullptr;
    }
    // Index 0 is the root, 1 and 2 are the leaves, as the root's children and the parent index of
    // the leaves have it. The cast gives both branches one type.
    const IArea* getArea(int index) override {
        return index == 0 ? static_cast<const IArea*>(&root) : &leaves[index - 1];
    }

    // A deque leaves its elements in place when it grows, so pointers from getChartElement() stay
    // good.
    std::deque<AirspaceElement> airspaces;
    AreaNode root{{0, 90}, {360, -90}, IArea::noParent};
    AreaLeaf leaves[2] = {AreaLeaf({8, 48}, {9, 47}, 0), AreaLeaf({9, 48}, {10, 47}, 0)};
};

}  // namespace

TEST_F(AirspaceFillTest, FindsEachEntryIntoTheAirspacesThatMatter) {
    const auto call = makeCall();
    EXPECT_EQ(fill(*call).findAreas(), (std::set{1, 2}));
    fill(*call).fillAirspaceList();
    EXPECT_TRUE(call->isFillingFinished());
    EXPECT_EQ(call->crossedAirspaces, expected);
    // Both leaves list each airspace, and now the finished call is filled again. Neither may add a
    // crossing twice.
    fill(*call).fillAirspaceList();
    EXPECT_EQ(call->crossedAirspaces, expected) << "only once";
}

TEST_F(AirspaceFillTest, IsDoneAtOnceOutsideOfAllLeaves) {
    const auto call = makeCall(20);
    fill(*call).prepareAirspaceFill();
    EXPECT_TRUE(fill(*call).continueAirspaceFill(0));
    EXPECT_TRUE(call->crossedAirspaces.empty());
}

// After every slice a new call takes over the state of the older one, which must be left empty and
// with nothing to do.
TEST_F(AirspaceFillTest, GivesTheSameInSlicesWhileNewProfilesTakeOver) {
    auto call = makeCall();
    fill(*call).prepareAirspaceFill();
    int slices = 0;
    for (bool done = false; !done; ++slices) {
        // Ends the test should the filling make no progress.
        ASSERT_LT(slices, 1000);
        ASSERT_TRUE(call->isFilling());
        done = fill(*call).continueAirspaceFill(-1);
        const auto older = std::exchange(call, makeCall());
        call->spliceFilledAirspaces(*older);
        EXPECT_TRUE(older->isFilledFinished() && older->crossedAirspaces.empty());
    }
    // A filler that ignored its budget would be done after a few slices.
    EXPECT_GT(slices, 200);
    EXPECT_TRUE(call->isFillingFinished());
    EXPECT_EQ(call->crossedAirspaces, expected);
}
