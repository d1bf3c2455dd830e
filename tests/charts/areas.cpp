/*
 * Checks how the globe is divided into areas and how elements and views are matched to them. Area
 * 0 is the whole world and is split down to leaves of half a degree, numbered depth first. The
 * tests of AreaTree work on a bare tree; those of AreaQueries install packages if they need any,
 * call start(), and only then ask the database. Longitudes may go past 0 or 360, and several tests
 * cross that line on purpose.
 */
#include "charts/ChartFolder.h"
#include "charts/areas/AreaNode.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/AirspaceElement.h"
#include "charts/elements/AirwayElement.h"
#include "charts/elements/GroundGeometryElement.h"
#include "foundation/geo/geodesy.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST(AreaTree, IsNumberedDepthFirst) {
    AreaTree tree;
    EXPECT_FALSE(tree.getArea(-1));
    // Numbers run from 0 to 431575, so this is the first one beyond the end.
    EXPECT_FALSE(tree.getArea(431576));
    const struct {
        int index, parent;
        bool isLeaf;
        ChartPosition northWest, southEast;
    } areas[] = {{0, -1, false, {0, 90}, {360, -90}},
                 {1, 0, false, {0, 90}, {72, 54}},
                 {7, 6, true, {0, 90}, {0.5, 89.5}},
                 {8, 6, true, {0.5, 90}, {1, 89.5}},
                 {9, 5, false, {0, 89.5}, {1, 89}},
                 {17979, 17977, true, {8.5, 50.5}, {9, 50}},
                 {431575, 431573, true, {359.5, -89.5}, {360, -90}}};
    for (const auto& expected : areas) {
        SCOPED_TRACE(expected.index);
        const IArea& area = *tree.getArea(expected.index);
        EXPECT_EQ(area.getParentIndex(), expected.parent);
        EXPECT_EQ(area.isLeaf(), expected.isLeaf);
        EXPECT_EQ(area.getNWEdge(), expected.northWest);
        EXPECT_EQ(area.getSEEdge(), expected.southEast);
    }

    std::vector<int> parents;
    // Climbs until the parent is -1, which only the root has; the root itself is still listed.
    for (int index = homeLeaf; (index = tree.getArea(index)->getParentIndex()) != -1;)
        parents.push_back(index);
    EXPECT_THAT(parents, ElementsAre(17977, 17973, 17959, 17905, 17265, 17264, 0));
}

TEST(AreaTree, PlacesPointsOnEdgesInBothLeaves) {
    AreaTree tree;
    const auto getWestEdges = [&tree](double longitude) {
        std::vector<double> edges;
        // Latitude 47.25 is in the middle of a leaf, so a second leaf can come only from the
        // longitude. -10 counts as 350, an edge, and gives 349.5 and 350.
        for (const int leaf : tree.findLeavesOf(makeWaypoint("", {longitude, 47.25})))
            edges.push_back(tree.getArea(leaf)->getNWEdge().longitude);
        return edges;
    };
    EXPECT_THAT(getWestEdges(0.25), ElementsAre(0));
    EXPECT_THAT(getWestEdges(0.5), ElementsAre(0, 0.5));
    EXPECT_THAT(getWestEdges(0), ElementsAre(0, 359.5));
    EXPECT_THAT(getWestEdges(-10), ElementsAre(349.5, 350));
    EXPECT_THAT(getWestEdges(-179.9), ElementsAre(180));
    // No number at all must still end the search with a few leaves at most.
    EXPECT_THAT(tree.findLeavesOf(makeWaypoint("", {8, NAN})), testing::SizeIs(testing::Le(4)));
}

TEST(AreaTree, PlacesLinesInTheLeavesThatTheyCross) {
    AreaTree tree;
    AirwayElement airway;
    airway.start = {8.1, 47.25};
    // At this latitude 150 km are about 2° of longitude, so the line runs from 8.1 to nearly 10.1
    // and crosses five leaves.
    airway.end = Vector3df642ChartPosition(airway.start, {150'000, 0, 0});
    EXPECT_THAT(tree.findLeavesOf(airway), ElementsAre(18178, 18179, 18184, 18185, 18204));
    airway.end = {100.1, 47.25};  // more than 5000 km
    EXPECT_EQ(tree.findLeavesOf(airway).size(), 2u);

    AirspaceElement ring;  // through the eight leaves around one
    // The outline keeps a quarter of a degree away from the home leaf on all sides. findLeavesOf()
    // follows the outline alone and so leaves out the one inside.
    ring.vertices = {{8.25, 49.75}, {9.25, 49.75}, {9.25, 50.75}, {8.25, 50.75}};
    EXPECT_EQ(tree.findLeavesOf(ring).size(), 8u);
    EXPECT_THAT(tree.findLeavesOf(ring), testing::Not(testing::Contains(homeLeaf)));
    ring.vertices.clear();
    EXPECT_THAT(tree.findLeavesOf(ring), IsEmpty());
}

TEST(AreaTree, ListsASurfaceAlsoWhereOnlyItsInsideLies) {
    AreaTree tree;
    AirspaceElement airspace;
    GroundGeometryElement lake;
    lake.kind = GroundGeometryElement::LAKE;
    lake.geotype = GroundGeometryElement::AREA;
    // The surface touches 24 columns and 7 rows of leaves. Without the outermost ones, 22 * 5 lie
    // wholly inside, where the airspace 0 and the lake 1 are listed but the river 2, being a line,
    // is not.
    airspace.vertices = lake.vertices = {{-2.25, 49.75}, {9.25, 49.75}, {9.25, 52.75}, {-2.25, 52.75}};
    GroundGeometryElement river = lake;
    river.geotype = GroundGeometryElement::LINE;
    int id = 0;
    for (const IChartElement* element : std::initializer_list<const IChartElement*>{&airspace, &lake, &river})
        tree.updateAreaTree(*element, id++);

    int inside = 0;
    for (int index = 0; index < AreaTree::areaCount; ++index) {
        if (!AreaTree::isLeafIndex(index)) continue;
        // The cast is right only because of the check for leaves above.
        const auto& leaf = static_cast<const AreaLeaf&>(*tree.getArea(index));
        if (leaf.getElements().empty()) continue;
        if (leaf.getElements().size() == 2) ++inside;
        EXPECT_THAT(leaf.getElements(), testing::AnyOf(ElementsAre(0, 1), ElementsAre(0, 1, 2)));
    }
    EXPECT_EQ(inside, 22 * 5);
}

TEST(AreaTree, FillsThePlaceOfARemovedElementWithTheLast) {
    AreaTree tree;
    // The id 10 stands first and last, so the gap at the front must end up with 30 and not with
    // the other 10. The infos have to be moved in step with the ids.
    for (const int id : {10, 20, 30, 10}) tree.addToLeaf(7, id, {4, std::uint8_t(id), 0});
    tree.deleteElementFromAreaTree(10);
    const auto& leaf = static_cast<const AreaLeaf&>(*tree.getArea(7));
    EXPECT_THAT(leaf.getElements(), ElementsAre(30, 20));
    EXPECT_THAT(leaf.getElementInfos(), ElementsAre(ElementInfo{4, 30, 0}, ElementInfo{4, 20, 0}));
}

class AreaQueries : public ChartFolder {};

TEST_F(AreaQueries, ListLeavesAcrossLongitudeZero) {
    start();
    const std::vector<int> leaves = chart->getOverlappingLeafes({350, 10}, {10, 0});
    // 20° by 10° are 40 by 20 leaves; with the neighbours that touch the edges it is 42 * 22 =
    // 924.
    ASSERT_EQ(leaves.size(), 924u);
    EXPECT_EQ(leaves.front(), 34815);
    EXPECT_TRUE(std::ranges::is_sorted(leaves));
    EXPECT_EQ(chart->getOverlappingLeafes({-10, 10}, {370, 0}), leaves);
    EXPECT_EQ(chart->getOverlappingLeafes({8.5, 50.5}, {9, 50}).size(), 9u);  // the neighbours touch it
    EXPECT_EQ(chart->getOverlappingLeafes({359.9995, 50.2}, {0.1, 50.1}).size(), 2u);
}

TEST_F(AreaQueries, CoverTheWholeWorld) {
    start();
    const std::vector<int> leaves = chart->getOverlappingLeafes({0, 90}, {360, -90});
    // 720 * 360 leaves, none of them twice although their edges touch.
    EXPECT_EQ(leaves.size(), 259200u);
    EXPECT_TRUE(std::ranges::is_sorted(leaves));
    EXPECT_TRUE(chart->getLeafesFromAreaList({0}) == leaves);
    // A leaf stands for itself, an invalid number is skipped, and 6 is replaced by its leaves 7
    // and 8. Duplicates stay.
    EXPECT_THAT(chart->getLeafesFromAreaList({8, -5, 6}), ElementsAre(8, 7, 8));
}

TEST_F(AreaQueries, ChooseAreasThatFitTheView) {
    start();
    const std::vector<int> areas = chart->getBestFittingAreaList({5, 52}, {15, 42}, 1);
    ASSERT_EQ(areas.size(), 8u);
    EXPECT_EQ(areas.front(), 17266);
    // The smaller value asks for finer areas, here down to the leaves: 22 * 22 with those that
    // touch the edges.
    EXPECT_EQ(chart->getBestFittingAreaList({5, 52}, {15, 42}, 0.001).size(), 484u);
    EXPECT_THAT(chart->getBestFittingAreaList({0, 90}, {360, -90}, 1), ElementsAre(0));

    const std::vector<int> across = chart->getBestFittingAreaList({-0.2, 50.2}, {0.2, 50.1}, 1);
    ASSERT_EQ(across.size(), 2u);
    EXPECT_EQ(chart->getArea(across[0])->getNWEdge().longitude, 359.5);
    EXPECT_EQ(chart->getArea(across[1])->getNWEdge().longitude, 0);
}

TEST_F(AreaQueries, FindWhatIsNear) {
    const auto makeAirport = [](double longitude, bool heliport, bool isPrivate) {
        AirportElement airport;
        airport.position = {longitude, 0.25};  // a tenth of a degree is 6 NM here
        airport.heliport = heliport;
        airport.isPrivate = isPrivate;
        return airport;
    };
    const AirportElement far = makeAirport(0.4, false, false), west = makeAirport(-0.1, false, true),
                         east = makeAirport(0.2, true, false), hidden = makeAirport(0.1, true, true);
    const WaypointElement onEdge = makeWaypoint("EDGE", {0, 0.3});
    installChartPackage(home, {far, west, east, hidden, onEdge});
    start();

    // West is 6.6 NM away and east 11.4, while far is beyond the 20. The one that is both private
    // and a heliport is left out, though either alone is allowed.
    EXPECT_THAT(chart->findChartElementsInVicinity({0.01, 0.25}, 20, true, false), ElementsAre(2, 1));
    EXPECT_EQ(chart->getCache().getMissCount(), 4u);  // the waypoint wasn't loaded
    // Now waypoints count too and the nearest comes first. The one at longitude 0 lies in two
    // leaves and is therefore given twice.
    EXPECT_THAT(chart->findChartElementsInVicinity({0.01, 0.25}, 20, false, true), ElementsAre(4, 4, 1, 2));
    EXPECT_THAT(chart->findChartElementsInVicinity(far.position, 0, true, true), ElementsAre(0));
}

TEST_F(AreaQueries, PickTheNearestOfManyWithoutReadingAny) {
    std::vector<WaypointElement> fixes;
    // Gives the longitudes 20, 23, 14, 29, 8 and so on, further away with each number.
    for (int i = 0; i < 20; ++i)
        fixes.push_back(makeWaypoint("FIX", {i % 2 ? 20 + 3.0 * i : 20 - 3.0 * i, 50.2}));
    installChartPackage(home, {fixes.begin(), fixes.end()});
    start();
    EXPECT_THAT(chart->findNearest(find("FIX"), {20.1, 50.2}, 3), ElementsAre(0, 1, 2));
    // The id given twice comes back once. No element is loaded for this, as the count of misses
    // shows.
    EXPECT_THAT(chart->findNearest({5, 3, 5}, {20.1, 50.2}, 2), ElementsAre(3, 5));
    EXPECT_EQ(chart->getCache().getMissCount(), 0u);
}

TEST_F(AreaQueries, FindWhatIsNearBeyondAPole) {
    AirportElement ice;
    ice.position = {190.2, 89.3};
    installChartPackage(home, {ice});
    start();
    // The two lie on opposite sides of the pole, 0.8° and 0.7° from it. Straight across that is
    // 1.5° or 90 NM.
    EXPECT_THAT(chart->findChartElementsInVicinity({10, 89.2}, 95, true, true), ElementsAre(0));
    // A quarter turn apart, 1.4° and 0.7° from the pole, makes about 94 NM: too far for 80, near
    // enough for 100.
    EXPECT_THAT(chart->findChartElementsInVicinity({100, 88.6}, 80, true, true), ElementsAre());
    EXPECT_THAT(chart->findChartElementsInVicinity({100, 88.6}, 100, true, true), ElementsAre(0));
}
