#include <gmock/gmock.h>

#include <random>

#include "charts/elements/WaypointElement.h"
#include "foundation/geo/units.h"
#include "foundation/text/utf8.h"
#include "panels/Navigation.h"
#include "procedures/ListeningScreen.h"
#include "procedures/RouteProgram.h"
#include "sensors/records/GPS_Data.h"
#include "terrain/PointCall.h"

using namespace irr;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Manager : RouteProgram {};

}  // namespace

TEST_F(Manager, GuidesThroughASavedPlanLegAfterLeg) {
    const AirportElement first = makeAirport("AAAA", at(9000, 6000)),
                         last = makeAirport("BBBB", at(-6000, -5000));
    install(first, last);
    const Navigation instruments(context);
    EXPECT_FALSE(instruments.getBearing() || instruments.getLength() ||
                 instruments.isKept(INavigation::Course));
    planFlight(directTo(0), directTo(at(8000, -7000)), directTo(1));
    plan.getProcedures().back()->setLocationAltitude(700);
    plan.insertFlightPlan("Trip");

    // Other data: other ids, and another airport near the first.
    const AirportElement decoy = makeAirport("CCCC", at(9500, 6000));
    install(last, decoy, first);
    EXPECT_EQ(plan.getProcedureCount(), 0);
    ASSERT_TRUE(plan.retrieveFlightPlan("Trip"));
    EXPECT_EQ(listLegs(), "[2]00");
    EXPECT_EQ(convertWStringToUtf8String(instruments.getTarget()),
              first.getIndicatedLabel(false, *context.unitConverter));
    EXPECT_EQ(plan.getCurrentProcedure()->getName(),
              "Direct: " + convertWStringToUtf8String(instruments.getTarget()));

    GuidedAircraft aircraft{.position = origin, .windKnots = directionOf(300) * 20};
    for (const auto& leg : plan.getProcedures()) {
        ASSERT_TRUE(fly(aircraft, 600,
                        [&] { return plan.getCurrentProcedure() != leg.get() || leg->getLength() < 0.1; }));
        EXPECT_LT(calcDistance2(aircraft.position, leg->getLocationPosition()), 205);
    }
    EXPECT_NEAR(aircraft.altitude, 700, 10);
    EXPECT_EQ(instruments.isKept(INavigation::Course), true);
    EXPECT_EQ(instruments.isKept(INavigation::GroundSpeed), std::nullopt);
    EXPECT_TRUE(isCourse(*instruments.getBearing(), aircraft.getTrack(), 3));
    EXPECT_EQ(instruments.getETE(), 3);

    install(makeAirport("DDDD", at(90000, 0)));
    plan.retrieveFlightPlan("Trip");
    EXPECT_EQ(plan.getCurrentProcedure()->getName(), "Direct: User Position");
    plan.getCurrentProcedure()->dragTo(context.chart, 5);
    EXPECT_FALSE(plan.isProcedureTarget(0));
    plan.getCurrentProcedure()->dragTo(context.chart, 0);
    EXPECT_TRUE(plan.isProcedureTarget(0));
    EXPECT_FALSE(plan.retrieveFlightPlan("Unknown"));
    EXPECT_EQ(plan.getProcedureCount(), 0);
}

TEST_F(Manager, TellsOfLegChangesAndWarnsNearTheDestination) {
    const AirportElement airport = makeAirport("AAAA", at(0, 20000));
    install(airport);
    IniFile settings = getStandardConfig();
    settings.set("", "preLandingReminder", "Gear");
    context.loadSettingFromIni(settings);
    planFlight(directTo(at(0, 300)), directTo(at(0, 340)), directTo(0));

    ListeningScreen screen(context);
    report({at(0, 150)});  // near both waypoints
    plan.Update(false);
    EXPECT_EQ(listLegs(), "00[0]");
    EXPECT_EQ(screen.news, "cdccdc");

    const auto messagesAt = [&](double metresOff, double feet, double knots = 80) {
        report({at(0, 20000 - metresOff), feet * metresPerFoot, 0, knots});
        screen.messages.clear();
        plan.Update(false);
        return screen.messages;
    };
    const auto warning = [](const std::wstring& feet) {
        return std::pair(L"Altitude Warning:\n" + feet + L" ft above dest.", 1000);
    };
    const std::pair<std::wstring, int> reminder(L"!!! Gear !!!", 120000);
    EXPECT_THAT(messagesAt(9500, 1400), IsEmpty());
    EXPECT_THAT(messagesAt(9000, 1400), ElementsAre(warning(L"400")));
    EXPECT_THAT(messagesAt(9000, 1358), ElementsAre(warning(L"350")));
    EXPECT_THAT(messagesAt(9000, 942), ElementsAre(warning(L"-50")));
    EXPECT_THAT(messagesAt(9000, 1400, 10), IsEmpty());
    EXPECT_THAT(messagesAt(3600, 2500), IsEmpty());
    EXPECT_THAT(messagesAt(3600, 1600), ElementsAre(reminder));
    EXPECT_THAT(messagesAt(3000, 1600), IsEmpty());
    EXPECT_THAT(messagesAt(3800, 1600), IsEmpty());
    EXPECT_THAT(messagesAt(3600, 1599), ElementsAre(warning(L"590"), reminder));

    // Without any record of a position the course begins where the aircraft took off again, until there is a
    // satellite fix at least.
    const ChartPosition takeOff = at(0, 20000 - 3000);
    flight.sensor->records.clear();
    EXPECT_FALSE(plan.calculateCourseList(true, false));
    EXPECT_EQ(plan.getCurrentProcedure()->getStartPosition(), takeOff);
    EXPECT_FALSE(plan.edit([&](FlightPlan& legs) { legs.replaceCurrentProcedure(directTo(0)); }));
    EXPECT_EQ(plan.getCurrentProcedure()->getStartPosition(), takeOff);
    EXPECT_LT(plan.getCurrentProcedure()->getLength(), 0);
    GPS_Data fix;
    fix.longitude = 10;
    fix.latitude = at(0, 20000 - 1852).latitude;
    fix.positionAvailable = fix.altitudeAvailable = true;
    flight.measure(fix);
    EXPECT_TRUE(plan.calculateCourseList(true, false));
    EXPECT_NEAR(plan.getCurrentProcedure()->getLength(), 1, 0.001);
}

TEST_F(Manager, RemindsByTheGroundBelowWhereNobodyKnowsTheElevation) {
    const AirportElement airport = makeAirport("AAAA", origin, AirportElement::unknownElevation);
    const std::pair<std::optional<double>, bool> cases[] = {{300, true}, {600, false}, {std::nullopt, true}};
    for (const auto& [aboveGround, isDue] : cases) {
        ListeningScreen screen(context);
        DestinationWatch().update(screen, {at(3600, 0), 100, aboveGround, 80}, &airport, L"Gear");
        EXPECT_EQ(screen.messages.size(), isDue) << aboveGround.value_or(-1);
    }
}

TEST_F(Manager, RemindsOnceBeforeEachLanding) {
    const AirportElement airport = makeAirport("AAAA", origin);
    struct Point {
        double metresOff, feet;
    };
    const std::vector<Point> takeOff{{0, 1000}, {1500, 1800}}, downwind{{1500, 1750}, {3000, 1850}},
        final{{2500, 1600}, {1000, 1300}, {0, 1000}};
    const struct {
        const char* what;
        std::vector<std::vector<Point>> flown;
        double firstKnots;
        std::vector<double> remindedAtFt;
    } cases[] = {
        {"a circuit", {takeOff, downwind, final}, 0, {1600}},
        {"two, and a go-around", {takeOff, downwind, final, takeOff, final, takeOff}, 0, {1600, 1600}},
        {"an arrival and a circuit", {{{5000, 2000}, {3600, 1900}}, final, takeOff, final}, 80, {1900, 1600}},
        {"another arrival", {final, {{5000, 1300}}, final}, 80, {1600, 1600}},
        {"a look around nearby", {takeOff, downwind, downwind}, 0, {}}};
    for (const auto& [what, flown, firstKnots, remindedAtFt] : cases) {
        ListeningScreen screen(context);
        DestinationWatch watch;
        std::vector<double> reminded;
        double knots = firstKnots;
        for (const std::vector<Point>& part : flown) {
            for (const auto& [metresOff, feet] : part) {
                screen.messages.clear();
                watch.update(screen, {at(metresOff, 0), feet * metresPerFoot, {}, knots}, &airport, L"Gear");
                for (const auto& [text, milliseconds] : screen.messages)
                    if (text == L"!!! Gear !!!") reminded.push_back(feet);
                knots = 80;
            }
        }
        EXPECT_EQ(reminded, remindedAtFt) << what;
    }
}

TEST_F(Manager, WatchesOverWhoCirclesDownToAFieldThatThePlanHasPassed) {
    install(makeAirport("AAAA", at(0, 5000)));
    planFlight(directTo(0), directTo(at(0, 40000)));
    for (double north = 0; north < 5500; north += 40) flyByHand(at(0, north), 3000, 0);
    ASSERT_EQ(listLegs(), "0[0]");

    ListeningScreen screen(context);
    const auto isWarnedAt = [&](double north, double feet, double knots = 80) {
        report({.position = at(0, north), .altitude = feet * metresPerFoot, .airspeedKnots = knots});
        screen.messages.clear();
        plan.Update(false);
        return !screen.messages.empty();
    };
    EXPECT_FALSE(isWarnedAt(5600, 1700));
    EXPECT_TRUE(isWarnedAt(5600, 1500));
    EXPECT_TRUE(isWarnedAt(5000, 1040));
    EXPECT_FALSE(isWarnedAt(5000, 1000, 8));
    EXPECT_FALSE(isWarnedAt(5000, 1100)) << "takes off, and flies on";
}

TEST_F(Manager, PlansAnewWhenTheFirstFixArrives) {
    auto& warnings = flight.sensor->warnings;
    warnings = {{ISensorData::POSITION, ISensor::WRONG}, {ISensorData::ALTITUDE, ISensor::WRONG}};
    const auto startAfter = [&](ChartPosition position, double altitude) {
        report({.position = position, .altitude = altitude});
        plan.Update(false);
        const CourseElement& start = plan.getCurrentProcedure()->getCourseList().at(0);
        return std::pair(start.position, start.altitude);
    };
    report({.position = {0, 0}, .altitude = 0});
    planFlight(directTo(at(0, 20000)));
    EXPECT_EQ(startAfter({1, 1}, 0), std::pair(ChartPosition{0, 0}, 0.0));

    warnings.erase(ISensorData::POSITION);
    EXPECT_EQ(startAfter(origin, 0), std::pair(origin, 0.0));
    warnings.clear();
    EXPECT_EQ(startAfter(origin, 700), std::pair(origin, 700.0));

    // A fix that is lost and found again leaves the course where it is.
    warnings[ISensorData::POSITION] = ISensor::WRONG;
    startAfter(at(500, 3000), 750);
    warnings.clear();
    EXPECT_EQ(startAfter(at(500, 3000), 750), std::pair(origin, 700.0));
}

TEST_F(Manager, BelievesWhoeverFliesOnThoughHisSpeedIsToldWrong) {
    for (const double knots : {5, 30, 100}) {
        report({.position = origin, .heading = 90});
        planFlight(directTo(at(5000, 0)), directTo(at(10000, 0)));
        const IProcedure* const first = plan.getCurrentProcedure();
        for (double east = 0; east < 5500; east += 100) {  // every two seconds
            report({.position = at(east, 0), .heading = 90, .airspeedKnots = knots});
            plan.Update(false);
        }
        EXPECT_NE(plan.getCurrentProcedure(), first) << knots;
    }
}

TEST_F(Manager, ShowsTheWayBackToThePlaceWhereItWasPlanned) {
    planFlight(directTo(at(100, 50)));
    for (double east = 0; east < 30000; east += 100) flyByHand(at(east, 0), 3000);
    const IProcedure& leg = *plan.getCurrentProcedure();
    EXPECT_GT(leg.calcTotalLength() * metresPerNauticalMile, 14000);
    EXPECT_EQ(leg.getFinalPosition(), at(100, 50));
    const ChartPosition start = leg.getStartPosition();
    for (double east = 30000; east > 0; east -= 100) flyByHand(at(east, 0), 3000, 270);
    EXPECT_EQ(leg.getStartPosition(), start) << "stays for the flight home";
}

TEST_F(Manager, FindsTheAirportsAlongTheRemainingRoute) {
    AirportElement heliport = makeAirport("HELI", at(0, 45000));
    heliport.heliport = true;
    WaypointElement secret;
    secret.position = at(0, 50000);
    secret.isPublic = false;
    install(makeAirport("END", at(0, 89000)), makeAirport("FAR", at(9400, 60000)),
            makeAirport("NEAR", at(-9100, 60000)), heliport, makeAirport("PAST", at(0, 5000)),
            makeAirport("", at(0, 30000)), secret);
    EXPECT_THAT(plan.findAirportsInCorridor(18520, true, true, true, true, true), IsEmpty());
    planFlight(directTo(at(0, 20000)));
    report({at(0, 20000)});
    plan.edit([&](FlightPlan& legs) { legs.addProcedure(directTo(at(0, 80000))); });
    EXPECT_THAT(plan.findAirportsInCorridor(18520, false, false, false, false, false), ElementsAre(2, 0));
    EXPECT_THAT(plan.findAirportsInCorridor(18520, true, true, false, false, false), ElementsAre(5, 3, 2, 0));

    EXPECT_TRUE(plan.areProceduresPossible(context.chart->getChartElement(0)));
    EXPECT_FALSE(plan.areProceduresPossible(context.chart->getChartElement(6)));
}

TEST_F(Manager, GetsBoxesAndAProfileThatNeverNamesADeletedLeg) {
    ListeningScreen screen(context);
    planFlight(directTo(at(0, 30000)), directTo(at(0, 60000)));
    waitFor([&] { return screen.news.ends_with("dx") && plan.getLastPointCall(); });
    EXPECT_EQ(plan.getActiveMeshPosition(), origin);
    EXPECT_EQ(plan.getActiveMeshAltitude(), 1000);
    EXPECT_TRUE(plan.getActiveMesh()->getBoundingBox().MaxEdge.equals({15.24f, 1015.24f, 30033}, 0.1f));
    EXPECT_EQ(plan.getLastPointCall()->count, 512u);
    EXPECT_EQ(plan.getLastPointCall()->altitudeMarkers.size(), 2u);

    // An answer that comes after a leg has gone. The ground rises evenly.
    std::unique_ptr<PointCall> late = plan.createPointCallFromProcedures();
    for (u32 i = 0; i < late->count; ++i) late->heights[i] = 100.f + static_cast<float>(i);
    late->minHeight = 100;
    late->maxHeight = 611;
    plan.edit(&FlightPlan::deleteCurrentProcedure);
    EXPECT_FALSE(plan.getLastPointCall());
    plan.OnPointCallResult(std::move(late));
    EXPECT_THAT(
        plan.getLastPointCall()->altitudeMarkers,
        ElementsAre(testing::Field(&PointCall::AltitudeMarker::procedure, plan.getCurrentProcedure())));
    EXPECT_EQ(plan.findTargetElevation(), 611);
    video::ITexture& picture = *plan.getSideTexture();
    ASSERT_EQ(picture.getSize(), core::dimension2du(512, 256));
    const auto* pixels = static_cast<const video::SColor*>(picture.lock(video::ETLM_READ_ONLY));
    EXPECT_EQ(pixels[126 * 512 + 256].color, 0u);
    EXPECT_EQ(pixels[128 * 512 + 256].getAlpha(), 255u);
    picture.unlock();

    plan.calculateCourseList(true, true);
    plan.calculateCourseList(
        true, true);  // with no profile to take airspaces from; the program ends while they work
}

TEST_F(Manager, AddsALegWhereItBelongsWithoutAPosition) {
    report({origin, 1000, 0, 100});
    EXPECT_TRUE(planFlight(directTo(at(0, 10000)), directTo(at(0, 30000))));
    flight.sensor->records.clear();
    plan.edit([&](FlightPlan& legs) { legs.insertShortest(directTo(at(0, 20000))); });
    const auto second = std::next(plan.getProcedures().begin());
    EXPECT_NEAR(calcDistance2(origin, (*second)->getLocationPosition()), 20000, 100);
}

TEST_F(Manager, PlansFromTheAircraftThoughItsAltitudeIsNeverTold) {
    flight.sensor->records.erase(ISensorData::ALTITUDE);
    EXPECT_TRUE(plan.edit([&](FlightPlan& legs) {
        for (const double north : {40000, 20000}) legs.insertShortest(directTo(at(0, north)));
    }));
    EXPECT_EQ(plan.getCurrentProcedure()->getStartPosition(), origin);
    EXPECT_NEAR(calcDistance2(origin, plan.getCurrentProcedure()->getLocationPosition()), 20000, 100);

    plan.Update(false);
    EXPECT_NEAR(flyByHand(origin, 300), 300, 1) << "told at last";
}

TEST_F(Manager, InsertsAStopWhereTheRestOfTheWayStaysShortest) {
    std::mt19937 random(1);
    const auto draw = [&](double least, double most) {
        return std::uniform_real_distribution(least, most)(random);
    };
    const auto drawPlace = [&] { return at(draw(-50000, 50000), draw(-50000, 50000)); };
    const auto measure = [](const std::vector<ChartPosition>& route) {
        double metres = 0;
        for (std::size_t i = 1; i < route.size(); ++i) metres += calcDistance2(route[i - 1], route[i]);
        return metres;
    };
    for (int flight = 0; flight < 200; ++flight) {
        report({.position = drawPlace()});
        std::vector<ChartPosition> stops(2 + flight % 3);
        plan.edit([&](FlightPlan& legs) {
            legs.deleteAllProcedures();
            for (ChartPosition& stop : stops) legs.addProcedure(directTo(stop = drawPlace()));
            legs.setCurrentProcedure(0);
        });

        const IProcedure& leg = *plan.getCurrentProcedure();
        const ChartPosition from = leg.getStartPosition();
        const double course = calcBearing2(from, stops[0]);
        const ChartPosition aircraft = moveAlong(from, course, draw(0, 0.95) * calcDistance2(from, stops[0]));
        report({.position = aircraft, .heading = course});
        plan.Update(false);
        const ChartPosition stop = drawPlace();
        plan.edit([&](FlightPlan& legs) { legs.insertShortest(directTo(stop)); });

        std::vector<ChartPosition> route{aircraft};
        for (const auto& each : plan.getProcedures()) route.push_back(each->getLocationPosition());
        double shortest = measure(route);
        for (std::size_t place = 0; place <= stops.size(); ++place) {
            std::vector<ChartPosition> other{aircraft};
            other.insert(other.end(), stops.begin(), stops.end());
            other.insert(other.begin() + 1 + static_cast<std::ptrdiff_t>(place), stop);
            shortest = std::min(shortest, measure(other));
        }
        constexpr double forTurnsMetres = 8000;
        EXPECT_LT(measure(route), shortest + forTurnsMetres) << flight << ": " << listLegs();
    }
}
