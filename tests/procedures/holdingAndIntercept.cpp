#include "foundation/text/IniFile.h"
#include "procedures/TestPlan.h"
#include "procedures/arrivals.h"
#include "procedures/holding/HoldingProcedure.h"
#include "procedures/intercept/InterceptProcedure.h"
#include "procedures/places.h"

namespace {

PlainFactory legFactory;

std::unique_ptr<InterceptProcedure> makeIntercept(ChartPosition fix, const InterceptLine& line) {
    auto procedure = std::make_unique<InterceptProcedure>(nullptr, 0, line, &legFactory);
    procedure->dragTo(fix);
    return procedure;
}

IniFile saveAsLeg3(const IProcedure& procedure) {
    IniFile file;
    procedure.insertInIni(nullptr, &file, "plan", 3);
    return file;
}

}  // namespace

TEST(Holding, IsARacetrackOnTheSideOfItsTurns) {
    for (const double north : {-1, 1}) {
        HoldingProcedure holding(origin, {90, 2, north < 0}, &legFactory);
        holding.targetTurnRate = 3;
        holding.dropEntry();
        holding.calculateCourseList(at(9000, 9000), 700, 0);
        const CourseList& lap = holding.getCourseList();
        ASSERT_EQ(lap.size(), 33u);
        EXPECT_NEAR(holding.calcTotalLength(), 7.99, 0.01);
        EXPECT_TRUE(isAt(lap[0].position, 0, 0));
        EXPECT_TRUE(isAt(lap[6].position, 1179, north * 1179));
        EXPECT_TRUE(isAt(lap[12].position, 0, north * 2358));
        EXPECT_TRUE(isAt(lap[16].position, -3704, north * 2358));
        EXPECT_TRUE(isAt(lap[28].position, -3704, 0));
        EXPECT_TRUE(isAt(lap[32].position, 0, 0));
        for (const CourseElement& point : lap) EXPECT_TRUE(point.altitude == 700 && !point.isEntry);
        EXPECT_FALSE(holding.isDraggable());
    }
}

TEST(Holding, ClimbsInTheEntryAndHandsOverOnTheInboundCourse) {
    for (const double legLength : {2, 0}) {
        HoldingProcedure holding(origin, {200, legLength, true}, &legFactory);
        holding.setLocationAltitude(900);
        holding.calculateCourseList(at(9000, 9000), 500, 0);
        const CourseList& list = holding.getCourseList();
        const auto lap = std::ranges::find(list, false, &CourseElement::isEntry);
        ASSERT_EQ(list.end() - lap, 33);
        EXPECT_EQ(list.front().altitude, 500);
        EXPECT_EQ(lap[-1].position, lap->position);
        EXPECT_TRUE(
            std::all_of(lap - 1, list.end(), [](const auto& point) { return point.altitude == 900; }));
        EXPECT_TRUE(isCourse(list.back().course, 200));
    }
}

TEST(Holding, SteersAlongItsLapWhateverItsSize) {
    for (const bool rightTurns : {true, false}) {
        for (const double legLength : {0, 1, 2, 10}) {
            HoldingProcedure holding(origin, {90, legLength, rightTurns}, &legFactory);
            holding.calculateCourseList(at(-9000, 0), 700, 90);
            const CourseList& list = holding.getCourseList();
            double farthestOff = 0;
            for (std::size_t i = 1; i < list.size(); ++i) {
                const FlatVector way = toFlat(list[i - 1].position, list[i].position);
                if (way.getLength() < samePlaceMetres) continue;
                holding.updatePosRelated(fromFlat(list[i - 1].position, way * 0.5), 700, 120, 90);
                farthestOff = std::max(farthestOff, std::abs(Angle180(holding.bearing - courseOf(way))));
            }
            EXPECT_LT(farthestOff, 16) << legLength << rightTurns;
        }
    }
}

TEST(Holding, IsLappedFromEverywhereAndNeverEnds) {
    int count = 0;
    for (auto [destination, aircraft, description] : listArrivals(9000, 1200)) {
        SCOPED_TRACE(description);
        const ChartPosition fix = destinations[destination];
        const HoldingPattern pattern{.holdingCourse = 50.0 * count, .rightTurns = count % 3 != 0};
        ++count;
        HoldingProcedure holding(fix, pattern, &legFactory);
        holding.setLocationAltitude(1000);
        holding.calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);

        const auto passes = [&](FlatVector place, double course) {
            return aircraft.fly(holding, 900, [&] {
                EXPECT_FALSE(holding.shallSwitchToNextProc());
                return seenFrom(fix, pattern.holdingCourse, aircraft.position).getDistanceFrom(place) < 200 &&
                       isCourse(aircraft.getTrack(), course, 30);
            });
        };
        const FlatVector midOutbound(pattern.rightTurns ? 2830 : -2830, -1852);
        for (int lap = 0; lap < 2; ++lap) {
            EXPECT_TRUE(passes({0, 0}, pattern.holdingCourse));
            EXPECT_TRUE(passes(midOutbound, pattern.holdingCourse + 180));
        }
        EXPECT_NEAR(aircraft.altitude, 1000, 1);
    }
}

TEST(Holding, IsLappedAlsoWhenItsFixHasJustBeenPassed) {
    for (const double metresPassed : {100, 600, 1500}) {
        for (const double heading : {0, 60, 200}) {
            SCOPED_TRACE(testing::Message() << metresPassed << " on " << heading);
            GuidedAircraft aircraft{.position = at(0, metresPassed), .altitude = 1200, .heading = heading};
            HoldingProcedure holding(origin, {0, 2, true}, &legFactory);
            holding.setLocationAltitude(1000);
            holding.calculateCourseList(aircraft.position, aircraft.altitude, aircraft.heading);
            const auto reaches = [&](FlatVector place) {
                return aircraft.fly(holding, 500, [&] {
                    return toFlat(origin, aircraft.position).getDistanceFrom(place) < 200;
                });
            };
            for (int lap = 0; lap < 2; ++lap) {
                EXPECT_TRUE(reaches({2830, -3704}));  // the far end of the outbound leg
                EXPECT_NEAR(holding.commandedAltitude * metresPerFoot, 1000, 0.1);
                EXPECT_TRUE(reaches({0, -1852}));
                EXPECT_NEAR(holding.getLength(), 1, 0.15);
            }
        }
    }
}

TEST(Intercept, TurnsOntoTheLineAndGoesOnAlongIt) {
    const auto procedure = makeIntercept(origin, {90, 30, false});
    procedure->targetTurnRate = 3;
    procedure->setLocationAltitude(600);
    procedure->calculateCourseList(at(-25000, -6000), 500, 60);
    const CourseList& list = procedure->getCourseList();
    EXPECT_TRUE(isAt(list.front().position, -25000, -6000));
    EXPECT_TRUE(isAt(list.end()[-2].position, -14319, 0));
    EXPECT_TRUE(isAt(list.back().position, -14219, 0));
    EXPECT_TRUE(isCourse(list.back().course, 90));
    EXPECT_EQ(list.front().altitude, 500);
    EXPECT_DOUBLE_EQ(list.end()[-2].altitude, 600);
    EXPECT_DOUBLE_EQ(list.back().altitude, 600);

    const auto near = makeIntercept(origin, {0, 45, false});
    near->calculateCourseList(at(0, 300), 500, 90);
    EXPECT_TRUE(isSound(near->getCourseList()));
}

TEST(Intercept, JoinsTheLineFromEverywhere) {
    int count = 0;
    for (auto [destination, aircraft, description] : listArrivals(15000, 1200)) {
        SCOPED_TRACE(description);
        const ChartPosition fix = destinations[destination];
        const InterceptLine line{50.0 * count, 25.0 + count % 4 * 20, count % 3 == 0};
        ++count;
        const double course = line.courseToElement + (line.to ? 180 : 0);
        EXPECT_TRUE(aircraft.flyToEnd(*makeIntercept(fix, line), 1500));
        EXPECT_NEAR(seenFrom(fix, course, aircraft.position).X, 0, 150);
        EXPECT_TRUE(isCourse(aircraft.getTrack(), course, 30));
    }
}

TEST(Intercept, LeadsAlongTheLineOverAFarFixAndOn) {
    const auto procedure = makeIntercept(origin, {90, 45, false});
    GuidedAircraft aircraft{.position = at(-60000, -3000), .heading = 30};
    ASSERT_TRUE(aircraft.flyToEnd(*procedure, 600));
    aircraft.fly(*procedure, 60, [] { return false; });
    EXPECT_NEAR(procedure->getLength(), calcDistance2(aircraft.position, origin) / 1852, 0.1);
    ASSERT_TRUE(aircraft.fly(*procedure, 1500, [&] { return procedure->getLength() < 1; }));
    EXPECT_LT(calcDistance2(aircraft.position, origin), 1852);
    aircraft.fly(*procedure, 300, [&] {
        EXPECT_NEAR(toFlat(origin, aircraft.position).Y, 0, 100);
        EXPECT_TRUE(isCourse(procedure->getBearing(), 90, 2));
        return testing::Test::HasFailure();
    });
    EXPECT_EQ(procedure->getLength(), 0);
    EXPECT_EQ(procedure->getETE(), -1);
}

TEST(Intercept, EndsOnTheLineAlsoFromCloseBy) {
    const FlatVector starts[] = {{0, -20000},    {50, -20000},   {300, -20000},
                                 {1000, -20000}, {2500, -20000}, {500, -70000}};
    for (const FlatVector& start : starts) {
        for (double heading = 0; heading < 360; heading += 30) {
            SCOPED_TRACE(testing::Message() << start.X << " m aside, heading " << heading);
            const auto procedure = makeIntercept(origin, {0, 45, false});
            GuidedAircraft aircraft{.position = at(start.X, start.Y), .heading = heading};
            EXPECT_TRUE(aircraft.flyToEnd(*procedure, 600));
            EXPECT_NEAR(toFlat(origin, aircraft.position).X, 0, 300);
            const CourseElement& end = procedure->getCourseList().back();
            EXPECT_NEAR(toFlat(origin, end.position).X, 0, 30);
            EXPECT_TRUE(isCourse(end.course, 0));
        }
    }
}

TEST(HoldingAndIntercept, AreSavedAndRestored) {
    const IniFile holding = saveAsLeg3(HoldingProcedure(origin, {123.4567, 3.5, true}, &legFactory));
    const IniFile line = saveAsLeg3(*makeIntercept(origin, {270, 30, true}));
    EXPECT_EQ(holding.get("plan", "proc[3].course"), "123.457");
    EXPECT_EQ(holding.get("plan", "proc[3].dmedistance"), "3.5");
    EXPECT_EQ(holding.get("plan", "proc[3].rightturns"), "1");
    EXPECT_EQ(line.get("plan", "proc[3].courseToElement"), "270");
    EXPECT_EQ(line.get("plan", "proc[3].interceptOffset"), "30");
    EXPECT_EQ(line.get("plan", "proc[3].to"), "1");

    const HoldingProcedure sameHolding(nullptr, &holding, "plan", 3, &legFactory);
    const InterceptProcedure sameLine(nullptr, &line, "plan", 3, &legFactory);
    EXPECT_EQ(saveAsLeg3(sameHolding).toString(), holding.toString());
    EXPECT_EQ(saveAsLeg3(sameLine).toString(), line.toString());
    EXPECT_EQ(sameHolding.getName(), "Holding at: User Position");
    EXPECT_EQ(sameLine.getName(), "Intercept Procedure");
}
