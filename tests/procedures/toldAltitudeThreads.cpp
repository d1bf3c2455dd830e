#include <gmock/gmock.h>

#include "devices/simulators/PositionSimulationSensor.h"
#include "foundation/geo/units.h"
#include "procedures/RouteProgram.h"
#include "procedures/approach/FinalApproach.h"
#include "procedures/approach/TrafficPatternApproach.h"
#include "support/terrain.h"
#include "terrain/PointCall.h"

using testing::ElementsAre;

namespace {

struct ToldAltitudeTest : RouteProgram {
    /// A circuit of the airport with that id.
    auto circuit(int id, double heightFt) {
        const auto& airport = *elementCast<AirportElement>(context.chart->getChartElement(id));
        const AppRunway runway = AppRunway::of(id, airport, 0, true);
        const FinalApproachFix fix{FinalApproachFix::ByDistance{1, runway.direction},
                                   (airport.elevationFt + 500) * metresPerFoot};
        return std::make_unique<TrafficPatternApproach>(
            context, runway, fix, true, (airport.elevationFt + heightFt) * metresPerFoot,
            plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH));
    }

    /// Each second on the ground, straight on. Returns the altitude that he is told, in feet.
    double roll(ChartPosition from, ChartPosition to, double knots, double feet = 1000) {
        const double heading = calcBearing2(from, to), metres = calcDistance2(from, to);
        for (double way = 0; way < metres; way += std::max(knots * metresPerSecondPerKnot, 1.)) {
            report({.position = moveAlong(from, heading, way),
                    .altitude = feet * metresPerFoot,
                    .heading = heading,
                    .airspeedKnots = knots});
            plan.Update(false);
        }
        return plan.getCurrentProcedure()->commandedAltitude;
    }
};

}  // namespace

TEST_F(ToldAltitudeTest, TakesTheAltitudeOfWhoHasClimbedAlong) {
    const auto fly = [&](double east, double feet) { return std::lround(flyByHand(at(east, 0), feet)); };
    const auto drawnFeet = [&](int leg) {
        const CourseList& list = std::next(plan.getProcedures().begin(), leg)->get()->getCourseList();
        return std::pair(std::lround(list.front().altitude / metresPerFoot),
                         std::lround(list.back().altitude / metresPerFoot));
    };
    fly(0, 1595);
    planFlight(directTo(at(40000, 0)), directTo(at(80000, 0)), directTo(at(120000, 0), 3000),
               directTo(at(160000, 0)));
    waitFor([&] { return plan.getLastPointCall(); });
    const auto flyLevel = [&](double from, double to, double feet) {
        for (double east = from; east < to; east += 40) fly(east, feet);
        return fly(to, feet);
    };
    EXPECT_EQ(flyLevel(0, 1000, 1750), 1595) << "he doesn't hold his height exactly";
    for (int feet = 1800; feet <= 4000; feet += 10) fly(feet, feet);
    EXPECT_EQ(flyLevel(4000, 5000, 4000), 4000);
    EXPECT_EQ(flyLevel(5000, 6000, 3980), 4000);
    EXPECT_EQ(flyLevel(6000, 7000, 4150), 4000) << "rising air";
    EXPECT_EQ(flyLevel(7000, 8000, 3000), 4000) << "sinking air";
    EXPECT_EQ(fly(8020, 12000), 4000) << "a wrong measurement";
    EXPECT_EQ(flyLevel(8040, 9000, 4000), 4000);

    using Feet = std::pair<long, long>;
    EXPECT_EQ(drawnFeet(1), Feet(4000, 4000));
    EXPECT_EQ(drawnFeet(2), Feet(4000, 3000));
    EXPECT_EQ(drawnFeet(3), Feet(3000, 3000));
    EXPECT_NEAR(plan.getLastPointCall()->altitudes[200], 4000 * metresPerFoot, 1) << "in the side view";

    // Passes the stop with an altitude of its own before he is up there.
    plan.edit([](FlightPlan& legs) { legs.setCurrentProcedure(2); });
    flyLevel(119000, 119900, 2000);
    ASSERT_EQ(plan.getProcedureIterator()->get(), plan.getProcedures().back().get());
    EXPECT_EQ(fly(120100, 2000), 3000);
    EXPECT_EQ(flyLevel(120100, 123000, 3500), 3500);
    fly(123100, 2000);
    plan.edit([](FlightPlan&) {});
    EXPECT_EQ(fly(123200, 2000), 2000) << "who wants to fly lower edits the plan";
}

TEST_F(ToldAltitudeTest, HoldsTheAltitudesThatThePlanSetsAndLeavesTheOthersToThePilot) {
    const auto climbOverCloud = [&](std::optional<double> plannedFeet) {
        plan.edit(&FlightPlan::deleteAllProcedures);
        flyByHand(at(-3000, 0), 5000);
        planFlight(directTo(origin, plannedFeet), directTo(at(90000, 0), plannedFeet));
        const auto fly = [&](double from, double to, double feetFrom, double feetTo) {
            for (double share = 0; share < 1; share += 50 / (to - from))
                flyByHand(at(std::lerp(from, to, share), 0), std::lerp(feetFrom, feetTo, share));
            return std::lround(flyByHand(at(to, 0), feetTo));
        };
        fly(-3000, 5000, 5000, 5000);
        fly(5000, 6000, 5000, 5400);
        fly(6000, 8000, 5400, 5400);
        std::vector told{fly(8000, 9000, 5400, 5800)};
        told.push_back(fly(9000, 20000, 5800, 5800));
        fly(20000, 24000, 5800, 5000);
        told.push_back(fly(24000, 26500, 5000, 5000));  // 50 seconds
        told.push_back(fly(26500, 28500, 5000, 5000));
        told.push_back(fly(28500, 38500, 4000, 4000));
        return told;
    };
    EXPECT_THAT(climbOverCloud({}), ElementsAre(5800, 5800, 5800, 5000, 4000));
    EXPECT_THAT(climbOverCloud(5000), ElementsAre(5000, 5000, 5000, 5000, 5000));
}

TEST_F(ToldAltitudeTest, StaysWithWhoIsAheadOfAPlannedClimb) {
    flyByHand(at(-3000, 0), 3000);
    planFlight(directTo(origin, 3000), directTo(at(30000, 0), 5500), directTo(at(60000, 0), 5500));
    double told = 0;
    const auto fly = [&](double from, double to, double feetFrom, double feetTo) {
        for (double share = 0; share <= 1; share += 50 / (to - from))
            told = flyByHand(at(std::lerp(from, to, share), 0), std::lerp(feetFrom, feetTo, share));
        return std::lround(told);
    };
    EXPECT_NEAR(fly(-3000, 0, 3000, 3000), 3000, 20);
    EXPECT_NEAR(fly(0, 3000, 3000, 4000), 4000, 20);
    EXPECT_NEAR(fly(3000, 5000, 4000, 3700), 4000, 20) << "sinking air";
    EXPECT_NEAR(fly(5000, 18000, 3700, 3700), 4500, 20) << "the line has come up to him";
    EXPECT_EQ(fly(18000, 24000, 4500, 6000), 5500) << "no higher than planned";
    EXPECT_EQ(fly(24000, 40000, 5500, 5500), 5500);
}

TEST_F(ToldAltitudeTest, IsLeftOnlyByWhoFliesOtherwise) {
    flyByHand(origin, 3000);
    planFlight(directTo(at(100, 0), 3000), directTo(at(40000, 0), 6000));
    for (const auto& leg : plan.getProcedures()) leg->checkAltitude = true;
    double told = 0;
    for (double east = 0; east < 5000; east += 50) told = flyByHand(at(east, 0), 3000 + east * 0.4);
    const auto isWarned = [&](double east, double feetAbove) {
        told = flyByHand(at(east, 0), told + feetAbove);
        return plan.getCurrentProcedure()->getAltitudeWarning();
    };
    for (double east = 5000; east < 15000; east += 50) ASSERT_FALSE(isWarned(east, 0)) << east;
    EXPECT_GT(told, 4900) << "ahead of the plan";
    EXPECT_FALSE(isWarned(15000, -45));
    EXPECT_TRUE(isWarned(15050, -55));
    EXPECT_TRUE(isWarned(15100, 55));

    // Nobody knows whether he still does.
    flight.pass(60);
    flight.measure(Position_Data(at(15150, 0).longitude, at(15150, 0).latitude, 0));
    plan.Update(false);
    EXPECT_GE(plan.getCurrentProcedure()->getLength(), 0);
    EXPECT_FALSE(plan.getCurrentProcedure()->getAltitudeWarning());
}

TEST_F(ToldAltitudeTest, TakesNoGustForAClimb) {
    flyByHand(origin, 3000);
    planFlight(directTo(at(100, 0), 3000), directTo(at(30000, 0), 6000));
    double told = 3000;
    for (double east = 0; east < 20000; east += 50)
        told = flyByHand(at(east, 0), told + 150 * std::sin(east / 500));
    EXPECT_NEAR(told, 5000, 20);
}

TEST_F(ToldAltitudeTest, TakesUpTheFlightWhereItIsAfterASilence) {
    flyByHand(origin, 2100);
    planFlight(directTo(at(30000, 0)), directTo(at(60000, 0)));
    for (double east = 0; east < 2000; east += 25) flyByHand(at(east, 0), 2100 + east * 0.2);
    for (int seconds = 0; seconds < 120; ++seconds) {
        flight.pass(1);
        plan.Update(false);
    }
    flyByHand(at(7900, 0), 9000);  // receivers err most when they are back
    for (double east = 7925; east < 8025; east += 25) flyByHand(at(east, 0), 3300);
    for (double east = 8025; east < 16000; east += 25)
        ASSERT_NEAR(flyByHand(at(east, 0), 3300), 3300, 1) << east;

    const IProcedure* const leg = plan.getCurrentProcedure();
    const ChartPosition start = leg->getStartPosition();
    flyByHand(at(90000, 50000), 9000);
    EXPECT_NEAR(flyByHand(at(16000, 0), 3300), 3300, 1) << "after a wrong measurement";
    EXPECT_EQ(plan.getCurrentProcedure(), leg);
    EXPECT_EQ(leg->getStartPosition(), start);
}

TEST_F(ToldAltitudeTest, NeverLeadsBackToTheHeightOfTheFieldThatWasLeft) {
    for (const double plannedFeet : {5000, 2500}) {
        plan.edit(&FlightPlan::deleteAllProcedures);
        flyByHand(origin, 2100);
        planFlight(directTo(at(30000, 0), plannedFeet));
        // A circuit: the course leads east, as the runway does.
        for (double east = 0; east < 4000; east += 25) flyByHand(at(east, 0), 2100 + east * 0.35);
        for (double east = 4000; east > -2000; east -= 25)
            EXPECT_GE(flyByHand(at(east, 1800), 3500, 270), 3450) << plannedFeet << " at " << east;
    }
}

TEST_F(ToldAltitudeTest, LeadsNobodyDownAfterATakeOff) {
    install(makeAirfield("HOME", origin, 90));
    const auto roll = [&](double east) {
        report(
            {.position = at(east, 0), .altitude = 1000 * metresPerFoot, .heading = 90, .airspeedKnots = 15});
        plan.Update(false);
    };
    roll(-200);
    planFlight(directTo(at(30000, 0), 5000));
    for (double east = -200; east < 0; east += 5) roll(east);
    for (double east = 0; east < 3000; east += 25) flyByHand(at(east, 0), 1000 + east / 6);
    EXPECT_NEAR(flyByHand(at(3000, 0), 1500), 2300, 10) << "first 1000 ft, and from there evenly";
}

TEST_F(ToldAltitudeTest, ClimbsFromTheRunwayBeforeALegLeadsOn) {
    AirportElement high = makeAirfield("HIGH", at(20000, 10000), 30),
                   low = makeAirfield("LOW", at(20000, -10000), 30),
                   valley = makeAirfield("DOWN", at(4000, -2000), 30);
    high.elevationFt = 6000;
    low.elevationFt = valley.elevationFt = 0;
    install(makeAirfield("HOME", origin, 90), high, low, valley);
    const auto level = [this](double feet) { return directTo(at(30000, 0), feet); };
    const struct {
        const char* what;
        std::vector<std::function<std::unique_ptr<IProcedure>()>> legs;
        double toldFeet, drawnFeet;
        double heading = 90;
    } cases[] = {{"a circuit", {[&] { return circuit(0, 1000); }}, 2000, 1000},
                 {"a low circuit", {[&] { return circuit(0, 600); }}, 1600, 1000},
                 {"that circuit in the other direction", {[&] { return circuit(0, 600); }}, 1600, 1600, 270},
                 {"a higher field", {[&] { return circuit(1, 1000); }}, 2000, 2000},
                 {"a lower field", {[&] { return circuit(2, 1000); }}, 2000, 2000},
                 {"one down in the valley", {[&] { return circuit(3, 1000); }}, 2000, 2000},
                 {"no altitude", {[&] { return directTo(at(30000, 0)); }}, 2000, 2000},
                 {"below an airspace", {[&] { return level(1700); }}, 1700, 1700},
                 {"below the next airspace",
                  {[&] { return directTo(at(9000, 0)); }, [&] { return level(1700); }},
                  1700,
                  1700},
                 {"down to the circuit of a lower field", {[&] { return level(1200); }}, 2000, 2000},
                 {"down a valley", {[&] { return level(500); }}, 2000, 2000}};
    for (const double apronNorth : {100, 900}) {
        for (const auto& [what, legs, toldFeet, drawnFeet, heading] : cases) {
            SCOPED_TRACE(what + std::string(" from ") + std::to_string(apronNorth));
            plan.edit(&FlightPlan::deleteAllProcedures);
            roll(at(0, apronNorth), at(0, apronNorth - 1), 0);
            plan.edit([&](FlightPlan& all) {
                for (const auto& makeLeg : legs) all.addProcedure(makeLeg());
                all.setCurrentProcedure(0);
            });
            roll(at(0, apronNorth), origin, 12);
            roll(origin, moveAlong(origin, heading, 1), 0);
            EXPECT_NEAR(roll(origin, moveAlong(origin, heading, 100), 35), toldFeet, 50);
            EXPECT_NEAR(plan.getCurrentProcedure()->getCourseList().front().altitude / metresPerFoot,
                        drawnFeet, 1);
        }
    }
}

TEST_F(ToldAltitudeTest, StaysTheSameOnTheWayDownAfterAnEditThatChangesNothing) {
    AirportElement low = makeAirfield("LOW", at(15000, 0), 90);
    low.elevationFt = 200;
    install(makeAirfield("HOME", origin, 90), low);
    for (const double milesToGo : {6., 4., 2., 0.7, 0.3}) {
        SCOPED_TRACE(milesToGo);
        plan.edit(&FlightPlan::deleteAllProcedures);
        roll(at(-1, 0), origin, 0);
        planFlight(circuit(1, 1000));
        roll(origin, at(400, 0), 35);
        GuidedAircraft aircraft{.position = at(400, 0), .altitude = 1000 * metresPerFoot, .heading = 90};
        const IProcedure& leg = *plan.getCurrentProcedure();
        ASSERT_TRUE(fly(aircraft, 900, [&] { return leg.getLength() < milesToGo; }));
        const double told = leg.commandedAltitude;
        plan.edit([](FlightPlan&) {});
        EXPECT_NEAR(leg.commandedAltitude, told, 50);
    }
}

TEST_F(ToldAltitudeTest, ClimbsFromTheRunwayAlsoForWhoGoesElsewhereAfterATouchAndGo) {
    install(makeAirfield("HOME", origin, 90), makeAirfield("FAR", at(20000, 10000), 30));
    const auto leaveAt = [&](double feet, double levelMetres) {
        plan.edit(&FlightPlan::deleteAllProcedures);
        flyByHand(at(-3000, 0), 1600);
        planFlight(circuit(0, 600));
        for (double east = -3000; east < 0; east += 25) flyByHand(at(east, 0), 1000 - east / 5);
        const double top = (feet - 1000) * 8;
        for (double east = 0; east < top + levelMetres; east += 25)
            flyByHand(at(east, 0), std::min(1000 + east / 8, feet));
        plan.edit([&](FlightPlan& legs) { legs.replaceCurrentProcedure(circuit(1, 1000)); });
        return plan.getCurrentProcedure()->commandedAltitude;
    };
    for (const double feet : {1000, 1050, 1300}) EXPECT_NEAR(leaveAt(feet, 0), 2000, 10) << feet;
    EXPECT_NEAR(leaveAt(1500, 2000), 1500, 10) << "he stays below the clouds";
    EXPECT_NEAR(leaveAt(1600, 900), 1600, 10) << "higher up that shows sooner";
}

TEST_F(ToldAltitudeTest, FollowsWhoLevelsOffLowAfterHisTakeOff) {
    install(makeAirfield("HOME", origin, 90));
    roll(origin, at(1, 0), 0);
    planFlight(directTo(at(60000, 0)));
    EXPECT_NEAR(roll(at(1, 0), at(100, 0), 35), 2000, 1);
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(flyByHand(at(125, 0), 1005), 2000, 1) << "also after an edit";
    for (double east = 125; east < 5000; east += 25) flyByHand(at(east, 0), std::min(1600., 1000 + east / 5));
    EXPECT_NEAR(flyByHand(at(5000, 0), 1600), 2000, 1) << "he may climb on";
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(flyByHand(at(5025, 0), 1600), 1600, 1) << "who wants to stay there edits the plan";
    for (double east = 5000; east < 15000; east += 25) flyByHand(at(east, 0), 1600);
    EXPECT_NEAR(flyByHand(at(15000, 0), 1600), 1600, 1);
}

TEST_F(ToldAltitudeTest, IsHisOwnForWhoLevelsOffAndEditsThePlanAgainAndAgain) {
    install(makeAirfield("HOME", origin, 90));
    roll(at(-1, 0), origin, 0);
    planFlight(directTo(at(60000, 0)));
    roll(origin, at(400, 0), 35);
    double east = 400, told = 0;
    for (; east < 3400; east += 25) flyByHand(at(east, 0), 1000 + (east - 400) / 5);
    for (int edits = 0; edits < 5; ++edits) {
        for (const double end = east + 500; east < end; east += 25)
            told = flyByHand(at(east, 0), 1600 + 40 * std::sin(east / 300));
        plan.edit([](FlightPlan&) {});
    }
    EXPECT_NEAR(told, 1600, 50) << "after 50 seconds";
}

TEST_F(ToldAltitudeTest, FollowsWhoFliesFromAPlateauDownIntoTheValley) {
    install(makeAirfield("HOME", origin, 90));
    for (const double feet : {700, 1050}) {
        plan.edit(&FlightPlan::deleteAllProcedures);
        roll(at(-1, 0), origin, 0);
        planFlight(directTo(at(60000, 0)));
        ASSERT_NEAR(roll(origin, at(600, 0), 40), 2000, 1);
        plan.edit([](FlightPlan&) {});
        EXPECT_NEAR(flyByHand(at(625, 0), 1000), 2000, 1) << "also after an edit in a long roll";
        for (double east = 625; east < 6000; east += 25) flyByHand(at(east, 0), feet);
        plan.edit([](FlightPlan&) {});
        EXPECT_NEAR(flyByHand(at(6025, 0), feet), feet, 1);
    }
}

TEST_F(ToldAltitudeTest, ClimbsFromTheRunwayAlsoWhereALegEndsInTheRoll) {
    install(makeAirfield("HOME", origin, 90), makeAirfield("FAR", at(20000, 10000), 30));
    roll(at(200, 0), at(201, 0), 0);
    planFlight(directTo(0), circuit(1, 600));
    roll(at(201, 0), at(320, 0), 20);
    ASSERT_EQ(listLegs(), "0[1]");
    EXPECT_NEAR(roll(at(320, 0), at(400, 0), 35), 2000, 50);
}

TEST_F(ToldAltitudeTest, OfAGoAroundIsForNobodyWhoHasNotBeenAtTheRunway) {
    AirportElement high = makeAirfield("HIGH", at(20000, 0), 0);
    high.elevationFt = 6000;
    install(high);
    flyByHand(origin, 3000, 270);
    planFlight(circuit(0, 1000));
    const ChartPosition start = plan.getCurrentProcedure()->getStartPosition();
    for (double east = 0; east > -10000; east -= 50)
        ASSERT_LT(flyByHand(at(east, 0), 3000, 270), 4000) << east;
    EXPECT_NE(plan.getCurrentProcedure()->getStartPosition(), start) << "he needs another course";
}

/// He may get as slow as one stands, and nobody knows the ground.
TEST_F(ToldAltitudeTest, IsNotRaisedForWhoCirclesInAWind) {
    for (const double windKnots : {22, 32}) {
        GuidedAircraft aircraft{.position = origin, .airspeedKnots = 35, .windKnots = {windKnots, 0}};
        report(aircraft);
        planFlight(directTo(at(0, 60000)));
        for (int i = 0; i < 600; ++i) {
            aircraft.heading += 3;
            aircraft.steer(aircraft.getTrack(), aircraft.altitude / metresPerFoot);
            report(aircraft);
            plan.Update(false);
            ASSERT_NEAR(plan.getCurrentProcedure()->commandedAltitude, aircraft.altitude / metresPerFoot, 1)
                << windKnots;
        }
    }
}

TEST_F(ToldAltitudeTest, OfTheClimbFromARunwayOutlastsTheFirstWaypoint) {
    install(makeAirfield("HOME", origin, 90));
    roll(origin, at(1, 0), 0);
    planFlight(directTo(at(1500, 0), 1000), directTo(at(60000, 0)));
    roll(at(1, 0), at(400, 0), 35);
    for (double east = 400; east < 2500; east += 25) flyByHand(at(east, 0), 1000 + (east - 400) / 5);
    ASSERT_EQ(plan.getCurrentProcedure(), plan.getProcedures().back().get());
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 2000, 1);
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(flyByHand(at(2525, 0), 1425), 2000, 1);
}

TEST_F(ToldAltitudeTest, WaitsForWhoStaysLowAfterHisTakeOff) {
    install(makeAirfield("HOME", origin, 90));
    for (const double feet : {1400, 1700}) {
        plan.edit(&FlightPlan::deleteAllProcedures);
        roll(at(-31, 0), at(-30, 0), 0);
        planFlight(directTo(at(60000, 0)));
        roll(at(-30, 0), origin, 0);
        roll(origin, at(400, 0), 35);
        auto flyTo = [&, east = 400.](double end) mutable {
            double told = 0;
            for (; east < end; east += 25) told = flyByHand(at(east, 0), std::min(feet, 1000 + east / 5));
            return told;
        };
        EXPECT_NEAR(flyTo(9000), 2000, 1) << "after two minutes";
        EXPECT_NEAR(flyTo(16000), feet, 1);
    }
}

TEST_F(ToldAltitudeTest, IsThatOfTheRunwayThatHeHasLeftAlsoNearAnother) {
    AirportElement high = makeAirfield("HIGH", at(2000, 1500), 90);
    high.elevationFt = 1500;
    install(makeAirfield("HOME", origin, 90), high);
    roll(at(-1, 0), origin, 0);
    planFlight(directTo(at(60000, 0)));
    roll(origin, at(400, 0), 35);
    for (double east = 400; east < 3200; east += 25) flyByHand(at(east, 0), 1000 + (east - 400) / 4);
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 2000, 1);
}

TEST_F(ToldAltitudeTest, LeadsNobodyUpWhoFliesSlowlyInGustsNearAField) {
    install(makeAirfield("HOME", origin, 90));
    flyByHand(at(-1000, 0), 1400);
    for (double east = -1000; east < 500; east += 5)
        roll(at(east, 0), at(east + 5, 0), 25, 1400 + 35 * std::sin(east / 60));
    planFlight(directTo(at(60000, 0)));
    EXPECT_LT(plan.getCurrentProcedure()->commandedAltitude, 1450);
}

TEST_F(ToldAltitudeTest, ReturnsWithWhoHasOnlyFlownOverACloud) {
    flyByHand(origin, 3000);
    planFlight(directTo(at(90000, 0)));
    double east = 0;
    const auto flyLevel = [&](double feet) {
        double told = 0;
        for (const double end = east + 4500; east < end; east += 25) told = flyByHand(at(east, 0), feet);
        return told;
    };
    flyLevel(3000);
    for (double feet = 3000; feet < 3280; feet += 5) flyByHand(at(east += 25, 0), feet);
    EXPECT_NEAR(flyLevel(3280), 3280, 20);
    EXPECT_NEAR(flyLevel(3000), 3000, 20);
    EXPECT_NEAR(flyLevel(3190), 3000, 20) << "rising air";
}

TEST_F(ToldAltitudeTest, StaysTheSameWhenThePlanIsEditedAtTheTopOfTheClimb) {
    AirportElement low = makeAirfield("LOW", at(15000, 0), 90);
    low.elevationFt = 200;
    install(makeAirfield("HOME", origin, 90), low);
    roll(at(-1, 0), origin, 0);
    planFlight(circuit(1, 1000));
    roll(origin, at(400, 0), 35);
    GuidedAircraft aircraft{.position = at(400, 0), .altitude = 1000 * metresPerFoot, .heading = 90};
    double highest = 0;
    ASSERT_TRUE(fly(aircraft, 900, [&] {
        highest = std::max(highest, aircraft.altitude);
        return aircraft.altitude < highest - 10;
    }));
    const double told = plan.getCurrentProcedure()->commandedAltitude;
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, told, 50);
}

TEST_F(ToldAltitudeTest, IsThatOfTheRunwayForWhoPassesItsThresholdSomewhatHigh) {
    install(makeAirfield("HOME", origin, 90));
    const AppRunway runway =
        AppRunway::of(0, *elementCast<AirportElement>(context.chart->getChartElement(0)), 0, true);
    flyByHand(at(-9000, 0), 3400);
    planFlight(std::make_unique<FinalApproach>(
        context, runway,
        FinalApproachFix{FinalApproachFix::ByDistance{5, runway.direction}, 3500 * metresPerFoot},
        plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH)));
    for (double east = -9000; east < 200; east += 25) flyByHand(at(east, 0), 1350 - east * 0.22);
    EXPECT_LT(flyByHand(at(225, 0), 1340), 1200);
}

TEST_F(ToldAltitudeTest, LeadsNobodyUpBeforeALowerLeg) {
    flyByHand(origin, 4000);
    planFlight(directTo(at(6000, 0)), directTo(at(60000, 0), 3000));
    for (double east = 0; east < 4000; east += 25) flyByHand(at(east, 0), 4000);
    for (double east = 4000; east < 6500; east += 25) flyByHand(at(east, 0), 4000 - (east - 4000) / 6);
    ASSERT_EQ(plan.getCurrentProcedure(), plan.getProcedures().back().get());
    EXPECT_NEAR(flyByHand(at(6525, 0), 3580), 3690, 100) << "he is in sinking air";
}

TEST_F(ToldAltitudeTest, FollowsWhoSinksAgainAfterHisTakeOffAndThenChoosesAPlan) {
    install(makeAirfield("HOME", origin, 90));
    roll(at(-1, 0), origin, 0);
    roll(origin, at(400, 0), 35);
    double east = 400, feet = 1000;
    for (; feet < 1700; east += 25, feet += 5) flyByHand(at(east, 0), feet);
    for (; feet > 1350; east += 25, feet -= 5) flyByHand(at(east, 0), feet);
    plan.edit([&](FlightPlan& legs) { legs.addProcedure(directTo(at(90000, 0))); });
    EXPECT_NEAR(flyByHand(at(east, 0), feet), feet, 20);
}

TEST_F(ToldAltitudeTest, ClimbsFromTheRunwayAlsoForWhoOnlyThenChoosesAPlan) {
    install(makeAirfield("HOME", origin, 90), makeAirfield("FAR", at(20000, 10000), 30));
    const auto save = [&](std::unique_ptr<IProcedure> leg) {
        planFlight(std::move(leg));
        plan.insertFlightPlan("Trip");
        plan.edit(&FlightPlan::deleteAllProcedures);
    };
    const struct {
        const char* what;
        std::function<void()> choose;
    } cases[] = {{"goes to a place", [&] { planFlight(directTo(at(60000, 0))); }},
                 {"goes to a field", [&] { planFlight(circuit(1, 1000)); }},
                 {"loads a plan", [&] { plan.retrieveFlightPlan("Trip"); }}};
    for (const auto& [what, choose] : cases) {
        for (const double pauseMetres : {0, 1200}) {
            SCOPED_TRACE(what + std::string(pauseMetres > 0 ? " in sinking air" : ""));
            save(directTo(at(60000, 0)));
            roll(at(-1, 0), origin, 0);
            roll(origin, at(400, 0), 35);
            double east = 400;
            for (; east < 2000; east += 25) flyByHand(at(east, 0), 1000 + (east - 400) / 6);
            for (const double end = east + pauseMetres; east < end; east += 25) flyByHand(at(east, 0), 1255);
            choose();
            EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 2000, 10);
        }
    }
}

TEST_F(ToldAltitudeTest, ClimbsFromTheRunwayAlsoForWhoGoesElsewhereAfterAGoAround) {
    install(makeAirfield("HOME", origin, 90));
    for (const bool isCircuit : {true, false}) {
        for (const double lowest : {1200, 1400}) {
            for (const double climbed : {50, 90, 250}) {
                plan.edit(&FlightPlan::deleteAllProcedures);
                flyByHand(at(-6000, 0), lowest + 800);
                isCircuit ? planFlight(circuit(0, 1000)) : planFlight(directTo(0));
                for (double east = -6000; east < -1000; east += 25)
                    flyByHand(at(east, 0), lowest - (east + 1000) * 0.16);
                for (double feet = 0; feet < climbed; feet += 5)
                    flyByHand(at(feet * 6 - 1000, 0), lowest + feet);
                planFlight(directTo(at(60000, 0)));
                EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 2000, 10)
                    << climbed << " ft above " << lowest << ", " << isCircuit;
            }
        }
    }
}

TEST_F(ToldAltitudeTest, ClimbsFromTheRunwayAlsoInAStrongWind) {
    install(makeAirfield("HOME", origin, 90));
    roll(at(-1, 0), origin, 0);
    planFlight(directTo(at(60000, 0)));
    double told = 0;
    for (double feet = 1000; feet < 1200; feet += 5)
        told = roll(at(feet - 1000, 0), at(feet - 990, 0), 12, feet);
    EXPECT_NEAR(told, 2000, 1);
}

TEST_F(ToldAltitudeTest, IsHisOwnForWhoIsNoLongerAtTheRunwayOrOnlyPassesOne) {
    install(makeAirfield("HOME", origin, 90));
    const auto fly = [&](double from, double to, double feetFrom, double feetTo) {
        for (double share = 0; share < 1; share += 25 / (to - from))
            flyByHand(at(std::lerp(from, to, share), 0), std::lerp(feetFrom, feetTo, share));
        planFlight(directTo(at(90000, 0)));
        return plan.getCurrentProcedure()->commandedAltitude;
    };
    EXPECT_NEAR(fly(-9000, 0, 1080, 1080), 1080, 10) << "he flies past at its height";
    fly(-9000, 0, 2400, 1300);
    EXPECT_NEAR(fly(0, 200, 1300, 1320), 1320, 10) << "in a gust on his way down";
    fly(-9000, -1000, 1700, 1700);
    EXPECT_NEAR(fly(-1000, 500, 1700, 1850), 1850, 10) << "well above it";
    fly(-9000, 0, 1400, 1400);
    EXPECT_NEAR(fly(0, 1500, 1400, 1510), 1510, 10) << "behind it";
    fly(-9000, -1000, 500, 500);
    EXPECT_NEAR(fly(-1000, 500, 500, 650), 650, 10) << "in the valley beside it";
    fly(-9000, 0, 1450, 1450);
    EXPECT_NEAR(fly(0, 500, 1450, 1490), 1490, 10) << "in a gust after another edit";
    plan.edit(&FlightPlan::deleteAllProcedures);
    roll(at(-1, 0), origin, 0);
    roll(origin, at(400, 0), 35);
    for (double east = 400; east < 12000; east += 25) flyByHand(at(east, 0), std::max(500., 1000 - east / 8));
    EXPECT_NEAR(fly(12000, 14000, 500, 700), 700, 10) << "he climbs in the valley";
}

/// The descent that the plan draws begins at the height that it sets, wherever he is by then.
TEST_F(ToldAltitudeTest, KeepsToTheLineOfThePlanAlsoForWhoIsLate) {
    flyByHand(at(-3000, 0), 3000);
    planFlight(directTo(origin, 4500), directTo(at(30000, 0), 3500));
    for (double east = -3000; east < 2000; east += 25) flyByHand(at(east, 0), 3000 + (east + 3000) / 8);
    ASSERT_EQ(plan.getCurrentProcedure(), plan.getProcedures().back().get());
    EXPECT_NEAR(flyByHand(at(2025, 0), 3630), 4500, 100);
}

TEST_F(ToldAltitudeTest, StaysTheSameWhenTheCourseIsLaidAnewInSinkingAir) {
    flyByHand(origin, 4000);
    planFlight(directTo(at(60000, 0)));
    for (double east = 0; east < 2000; east += 25) flyByHand(at(east, 0), 4000 - east / 8);
    plan.calculateCourseList(true, false);  // as for a new chart
    EXPECT_NEAR(flyByHand(at(2025, 0), 3750), 4000, 1);
}

TEST_F(ToldAltitudeTest, LeadsNobodyUpWhoSinksFromAHill) {
    constexpr double hill = 400, valley = 100;
    AirportElement field = makeAirfield("FIELD", at(40000, 20000), 90);
    field.elevationFt = static_cast<int>(valley / metresPerFoot);
    install(field);
    addTerrain(*context.terrainManager, 10, 50,
               [&](const ChartPosition& place) { return toFlat(origin, place).X < 30000 ? hill : valley; });
    const auto flyTo = [&](double east, double metres, double knots, double ground) {
        const bool isThere = updateTerrainUntil(*context.terrainManager, [&] {
            report({.position = at(east, 20000), .altitude = metres, .heading = 90, .airspeedKnots = knots});
            plan.Update(false);
            return context.terrainManager->getCurrentElevation() == ground;
        });
        EXPECT_TRUE(isThere);
        return plan.getCurrentProcedure()->commandedAltitude * metresPerFoot;
    };
    flyTo(20000, hill, 0, hill);
    planFlight(directTo(at(90000, 20000)));
    double east = 40000;
    flyTo(east, 290, 20, valley);
    for (; east < 40300; east += 10) flyTo(east, 290, 20, valley);
    for (; east < 40600; east += 20)
        EXPECT_NEAR(flyTo(east, 290, 35, valley), hill, 1) << "he has long taken off";
    for (east = 50000; east < 50600; east += 20) flyTo(east, 290, 35, valley);
    for (double metres = 290; metres < 335; metres += 1) flyTo(east += 20, metres, 35, valley);
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(flyTo(east, 335, 35, valley), 335, 2) << "a thermal is no take-off";
}

TEST_F(ToldAltitudeTest, LeadsNobodyUpBeforeALowerLegWhoHasStayedLowAfterHisTakeOff) {
    install(makeAirfield("HOME", origin, 90));
    roll(at(-1, 0), origin, 0);
    planFlight(directTo(at(7000, 0)), directTo(at(60000, 0), 1200));
    roll(origin, at(400, 0), 35);
    double told = 0;
    for (double east = 400; east < 7500; east += 25)
        told = flyByHand(at(east, 0), std::min(1400., 1000 + (east - 400) / 5));
    EXPECT_NEAR(told, 1400, 20);
}

TEST_F(ToldAltitudeTest, IsThatOfTheCircuitForWhoJoinsItAcrossTheField) {
    install(makeAirfield("HOME", origin, 90));
    flyByHand(at(500, -3000), 3000, 0);
    planFlight(circuit(0, 1000));
    double told = 3000;
    for (double north = -3000; north < 1500; north += 50) told = flyByHand(at(500, north), told, 0);
    EXPECT_NEAR(told, 2000, 1) << "the descent is drawn round the field";

    flyByHand(at(500, -7000), 3000, 0);
    planFlight(circuit(0, 1000));
    for (double north = -7000; north < -2900; north += 50)
        told = flyByHand(at(500, north), std::max(2000., 3000 - (north + 7000) / 4), 0);
    EXPECT_NEAR(told, 2000, 100) << "he is down sooner than that";
}

TEST_F(ToldAltitudeTest, ClimbsAlsoFromAMeadowThatIsOnNoChart) {
    constexpr double meadow = 300, feet = meadow / metresPerFoot;
    TerrainManager& terrain = *context.terrainManager;
    addTerrain(terrain, 10, 50, [](const ChartPosition&) { return meadow; });
    const auto start = [](double east) { return at(9000 + east, 9000); };
    roll(start(-1), start(0), 0, feet);
    ASSERT_TRUE(updateTerrainUntil(terrain, [&] { return terrain.getCurrentElevation() == meadow; }));
    planFlight(directTo(start(60000)));
    roll(start(0), start(500), 12, feet);
    roll(start(500), start(700), 35, feet);
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, feet + 1000, 1);
}

TEST_F(ToldAltitudeTest, StaysTheSameWhileAParkedAircraftOnlySeemsToRise) {
    install(makeAirfield("HOME", origin, 90));
    roll(origin, at(1, 0), 0);
    planFlight(directTo(at(60000, 0)));
    double told = 0;
    for (int feet = 1000; feet < 1150; ++feet) told = roll(at(feet % 2, 0), at(feet % 2 + 1, 0), 0, feet);
    EXPECT_NEAR(told, 1000, 1);
}

TEST_F(ToldAltitudeTest, OfAChosenPlaceIsForgottenInFlight) {
    const auto& factories = flight.sensors.getSensorFactories();
    const auto planning = std::ranges::find(factories, PositionSimulationSensor::name,
                                            [](const auto& factory) { return factory->getName(); });
    IniFile settings;
    settings.set("", "SensorCount", "2");
    settings.set("S1", "FactoryIndex", std::to_string(planning - factories.begin()));
    for (const auto type : {ISensorData::POSITION, ISensorData::ALTITUDE, ISensorData::GROUND_SPEED})
        settings.set("", "D" + std::to_string(type), "1");
    flight.sensors.loadSensorSettingsFromIni(settings);
    auto& chosen = dynamic_cast<PositionSimulationSensor&>(flight.sensors.getSensorInterface(1));
    for (const double north : {9000, 5000, 0}) {
        chosen.setSimulation(at(0, north), 90, 3000);
        plan.Update(false);
    }
    planFlight(directTo(at(60000, 0), 5000));
    flight.load();
    double told = 0;
    for (double east = 0; east < 500; east += 25) told = flyByHand(at(east, 0), 3500);
    EXPECT_NEAR(told, 3500, 20) << "and not 5000 at once";
}
