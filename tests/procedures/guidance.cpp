/*
 * Checks what a drawn course tells the pilot, first for single positions and then in flight. The
 * early tests hand a procedure one position, altitude, ground speed and heading through
 * updatePosRelated and read the figures it leaves in the object, so the update has to come before
 * the reading. The later ones let a simulated aircraft follow the procedure and judge its altitude
 * or where it arrives. Positions and altitudes go in as metres, while distances come out in
 * nautical miles and commanded altitudes in feet.
 */
#include "procedures/GuidedAircraft.h"
#include "procedures/TestPlan.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"
#include "procedures/course/interception.h"
#include "procedures/course/lines.h"
#include "procedures/places.h"

// Climbs 50 m per kilometre, so the position 4000 m north used below belongs to an altitude of
// 1200 m.
static CourseList northwards() { return calcLine(at(0, 0), at(0, 10000), 1000, 1500, false); }

TEST(Guidance, SteersToTheFirstTurnBeyondHalfACircle) {
    CourseList list = calcLine(at(0, 0), at(0, 10000), 0, 0, false);
    appendCourseList(list, calcLine(at(0, 10000), at(10000, 10000), 0, 0, false));
    DrawnProcedure corner(list, "Interception", {.line = CourseOrder::Line{.through = at(10000, 10000)}});
    // The corner 1000 m ahead is too near and is passed over for a point on the next leg. The
    // length is the straight 5.1 km to that point plus the 5 km after it, 5.44 NM, or 170 s at 115
    // knots.
    corner.updatePosRelated(at(0, 9000), 0, 115, 0);
    EXPECT_TRUE(isAt(corner.steeringPosition, 5000, 10000));
    EXPECT_NEAR(corner.getBearing(), 78.6, 0.1);
    EXPECT_NEAR(corner.getLength(), 5.44, 0.01);
    EXPECT_EQ(corner.getETE(), 170);

    // From 8000 m away the corner itself is steered to, not the midpoint of the straight leg
    // before it. Without ground speed there is no time to give, hence -1.
    corner.updatePosRelated(at(0, 2000), 0, 0, 0);
    EXPECT_TRUE(isAt(corner.steeringPosition, 0, 10000));
    EXPECT_EQ(corner.getETE(), -1);
}

TEST(Guidance, LeadsADirectToItsTargetHoweverHeTurnsThere) {
    PlainFactory factory;
    const ChartPosition target = at(0, 8000);
    for (double heading = 0; heading < 360; heading += 45) {
        const std::unique_ptr<IProcedure> direct = factory.to(target);
        direct->calculateCourseList(origin, 1000, heading);
        for (double side = 0; side < 360; side += 45) {
            const ChartPosition position = moveAlong(origin, side, 1500);
            direct->updatePosRelated(position, 1000, 100, side);
            // Bearing and length are those of the straight way from the present position, whatever
            // turn was drawn.
            EXPECT_TRUE(isCourse(direct->getBearing(), calcBearing2(position, target), 1))
                << "drawn from " << heading << ", flown on " << side;
            EXPECT_NEAR(direct->getLength(), calcDistance2(position, target) / metresPerNauticalMile, 0.01);
        }
    }
}

TEST(Guidance, TellsHowFarOffAndToWhichSide) {
    DrawnProcedure line(northwards());
    line.updatePosRelated(at(-926, 4000), 1200, 100, 0);
    EXPECT_NEAR(line.crossTrackDistance, 0.5, 0.001);
    EXPECT_TRUE(line.steerRight);
    EXPECT_NEAR(line.commandedAltitude, 1200 / 0.3048, 1);
    // The side is reckoned from the aircraft's heading: the line lies to the east, which is left
    // when flying south. The altitude is 100 ft above 1200 m, and above counts as positive.
    line.updatePosRelated(at(-926, 4000), 1230.48, 100, 180);
    EXPECT_FALSE(line.steerRight);
    EXPECT_NEAR(line.altitudeDeviation, 100, 1);
    line.updatePosRelated(at(0, 4000), 1200, 100, 0);
    EXPECT_NEAR(line.crossTrackDistance, 0, 1e-9);
    EXPECT_TRUE(line.steerRight);
}

TEST(Guidance, CommandsNoAltitudeBeyondItsEnds) {
    CourseList list = calcLine(at(0, 0), at(0, 4000), 900, 600, 0, false);
    appendCourseList(list, calcLine(at(0, 4000), at(4000, 4000), 600, 800, 0, false));
    DrawnProcedure valley(list);
    // Beyond either end the altitude is held, not extrapolated: 9000 m before the start the slope
    // would ask for 1575 m instead of 900. Outside the corner its own 600 counts.
    const struct {
        double east, north, altitude, commanded;
    } cases[] = {{0, -100, 900, 900},    {0, -9000, 900, 900},   {0, -9000, 100, 900},  {300, 1000, 825, 825},
                 {-900, 5000, 700, 600}, {9000, 4000, 800, 800}, {9000, 4000, 100, 800}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.east << ", " << c.north << " at " << c.altitude);
        valley.updatePosRelated(at(c.east, c.north), c.altitude, 100, 0);
        EXPECT_NEAR(valley.commandedAltitude * metresPerFoot, c.commanded, 0.5);
        EXPECT_NEAR(valley.altitudeDeviation * metresPerFoot, c.altitude - c.commanded, 0.5);
    }
}

TEST(Guidance, KeepsTheCourseWhereAPointComesTwice) {
    // The first leg has no length and so gives no direction. The aircraft is 100 m behind the
    // start, and a deviation of 0 means that it is measured from the prolonged line, not from the
    // starting point.
    DrawnProcedure line({{at(0, 0), 0, 270}, {at(0, 0), 0, 270}, {at(-5000, 0), 0, 270}});
    line.updatePosRelated(at(100, 0), 0, 100, 270);
    EXPECT_TRUE(isCourse(line.closestCourse, 270));
    EXPECT_NEAR(line.crossTrackDistance, 0, 1e-3);
}

TEST(Guidance, WarnsOnlyOfWhatIsChecked) {
    DrawnProcedure line(northwards());
    const auto warnings = [&](double east, double altitude, double knots) {
        line.updatePosRelated(at(east, 4000), altitude, knots, 0);
        return std::tuple(line.getCourseWarning(), line.getAltitudeWarning(), line.getGroundSpeedWarning());
    };
    EXPECT_EQ(warnings(16, 1216, 126), std::tuple(false, false, false));
    line.checkAltitude = line.checkCourse = line.checkGroundSpeed = true;
    EXPECT_EQ(warnings(15, 1215, 124), std::tuple(false, false, false));
    EXPECT_EQ(warnings(16, 1200, 115), std::tuple(true, false, false));
    EXPECT_EQ(warnings(0, 1184, 115), std::tuple(false, true, false));
    EXPECT_EQ(warnings(0, 1200, 126), std::tuple(false, false, true));
}

TEST(Guidance, FinishesAtOrAbeamTheEnd) {
    // Within 150 m of the end any heading will do, but 300 m is too far. Off to the side he must
    // be past abeam and flying along the course, and a standing aircraft does not finish.
    const struct {
        double east, north, heading, knots;
        bool finished;
    } cases[] = {{0, 9700, 0, 100, false},       {0, 9850, 180, 100, true},   {3000, 10150, 0, 100, true},
                 {3000, 10150, 180, 100, false}, {3000, 9700, 0, 100, false}, {0, 10000, 0, 0, false}};
    for (const auto& c : cases) {
        // The end is reported only once, so each case needs a fresh procedure.
        DrawnProcedure line(northwards());
        line.updatePosRelated(at(c.east, c.north), 1500, c.knots, c.heading);
        EXPECT_EQ(line.shallSwitchToNextProc(), c.finished)
            << c.east << ", " << c.north << " on " << c.heading;
        EXPECT_FALSE(line.shallSwitchToNextProc());
    }
}

TEST(Guidance, CopesWithOnePointOrNone) {
    // A single point can be steered to, 1 NM at 60 knots in 60 s, but it has no leg on which to
    // find a closest place.
    DrawnProcedure none({}), one({{at(0, 1852)}});
    none.updatePosRelated(origin, 0, 60, 0);
    one.updatePosRelated(origin, 0, 60, 0);
    EXPECT_EQ(none.getBearing(), -1);
    EXPECT_EQ(none.getFinalPosition(), ChartPosition());
    EXPECT_EQ(one.getETE(), 60);
    EXPECT_FALSE(one.findClosest(origin, 0));
}

/// Calls the test with aircraft all round fixes in both hemispheres and on both date lines, with and without
/// wind.
static void fromAllRound(const std::function<void(GuidedAircraft, ChartPosition fix)>& test) {
    // Each case gets its own copy of the aircraft. An ASSERT in the callback leaves only that
    // callback, so the rest of the 40 cases still run.
    const ChartPosition fixes[] = {{10, 50}, {0.01, -35}, {-179.99, 0.01}, {179.99, 65}};
    for (const ChartPosition& fix : fixes)
        for (double side = 0; side < 360; side += 72)
            for (const double wind : {0, 20}) {
                SCOPED_TRACE(testing::Message() << fix.longitude << " from " << side << ", wind " << wind);
                test({.position = moveAlong(fix, side, 12000),
                      .heading = 100,
                      .windKnots = directionOf(250) * wind},
                     fix);
            }
}

TEST(Flying, ADirectToReachesItsFixAtItsAltitude) {
    PlainFactory factory;
    fromAllRound([&](GuidedAircraft aircraft, ChartPosition fix) {
        const std::unique_ptr<IProcedure> direct = factory.to(fix, 600);
        ASSERT_TRUE(aircraft.flyToEnd(*direct, 450));
        EXPECT_LT(calcDistance2(aircraft.position, fix), 205);
        EXPECT_NEAR(aircraft.altitude, 600, 10);
        EXPECT_FALSE(direct->getCourseWarning() || direct->getAltitudeWarning());
    });
}

TEST(Flying, ADirectToAFixJustPassedStaysBetweenItsAltitudes) {
    PlainFactory factory;
    for (const double metresPassed : {20, 100, 500, 2000}) {
        GuidedAircraft aircraft{.position = at(0, metresPassed), .altitude = 900};
        const std::unique_ptr<IProcedure> direct = factory.to(origin, 880);
        direct->calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
        aircraft.fly(*direct, 300, [&] {
            // This is the band from 880 to 900, with 0.01 for rounding. HasFailure covers the
            // whole test, so after a failure the callback also returns true at the later
            // distances.
            EXPECT_NEAR(aircraft.altitude, 890, 10.01) << metresPassed;
            return testing::Test::HasFailure();
        });
    }
}

TEST(Flying, AnEntryReachesItsFixOnItsCourse) {
    fromAllRound([](GuidedAircraft aircraft, ChartPosition fix) {
        DrawnProcedure entry(
            calcPerfectEntry(aircraft.position, 1000, aircraft.heading, fix, 800, 20, 120, 2.5));
        ASSERT_TRUE(aircraft.flyToEnd(entry, 600));
        EXPECT_LT(calcDistance2(aircraft.position, fix), 260);
        // The track is compared, not the heading, because wind makes the two differ.
        EXPECT_TRUE(isCourse(aircraft.getTrack(), 20, 15));
    });
}

TEST(Flying, AnInterceptionJoinsItsLine) {
    fromAllRound([](GuidedAircraft aircraft, ChartPosition fix) {
        DrawnProcedure join(calculateInterception(aircraft.position, aircraft.heading, 1000, fix, 90, 1000,
                                                  2.5, 120, false, 45, 15, false, false));
        ASSERT_TRUE(aircraft.flyToEnd(join, 600));
        // The line runs east, so Y alone is the distance from it; how far along he joins is left
        // open.
        EXPECT_NEAR(toFlat(fix, aircraft.position).Y, 0, 150);
        EXPECT_TRUE(isCourse(aircraft.getTrack(), 90, 30));
    });
}
