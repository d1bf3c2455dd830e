#include "charts/elements/WaypointElement.h"
#include "procedures/RouteProgram.h"
#include "procedures/search/RecentList.h"

using testing::ElementsAre;

namespace {

struct SavedTargets : RouteProgram {
    static WaypointElement makeWaypoint(const std::string& name, double northMetres) {
        WaypointElement waypoint;
        waypoint.identifier = name;
        waypoint.position = at(0, northMetres);
        return waypoint;
    }
};

}  // namespace

TEST_F(SavedTargets, AreFoundAgainByNameAndInOldPlansOnlyWhereTheyWere) {
    install(makeWaypoint("ALPHA", 10000));
    planFlight(directTo(0));
    plan.insertFlightPlan("new");
    IniFile& saved = *plan.getSavedFlightPlans();
    IniFile::Section old = saved.getSection("new");
    ASSERT_EQ(old.erase("proc[0].ownName"), 1U);
    saved.setSection("old", old);

    const struct {
        const char* name;  // of the waypoint nearest to the saved place
        double north;
        const char *target, *oldTarget;
    } cases[] = {
        {"ALPHA", 10000, "ALPHA", "ALPHA"},
        {"ALPHA", 12000, "ALPHA", "User Position"},
        {"BRAVO", 12000, "User Position", "User Position"},
        {"BRAVO", 10100, "User Position", "BRAVO"},
    };
    for (const auto& each : cases) {
        install(makeWaypoint("CHARLIE", 14000), makeWaypoint(each.name, each.north));
        for (const auto& [file, target] : {std::pair("new", each.target), {"old", each.oldTarget}}) {
            SCOPED_TRACE(testing::Message() << each.name << " " << each.north << " " << file);
            ASSERT_TRUE(plan.retrieveFlightPlan(file));
            const IProcedure& leg = *plan.getCurrentProcedure();
            EXPECT_EQ(leg.getName(), std::string("Direct: ") + target);
            const bool isFound = std::string_view(target) == each.name;
            EXPECT_TRUE(isAt(leg.getLocationPosition(), 0, isFound ? each.north : 10000, 60));
        }
    }
}

TEST_F(SavedTargets, OfTheRecentListAreFoundAgainWithOtherNumbers) {
    const auto findWith = [this](const auto&... waypoints) {
        install(waypoints...);
        RecentList list(home.path("recent"));  // as after a start
        list.identify(*context.chart);
        return list.findIn(*context.chart);
    };
    const WaypointElement alpha = makeWaypoint("ALPHA", 10000), bravo = makeWaypoint("BRAVO", 12000),
                          charlie = makeWaypoint("CHARLIE", 14000), other = makeWaypoint("OTHER", 10000);
    install(alpha, bravo, charlie);
    for (const int id : {2, 1, 0})
        RecentList(home.path("recent")).add(id, context.chart->getChartElement(id));

    EXPECT_THAT(findWith(makeWaypoint("BRAVO", 12050), makeWaypoint("CHARLIE", 60000), other), ElementsAre(0))
        << "the number of a place that is gone";
    EXPECT_THAT(findWith(charlie), ElementsAre(0));
    EXPECT_THAT(findWith(other), ElementsAre());
    EXPECT_THAT(findWith(other, charlie, bravo, alpha), ElementsAre(3, 2, 1)) << "their disk is back";
}
