/*
 * Turns the corners of the own route into a saved flight plan: a direct leg to each corner in the
 * air before the final, then an approach to the runway. makeSamplePlan() looks for the point where
 * the final begins and gives each leg a writer with the plan's name and a running number. The
 * functions for the two kinds of leg fill it in and share the settings for speed and tolerances.
 * The number of legs is written last, when it is known.
 */
#include "samplePlan.h"

#include <algorithm>

#include "charts/IChartElement.h"
#include "procedures/approach/FinalApproach.h"
#include "procedures/procedureRecord.h"
#include "routes.h"

// A route point has its speed in metres per second, but the plan gets knots. The tolerance goes
// the other way, from feet to metres: 100 ft are stored as 30.48.
static void writeSettings(ProcedureWriter& leg, const RoutePoint& target, double toleranceFt) {
    leg.setNumber("targetGroundSpeed", target.speed / metresPerSecondPerKnot);
    leg.setNumber("targetTurnRate", 6);
    leg.setNumber("positionTolerance", toleranceFt * metresPerFoot);
    leg.setNumber("altitudeTolerance", toleranceFt * metresPerFoot);
    leg.setFlag("checkCourse", true);
    leg.setFlag("checkAltitude", true);
}

static void writeDirect(ProcedureWriter leg, const RoutePoint& point) {
    leg.setText("name", "Direct");
    leg.setInteger("loctype", IProcedure::LOCATION_CHART_ELEMENT);
    leg.setInteger("ownType", IChartElement::WAYPOINT);  // the sample land has one at each corner
    leg.setPosition("locpos", locate(point.forward, point.right));
    leg.setNumber("targetAltitude", runwayAltitude + point.height);
    writeSettings(leg, point, 100);
}

static void writeApproach(ProcedureWriter leg, const RoutePoint& fix) {
    leg.setText("name", "Approach");
    leg.setText("appId", FinalApproach::appId);
    leg.setInteger("loctype", IProcedure::LOCATION_CHART_ELEMENT);
    leg.setInteger("ownType", IChartElement::AIRPORT);
    leg.setText("ownName", "XSMP");
    leg.setPosition("locpos", runway);  // near enough for the airport to be found
    leg.setText("targetAltitude", "auto");
    leg.setPosition("threshold", runway);
    leg.setText("threshold.name", "06");
    leg.setPosition("fafPos", locate(fix.forward, fix.right));
    leg.setNumber("fafAlt", runwayAltitude + fix.height);
    writeSettings(leg, fix, 50);
}

IniFile makeSamplePlan() {
    const std::string name = "Sample Flight";
    // The first point before the runway and exactly on its centreline, here the one at -3600. The
    // route must have such a point, as the result is dereferenced below.
    const auto beginsFinal = [](const RoutePoint& point) { return point.forward < 0 && point.right == 0; };
    const auto fix = std::ranges::find_if(ownRoute, beginsFinal);
    IniFile plans;
    unsigned count = 0;
    // The start of the take-off has a height of 0 and is left out. Seven corners remain, so the
    // approach gets number 7 and the count is 8.
    for (auto point = ownRoute.begin(); point != fix; ++point)
        if (point->height > 0) writeDirect({plans, name, count++}, *point);
    writeApproach({plans, name, count++}, *fix);
    plans.set(name, "cnt", std::to_string(count));
    return plans;
}
