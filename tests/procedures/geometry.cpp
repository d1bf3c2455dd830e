/*
 * Checks the course builders against positions worked out by hand in metres east and north of a
 * shared origin. Plain lines and turns come first, then the courses that combine them, and the
 * wider tests sweep many or absurd inputs and check rules instead of exact points. Wherever a case
 * flies 120 knots at 3 degrees a second, the turn radius is 61.7 m/s over 0.0524 rad/s, or 1179 m,
 * and the expected positions follow from it.
 */
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"
#include "procedures/course/interception.h"
#include "procedures/course/lines.h"
#include "procedures/course/turns.h"
#include "procedures/places.h"

TEST(Lines, HaveSegmentsByTheirLength) {
    // The counts are a power of two plus one, as from repeated halving: 1 degree along the equator
    // is 60 NM and becomes 8 segments of 7.5 NM. Even a line of no length has three points.
    const std::pair<double, std::size_t> cases[] = {{0, 3}, {0.24, 3}, {1, 9}, {8, 65}, {179, 1025}};
    for (const auto& [degrees, points] : cases)
        EXPECT_EQ(calcLine({0, 0}, {degrees, 0}, 0, 0, false).size(), points) << degrees;
    EXPECT_EQ(calcLine(origin, 90, 2, 0, 0, 1, false).size(), 5u);
    EXPECT_EQ(subdivideCourseList({{origin}}, 3).size(), 1u);
}

TEST(Lines, FollowTheGreatCircle) {
    const CourseList line = calcLine({-60, 50}, {0, 50}, 100, 300, 0, true);
    // The midpoint's longitude comes back as 330, not -30. Its latitude is above 50 because the
    // great circle bows towards the pole, so the course swings evenly about 90.
    EXPECT_NEAR(line[1].position.longitude, 330, 1e-6);
    EXPECT_NEAR(line[1].position.latitude, 53.995, 0.001);
    EXPECT_EQ(line[1].altitude, 200);
    EXPECT_TRUE(line[1].isEntry);
    EXPECT_TRUE(isCourse(line[0].course, 66.1));
    EXPECT_TRUE(isCourse(line[1].course, 90));
    EXPECT_TRUE(isCourse(line[2].course, 113.9));
}

TEST(Turns, GoTheShorterWayOrAsTold) {
    // The points are the turn divided by 15 degrees, rounded up, plus one. The flag decides only
    // near a reversal: 0 to 179.5 goes left through 180.5 degrees in 13 steps, while 10 to 350
    // goes left without it. A rate of 0.5 gives 3537 m, the radius of 1 degree a second, and -3
    // flies like 3. Equal courses still yield two points.
    const struct {
        double from, to, rate;
        bool leftOnReversal;
        std::size_t points;
        double east, north;
    } cases[] = {{0, 90, 3, true, 7, 1179, 1179},   {350, 10, 3, true, 3, 0, 409},
                 {10, 350, 3, false, 3, 0, 409},    {0, 180, 3, false, 13, 2358, 0},
                 {0, 180, 3, true, 13, -2358, 0},   {0, 179.5, 3, true, 14, -2358, -10},
                 {0, 90, 0.5, true, 7, 3537, 3537}, {0, 270, -3, true, 7, -1179, 1179},
                 {40, 400, 3, true, 2, 0, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.from << " to " << c.to);
        const CourseList turn =
            calcTurn(origin, c.from, c.to, c.rate, 120, 100, 400, false, 15, c.leftOnReversal);
        EXPECT_EQ(turn.size(), c.points);
        EXPECT_TRUE(isAt(turn.back().position, c.east, c.north));
        EXPECT_EQ(turn.back().altitude, 400);
    }
    const CourseElement half = calcTurn(origin, 0, 270, 3, 120, 100, 400, false, 15, true)[3];
    EXPECT_EQ(half.course, 315);
    EXPECT_EQ(half.altitude, 250);
}

TEST(DirectTo, LeadsInTurnsAndGoesStraight) {
    const CourseList list =
        calcDirectWithStartingTurn(origin, 350, at(20000, 1000), 15, 120, 3, 500, 1000, false);
    EXPECT_TRUE(isAt(list[2].position, -54, 304));  // five seconds on
    // Courses count on past 360 within the turn, in steps of 15. At 440 the target bears about 92,
    // only 12 degrees from the course of 80 and less than another step, so the straight line
    // begins there and the joint appears twice.
    EXPECT_EQ(list[3].course, 365);
    EXPECT_EQ(list[8].course, 440);
    EXPECT_EQ(list[9].position, list[8].position);
    EXPECT_EQ(list.back().position, at(20000, 1000));
    EXPECT_EQ(list.front().altitude, 500);
    EXPECT_NEAR(list.back().altitude, 1000, 1e-6);
}

// The first target is 1852 m ahead, nearer than two radii of 2358 m. For the second the lead-in
// ends 309 m north, so the circle's centre is 1179 m east of there and the target 1166 m from it.
TEST(DirectTo, IsALineToWhatCannotBeTurnedTo) {
    EXPECT_EQ(calcDirectWithStartingTurn(origin, 0, at(0, 1852), 15, 120, 3, 0, 0, false).size(), 3u);
    // More than two radii off, but inside the circle that begins after the lead-in.
    EXPECT_EQ(calcDirectWithStartingTurn(origin, 0, at(2345, 310), 15, 120, 3, 0, 0, false).size(), 3u);
}

TEST(CourseLists, SpreadAClimbThatIsWorthIt) {
    CourseList list{{at(0, 0), 100}, {at(0, 1000), 100}, {at(0, 4000), 100}};
    // A change equal to the threshold of 5 is dropped. One of -8 is spread by distance: -2 after
    // 1000 of 4000 m, -8 at the end.
    applyAltitudeChange(list, 5, 5);
    EXPECT_EQ(list[2].altitude, 100);
    applyAltitudeChange(list, -8, 5);
    EXPECT_EQ(list[0].altitude, 100);
    EXPECT_NEAR(list[1].altitude, 98, 1e-6);
    EXPECT_NEAR(list[2].altitude, 92, 1e-6);

    CourseList spot{{at(0, 0), 100}, {at(0, 0.5), 100}};
    applyAltitudeChange(spot, 50, 5);
    EXPECT_EQ(spot[1].altitude, 100);
}

TEST(CourseLists, LoseZigzagsButNotJoints) {
    CourseList list;
    // Each point has course 0, so the leg from 400 back to 200 runs against it. Removing that pair
    // makes 300 and 250 neighbours, another backward leg, so a removal calls for a second look at
    // what now adjoins.
    for (const double north : {0, 0, 100, 300, 400, 200, 250, 500}) list.push_back({at(0, north)});
    courseListCleansing(list, 20);
    ASSERT_EQ(list.size(), 4u);  // 400 goes with 200, and then 300 with 250
    EXPECT_TRUE(isAt(list[2].position, 0, 100));
    EXPECT_TRUE(isAt(list[3].position, 0, 500));

    // The leg runs 0 but its end has course 30, more than the 20 allowed, so both points go and
    // the result may be empty.
    CourseList crossed{{at(0, 0), 0, 0}, {at(0, 100), 0, 30}};
    courseListCleansing(crossed, 20);
    EXPECT_TRUE(crossed.empty());
}

TEST(CourseLists, AreReversed) {
    const CourseList back = reverseCourseList({{at(0, 0), 1, 365, true}, {at(0, 9), 2, 270}});
    EXPECT_EQ(back[0].course, 90);
    EXPECT_EQ(back[1].course, 185);
    EXPECT_TRUE(back[1].isEntry && back[1].altitude == 1);
}

TEST(Entry, TurnsGoesStraightAndTurns) {
    const CourseList entry = calcPerfectEntry(origin, 1000, 0, at(10000, 0), 500, 180, 120, 3);
    // Each quarter turn has 11 points, thus steps of 9 degrees, and the straight leg is the gap
    // between points 10 and 11. The length is half a circle, 3704 m, plus 7642 m.
    ASSERT_EQ(entry.size(), 22u);
    EXPECT_TRUE(isAt(entry[10].position, 1179, 1179));
    EXPECT_TRUE(isAt(entry[11].position, 8821, 1179));
    EXPECT_NEAR(calcCourseLength(entry), 11340, 10);
    EXPECT_EQ(entry.front().altitude, 1000);
    EXPECT_NEAR(entry[10].altitude + entry[11].altitude, 1500, 1);
    EXPECT_EQ(entry.back().altitude, 500);
    EXPECT_EQ(entry.back().course, 180);
    EXPECT_TRUE(std::ranges::all_of(entry, &CourseElement::isEntry));
}

TEST(Entry, FliesNoCircleToAFixStraightAhead) {
    for (double course = 0; course < 360; course += 45) {
        const CourseList entry =
            calcPerfectEntry(origin, 0, course, moveAlong(origin, course, 10000), 0, course, 120, 3);
        EXPECT_EQ(entry.size(), 4u) << course;
        // A full circle in place of an empty turn would add 7408 m.
        EXPECT_NEAR(calcCourseLength(entry), 10000, 10);
        for (const CourseElement& point : entry) EXPECT_TRUE(isCourse(point.course, course));
    }
}

TEST(Entry, HasNoKinkFromAnywhere) {
    for (const double metres : {0, 300, 2000, 6000})
        for (double side = 0; side < 360; side += 50)
            for (double course = 0; course < 360; course += 70) {
                const CourseList entry =
                    calcPerfectEntry(moveAlong(origin, side, metres), 0, course, origin, 0, 35, 120, 3);
                // The exchange stores this course and hands over the previous one, so the first
                // point is compared with the aircraft's own course. The tolerance leaves half a
                // degree over the steps of 9.
                double last = course;
                for (const CourseElement& point : entry)
                    ASSERT_TRUE(isCourse(point.course, std::exchange(last, point.course), 9.5))
                        << metres << " m at " << side << " on " << course;
            }
}

TEST(Entry, ApproachesAFarFixDirectly) {
    const auto enterFrom = [](double miles) {
        return calcPerfectEntry(at(0, -miles * 1852), 3000, 0, origin, 600, 90, 120, 3);
    };
    // From 60 NM a straight line leads to a point 25 NM (46300 m) before the fix, where the entry
    // proper begins. After 35 of the 60 NM, 1400 of the 2400 m are lost, hence 1600.
    const CourseList far = enterFrom(60);
    const auto join =
        std::ranges::find_if(far, [](const auto& point) { return bool(isAt(point.position, 0, -46300)); });
    ASSERT_NE(join, far.end());
    EXPECT_NEAR(join->altitude, 1600, 1);
    EXPECT_TRUE(isAt(enterFrom(49)[1].position, 0, -49 * 1852, 100));
    EXPECT_GT(enterFrom(49)[2].position.latitude, 49.9);
}

static CourseList intercept(ChartPosition start, double course, double line, double angle,
                            bool toFix = false) {
    return calculateInterception(start, course, 1000, origin, line, 1004, 3, 120, false, angle, 15, toFix,
                                 false);
}

TEST(Interception, KeepsTheLegOfAnAircraftThatIsOnItAlready) {
    const CourseList list = intercept(at(-25000, -6000), 60, 90, 30);
    ASSERT_EQ(list.size(), 5u);
    EXPECT_TRUE(isAt(list[0].position, -25000, -6000));
    EXPECT_TRUE(isAt(list[2].position, -14908, -158));
    EXPECT_TRUE(isAt(list[4].position, -14319, 0));
    EXPECT_EQ(list[4].course, 90);
    EXPECT_EQ(list[4].altitude, 1000);
    EXPECT_EQ(intercept(at(-25000, -6000), 60, 90, 30, true).back().position, origin);
}

TEST(Interception, EndsOnTheLineFromEitherSide) {
    for (const double north : {-8000, 8000})
        for (const bool reciprocal : {false, true}) {
            const CourseList list = calculateInterception(at(3000, north), 200, 1000, origin, 90, 500, 3, 120,
                                                          reciprocal, 45, 15, false, false);
            EXPECT_NEAR(toFlat(origin, list.back().position).Y, 0, 5);
            EXPECT_EQ(list.back().course, reciprocal ? 270 : 90);
            EXPECT_NEAR(list.back().altitude, 500, 1e-6);
        }
}

TEST(Interception, ApproachesAFarFixDirectly) {
    // From beyond 35 NM (64820 m) the aircraft first goes straight towards the fix; from 30 NM the
    // interception starts at once.
    const CourseList list = intercept(at(0, -40 * 1852), 0, 90, 30);
    EXPECT_TRUE(list[0].isEntry);
    EXPECT_TRUE(isAt(list[4].position, 0, -64820));
    EXPECT_FALSE(intercept(at(0, -30 * 1852), 0, 90, 30)[0].isEntry);
}

TEST(Interception, HasNoHooksAndNoCorners) {
    for (const double miles : {0.0, 0.3, 1.0, 3.0, 34.9, 35.1, 35.5, 36.5, 37.5, 90.0}) {
        for (int i = 0; i < 500; ++i) {
            // 37, 101 and 53 share no factor with 360, so 500 rounds take these angles through
            // every whole degree, and far beyond 360 unreduced. Several distances lie close to 35
            // NM, where the direct approach begins.
            const double bearing = 37 * i, course = 101 * i, line = 53 * i, angle = 25 + i % 60;
            SCOPED_TRACE(testing::Message() << miles << " NM, from " << bearing << ", on " << course
                                            << ", onto " << line << " at " << angle);
            const CourseList list = intercept(moveAlong(origin, bearing, miles * 1852), course, line, angle);
            ASSERT_TRUE(isCourse(list.back().course, line));
            ASSERT_NEAR(toFlat(origin, list.back().position).dotProduct(directionOf(line + 90)), 0, 5);
            double last = course, turned = 0;
            for (std::size_t k = 1; k < list.size(); ++k) {
                // Coinciding points have no meaningful bearing between them and could look like a
                // corner.
                if (calcDistance2(list[k - 1].position, list[k].position) < samePlaceMetres) continue;
                const double next = calcBearing2(list[k - 1].position, list[k].position);
                ASSERT_TRUE(isCourse(next, last, 15.5)) << "after " << last;
                turned += std::abs(Angle180(next - last));
                last = next;
            }
            ASSERT_LT(turned, 430);  // to the far fix, and back from it
        }
    }
}

TEST(Interception, KeepsItsHeadingToAFarJoin) {
    for (const double latitude : {-65, 0, 50}) {
        for (double line = 0; line < 360; line += 40) {
            SCOPED_TRACE(testing::Message() << "at " << latitude << " onto " << line);
            // From 34 NM abeam, closing at 25 degrees, the line is met 34 / tan 25 = 73 NM along.
            const ChartPosition fix{10, latitude}, start = moveAlong(fix, line + 90, 34 * 1852);
            const CourseList list = calculateInterception(start, line - 25, 1000, fix, line, 1000, 3, 120,
                                                          false, 25, 15, false, false);
            const FlatVector join = toFlat(fix, list.back().position);
            EXPECT_NEAR(join.dotProduct(directionOf(line + 90)), 0, 1);
            EXPECT_NEAR(join.dotProduct(directionOf(line)), 73 * 1852, 5000);
            // The bound leaves out the last three legs, among which the turn onto the line lies.
            for (std::size_t i = 1; i + 3 < list.size(); ++i) {
                if (calcDistance2(list[i - 1].position, list[i].position) < samePlaceMetres) continue;
                EXPECT_TRUE(isCourse(calcBearing2(list[i - 1].position, list[i].position), line - 25));
            }
        }
    }
}

TEST(Interception, LeavesAWayRightAtTheFix) { EXPECT_TRUE(isSound(intercept(at(0, 300), 90, 180, 45))); }

TEST(Geometry, StaysFiniteWhateverItIsGiven) {
    const ChartPosition targets[] = {origin, at(0, 0.1), at(9000, 100), {190, -50}, {0, 90}, {1e9, -1e9}};
    // A rate of 0 would make speed over rate infinite, and extreme speeds can overflow or vanish
    // in it. The targets include the start itself, a point 0.1 m off, a pole and coordinates far
    // outside their ranges.
    for (const double speed : {0.0, -120.0, 1e-300, 1e300})
        for (const double rate : {0.0, -3.0, 0.002, 1e300})
            for (const ChartPosition& target : targets) {
                SCOPED_TRACE(testing::Message()
                             << speed << " kt, " << rate << " °/s to " << target.longitude);
                ASSERT_TRUE(isSound(calcTurn(target, 1e9, 10, rate, speed, 0, 1e9, false, 15, true)));
                ASSERT_TRUE(isSound(calcLine(target, rate, std::min(speed, 1e9), 0, 0, false)));
                ASSERT_TRUE(
                    isSound(calcDirectWithStartingTurn(origin, 0, target, 15, speed, rate, 0, 99, false)));
                ASSERT_TRUE(isSound(calcPerfectEntry(origin, 0, 0, target, 99, 0, speed, rate)));
                for (const double angle : {0, 30, 180})
                    ASSERT_TRUE(isSound(calculateInterception(origin, 0, 0, target, 0, 99, rate, speed, false,
                                                              angle, 15, true, false)));
            }
}
