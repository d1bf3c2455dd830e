#include <gmock/gmock.h>

#include "charts/elements/VORElement.h"
#include "panels/Navigation.h"
#include "procedures/ListeningScreen.h"
#include "procedures/RouteProgram.h"
#include "procedures/TestPlan.h"
#include "procedures/approach/FinalApproach.h"
#include "procedures/approach/TrafficCircuit.h"
#include "procedures/approach/TrafficPatternApproach.h"
#include "procedures/approach/boxIntersection.h"
#include "procedures/arrivals.h"
#include "procedures/course/courseLists.h"
#include "procedures/holding/HoldingProcedure.h"
#include "procedures/intercept/InterceptProcedure.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

/// Runway 36, 1000 m long, at sea level; the FAF 1 NM out and 500 ft up.
TrafficCircuit::Shape makeShape(bool isLeftTraffic = true) {
    return {origin, at(0, 1000), 0, 0, 33, at(0, -1852), 152.4, 304.8, isLeftTraffic, 120};
}

double getDownwindEast(const TrafficCircuit::Shape& shape) {
    return toFlat(origin, TrafficCircuit(shape).calcDownwindAndBase()[9].position).X;
}

}  // namespace

TEST(TrafficCircuit, LiesOnTheSideOfItsTurns) {
    for (const double east : {-1, 1}) {
        const TrafficCircuit circuit(makeShape(east < 0));
        const CourseList list = circuit.calcDownwindAndBase();
        ASSERT_EQ(list.size(), 26u);
        EXPECT_TRUE(isAt(list[0].position, east * 1177, 4031));
        EXPECT_TRUE(isCourse(list[0].course, east * 90));
        EXPECT_TRUE(isAt(list[7].position, east * 2358, 2852));
        EXPECT_TRUE(isAt(list[11].position, east * 2358, -1852));
        EXPECT_TRUE(isAt(list[18].position, east * 1179, -3031));
        EXPECT_TRUE(isAt(list[25].position, 0, -1852));
        EXPECT_EQ(list[18].altitude, 304.8);
        EXPECT_EQ(list[25].altitude, 152.4);
        EXPECT_TRUE(isAt(circuit.calcCrosswind().back().position, east * 1179, 4031));
    }
}

TEST(TrafficCircuit, WidensAsFarAsItsDescentAndItsFixNeed) {
    const struct {
        const char* what;
        ChartPosition fafPos;
        double fafAlt, tpAltitude, downwindEast;
    } cases[] = {
        {"a descent on the base", at(0, -1852), 152.4, 457.2, -2358 - 1852},
        {"a level final", at(0, -1852), 0, 304.8, -2358 - 1852},
        {"an almost level one", at(0, -1852), 3, 307.8, -2358 - 1852},
        {"a climbing one", at(0, -1852), -152.4, 304.8, -2358 - 2 * 1852},
        {"none", origin, 152.4, 304.8, -2358},
        {"the fix on the circuit's side", at(-926, -1604), 152.4, 304.8, -926 - 1179 * 1.866},
        {"the fix on the other side", at(926, -1604), 152.4, 304.8, -1852 - 1179 * 1.866},
    };
    for (const auto& [what, fafPos, fafAlt, tpAltitude, downwindEast] : cases) {
        TrafficCircuit::Shape shape = makeShape();
        shape.fafPos = fafPos;
        shape.fafAlt = fafAlt;
        shape.tpAltitude = tpAltitude;
        EXPECT_NEAR(getDownwindEast(shape), downwindEast, 10) << what;
        EXPECT_NEAR(TrafficCircuit(shape).calcCrosswind().back().altitude, tpAltitude, 1) << what;
    }

    TrafficCircuit::Shape across = makeShape();
    across.runwayDirection = 10;
    across.fafPos = moveAlong(origin, 100, 1852);
    EXPECT_TRUE(isCourse(TrafficCircuit(across).calcDownwindAndBase().back().course, 305));
}

TEST(BoxIntersection, FindsWhereARayLeaves) {
    using Point = irr::core::vector2d<double>;
    const std::pair<Point, Point> cases[] = {
        {{3, 0}, {100, 25}}, {{0, -1}, {50, 0}}, {{-2, 1}, {0, 50}}, {{0, 0}, {50, 25}}};
    for (const auto& [direction, expected] : cases)
        EXPECT_LT(boxIntersection<double>({0, 0, 100, 50}, {50, 25}, direction).getDistanceFrom(expected),
                  1e-3);
}

namespace {

struct Approaches : RouteProgram {
    FinalApproachFix makeFix(const AppRunway& end, double distanceNm, double altitudeFt) {
        return {FinalApproachFix::ByDistance{distanceNm, end.direction}, altitudeFt * metresPerFoot};
    }
    AppRunway getEnd(int id, int runway, bool isEnd0) {
        return AppRunway::of(id, *elementCast<AirportElement>(context.chart->getChartElement(id)), runway,
                             isEnd0);
    }
    // For an elevation of 1000 ft
    std::unique_ptr<IProcedure> makeFinal(const AppRunway& end, double miles = 5) {
        return std::make_unique<FinalApproach>(context, end, makeFix(end, miles, 1000 + 500 * miles),
                                               factory);
    }
    std::unique_ptr<IProcedure> makePattern(const AppRunway& end, bool isLeft) {
        return std::make_unique<TrafficPatternApproach>(context, end, makeFix(end, 1, 1500), isLeft,
                                                        2000 * metresPerFoot, factory);
    }
    void installEverywhere() {
        const auto field = [](int i) { return makeAirfield("XAAA", destinations[i], 100 * i); };
        install(field(0), field(1), field(2), field(3));
    }

    /// As the user's only own element.
    void putOwnField(const AirportElement& field) {
        IniFile ini;
        field.writeToIni(ini);
        ini.set("", "Type", "AIRPORT");
        ASSERT_TRUE(context.chart->setCustomChartElementFromIni(ini, -1));
        plan.OnChartChanged();
    }

    IniFile save(const IProcedure& procedure) {
        IniFile file;
        procedure.insertInIni(context.chart, &file, "plan", 0);
        return file;
    }
    std::unique_ptr<IProcedure> restore(const IniFile& file) {
        return factory->CreateFromIni(context.chart, &file, "plan", 0);
    }

    IProcedureFactory* const factory = plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH);
};

/// Follows the procedure until the aircraft is over the threshold of the runway there, and checks how.
void expectLanding(GuidedAircraft& aircraft, IProcedure& approach, const ChartPosition& threshold,
                   double direction) {
    ASSERT_TRUE(aircraft.fly(approach, 1500, [&] {
        const FlatVector place = seenFrom(threshold, direction, aircraft.position);
        return place.Y > -30 && place.getLength() < 100 && aircraft.altitude < 400;
    }));
    EXPECT_NEAR(seenFrom(threshold, direction, aircraft.position).X, 0, 10);
    EXPECT_NEAR(aircraft.altitude, 304.8 + 22.86, 6);
    EXPECT_TRUE(isCourse(aircraft.getTrack(), direction, 3));
}

}  // namespace

TEST_F(Approaches, LeadDownALongFinalFromEverywhere) {
    installEverywhere();
    for (const double miles : {1, 2, 5}) {
        for (auto [id, aircraft, description] : listArrivals(12000, 1300)) {
            SCOPED_TRACE(testing::Message() << miles << " NM, " << description);
            const AppRunway end = getEnd(id, 0, true);
            const auto approach = makeFinal(end, miles);
            approach->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
            ASSERT_TRUE(aircraft.fly(*approach, 1500, [&] {
                return calcDistance2(aircraft.position, approach->getFinalPosition()) < 300;
            })) << "over its beginning";
            expectLanding(aircraft, *approach, destinations[id], end.direction);
            EXPECT_FALSE(approach->shallSwitchToNextProc());
            EXPECT_TRUE(aircraft.fly(*approach, 10, [&] { return approach->shallSwitchToNextProc(); }));
            EXPECT_GT(seenFrom(destinations[id], end.direction, aircraft.position).Y, 0);
        }
    }
}

TEST_F(Approaches, BeginTheirFinalAlsoForWhoFliesTheBearingAlone) {
    install(makeAirfield("XAAA", origin, 90));
    for (const double offCourseDeg : {-9, -5, 3, 7}) {
        SCOPED_TRACE(offCourseDeg);
        const auto approach = makeFinal(getEnd(0, 0, true));
        const double course = 90 + offCourseDeg;
        GuidedAircraft aircraft{.position = moveAlong(at(-9260, 0), course, -12000), .heading = course};
        approach->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
        double nearestMetres = 12000;
        while (toFlat(origin, aircraft.position).X < -3704) {
            approach->updatePosRelated(aircraft.position, aircraft.altitude, 100, aircraft.heading);
            aircraft.steer(approach->getBearing(), approach->commandedAltitude);
            nearestMetres = std::min(nearestMetres, calcDistance2(aircraft.position, at(-9260, 0)));
        }
        EXPECT_LT(nearestMetres, 150);
        EXPECT_NEAR(toFlat(origin, aircraft.position).Y, 0, 100);
    }
}

TEST_F(Approaches, LeadRoundTheChosenCircuitFromEverywhere) {
    installEverywhere();
    int count = 0;
    for (auto [id, aircraft, description] : listArrivals(7000, 700)) {
        SCOPED_TRACE(description);
        const bool isLeft = ++count % 3 != 0;
        const AppRunway end = getEnd(id, 0, true);
        const auto approach = makePattern(end, isLeft);
        approach->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
        const ChartPosition join = approach->getCourseList().back().position;
        const double outwards = isLeft ? -1 : 1;

        GuidedAircraft joining = aircraft;
        EXPECT_TRUE(joining.fly(*approach, 600, [&] { return calcDistance2(joining.position, join) < 150; }));
        EXPECT_FALSE(approach->shallSwitchToNextProc());
        expectLanding(joining, *approach, destinations[id], end.direction);

        // The go-around, and on into the next circuit
        EXPECT_TRUE(joining.fly(*approach, 600, [&] { return approach->shallSwitchToNextProc(); }));
        const FlatVector nextCircuit(outwards * 1179, 4031);
        const FlatVector place = seenFrom(destinations[id], end.direction, joining.position);
        EXPECT_LT(place.getDistanceFrom(nextCircuit), 400);
        EXPECT_NEAR(joining.altitude, 2000 * metresPerFoot, 20);
        EXPECT_TRUE(joining.fly(*approach, 300, [&] {
            const FlatVector place = seenFrom(destinations[id], end.direction, joining.position);
            return place.getDistanceFrom({outwards * 2358, 0}) < 200;
        }));
        EXPECT_NEAR(joining.altitude, 2000 * metresPerFoot, 1);
    }
}

TEST_F(Approaches, SteerDownTheFinalOfACircuitWhereverItWasJoined) {
    install(makeAirfield("XAAA", origin, 90));
    for (const bool isLeft : {true, false}) {
        for (const ChartPosition& start : {at(-12000, 0), at(12000, 0), at(0, 12000), at(0, -12000)}) {
            const auto approach = makePattern(getEnd(0, 0, true), isLeft);
            approach->targetGroundSpeed = isLeft ? 50 : 115;
            approach->calculateCourseList(start, 700, calcBearing2(start, origin));
            for (const double toGo : {1700, 700, 300, 100, 0, -300}) {
                approach->updatePosRelated(at(-toGo, 0), (1075 + std::max(toGo, 0.0) * 0.23) * metresPerFoot,
                                           100, 90);
                EXPECT_TRUE(isCourse(approach->getBearing(), 90, 2))
                    << toGo << " from " << toFlat(origin, start).X;
            }
        }
    }
}

TEST_F(Approaches, LeadOnOverTheRunway) {
    install(makeAirfield("XAAA", origin, 90));
    const auto approach = makeFinal(getEnd(0, 0, true));
    approach->calculateCourseList(at(-12000, 0), 1000, 90);
    approach->updatePosRelated(at(50, 20), 330, 70, 30);
    EXPECT_TRUE(isCourse(approach->getBearing(), 248, 2));  // this one has missed it
    for (const double beyond : {50, 300, 3000}) {
        approach->updatePosRelated(at(beyond, 20), 330, 70, 90);
        EXPECT_TRUE(isCourse(approach->getBearing(), 90, 2)) << beyond;
        EXPECT_EQ(approach->getLength(), 0);
        EXPECT_NEAR(approach->commandedAltitude, beyond < 1000 ? 1075 : 2000, 1) << beyond;
    }
    approach->calculateCourseList(at(-12000, 0), 1000, 90);
    for (const double east : {-200, 300}) {
        approach->updatePosRelated(at(east, 20), 330, 70, 90);
        EXPECT_TRUE(isCourse(approach->getBearing(), 90, 6)) << "silence over the threshold, " << east;
        EXPECT_FALSE(approach->hasLeftCourse());
    }
}

TEST_F(Approaches, ShowTheWayBackToTheThresholdThatThePilotHasPassed) {
    install(makeAirfield("XAAA", origin, 90));
    report({.position = at(-12000, 0), .heading = 90});
    planFlight(makeFinal(getEnd(0, 0, true)));
    const Navigation shown(context);
    const struct {
        double east, bearing, miles;
    } cases[] = {{-1852, 90, 1}, {100, 270, 0.05}, {926, 270, 0.5}};
    for (const auto& [east, bearing, miles] : cases) {
        flyByHand(at(east, 0), 1200);
        EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 90, 2))
            << "what the autopilot is told";
        EXPECT_TRUE(isCourse(*shown.getBearing(), bearing, 2)) << east;
        EXPECT_NEAR(*shown.getLength(), miles, 0.01) << east;
    }
    plan.getCurrentProcedure()->OnPositionLost();
    EXPECT_FALSE(shown.getBearing() || shown.getLength());
}

TEST_F(Approaches, GoAroundAtTheHeightThatIsFlownByHand) {
    install(makeAirfield("XAAA", origin, 90));
    const auto fly = [&](double east, double feet) { return flyByHand(at(east, 0), feet); };
    for (const bool isPattern : {false, true}) {
        SCOPED_TRACE(isPattern);
        const AppRunway end = getEnd(0, 0, true);
        plan.edit(&FlightPlan::deleteAllProcedures);
        fly(-1500, 1450);
        planFlight(isPattern ? makePattern(end, true) : makeFinal(end));
        for (double east = -1500; east < 0; east += 100) fly(east, 1075 - east * 0.25);
        for (double feet = 1100; feet < 1800; feet += 20) fly((feet - 1000) / 2, feet);
        for (double east = 400; east < 900; east += 50) fly(east, 1800);
        EXPECT_NEAR(fly(900, 1800), 1800, 1);
        EXPECT_NEAR(fly(950, 1700), 1800, 1);
        for (double east = 950; east < 1500; east += 10) fly(east, 1800 + (east - 950) * 0.8);
        fly(1500, 2240);
        EXPECT_NEAR(fly(1600, 2240), isPattern ? 2000 : 2240, 1);
    }
}

TEST_F(Approaches, LeadNobodyDownWhoGoesAroundSlowly) {
    install(makeAirfield("XAAA", origin, 90));
    flyByHand(at(-1500, 0), 1450);
    planFlight(makePattern(getEnd(0, 0, true), true));
    for (double east = -1500; east < 0; east += 25) flyByHand(at(east, 0), 1075 - east * 0.25);
    for (double east = 0; east < 2000; east += 25) flyByHand(at(east, 0), 1075 + east * 0.2125);
    EXPECT_NEAR(flyByHand(at(2000, 0), 1500), 1500, 10) << "the course is 180 ft lower";
}

TEST_F(Approaches, LeadNobodyDownWhoTakesOffAgainAfterALongRoll) {
    install(makeAirfield("XAAA", origin, 90));
    flyByHand(at(-1500, 0), 1450);
    planFlight(makePattern(getEnd(0, 0, true), true));
    for (double east = -1500; east < 0; east += 25) flyByHand(at(east, 0), 1120 - east * 0.22);
    for (double east = 0; east < 2000; east += 15) {
        const double feet = east < 900 ? std::max(1120 - east, 1000.0) : 1000 + (east - 900) * 0.46;
        report(
            {.position = at(east, 0), .altitude = feet * metresPerFoot, .heading = 90, .airspeedKnots = 60});
        plan.Update(false);
    }
    EXPECT_NEAR(flyByHand(at(2000, 0), 1506), 1506, 20) << "the course is 180 ft lower";
}

TEST_F(Approaches, DescendFromTheHeightOfAClimbEvenly) {
    install(makeAirfield("XAAA", origin, 90));
    const auto fly = [&](double east, double feet) { return flyByHand(at(east, 0), feet); };
    fly(-60000, 1000);
    planFlight(makeFinal(getEnd(0, 0, true)));  // begins 5 NM out at 3500 ft
    double east = -60000, feet = 1000;
    for (; feet < 5000; east += 50, feet += 10) fly(east, feet);
    EXPECT_NEAR(fly(east, feet), 5000, 20);
    EXPECT_NEAR(fly(-25000, feet), 5000 - 1500 * 15000 / 30740., 50);
    EXPECT_NEAR(fly(-9300, feet), 3500, 20);
}

TEST_F(Approaches, CallDownWhoIsSomewhatHighButNotWhoClimbsAway) {
    install(makeAirfield("XAAA", origin, 90));
    const auto getPathFeet = [](double east) { return 1075 - east * 2425 / 9260; };
    const struct {
        const char* what;
        double climbsFrom, feetMore;
        bool isLetGo;
    } cases[] = {{"a gust", -6000, 360, false}, {"a go-around", -2400, 900, true}};
    for (const auto& [what, climbsFrom, feetMore, isLetGo] : cases) {
        SCOPED_TRACE(what);
        plan.edit(&FlightPlan::deleteAllProcedures);
        flyByHand(at(-12000, 0), 3500);
        planFlight(makeFinal(getEnd(0, 0, true)));
        for (double east = -12000; east < climbsFrom; east += 50)
            flyByHand(at(east, 0), std::min(3500., getPathFeet(east)));
        const double top = getPathFeet(climbsFrom) + feetMore;
        constexpr double climbMetres = 1200;
        for (double share = 0; share < 1; share += 0.02)
            flyByHand(at(climbsFrom + share * climbMetres, 0),
                      std::lerp(getPathFeet(climbsFrom), top, share));
        for (double east = climbsFrom + climbMetres; east < 0; east += 50) {
            const double feet = isLetGo ? top : std::min(top, getPathFeet(east) + 200);
            EXPECT_NEAR(flyByHand(at(east, 0), feet), isLetGo ? top : getPathFeet(east), 50) << east;
        }
    }
}

TEST_F(Approaches, LeadBackToTheRunwayOnWhichTheyWerePlanned) {
    install(makeAirfield("XAAA", origin, 90));
    flyByHand(at(100, 0), 1000);
    planFlight(makeFinal(getEnd(0, 0, true)));
    GuidedAircraft aircraft{.position = at(100, 0), .altitude = 305, .heading = 90};
    EXPECT_TRUE(fly(aircraft, 1500, [&] {
        const FlatVector place = toFlat(origin, aircraft.position);
        return place.X < 0 && place.getLength() < 60 && aircraft.altitude < 400;
    }));
}

TEST_F(Approaches, NeverCallDownWhoClimbsOffIntoTheirCircuit) {
    install(makeAirfield("XAAA", origin, 90));
    flyByHand(at(40, 0), 1000);
    planFlight(makePattern(getEnd(0, 0, true), true));
    double told = 0;
    for (double east = 40; east < 2000; east += 20) {
        const double before = told;
        told = flyByHand(at(east, 0), 1000 + std::min(1000., east * 0.6));
        EXPECT_GE(told, before - 1) << east;
    }
    EXPECT_NEAR(told, 2000, 30);
}

TEST_F(Approaches, LeadWhoCrossesTheFieldIntoTheirCircuitFromAbove) {
    install(makeAirfield("XAAA", origin, 90));
    for (const double feet : {2000, 2600}) {
        plan.edit(&FlightPlan::deleteAllProcedures);
        flyByHand(at(-7000, 0), feet);
        planFlight(makePattern(getEnd(0, 0, true), true));
        for (double east = -7000; east < 1500; east += 25) flyByHand(at(east, 0), feet);
        for (double east = 1500; east < 4000; east += 25)
            EXPECT_GE(flyByHand(at(east, 0), feet), 1990) << feet << " at " << east;
    }
}

TEST_F(Approaches, LeadBackWhoWentAroundUnseen) {
    install(makeAirfield("XAAA", origin, 90));
    GuidedAircraft aircraft{.position = at(-12000, 0), .altitude = 1066, .heading = 90};
    report(aircraft);
    planFlight(makeFinal(getEnd(0, 0, true)));
    ASSERT_TRUE(fly(aircraft, 900, [&] { return toFlat(origin, aircraft.position).X > -3000; }));
    for (int seconds = 0; seconds < 200; ++seconds) {
        flight.pass(1);
        plan.Update(false);
    }
    aircraft = {.position = at(11000, 2000), .altitude = 700, .heading = 60};
    double lowest = aircraft.altitude;
    EXPECT_TRUE(fly(aircraft, 1500, [&] {
        const FlatVector place = toFlat(origin, aircraft.position);
        if (place.X > 0) lowest = std::min(lowest, aircraft.altitude);
        return std::abs(place.X) < 60 && std::abs(place.Y) < 60 && isCourse(aircraft.heading, 90, 10);
    }));
    EXPECT_NEAR(aircraft.altitude, 1075 * metresPerFoot, 10);
    EXPECT_GT(lowest, 600);
}

TEST_F(Approaches, LeadWhoHasMissedTheRunwayToItOnceMore) {
    install(makeAirfield("XAAA", origin, 90));
    for (const auto& [course, isPattern] : {std::pair(0., false),
                                            {40, false},
                                            {180, false},
                                            {250, false},
                                            {120, true},
                                            {180, true},
                                            {250, true}}) {
        SCOPED_TRACE(testing::Message() << course << isPattern);
        GuidedAircraft aircraft{.position = at(-12000, 0), .altitude = 1066, .heading = 90};
        report(aircraft);
        const AppRunway end = getEnd(0, 0, true);
        planFlight(isPattern ? makePattern(end, true) : makeFinal(end));
        ASSERT_TRUE(fly(aircraft, 900, [&] {
            const FlatVector place = toFlat(origin, aircraft.position);
            return place.X > -400 && std::abs(place.Y) < 100 && aircraft.altitude < 400;
        }));
        aircraft.heading = course;
        for (int metres = 0; metres < 1500; metres += 25) {  // by hand
            aircraft.position = moveAlong(aircraft.position, course, 25);
            report(aircraft);
            plan.Update(false);
        }
        double lowest = 2000;
        ASSERT_TRUE(fly(aircraft, 900, [&] {
            const FlatVector place = toFlat(origin, aircraft.position);
            if (place.X > -1000 && std::abs(place.Y) > 300) lowest = std::min(lowest, aircraft.altitude);
            return place.getLength() < 60 && isCourse(aircraft.heading, 90, 10);
        }));
        EXPECT_NEAR(aircraft.altitude, 1075 * metresPerFoot, 10);
        EXPECT_GT(lowest, 1075 * metresPerFoot);
    }
}

TEST_F(Approaches, LeadUpWhoTurnsAsideBeforeTheRunway) {
    install(makeAirfield("XAAA", origin, 90));
    flyByHand(at(-5000, 0), 2000);
    planFlight(makePattern(getEnd(0, 0, true), true));
    for (double east = -5000; east < -500; east += 50) flyByHand(at(east, 0), 1075 - east * 0.25);
    double told = 0;
    for (double metres = 0; metres < 1000; metres += 50)
        told = flyByHand(moveAlong(at(-500, 0), 70, metres), 1200, 70);
    EXPECT_NEAR(told, 2000, 1) << "before he climbs";
    plan.edit([](FlightPlan&) {});
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 2000, 1) << "also after an edit";
}

TEST_F(Approaches, LeadNobodyDownToJoinTheClimbOfACircuit) {
    AirportElement field = makeAirfield("XAAA", origin, 90);
    field.runways[0].ends[1].threshold = at(2800, 0);
    install(field);
    GuidedAircraft aircraft{.position = at(-4000, 0), .altitude = 600, .heading = 90, .airspeedKnots = 70};
    report(aircraft);
    planFlight(makePattern(getEnd(0, 0, true), false));
    ASSERT_TRUE(fly(aircraft, 200, [&] { return toFlat(origin, aircraft.position).X > -500; }));
    for (int step = 0; step < 120; ++step) {  // goes around, by hand
        aircraft.steer(70, 2600);
        report(aircraft);
        plan.Update(false);
    }
    EXPECT_FALSE(fly(aircraft, 150, [&] { return plan.getCurrentProcedure()->commandedAltitude < 1900; }));
}

TEST_F(Approaches, FollowWhoPassesTheFieldLowerThanTheirCircuit) {
    install(makeAirfield("XAAA", origin, 90));
    flyByHand(at(-6500, -1500), 1750);
    planFlight(makePattern(getEnd(0, 0, true), true));
    double told = 0;
    for (double east = -6500; east < 3000; east += 50) told = flyByHand(at(east, -1500), 1750);
    EXPECT_NEAR(told, 1750, 100);
}

TEST_F(Approaches, LeaveARunwayAtASafeHeightForTheNextLeg) {
    install(makeAirfield("XAAA", origin, 90));
    GuidedAircraft aircraft{.position = at(-5000, 0), .altitude = 730, .heading = 90};
    report(aircraft);
    planFlight(makeFinal(getEnd(0, 0, true)), directTo(at(0, 50000)));
    const IProcedure* const approach = plan.getCurrentProcedure();
    ASSERT_TRUE(fly(aircraft, 200, [&] { return plan.getCurrentProcedure() != approach; }));
    EXPECT_NEAR(toFlat(origin, aircraft.position).X, 100, 40);
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 2000, 1);
}

TEST_F(Approaches, EndInALandingBeforeTheNextLeg) {
    install(makeAirfield("XAAA", origin, 90));
    const struct {
        const char* from;
        bool isPattern;
        ChartPosition start;
        double feet, heading;
    } cases[] = {{"the runway, for a circuit", true, at(-20, 0), 1000, 90},
                 {"the runway, for a long final", false, at(-20, 0), 1000, 90},
                 {"across the departure end", true, at(3000, -5000), 2000, 0},
                 {"the base", true, at(-3500, 3500), 2000, 180}};
    for (const std::string goAround :
         {"none", "beside the runway", "high over it", "over it, and tapped anew"}) {
        for (const auto& [from, isPattern, start, feet, heading] : cases) {
            SCOPED_TRACE(testing::Message() << from << ", go-around: " << goAround);
            GuidedAircraft aircraft{.position = start, .altitude = feet * metresPerFoot, .heading = heading};
            report(aircraft);
            const AppRunway end = getEnd(0, 0, true);
            planFlight(isPattern ? makePattern(end, true) : makeFinal(end), directTo(at(0, 50000)));
            const IProcedure* const approach = plan.getCurrentProcedure();

            const auto flyUntil = [&](const std::function<bool(const FlatVector&)>& isThere) {
                return fly(aircraft, 1500, [&] {
                    return plan.getCurrentProcedure() != approach ||
                           isThere(toFlat(origin, aircraft.position));
                });
            };
            const auto joinFinal = [&] {
                flyUntil([&](const FlatVector& place) { return place.X < -1000 && std::abs(place.Y) < 50; });
            };
            const auto land = [&] {
                joinFinal();
                flyUntil([&](const FlatVector& place) { return place.X > -300; });
                plan.calculateCourseList(true, false);  // as for a new chart
                flyUntil([&](const FlatVector& place) { return place.X > 0; });
                EXPECT_EQ(plan.getCurrentProcedure(), approach);
                EXPECT_NEAR(aircraft.altitude, 1075 * metresPerFoot, 10);
            };
            const bool isBeside = goAround == "beside the runway";
            if ((isBeside || goAround == "high over it") && isPattern) {
                joinFinal();
                flyUntil([&](const FlatVector& place) { return place.X > (isBeside ? -600 : -1000); });
                for (int step = 0; step < 120; ++step) {  // by hand
                    aircraft.steer(isBeside && step < 20 ? 120 : 90, 2000);
                    report(aircraft);
                    plan.Update(false);
                }
            }
            land();
            if (goAround == "over it, and tapped anew" && isPattern) {
                flyUntil([&](const FlatVector& place) { return place.X > 1500; });
                plan.edit([](FlightPlan& legs) { legs.setCurrentProcedure(0); });
                land();
            }
            flyUntil([](const FlatVector&) { return false; });
            EXPECT_NE(plan.getCurrentProcedure(), approach);
            EXPECT_GT(toFlat(origin, aircraft.position).X, 50);
        }
    }
}

TEST_F(Approaches, CountTheWayToTheNextLandingOfACircuit) {
    install(makeAirfield("XAAA", origin, 90));
    const auto pattern = makePattern(getEnd(0, 0, true), true);
    GuidedAircraft aircraft{.position = at(0, 5000), .altitude = 700, .heading = 270};
    pattern->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
    for (int landing = 0; landing < 2; ++landing) {
        ASSERT_TRUE(aircraft.fly(*pattern, 900, [&] { return pattern->getLength() < 0.5; }));
        EXPECT_NEAR(calcDistance2(aircraft.position, origin), 926, 60);
        ASSERT_TRUE(aircraft.fly(*pattern, 30, [&] { return pattern->getLength() > 5; }));
        EXPECT_LT(calcDistance2(aircraft.position, origin), 100);
    }
}

TEST_F(Approaches, KeepTheirPlaceInTheCircuitWhenTheyAreCalculatedAnew) {
    install(makeAirfield("XAAA", origin, 90));
    const auto pattern = makePattern(getEnd(0, 0, true), true);
    GuidedAircraft aircraft{.position = at(0, 5000), .altitude = 700, .heading = 270};
    pattern->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
    ASSERT_TRUE(aircraft.fly(*pattern, 900, [&] { return pattern->getLength() < 0.1; }));
    // Twice round it: in the climb, in each turn, on the final and over the threshold
    double turned = 0;
    for (int i = 0; i < 80; ++i) {
        const double heading = aircraft.heading;
        pattern->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
        aircraft.fly(*pattern, 7, [] { return false; });
        turned += Angle180(aircraft.heading - heading);
        EXPECT_GT(aircraft.altitude, 304.8);
    }
    EXPECT_NEAR(turned, -720, 200);
}

TEST_F(Approaches, EndAfterTheGoAroundAlsoWhenTheyAreCalculatedAnewOnTheFinal) {
    install(makeAirfield("XAAA", origin, 90));
    const auto pattern = makePattern(getEnd(0, 0, true), true);
    for (const auto& [east, feet] : {std::pair(-1500, 1480), {-100, 1150}, {1200, 1150}}) {
        GuidedAircraft aircraft{.position = at(east, 0), .altitude = feet * metresPerFoot, .heading = 90};
        ASSERT_TRUE(aircraft.flyToEnd(*pattern, 200)) << east;
        EXPECT_TRUE(isCourse(aircraft.heading, 0, 30));
        EXPECT_GT(aircraft.altitude, 1900 * metresPerFoot);
    }
}

TEST_F(Approaches, KeepTheirPlaceOnTheFinalWhenTheyAreCalculatedAnew) {
    install(makeAirfield("XAAA", origin, 90));
    const auto approach = makeFinal(getEnd(0, 0, true));
    const struct {
        double beside, heading, tooHigh;
        bool isOnFinal;
    } cases[] = {{0, 90, 0, true},
                 {150, 100, 30, true},
                 {0, 180, 0, false},
                 {2500, 90, 0, false},
                 {0, 90, 2000, false}};
    for (const double toGo : {600, 1852, 5000, 9000}) {
        for (const auto& [beside, heading, tooHigh, isOnFinal] : cases) {
            const double altitude = (1000 + toGo * 0.27) * metresPerFoot + tooHigh;
            approach->calculateCourseList(at(-toGo, beside), altitude, heading);
            EXPECT_EQ(approach->calcTotalLength() * metresPerNauticalMile < 1.1 * toGo, isOnFinal)
                << toGo << " before the threshold, " << beside << " beside, on " << heading;
        }
        approach->calculateCourseList(at(-toGo, 0), (1000 + toGo * 0.6) * metresPerFoot, 90);
        EXPECT_GT(approach->calcTotalLength() * metresPerNauticalMile, 2 * toGo)
            << "nobody sinks at twice the slope of the final";
    }
}

TEST_F(Approaches, TurnNobodyRoundWhoIsToldOfTheParallelRunwayRightBeforeTheirFinal) {
    install(makeAirfield("XAAA", origin, 90));
    const auto approach = makeFinal(getEnd(0, 0, true));
    const auto plan = [&](const GuidedAircraft& aircraft) {
        approach->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
        return approach->calcTotalLength() * metresPerNauticalMile;
    };
    for (const double beside : {400, 800, 1500}) {
        for (const double before : {20, 500, 1500}) {
            SCOPED_TRACE(std::to_string(before) + " before, " + std::to_string(beside) + " beside");
            const double toGo = 5 * metresPerNauticalMile + before;
            GuidedAircraft aircraft{
                .position = at(-toGo, beside), .altitude = 3500 * metresPerFoot, .heading = 90};
            EXPECT_LT(plan(aircraft), 1.1 * toGo);
            expectLanding(aircraft, *approach, origin, 90);
        }
    }
    const double toGo = 5 * metresPerNauticalMile + 20;
    EXPECT_GT(plan({.position = at(-toGo, 800), .altitude = 5500 * metresPerFoot, .heading = 90}), 1.3 * toGo)
        << "he needs the circle to sink";
    GuidedAircraft besideFinal{
        .position = at(-3 * metresPerNauticalMile, 1800), .altitude = 3600 * metresPerFoot, .heading = 90};
    EXPECT_GT(plan(besideFinal), 1.3 * toGo) << "so does he";
    expectLanding(besideFinal, *approach, origin, 90);
}

TEST_F(Approaches, DontCallBackWhoTurnsEarly) {
    install(makeAirfield("XAAA", origin, 90));
    const struct {
        const char* turnOnto;
        double east, north, altitude, course, flownNorth;
    } cases[] = {{"base", -2000, 2358, 600, 270, -1},
                 {"a shorter base", -1200, 2358, 600, 270, -1},
                 {"crosswind", 2000, 0, 390, 90, 1}};
    for (const double side : {1, -1}) {
        for (const auto& [turnOnto, east, north, altitude, course, flownNorth] : cases) {
            const auto pattern = makePattern(getEnd(0, 0, true), side > 0);
            pattern->calculateCourseList(at(east, side * north), altitude, course);
            const double heading = side * flownNorth > 0 ? 0 : 180;
            for (double flown = 500; flown < 1900; flown += 50) {
                pattern->updatePosRelated(at(east, side * (north + flownNorth * flown)), altitude, 100,
                                          heading);
                EXPECT_LT(std::abs(Angle180(pattern->getBearing() - heading)), 85)
                    << turnOnto << " after " << flown;
            }
        }
    }
}

TEST_F(Approaches, DontSendRoundWhoFliesTheirCircuitFurtherIn) {
    install(makeAirfield("XAAA", origin, 90));
    const struct {
        const char* where;
        double east, north, course;
    } cases[] = {{"abeam the threshold", 0, 1500, 270},
                 {"late on the downwind", -1500, 1500, 270},
                 {"in the turn onto the base", -2500, 1800, 225},
                 {"on the base", -2300, 1130, 180},
                 {"in the turn onto the final", -2100, 700, 135}};
    for (const double side : {1, -1}) {
        const auto pattern = makePattern(getEnd(0, 0, true), side > 0);
        for (const auto& [where, east, north, course] : cases) {
            const double heading = side > 0 ? course : Angle0to360(180 - course);
            pattern->calculateCourseList(at(east, side * north), 600, heading);
            pattern->updatePosRelated(at(east, side * north), 600, 100, heading);
            EXPECT_LT(pattern->getLength(), 4.5) << where;
            EXPECT_LT(std::abs(Angle180(pattern->getBearing() - heading)), 90) << where;
        }
    }
}

TEST_F(Approaches, LeadWhoHasLeftTheirCircuitBackToItAtItsHeight) {
    install(makeAirfield("XAAA", origin, 90));
    for (const double side : {1, -1}) {
        const auto pattern = makePattern(getEnd(0, 0, true), side > 0);
        pattern->calculateCourseList(at(500, side * 2358), 600, 270);
        for (const double north : {2500, 3500, 5000}) {
            for (const double heading : {180, 225, 270, 315, 0}) {
                pattern->updatePosRelated(at(-500, side * north), 600, 100,
                                          side > 0 ? heading : 180 - heading);
                EXPECT_NEAR(pattern->commandedAltitude, 2000, 10) << north << " on " << heading;
                EXPECT_GT(pattern->getLength(), 2.5) << north << " on " << heading;
            }
        }
    }
}

TEST_F(Approaches, JoinTheirCircuitBeforeTheFinal) {
    install(makeAirfield("XAAA", origin, 90));
    for (double heading = 0; heading < 360; heading += 30) {
        for (const double east : {-900, 0, 900}) {
            const auto pattern = makePattern(getEnd(0, 0, true), true);
            pattern->calculateCourseList(at(east, 0), 2500 * metresPerFoot, heading);
            const CourseList& list = pattern->getCourseList();
            const auto join = std::ranges::find(list, false, &CourseElement::isEntry);
            EXPECT_GE(join->altitude, 1499 * metresPerFoot) << heading << " over " << east;
        }
    }
}

TEST_F(Approaches, EstimateWhatTheChartLacksAndSaySo) {
    AirportElement airport = makeAirfield("XAAA", origin, 0);
    airport.runways[0].ends[1].hasElevation = true;
    airport.runways[0].ends[1].elevationFt = 1100;
    airport.runways.resize(4, airport.runways[0]);
    airport.runways[1] = airport.runways[2] = {};
    airport.runways[1].directionDeg = 95;
    airport.runways[1].accuracy = LOW_ACCURACY;
    airport.runways[2].ends[0].name = "36R";
    airport.runways[2].lengthFt = 3281;
    airport.runways[2].widthFt = 50;
    airport.runways[2].accuracy = MEDIUM_ACCURACY;
    airport.runways[3].ends[0].threshold = airport.runways[3].ends[1].threshold;
    airport.position = origin;
    install(airport);

    const std::wstring estimated = L"THRESHOLD POSITION UNKNOWN:\nusing extrapolated position";
    const std::wstring doubtful = L"WARNING: Approach procedure\nwith ";
    const struct {
        int runway;
        bool isEnd0;
        const char* name;
        FlatVector threshold;
        double elevationFt;
        std::vector<std::wstring> warnings;
    } cases[] = {
        {0, false, "App: RWY 18 XAAA", {0, 1000}, 1100, {}},
        {1,
         false,
         "App: RWY 28 XAAA",
         {299, -26},
         1000,
         {estimated + L"\nRUNWAY LENGTH UNKNOWN", doubtful + L"low accuracy"}},
        {2, true, "App: RWY 36R XAAA", {61, -500}, 1000, {estimated, doubtful + L"medium accuracy"}},
        {3, true, "App: RWY 36 XAAA", {0, -500}, 1000, {estimated}},
    };
    for (const auto& [runway, isEnd0, name, threshold, elevationFt, warnings] : cases) {
        ListeningScreen screen(context);
        auto approach = makeFinal(getEnd(0, runway, isEnd0));
        approach->checkAltitude = false;
        approach->calculateCourseList(at(20000, 0), 1000, 0);
        const CourseElement last = approach->getCourseList().back();
        EXPECT_EQ(approach->getName(), name);
        EXPECT_TRUE(isAt(last.position, threshold.X, threshold.Y)) << name;
        EXPECT_DOUBLE_EQ(last.altitude, elevationFt * metresPerFoot + 20);
        EXPECT_NEAR(calcDistance2(approach->getFinalPosition(), last.position), 5 * 1852, 5);
        ASSERT_EQ(screen.owners.size(), warnings.size());
        for (std::size_t i = 0; i < warnings.size(); ++i)
            EXPECT_THAT(screen.messages[i], Pair(warnings[i], -1));
        approach->calculateCourseList(at(15000, 0), 1000, 0);
        EXPECT_EQ(screen.messages.size(), warnings.size()) << "the pilot has read them";
        approach.reset();
        EXPECT_THAT(screen.owners, IsEmpty());
    }
}

TEST_F(Approaches, FindTheirRunwayAgainInAChangedChart) {
    AirportElement airport = makeAirfield("XAAA", origin, 0);
    airport.runways[0].ends[1].name = " 18c ";
    install(airport);
    const auto pattern = makePattern(getEnd(0, 0, false), true);
    pattern->calculateCourseList(at(5000, 0), 700, 0);
    const std::size_t points = pattern->getCourseList().size();
    const IniFile saved = save(*pattern);
    EXPECT_EQ(saved.get("plan", "proc[0].threshold.name"), "18C");
    EXPECT_EQ(saved.get("plan", "proc[0].appId"), "TrafficPatternApproach");
    EXPECT_EQ(saved.get("plan", "proc[0].tpAltitude"), "609.6");
    EXPECT_EQ(save(*restore(saved)).toString(), saved.toString());
    const auto with = [&](const std::string& key, const char* value) {
        IniFile changed = saved;
        changed.set("plan", "proc[0]." + key, value);
        return restore(changed);
    };
    EXPECT_EQ(with("threshold.name", "36")->getName(), "App: RWY 36 XAAA");
    EXPECT_EQ(with("threshold.name", "gone")->getName(), pattern->getName());
    EXPECT_TRUE(dynamic_cast<FinalApproach*>(with("appId", "FinalApproach").get()));
    EXPECT_FALSE(with("appId", "Approach"));

    const auto expectInvalid = [&] {
        ListeningScreen screen(context);
        auto approach = restore(saved);
        approach->calculateCourseList(origin, 700, 0);
        EXPECT_THAT(approach->getCourseList(), IsEmpty());
        EXPECT_FALSE(save(*approach).isAvailable("plan", "proc[0].threshold.latitude"));
        EXPECT_THAT(screen.messages,
                    ElementsAre(Pair(L"Invalid Approach Procedure: Airport or runway not found.", -1)));
        approach.reset();
        EXPECT_THAT(screen.owners, IsEmpty());
    };
    airport.elevationFt = AirportElement::unknownElevation;
    install(airport);
    expectInvalid();

    // One that outlives its airport stays as it is.
    const auto expectUnchanged = [&] {
        pattern->calculateCourseList(at(-90000, 0), 700, 0);
        EXPECT_EQ(pattern->getCourseList().size(), points);
        EXPECT_EQ(save(*pattern).get("plan", "proc[0].threshold.latitude"), "50.009");
    };
    install(makeAirport("XAAA", origin));
    expectInvalid();
    expectUnchanged();
    install(VORElement());
    expectInvalid();
    expectUnchanged();
}

TEST_F(Approaches, AreSavedWithoutGrowing) {
    // Where six digits leave 100 m between two places
    const ChartPosition thresholds[] = {{139.78149, 35.5527}, {139.78149, 36.5527}, {139.78149, 37.5527}};
    install(makeAirfield("XAAA", thresholds[0], 0), makeAirfield("XBBB", thresholds[1], 40),
            makeAirfield("XCCC", thresholds[2], 90));
    for (int id = 0; id < std::ssize(thresholds); ++id) {
        for (const bool isLeft : {true, false}) {
            const auto getLength = [&](IProcedure& pattern) {
                pattern.calculateCourseList(thresholds[id], 700, 0);
                return pattern.calcTotalLength();
            };
            const auto pattern = makePattern(getEnd(id, 0, true), isLeft);
            const auto restored = restore(save(*pattern));
            EXPECT_NEAR(getLength(*restored), getLength(*pattern), 0.2) << id << isLeft;
            EXPECT_EQ(save(*restored).toString(), save(*pattern).toString());
        }
    }
}

TEST_F(Approaches, KeepTheirOwnAirfieldWhenAnotherIsDeleted) {
    const auto addField = [this](const char* identifier, double east) {
        return context.chart->addCustomChartElement(
            std::make_unique<AirportElement>(makeAirfield(identifier, at(east, 0), 0)));
    };
    ASSERT_EQ(addField("XAAA", 10000), -1);
    ASSERT_EQ(addField("XBBB", 20000), -2);
    planFlight(makePattern(getEnd(-2, 0, true), true));
    const IProcedure& approach = *plan.getCurrentProcedure();

    ASSERT_TRUE(context.chart->deleteCustomChartElement(-1));
    plan.OnCustomElementDeleted(-1, -2);
    EXPECT_EQ(approach.getLocationChartIndex(), -1);
    ASSERT_FALSE(approach.getCourseList().empty());
    const double length = approach.calcTotalLength();

    // Its own goes too, and the next one gets the id.
    ASSERT_TRUE(context.chart->deleteCustomChartElement(-1));
    plan.OnCustomElementDeleted(-1, -1);
    ASSERT_EQ(addField("XCCC", 30000), -1);
    plan.calculateCourseList(true, false);
    EXPECT_FALSE(plan.isProcedureTarget(-1));
    EXPECT_EQ(approach.calcTotalLength(), length);
}

TEST_F(Approaches, FollowTheirOwnAirfieldWhenItIsMoved) {
    putOwnField(makeAirfield("XAAA", at(0, 20000), 0));
    planFlight(makeFinal(getEnd(-1, 0, true)));
    const IProcedure& approach = *plan.getCurrentProcedure();
    EXPECT_TRUE(isAt(approach.getFinalPosition(), 0, 20000 - 5 * 1852));
    putOwnField(makeAirfield("XAAA", at(30000, 20000), 90));
    EXPECT_TRUE(isAt(approach.getFinalPosition(), 30000 - 5 * 1852, 20000, 50));
    EXPECT_TRUE(isAt(approach.getCourseList().back().position, 30000, 20000));
}

TEST_F(Approaches, FollowEachCorrectionOfTheirOwnAirfield) {
    struct Field {
        const char* correction;
        ChartPosition threshold;
        double direction;
        int elevationFt;
    };
    const auto put = [this](const Field& field) {
        AirportElement airport = makeAirfield("XAAA", field.threshold, 0);
        airport.elevationFt = field.elevationFt;
        airport.runways[0].ends[1].threshold = moveAlong(field.threshold, field.direction, 1000);
        putOwnField(airport);
    };
    const auto expectFinal = [](IProcedure& approach, const Field& field, double fixFt) {
        const ChartPosition fix = moveAlong(field.threshold, field.direction, -5 * metresPerNauticalMile);
        EXPECT_LT(calcDistance2(approach.getFinalPosition(), fix), 120);  // six digits, twice
        const std::span final = std::span(approach.getCourseList()).last(5);
        EXPECT_NEAR(final.front().altitude, fixFt * metresPerFoot, 0.1);
        EXPECT_LT(calcDistance2(final.back().position, field.threshold), 10);
        EXPECT_NEAR(final.back().altitude, field.elevationFt * metresPerFoot + 22.86, 0.1);
        EXPECT_TRUE(isCourse(final.back().course, field.direction, 1));
    };

    const Field before{"", at(0, 20000), 0, 1000};
    const Field corrected[] = {{"the place", at(2000, 21000), 0, 1000},
                               {"the far end", before.threshold, 9, 1000},
                               {"the elevation", before.threshold, 0, 1919},
                               {"all", at(-1000, 19000), 350, 300}};
    for (const Field& after : corrected) {
        SCOPED_TRACE(after.correction);
        plan.edit(&FlightPlan::deleteAllProcedures);
        put(before);
        const IniFile old = save(*makeFinal(getEnd(-1, 0, true)));
        planFlight(restore(old));
        IProcedure& flown = *plan.getCurrentProcedure();
        expectFinal(flown, before, 3500);

        put(after);
        const double fixFt = after.elevationFt + 2500;
        expectFinal(flown, after, fixFt);
        IniFile older = old;
        older.set("plan", "proc[0].threshold.elevation", "");  // as before it was stored
        for (const auto& [file, ft] : {std::pair(save(flown), fixFt), {old, fixFt}, {older, 3500}}) {
            const std::unique_ptr<IProcedure> restored = restore(file);
            restored->calculateCourseList(origin, 1000, 0);
            expectFinal(*restored, after, ft);
        }
    }
}

TEST_F(Approaches, LandTheSameWayAfterTheirFieldWasMovedAlongItsRunway) {
    const auto put = [this](double north) {
        AirportElement field = makeAirfield("XAAA", at(0, north), 0);
        for (auto& end : field.runways[0].ends) end.name.clear();
        putOwnField(field);
    };
    put(20000);
    const IniFile saved = save(*makeFinal(getEnd(-1, 0, true)));
    for (const double north : {19100, 20900}) {
        put(north);
        EXPECT_TRUE(isAt(restore(saved)->getFinalPosition(), 0, north - 5 * metresPerNauticalMile, 120))
            << north;
    }
}

TEST_F(Approaches, KeepTheirRunwayWhenOthersOfTheFieldChange) {
    for (const bool hasNames : {true, false}) {
        SCOPED_TRACE(hasNames);
        const auto put = [&](const std::vector<int>& directions) {
            AirportElement field = makeAirport("XAAA", at(0, 20000));
            for (const int direction : directions) {
                field.runways.push_back(makeAirfield("", at(20 * direction, 20000), direction).runways[0]);
                if (!hasNames)
                    for (auto& end : field.runways.back().ends) end.name.clear();
            }
            putOwnField(field);
        };
        put({90, 30, 60});
        planFlight(makePattern(getEnd(-1, 1, true), true));
        const IProcedure& approach = *plan.getCurrentProcedure();
        const ChartPosition fix = approach.getFinalPosition();
        for (const auto& directions : std::vector<std::vector<int>>{{30, 60}, {60, 90, 30}, {30}}) {
            put(directions);
            EXPECT_EQ(approach.getName(), "App: RWY 03 XAAA");
            EXPECT_LT(calcDistance2(approach.getFinalPosition(), fix), 1);
        }
        put({90, 30, 60});
        put({90, 60});
        EXPECT_EQ(approach.getName(), "App: RWY 03 XAAA") << "none takes the place of one that is gone";
        EXPECT_LT(calcDistance2(approach.getFinalPosition(), fix), 1);
    }
}

TEST_F(Approaches, HoldingsAndInterceptsSurviveAnySavedText) {
    install(makeAirfield("XAAA", at(0, 5000), 0));
    const auto factoryOf = [&](IProcedure::Type type) { return plan.findProcedureFactorybyType(type); };
    std::unique_ptr<IProcedure> procedures[] = {
        makeFinal(getEnd(0, 0, true)), makePattern(getEnd(0, 0, true), true),
        std::make_unique<HoldingProcedure>(context.chart, 0, HoldingPattern(),
                                           factoryOf(IProcedure::TYPE_HOLDING)),
        std::make_unique<InterceptProcedure>(context.chart, 0, InterceptLine(),
                                             factoryOf(IProcedure::TYPE_INTERCEPT))};
    const ListeningScreen screen(context);
    for (const auto& procedure : procedures) {
        const IniFile saved = save(*procedure);
        for (const auto& [key, sound] : saved.getSection("plan")) {
            for (const char* text : {"", "-1", "180", "1e-30", "1e9", "-1e9", "1e308", "nan"}) {
                SCOPED_TRACE(procedure->getName() + ", " + key + " = " + text);
                IniFile damaged = saved;
                damaged.set("plan", key, text);
                const auto restored =
                    factoryOf(procedure->getType())->CreateFromIni(context.chart, &damaged, "plan", 0);
                if (!restored || restored->getName() == "Invalid Approach") continue;
                restored->calculateCourseList(at(3000, 0), 700, 0);
                EXPECT_TRUE(isSound(restored->getCourseList()));
                restored->updatePosRelated(origin, 700, 100, 0);
                EXPECT_TRUE(std::isfinite(restored->length + restored->bearing +
                                          restored->crossTrackDistance + restored->commandedAltitude));
            }
        }
    }
}
