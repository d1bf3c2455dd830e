#include "charts/elements/WaypointElement.h"
#include "procedures/RouteProgram.h"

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
    plan.addProcedure(directTo(0));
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
