#include "samplePlan.h"

#include "procedures/IProcedure.h"
#include "procedures/procedureRecord.h"
#include "routes.h"

IniFile makeSamplePlan() {
    const std::string name = "Sample Flight";
    constexpr double toleranceMetres = 100 * foot;
    IniFile plans;
    unsigned count = 0;
    for (const RoutePoint& point : ownRoute) {
        if (point.height == 0) continue;
        ProcedureWriter leg(plans, name, count++);
        leg.setText("name", "Direct");
        leg.setInteger("loctype", IProcedure::LOCATION_POSITION);
        leg.setPosition("locpos", locate(point.forward, point.right));
        leg.setNumber("targetAltitude", runwayAltitude + point.height);
        leg.setNumber("targetGroundSpeed", point.speed / knot);
        leg.setNumber("targetTurnRate", 6);
        leg.setNumber("positionTolerance", toleranceMetres);
        leg.setNumber("altitudeTolerance", toleranceMetres);
        leg.setFlag("checkCourse", true);
        leg.setFlag("checkAltitude", true);
    }
    plans.set(name, "cnt", std::to_string(count));
    return plans;
}
