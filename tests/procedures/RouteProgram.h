#pragma once

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "foundation/clock.h"
#include "panels/instruments/Flight.h"
#include "procedures/GuidedAircraft.h"
#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"
#include "procedures/places.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "support/RunningProgram.h"
#include "support/chartPackages.h"
#include "terrain/TerrainManager.h"

inline AirportElement makeAirport(const std::string& identifier, ChartPosition position,
                                  int elevationFt = 1000) {
    AirportElement airport;
    airport.identifier = identifier;
    airport.name = "Field";
    airport.position = position;
    airport.elevationFt = elevationFt;
    return airport;
}

/// With one well surveyed runway, 1000 m long, whose ends are named after their directions.
inline AirportElement makeAirfield(const std::string& identifier, ChartPosition threshold, int direction) {
    AirportElement airport = makeAirport(identifier, moveAlong(threshold, direction, 500));
    Runway& runway = airport.runways.emplace_back();
    airport.accuracy = runway.accuracy = GOOD_ACCURACY;
    runway.directionDeg = direction;
    runway.lengthFt = 3281;
    for (const int end : {0, 1}) {
        runway.ends[end].name = dir2Label(direction + 180 * end);
        runway.ends[end].threshold = moveAlong(threshold, direction, 1000 * end);
        runway.ends[end].hasThreshold = true;
    }
    return airport;
}

/// The whole program in an aircraft that the test moves. It begins at the origin, on course north.
class RouteProgram : public RunningProgram {
protected:
    explicit RouteProgram(irr::core::dimension2du size = {800, 480}) : RunningProgram(size) {
        report({origin});
    }

    /// They get the ids 0, 1, 2 and so on.
    void install(const auto&... elements) {
        installChartPackage(home, {elements...});
        context.chart->reloadPackages();
    }

    /// Has the sensors measure it.
    void report(const GuidedAircraft& aircraft) {
        flight.measure(Position_Data(aircraft.position.longitude, aircraft.position.latitude, 0));
        flight.measure(Altitude_Data(aircraft.altitude, 0));
        flight.measure(GroundSpeed_Data(aircraft.getGroundSpeed(), 0));
        flight.measure(Heading_Data(aircraft.heading, 0));
    }

    /// A frame with the pilot's own hand. Returns the altitude that he is told, in feet.
    double flyByHand(ChartPosition position, double feet, double heading = 90) {
        report({.position = position, .altitude = feet * metresPerFoot, .heading = heading});
        plan.Update(false);
        return plan.getCurrentProcedure()->commandedAltitude;
    }

    /// Follows the plan until `isDone`. False when that takes longer than `seconds`.
    bool fly(GuidedAircraft& aircraft, double seconds, const std::function<bool()>& isDone) {
        for (; seconds > 0; seconds -= GuidedAircraft::stepSecs) {
            report(aircraft);
            plan.Update(false);
            if (isDone()) return true;
            aircraft.follow(*plan.getCurrentProcedure());
        }
        return false;
    }

    /// Gives the terrain's thread and that of the boxes time to work.
    void waitFor(const std::function<bool()>& condition) {
        while (!condition()) {
            plan.Update(false);
            context.terrainManager->Update();
            delay(20);
        }
    }

    IProcedureFactory* getDirectFactory() { return plan.findProcedureFactorybyType(IProcedure::TYPE_DIRECT); }
    auto directTo(int id) { return std::make_unique<DirectProcedure>(context.chart, id, getDirectFactory()); }
    auto directTo(ChartPosition position, std::optional<double> feet = {}) {
        auto leg = std::make_unique<DirectProcedure>(position, getDirectFactory());
        if (feet) leg->setLocationAltitude(*feet * metresPerFoot);
        return leg;
    }

    /// Replaces the plan, and begins with its first leg. True when the aircraft's position is known.
    bool planFlight(auto... legs) {
        return plan.edit([&](FlightPlan& all) {
            all.deleteAllProcedures();
            (all.addProcedure(std::move(legs)), ...);
            if constexpr (sizeof...(legs) > 1) all.setCurrentProcedure(0);
        });
    }

    /// The plan's targets, the current one in brackets.
    std::string listLegs() const {
        std::string text;
        for (const auto& leg : plan.getProcedures()) {
            const std::string id = std::to_string(leg->getLocationChartIndex());
            text += leg.get() == plan.getCurrentProcedure() ? "[" + id + "]" : id;
        }
        return text;
    }

    Flight flight{*context.sensorManager};
    ProcedureManager& plan = *context.procedureManager;
};
