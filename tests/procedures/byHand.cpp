#include <gtest/gtest.h>

#include "procedures/RouteProgram.h"
#include "procedures/approach/FinalApproach.h"
#include "procedures/approach/TrafficPatternApproach.h"

namespace {

/// Pilots who don't do what they are told. Runway 09 begins at the origin, 1000 ft high, and is 1000 m long.
struct ByHand : RouteProgram {
    struct Point {
        double east, north;  // metres
        double feet = 2000, knots = 90;
    };

    std::unique_ptr<IProcedure> makeApproach(double miles, bool isLeft, bool isFinal = false) {
        const AppRunway runway =
            AppRunway::of(0, *elementCast<AirportElement>(context.chart->getChartElement(0)), 0, true);
        const FinalApproachFix fix{FinalApproachFix::ByDistance{miles, runway.direction},
                                   (1000 + 500 * miles) * metresPerFoot};
        IProcedureFactory* const factory = plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH);
        if (isFinal) return std::make_unique<FinalApproach>(context, runway, fix, factory);
        return std::make_unique<TrafficPatternApproach>(context, runway, fix, isLeft, 2000 * metresPerFoot,
                                                        factory);
    }

    /// The pilot plans these legs where he is.
    void begin(const GuidedAircraft& aircraft, auto... legs) {
        report(aircraft);
        planFlight(std::move(legs)...);
    }

    /// Plans these legs at the first point, and flies straight on to each of the others, while height and
    /// speed change evenly.
    void fly(const std::vector<Point>& points, auto... legs) {
        const auto findAircraft = [](const Point& from, const Point& to, double share) {
            const FlatVector way(to.east - from.east, to.north - from.north);
            return GuidedAircraft{.position = at(from.east + share * way.X, from.north + share * way.Y),
                                  .altitude = std::lerp(from.feet, to.feet, share) * metresPerFoot,
                                  .heading = Angle0to360(courseOf(way)),
                                  .airspeedKnots = std::lerp(from.knots, to.knots, share)};
        };
        begin(findAircraft(points[0], points[1], 0), std::move(legs)...);
        for (std::size_t i = 1; i < points.size(); ++i) {
            const Point &from = points[i - 1], &to = points[i];
            const double metres = std::hypot(to.east - from.east, to.north - from.north);
            for (double share = 0; share < 1;) {
                const GuidedAircraft aircraft = findAircraft(from, to, share);
                report(aircraft);
                plan.Update(false);
                share += aircraft.airspeedKnots * metresPerSecondPerKnot / metres;  // a second
            }
        }
    }

    /// Straight on, on the leg that is current. The height changes evenly.
    void flyOn(const FlatVector& from, const FlatVector& to, double feet, double toFeet) {
        const FlatVector way = to - from;
        for (double metres = 0; metres < way.getLength(); metres += 40) {
            const FlatVector here = from + way * (metres / way.getLength());
            flyByHand(at(here.X, here.Y), std::lerp(feet, toFeet, metres / way.getLength()),
                      Angle0to360(courseOf(way)));
        }
    }

    auto getLeg() const { return std::distance(plan.getProcedures().begin(), plan.getProcedureIterator()); }
};

}  // namespace

TEST_F(ByHand, TheNextLegFollowsTheLanding) {
    install(makeAirfield("XAAA", origin, 90));
    const Point arrival{-9000, 0, 2500}, home{6000, 9000};
    const struct {
        const char* what;
        std::vector<Point> flown;
        bool isOver;
    } cases[] = {
        {"touches down, and flies home",
         {arrival, {0, 0, 1040, 75}, {300, 0, 1000, 50}, {1500, 0, 1300}, home},
         true},
        {"lands from the other side, and flies home",
         {arrival,
          {2500, 1700},
          {2500, 0, 1400},
          {1000, 0, 1040, 75},
          {700, 0, 1000, 50},
          {-1500, 0, 1400},
          home},
         true},
        {"stops, and taxies back", {arrival, {0, 0, 1040, 75}, {600, 0, 1000, 8}, {600, 99, 1000, 8}}, true},
        {"taxies to the end of a long runway",
         {arrival, {0, 0, 1040, 75}, {2200, 0, 1040, 75}, {3500, 0, 1000, 8}, {3500, 99, 1000, 8}},
         true},
        {"looks at the runway", {arrival, {0, 0, 1200}, {1000, 0, 1200}, {1000, 1700}}, false},
        {"is too high to land", {arrival, {0, 0, 1600}, {2000, 0, 1600}, {2000, 1700}, {-1500, 1700}}, false},
        {"stops on a neighbour's strip", {arrival, {0, 2000, 1040, 75}, {600, 2000, 1000, 8}}, false},
    };
    for (const bool isFinal : {false, true}) {
        for (const auto& [what, flown, isOver] : cases) {
            if (isFinal && !isOver) continue;  // its end lies on the runway
            fly(flown, makeApproach(isFinal ? 5 : 1, true, isFinal), directTo(at(20000, 30000)));
            EXPECT_EQ(getLeg(), isOver) << what << (isFinal ? ", from a final" : ", from a circuit");
        }
    }
}

TEST_F(ByHand, AStraightInLandingBehindADirectLegEndsBoth) {
    install(makeAirfield("XAAA", origin, 90));
    const Point arrival{-9000, 0, 2500, 110}, climb{1500, 0, 1300}, home{6000, 9000};
    const struct {
        const char* what;
        std::vector<Point> flown;
        int leg;
    } cases[] = {
        {"stops before the middle of the field, and flies home",
         {arrival, {0, 0, 1040, 75}, {250, 0, 1000, 8}, {250, 99, 1000, 8}, {0, 0, 1000, 8}, climb, home},
         2},
        {"stops behind it", {arrival, {0, 0, 1040, 75}, {600, 0, 1000, 8}, {600, 99, 1000, 8}}, 2},
        {"touches down, and flies home",
         {arrival, {0, 0, 1040, 75}, {300, 0, 1000, 50}, {600, 0, 1000, 50}, climb, home},
         2},
        {"slows down to look at the runway from 80 ft",
         {arrival, {0, 0, 1080, 80}, {1000, 0, 1080, 60}, {2000, 0}, {2000, 1700}, {-1500, 1700}},
         1},
        {"crosses it", {arrival, {0, 0, 1600}, {2000, 0, 1600}, {2000, 1700}, {-1500, 1700}}, 1},
        {"takes off", {{700, 300, 1000, 8}, {0, 0, 1000, 8}, climb, {2000, 1700}, {-1500, 1700}}, 1}};
    for (const auto& [what, flown, leg] : cases) {
        fly(flown, directTo(0), makeApproach(1, true), directTo(at(20000, 30000)));
        EXPECT_EQ(getLeg(), leg) << what;
    }
}

TEST_F(ByHand, NobodyIsSentOnBeforeHeIsThere) {
    install(makeAirfield("XAAA", origin, 90));
    const std::vector<Point> training{{0, 0, 1000, 8},  {300, 0, 1000, 50}, {1500, 0, 1300},
                                      {1500, -1700},    {-1500, -1700},     {-1500, 0, 1400},
                                      {0, 0, 1040, 75}, {600, 0, 1000, 8},  {600, 99, 1000, 8}};
    const struct {
        const char* what;
        std::vector<Point> flown;
        ChartPosition waypoint;
        bool isCircuitNext;
        int leg;
    } cases[] = {
        {"trains beside the waypoint", training, at(500, 1500), false, 0},
        {"waits before it", {{-9000, 0, 3000}, {-1200, 0, 2000, 30}, {-900, 0, 2000, 5}}, origin, false, 0},
        {"waits above the next field",
         {{-9000, 0, 3000}, {-1200, 0, 2000, 30}, {-900, 0, 2000, 5}},
         origin,
         true,
         0},
        {"passes in the valley beside it",
         {{-9000, 0, 3000}, {-3000, 0, 500}, {0, 0, 500}, {5000, 7500, 500}},
         at(-3000, 0),
         true,
         1},
    };
    for (const auto& [what, flown, waypoint, isCircuitNext, leg] : cases) {
        if (isCircuitNext)
            fly(flown, directTo(waypoint), makeApproach(1, true), directTo(at(20000, 30000)));
        else
            fly(flown, directTo(waypoint), directTo(at(20000, 30000)));
        EXPECT_EQ(getLeg(), leg) << what;
    }
}

TEST_F(ByHand, ALandingOnAStripOfOnesOwnEndsItsLeg) {
    constexpr int asTheFormBegins = 0;
    const int id = context.chart->addCustomChartElement(
        std::make_unique<AirportElement>(makeAirport("OWN", origin, asTheFormBegins)));
    fly({{-9000, 0, 2500}, {-900, 0, 1040, 75}, {-600, 0, 1000, 8}, {-600, 99, 1000, 8}}, directTo(id),
        directTo(at(20000, 30000)));
    EXPECT_EQ(getLeg(), 1);
}

TEST_F(ByHand, WhoCirclesDownToTheFieldThatHeHasChosenInFlightIsLedThere) {
    install(makeAirfield("XAAA", origin, 90));
    const struct {
        const char* what;
        bool isChosenInFlight, isCircuitNext;
        double feetOverhead;
        int leg;
    } cases[] = {{"has chosen it and sinks", true, false, 3500, 0},
                 {"passes over it at his height", true, false, 4400, 1},
                 {"follows a route", false, false, 3500, 1},
                 {"has a circuit behind it", true, true, 3500, 1}};
    for (const auto& [what, isChosenInFlight, isCircuitNext, feetOverhead, leg] : cases) {
        SCOPED_TRACE(what);
        planFlight(isCircuitNext ? makeApproach(1, true) : directTo(at(20000, -30000)));
        report({.position = at(-6000, 0), .altitude = 4500 * metresPerFoot, .heading = 90});
        plan.edit([&](FlightPlan& legs) {
            legs.addProcedureBeforeCurrent(directTo(0));
            if (!isChosenInFlight) legs.setCurrentProcedure(0);
        });
        flyOn({-6000, 0}, {1200, 0}, 4500, feetOverhead);
        EXPECT_EQ(getLeg(), leg);
        if (leg > 0) continue;
        flyOn({1200, 0}, {1200, 1500}, feetOverhead, 3000);
        flyOn({1200, 1500}, {-1000, 1500}, 3000, 2500);
        flyOn({-1000, 1500}, {-1000, 0}, 2500, 2200);
        flyOn({-1000, 0}, {1200, 0}, 2200, 1900);
        EXPECT_EQ(getLeg(), 0);
        EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 270, 30));
        flyOn({1200, 0}, {4500, 0}, 1900, 1900);
        EXPECT_EQ(getLeg(), 1) << "he has left it";
        plan.edit([](FlightPlan& legs) { legs.setCurrentProcedure(0); });
        flyOn({4500, 0}, {-1200, 0}, 3000, 1900);
        EXPECT_EQ(getLeg(), 0) << "and has turned back to it";
        plan.edit([](FlightPlan& legs) { legs.getCurrentProcedure()->dragTo(at(-9000, 0)); });
        flyByHand(at(-1300, 0), 1900, 270);
        EXPECT_EQ(getLeg(), 0) << "there is a better one";
    }
}

TEST_F(ByHand, WhoHasTroubleBesideAFieldIsLedThereUntilHeHasLanded) {
    install(makeAirfield("XAAA", at(-500, 0), 90));
    planFlight(directTo(at(20000, -30000)));
    report({.position = at(-2500, 0), .altitude = 2500 * metresPerFoot, .heading = 90});
    plan.edit([&](FlightPlan& legs) { legs.addProcedureBeforeCurrent(directTo(0)); });
    const FlatVector corners[] = {{-2500, 0}, {500, 0}, {500, 1000}, {-1500, 1000}, {-1500, 0}, {500, 0}};
    for (int i = 1; i < std::ssize(corners); ++i) {
        flyOn(corners[i - 1], corners[i], 2600 - 100 * i, 2500 - 100 * i);
        EXPECT_EQ(getLeg(), 0) << "corner " << i;
    }
}

TEST_F(ByHand, WhoExtendsHisDownwindIsStillLedToTheFieldThatHeHasChosen) {
    install(makeAirfield("XAAA", at(-500, 0), 90));
    planFlight(directTo(at(20000, -30000)));
    report({.position = at(-6000, 8000), .altitude = 3500 * metresPerFoot, .heading = 140});
    plan.edit([&](FlightPlan& legs) { legs.addProcedureBeforeCurrent(directTo(0)); });
    flyOn({-6000, 8000}, {500, 900}, 3500, 2000);
    flyOn({500, 900}, {-5000, 900}, 2000, 2000);
    EXPECT_EQ(getLeg(), 0);
}

TEST_F(ByHand, WhoCirclesDownToALargeAirportIsLedThereFromFartherOff) {
    AirportElement airport = makeAirfield("XAAA", origin, 90);
    for (const int runwayFt : {3281, 13123}) {
        airport.runways[0].lengthFt = runwayFt;
        install(airport);
        planFlight(directTo(at(20000, -30000)));
        report({.position = at(-6000, 0), .altitude = 4500 * metresPerFoot, .heading = 90});
        plan.edit([&](FlightPlan& legs) { legs.addProcedureBeforeCurrent(directTo(0)); });
        flyOn({-6000, 0}, {5000, 0}, 4500, 3000);
        EXPECT_EQ(getLeg(), runwayFt == 3281) << runwayFt;
    }
}

TEST_F(ByHand, WhoHasOnlyFlownOverAFieldIsntLedBackToWhatHePassedMeanwhile) {
    install(makeAirfield("XAAA", at(-500, 0), 90));
    const struct {
        const char* what;
        std::vector<ChartPosition> stops;
        int leg;
    } cases[] = {{"two waypoints close behind the field", {at(1500, 0), at(3000, 600), at(30000, 0)}, 3},
                 {"one that lies ahead", {at(5000, 0), at(30000, 0)}, 1},
                 {"one that he hasn't seen yet", {at(-9000, 0), at(-30000, 0)}, 1}};
    for (const auto& [what, stops, leg] : cases) {
        report({.position = at(-6000, 0), .altitude = 4500 * metresPerFoot, .heading = 90});
        plan.edit([&](FlightPlan& legs) {
            legs.deleteAllProcedures();
            for (const ChartPosition& stop : stops) legs.addProcedure(directTo(stop));
            legs.setCurrentProcedure(0);
        });
        plan.edit([&](FlightPlan& legs) { legs.addProcedureBeforeCurrent(directTo(0)); });
        flyOn({-6000, 0}, {3500, 0}, 4500, 3500);
        EXPECT_EQ(getLeg(), 0) << what;
        flyOn({3500, 0}, {4000, 0}, 3500, 3500);
        EXPECT_EQ(getLeg(), leg) << what;
    }
}

TEST_F(ByHand, WhoHasLandedMayFlyTheCircuitOnceMore) {
    install(makeAirfield("XAAA", origin, 90));
    fly({{-9000, 0, 2500}, {0, 0, 1040, 75}, {600, 0, 1000, 8}, {600, 99, 1000, 8}}, directTo(0),
        makeApproach(1, true), directTo(at(20000, 30000)));
    ASSERT_EQ(getLeg(), 2);
    plan.edit([](FlightPlan& legs) { legs.previousProcedure(); });
    for (int i = 0; i < 20; ++i) {
        flight.pass(1);
        report({.position = at(600 - 4 * i, 99), .altitude = 1000 * metresPerFoot, .airspeedKnots = 8});
        plan.Update(false);
    }
    EXPECT_EQ(getLeg(), 1);
}

TEST_F(ByHand, WhoTaxiesFastAfterHisLandingIsNotLedRoundOnceMore) {
    install(makeAirfield("XAAA", origin, 90));
    fly({{-9000, 0, 2500}, {0, 0, 1040, 75}, {500, 0, 1000, 13}, {900, 0, 1000, 20}, {900, 150, 1000, 20}},
        makeApproach(5, true, true));
    EXPECT_LT(plan.getCurrentProcedure()->getLength(), 1);
}

TEST_F(ByHand, AFinalThatIsBrokenOffIsFlownOnceMore) {
    install(makeAirfield("XAAA", origin, 90));
    fly({{-18000, 0, 5900}, {-6000, 0, 2600}, {-6000, 2000, 2700}, {-20000, 2000, 3500}, {-20000, 0, 3500}},
        makeApproach(10, true, true), directTo(at(-60000, 3000)));
    EXPECT_EQ(getLeg(), 0);
}

TEST_F(ByHand, EachOfSeveralCircuitsEndsWithItsLanding) {
    // From here rounding lets the second one begin right before its end.
    const ChartPosition threshold = at(22000, 14000);
    install(makeAirfield("XAAA", threshold, 180));
    GuidedAircraft aircraft{
        .position = moveAlong(threshold, 0, 9000), .altitude = 760, .heading = 180, .airspeedKnots = 70};
    begin(aircraft, makeApproach(1, false), makeApproach(1, false), makeApproach(1, false));
    EXPECT_TRUE(RouteProgram::fly(aircraft, 1500, [&] { return getLeg() == 2; }));
}

TEST_F(ByHand, WhoFliesACircuitOtherwiseThanDrawnIsLedOnFromThere) {
    install(makeAirfield("XAAA", origin, 90));
    const struct {
        const char* what;
        std::vector<Point> flown;
        double bearing, miles;
    } cases[] = {
        {"joins the downwind at 45 degrees", {{5500, 6670}, {500, 1670}, {-200, 1670}}, 270, 4},
        {"flies the same lower", {{5500, 6670}, {500, 1670}, {-200, 1670, 1600}}, 270, 4},
        {"turns onto a close final",
         {{5500, 6670}, {500, 1670}, {-900, 1670, 1700}, {-900, 900, 1400}},
         135,
         0.7},
        {"flies it on the other side", {{9000, -1500}, {500, -1500}}, 60, 9},
    };
    for (const auto& [what, flown, bearing, miles] : cases) {
        SCOPED_TRACE(what);
        fly(flown, makeApproach(1, true));
        const IProcedure& circuit = *plan.getCurrentProcedure();
        EXPECT_TRUE(isCourse(circuit.getBearing(), bearing, 40));
        EXPECT_NEAR(circuit.getLength(), miles, 0.3 * miles);
    }
}

TEST_F(ByHand, WhoTurnsOntoANarrowDownwindIsNotSentAcrossToTheRunway) {
    install(makeAirfield("XAAA", origin, 90));
    for (const double north : {1200, 1500, 1700}) {
        for (const double angle : {60, 80}) {
            GuidedAircraft aircraft{.position = moveAlong(at(1000, north), 90 - angle, 9000),
                                    .altitude = 2000 * metresPerFoot,
                                    .heading = 270 - angle};
            begin(aircraft, makeApproach(1, true));
            for (FlatVector place; (place = toFlat(origin, aircraft.position)).X > -500;) {
                report(aircraft);
                plan.Update(false);
                constexpr double leadMetres = 700;
                const bool isTurning = place.Y < north + leadMetres;
                if (isTurning) {
                    EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 270, 60))
                        << north << " m beside the runway, from " << angle;
                } else {
                    EXPECT_GT(plan.getCurrentProcedure()->getLength(), 4) << place.Y << " from " << angle;
                }
                aircraft.steer(isTurning ? 270 : 270 - angle, 2000);
            }
        }
    }
}

TEST_F(ByHand, WhoCutsTheEndOfTheDownwindThatHeHasFlownIsLedToTheRunway) {
    install(makeAirfield("XAAA", origin, 90));
    constexpr double north = 2400, noticedMetres = 500;
    begin({.position = at(6000, north), .altitude = 2000 * metresPerFoot, .heading = 270},
          makeApproach(1, true));
    flyOn({6000, north}, {0, north}, 2000, 2000);
    for (double metres = 0; metres < 1400; metres += 40) {
        flyByHand(at(-metres, north - metres), 2000, 225);
        if (metres > noticedMetres) {
            EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 180, 60)) << metres;
        }
    }
}

TEST_F(ByHand, WhoFliesAgainstAFinalToItsBeginningIsLedThere) {
    install(makeAirfield("XAAA", origin, 90));
    for (const double north : {700, 1000, -1000}) {
        begin({.position = at(9000, north), .altitude = 2500 * metresPerFoot, .heading = 270},
              makeApproach(3, true, true));
        for (double east = 9000; east > -5000; east -= 50) {
            flyByHand(at(east, north), 2500, 270);
            EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 270, 90)) << east << ", " << north;
        }
    }
}

TEST_F(ByHand, WhoJoinsAFinalFromABaseLegIsLedToTheRunway) {
    install(makeAirfield("XAAA", origin, 90));
    for (const double track : {170, 180, 200, 215}) {
        const FlatVector join(-5500, 0), along = directionOf(track);
        const auto move = [&](double metres) { return at(join.X - metres * along.X, -metres * along.Y); };
        begin({.position = move(9000), .altitude = 3000 * metresPerFoot, .heading = track},
              makeApproach(5, true, true));
        for (double metres = 9000; metres > 500; metres -= 50) {
            flyByHand(move(metres), 2800, track);
            if (metres < 2000) {
                EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 110, 30))
                    << metres << " m before it on " << track;
            }
        }
    }
}

TEST_F(ByHand, WhoTurnsBeforeACornerIsLedOnAfterAWhile) {
    const std::vector<Point> raceTrack{{9000, 0}, {9000, -1500}, {4000, -1500}, {4000, 0}, {9000, 0}};
    const std::vector<Point> turn{{0, 0}, {11000, 0}, {10500, 1500}, {4500, 3500}};
    std::vector<Point> waiting{{0, 0}};
    for (int lap = 0; lap < 3; ++lap) waiting.insert(waiting.end(), raceTrack.begin(), raceTrack.end() - 1);
    for (const auto& [flown, leg] : {std::pair(turn, 1), {waiting, 0}}) {
        fly(flown, directTo(at(12000, 0)), directTo(at(-15000, 10000)));
        EXPECT_EQ(getLeg(), leg);
    }
}

TEST_F(ByHand, WhoTurnsBeforeACornerIsLedOnFromTheNextWaypoint) {
    fly({{0, 0}, {11500, 0}, {11000, 2500}, {5000, 4000}}, directTo(at(12000, 0)), directTo(at(11000, 2500)),
        directTo(at(-15000, 10000)));
    EXPECT_EQ(getLeg(), 2);
}

TEST_F(ByHand, WhoCirclesRoundASightStillSeesTheOthersBesideIt) {
    std::vector<Point> flown{{-6000, 0}, {0, 0}};
    for (int degrees = 90; degrees > -720; degrees -= 30) {
        const FlatVector place = directionOf(degrees) * 500;
        flown.push_back({place.X, place.Y});
    }
    fly(flown, directTo(origin), directTo(at(1000, 0)), directTo(at(1000, 1000)), directTo(at(0, 1000)));
    EXPECT_EQ(getLeg(), 1);
}

TEST_F(ByHand, WhoTurnsInHisOwnWayIsLedToTheFieldAllTheTime) {
    install(makeAirfield("XAAA", origin, 90));
    const double ground = 1000 * metresPerFoot;
    for (const bool isFinal : {false, true}) {
        for (const double north : {1800, -1800}) {
            SCOPED_TRACE(std::string(isFinal ? "to a final, " : "to a circuit, ") + std::to_string(north));
            // Parked with the nose away from the field, he turns round after the take-off.
            begin({.position = at(25000, 0), .altitude = ground, .heading = 60, .airspeedKnots = 0},
                  makeApproach(isFinal ? 5 : 1, true, isFinal));
            const FlatVector corners[] = {{25000, 0}, {27000, 0}, {27000, north}, {20000, north}};
            for (int i = 1; i < std::ssize(corners); ++i) {
                const FlatVector way = corners[i] - corners[i - 1];
                for (double share = 0; share < 1; share += 0.02) {
                    const FlatVector here = corners[i - 1] + way * share;
                    report({.position = at(here.X, here.Y),
                            .altitude = ground + 300,
                            .heading = Angle0to360(courseOf(way)),
                            .airspeedKnots = 90});
                    plan.Update(false);
                    EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 270, 25));
                }
            }
        }
    }
}

TEST_F(ByHand, WhoCrossesTheFieldIntoItsCircuitIsNotLedRoundIt) {
    install(makeAirfield("XAAA", origin, 90));
    const FlatVector from(3767, 5345), along = directionOf(213);
    begin({.position = at(from.X, from.Y), .altitude = 2500 * metresPerFoot, .heading = 155},
          makeApproach(1, false));
    for (double metres = 800; metres < 8000; metres += 50) {
        const FlatVector place = from + along * metres;
        flyByHand(at(place.X, place.Y), 2000, 213);
        EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getBearing(), 213, 30)) << metres;
    }
}

TEST_F(ByHand, WhoTurnsTheOtherWayThanDrawnReachesTheCircuit) {
    install(makeAirfield("XAAA", origin, 90));
    std::unique_ptr<IProcedure> circuit = makeApproach(1, true);
    circuit->targetTurnRate = 2;
    circuit->targetGroundSpeed = 100;
    GuidedAircraft aircraft{
        .position = at(-3225, -8019), .altitude = 3000 * metresPerFoot, .heading = 180, .airspeedKnots = 100};
    begin(aircraft, std::move(circuit));
    for (int step = 0; step < 500; ++step) {
        report(aircraft);
        plan.Update(false);
        const double bearing = plan.getCurrentProcedure()->getBearing();
        aircraft.steer(step < 60 ? aircraft.heading - 45 : bearing,
                       plan.getCurrentProcedure()->commandedAltitude);
        if (step > 120) {
            EXPECT_LT(std::abs(Angle180(bearing - aircraft.heading)), 90) << step;
        }
    }
}

TEST_F(ByHand, NobodyIsToldToClimbForLongWhoStaysUnderTheClouds) {
    const std::vector<Point> descent{{0, 0, 5000}, {5000, 0, 5000}, {11000, 0, 4000}}, level{{0, 0, 4000}};
    for (std::vector<Point> flown : {descent, level}) {
        while (flown.back().east < 23000)
            flown.push_back({flown.back().east + 1000, 0, flown.size() % 2 ? 3850. : 4150.});
        fly(flown, directTo(at(10000, 0), 5000), directTo(at(60000, 0)));
        EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 4000, 200) << "from " << flown[0].feet;
    }
}

TEST_F(ByHand, WhoSinksSlowlyIsToldToClimb) {
    fly({{0, 0, 5000}, {8000, 0, 5000}, {45000, 0, 3700}}, directTo(at(90000, 0)));  // 100 ft in a minute
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 5000, 1);
}

TEST_F(ByHand, WhoSinksAfterALongLevelFlightIsToldToClimb) {
    fly({{0, 0, 5000}, {90000, 0, 5000}, {95000, 0, 4100}}, directTo(at(200000, 0)));
    EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 5000, 1);
}

static LegEnd::Place onTheWayTo(const ChartPosition& target) {
    return {.target = target,
            .threshold = nullptr,
            .isOnFinal = false,
            .isPastThreshold = false,
            .isBesideRunway = false,
            .isAtEnd = false,
            .besideMetres = 0};
}

TEST(LegEnd, ComesAsSoonForWhoSlowsDownOnHisWayToTheNext) {
    const struct {
        const char* what;
        double knots, slowedTo, trembleMetres;
        int seconds;
    } cases[] = {{"flies evenly", 100, 100, 0, 120},
                 {"slows down", 140, 60, 0, 120},
                 {"speeds up", 60, 140, 0, 120},
                 {"has a receiver that trembles", 60, 60, 15, 120},
                 {"is of unknown speed for the first 30 s", std::nan(""), 100, 0, 150}};
    for (const auto& [what, knots, slowedTo, trembleMetres, seconds] : cases) {
        LegEnd leg;
        leg.setNext(at(90000, 0));
        EXPECT_FALSE(leg.update(onTheWayTo(origin), {at(2000, 0), 1000, 100, 270}));
        int second = 0;
        double east = 2000, told = 0;
        do {
            told = second < 30 ? knots : slowedTo;
            east += (std::isnan(told) ? slowedTo : told) * metresPerSecondPerKnot;
        } while (!leg.update(onTheWayTo(origin),
                             {at(east + (second % 2 ? trembleMetres : 0), 0), 1000, told, 90}) &&
                 ++second < 999);
        EXPECT_NEAR(second, seconds, 10) << what;
        EXPECT_TRUE(leg.update(onTheWayTo(origin), {at(east + 1, 0), 1000, told, 90})) << "it holds";
    }
}

TEST(LegEnd, IsNoSlowFlight) {
    const ChartPosition target{10, 50};
    const LegEnd::Airport airport{target, 1850}, farOff{{10, 51}, 1850};
    const LegEnd::Place place = onTheWayTo(target);
    const struct {
        const char* what;
        LegEnd::Airports airports;
        bool isHigh, isOver;
    } cases[] = {{"lands on the airport", {airport}, false, true},
                 {"lands where the next leg leads", {std::nullopt, airport}, false, true},
                 {"lands where no elevation is known", {LegEnd::Airport{target, std::nullopt}}, false, true},
                 {"is high above the ground", {airport}, true, false},
                 {"is high above the airport", {LegEnd::Airport{target, 1750}}, false, false},
                 {"is far below it", {LegEnd::Airport{target, 2100}}, false, false},
                 {"waits before a waypoint", {}, false, false},
                 {"waits there on the way to an airport", {std::nullopt, farOff}, false, false}};
    for (const auto& [what, airports, isHigh, isOver] : cases) {
        LegEnd leg;
        leg.setAirports(airports);
        leg.setHighAboveGround(isHigh);
        EXPECT_FALSE(leg.update(place, {{10, 49.99}, 2000, 60, 0}));
        EXPECT_EQ(leg.update(place, {{10, 49.99}, 1900, 8, 0}), isOver) << what;
    }
}

TEST(LegEnd, ComesFartherFromALargeAirport) {
    const struct {
        const char* what;
        double runwayMetres;
        ChartPosition next;
        double leftAtMetres;
    } cases[] = {{"a usual runway", 1000, at(90000, 0), 3704},
                 {"none known", 0, at(90000, 0), 3704},
                 {"a long one", 4000, at(90000, 0), 5204},
                 {"a long one, and a waypoint beside it", 4000, at(0, 4500), 3704}};
    for (const auto& [what, runwayMetres, next, leftAtMetres] : cases) {
        LegEnd leg;
        leg.setChosenNow();
        leg.setNext(next);
        leg.setAirports({LegEnd::Airport{origin, 300, runwayMetres}});
        LegEnd::Place place = onTheWayTo(origin);
        double east = -3000;
        do {
            east += 50;
            place.isAtEnd = std::abs(east) < 200;
        } while (!leg.update(place, {at(east, 0), 1000, 100, 90}) && east < 9000);
        EXPECT_NEAR(east, leftAtMetres, 51) << what;
    }
}

TEST(LegEnd, IsNoApproachThatLiesBehindWhoHasFlownOn) {
    const CourseElement threshold{at(2000, 0), 300, 90};
    for (const bool isApproach : {false, true}) {
        LegEnd field, next;
        field.setChosenNow();
        field.setAirports({LegEnd::Airport{origin, 300}});
        for (const double east : {-1000, 0, 3000}) {
            LegEnd::Place place = onTheWayTo(origin);
            place.isAtEnd = east == 0;
            EXPECT_FALSE(field.update(place, {at(east, 0), 1000, 100, 90}));
        }
        const LegEnd::Aircraft aircraft{at(3800, 0), 1000, 100, 90};
        EXPECT_TRUE(field.update(onTheWayTo(origin), aircraft));
        next.restart(&field);
        LegEnd::Place place = onTheWayTo(threshold.position);
        if (isApproach) place.threshold = &threshold;
        EXPECT_EQ(next.update(place, aircraft), !isApproach);
    }
}
