#include <gtest/gtest.h>

#include <random>

#include "procedures/RouteProgram.h"
#include "procedures/approach/FinalApproach.h"
#include "procedures/approach/TrafficPatternApproach.h"

namespace {

/// Flights whose pilot does what he is told, but is interrupted again and again. He never sinks by his own
/// will.
struct InterruptedFlight : RouteProgram {
    /// What he flies by himself. Where a value is missing he flies the one that he is told.
    struct Piece {
        double miles;
        std::optional<double> track = {}, feet = {};
        bool isSilent = false;  // the receiver
    };

    InterruptedFlight() { install(makeAirfield("XAAA", origin, 90)); }

    double draw(double least, double most) { return std::uniform_real_distribution(least, most)(random); }
    int drawBelow(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    ChartPosition drawAround(const ChartPosition& middle, double nearestNm, double farthestNm) {
        return moveAlong(middle, draw(0, 360), draw(nearestNm, farthestNm) * metresPerNauticalMile);
    }

    /// A controller turns him aside, he circles, climbs to `feet` by hand, or loses his receiver.
    void interrupt(int most, std::optional<double> feet = {}) {
        for (int count = 1 + drawBelow(most); count > 0; --count) {
            pieces.push_back({draw(0.5, 4)});
            const double track = draw(0, 360), turn = drawBelow(2) ? 90 : -90;
            switch (drawBelow(feet ? 5 : 3)) {
                case 0:
                    for (int side = 0; side < 4; ++side) pieces.push_back({0.7, track + side * turn});
                    break;
                case 3:
                    pieces.push_back({draw(2, 4), {}, feet});
                    break;
                case 4:
                    pieces.push_back({draw(0.5, 3), track, feet, true});
                    break;
                default:
                    pieces.push_back({draw(0.7, 4), track});
            }
        }
    }

    std::unique_ptr<IProcedure> makeApproach(int kind) {
        IProcedureFactory* const factory = plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH);
        const AppRunway runway =
            AppRunway::of(0, *elementCast<AirportElement>(context.chart->getChartElement(0)), 0, true);
        const auto fixAt = [&](double miles) {
            return FinalApproachFix{FinalApproachFix::ByDistance{miles, runway.direction},
                                    (1000 + 500 * miles) * metresPerFoot};
        };
        if (kind < 2) return std::make_unique<FinalApproach>(context, runway, fixAt(kind ? 5 : 3), factory);
        return std::make_unique<TrafficPatternApproach>(context, runway, fixAt(1), kind == 2,
                                                        2000 * metresPerFoot, factory);
    }

    /// The pilot plans these legs where he is.
    void begin(auto... legs) {
        report(aircraft);
        planFlight(std::move(legs)...);
    }

    /// Flies the pieces, and then on as he is told, until `isDone`. False when that takes longer than
    /// `miles`.
    bool fly(double miles, const std::function<bool()>& isDone) {
        auto piece = pieces.begin();
        while (miles > 0) {
            const Piece flown = piece == pieces.end() ? Piece{miles} : *piece;
            if (flown.isSilent)
                flight.pass(GuidedAircraft::stepSecs);
            else
                report(aircraft);
            plan.Update(false);
            if (isDone()) return true;
            const IProcedure& guidance = *plan.getCurrentProcedure();
            aircraft.steer(flown.track.value_or(aircraft.findTrack(guidance)),
                           flown.feet.value_or(guidance.commandedAltitude));
            const double way = aircraft.getGroundSpeed() * GuidedAircraft::stepSecs / 3600;
            miles -= way;
            if (piece != pieces.end() && (piece->miles -= way) < 0) ++piece;
        }
        return false;
    }

    std::string describePlace() const {
        const FlatVector miles = toFlat(origin, aircraft.position) / metresPerNauticalMile;
        std::ostringstream text;
        text << std::fixed << std::setprecision(1) << miles.X << " NM east and " << miles.Y
             << " NM north of the threshold at " << std::lround(aircraft.altitude / metresPerFoot) << " ft";
        return text.str();
    }

    std::mt19937 random;
    GuidedAircraft aircraft;
    std::vector<Piece> pieces;
};

}  // namespace

TEST_F(InterruptedFlight, IsNeverLedDownAfterItsDeparture) {
    for (unsigned seed = 1; seed <= 50; ++seed) {
        random.seed(seed);
        aircraft = {.position = origin, .altitude = 3000 * metresPerFoot, .heading = draw(0, 360)};
        pieces.clear();
        const double feet = 4000 + 500 * drawBelow(6);
        interrupt(5, feet);
        const std::optional<double> plannedFeet = drawBelow(2) ? std::optional(feet) : std::nullopt;
        const ChartPosition stop = drawAround(origin, 8, 15);
        begin(directTo(stop, plannedFeet), directTo(drawAround(stop, 8, 15), plannedFeet));
        double highest = 0;
        const bool isLedDown = fly(40, [&] {
            highest = std::max(highest, aircraft.altitude);
            return aircraft.altitude < highest - 250 * metresPerFoot;
        });
        EXPECT_FALSE(isLedDown) << "flight " << seed << ", " << describePlace();
    }
}

TEST_F(InterruptedFlight, LandsAfterAll) {
    for (unsigned seed = 1; seed <= 40; ++seed) {
        random.seed(seed);
        aircraft = {.position = drawAround(origin, 16, 22),
                    .altitude = (2500 + 500 * drawBelow(4)) * metresPerFoot,
                    .heading = draw(0, 360)};
        pieces.clear();
        interrupt(2);
        begin(makeApproach(seed % 4));
        const auto isOverThreshold = [&] {
            const FlatVector place = toFlat(origin, aircraft.position);
            return place.getLength() < 100 && std::abs(Angle180(aircraft.getTrack() - 90)) < 10 &&
                   aircraft.altitude < 1200 * metresPerFoot;
        };
        const auto isTooLow = [&] {
            const double miles = calcDistance2(origin, aircraft.position) / metresPerNauticalMile;
            return miles > 1 && aircraft.altitude / metresPerFoot - 1000 < std::min(400., 220 * miles);
        };
        EXPECT_TRUE(fly(60, [&] { return isOverThreshold() || isTooLow(); }) && !isTooLow())
            << "flight " << seed << ", " << describePlace();
    }
}

TEST_F(InterruptedFlight, StaysAboveARunwayOnWhichItCannotLand) {
    for (const double feet : {2400, 3000, 4000}) {
        const auto flyOver = [&](double miles, std::vector<Piece> byHand) {
            aircraft = {.position = at(-12000, 0), .altitude = feet * metresPerFoot, .heading = 90};
            begin(makeApproach(1));
            pieces = std::move(byHand);
            double lowest = feet;
            fly(miles, [&] {
                lowest = std::min(lowest, aircraft.altitude / metresPerFoot);
                return false;
            });
            return lowest;
        };
        EXPECT_GE(flyOver(12, {{7.5, 90, feet}}), feet - 10);
        for (const double lower : {1200, 2000}) {
            flyOver(11.4, {{7.5, 90, feet}, {4, 90, lower}});
            EXPECT_NEAR(plan.getCurrentProcedure()->commandedAltitude, 2000, 1)
                << "he has come down by himself from " << feet << " to " << lower;
        }
    }
}

TEST_F(InterruptedFlight, IsNotLedDownBesideTheRunway) {
    aircraft = {.position = at(-12000, 0), .altitude = 3500 * metresPerFoot, .heading = 90};
    begin(makeApproach(1));
    pieces = {{5.5}, {1.3, 90, 1500}, {1.5, 295, 1500}};
    EXPECT_FALSE(fly(15, [&] { return aircraft.altitude < 1400 * metresPerFoot; })) << describePlace();
}

TEST_F(InterruptedFlight, IsLedUpFromWhereItHasFlownLevelOverTheRunway) {
    const auto breakOff = [&](double miles, double feet) {
        aircraft = {
            .position = at(-12000, 0), .altitude = 3500 * metresPerFoot, .heading = 90, .airspeedKnots = 70};
        begin(makeApproach(1), directTo(at(40000, 0)));
        pieces = {{5}, {miles, 90, feet}};
        fly(5 + miles, [] { return false; });
        return std::lround(plan.getCurrentProcedure()->commandedAltitude);
    };
    EXPECT_EQ(breakOff(4, 1700), 2000);
    EXPECT_EQ(breakOff(11, 1300), 1300) << "he has chosen to fly much lower";
}

TEST_F(InterruptedFlight, ClimbsOnFromWhereAControllerHasSentItBackAndDown) {
    aircraft = {.position = origin, .altitude = 2000 * metresPerFoot, .heading = 90};
    begin(directTo(at(metresPerNauticalMile, 0), 2000), directTo(at(25 * metresPerNauticalMile, 0), 7000));
    pieces = {{12}, {9, 270, 2500}};
    fly(21.2, [] { return false; });
    EXPECT_LT(plan.getCurrentProcedure()->commandedAltitude, 3000) << describePlace();
}

TEST_F(InterruptedFlight, IsNeverToldToTurnBackAtTheBeginningOfItsFinal) {
    for (const double feet : {3000, 4000, 5500}) {
        std::unique_ptr<IProcedure> approach = makeApproach(0);
        approach->targetGroundSpeed = 70;
        approach->targetTurnRate = 6;
        aircraft = {
            .position = at(-6600, 0), .altitude = feet * metresPerFoot, .heading = 90, .airspeedKnots = 70};
        begin(std::move(approach));
        pieces = {{2, 90, feet}};
        EXPECT_FALSE(fly(2, [&] {
            return std::abs(Angle180(plan.getCurrentProcedure()->getBearing() - 90)) > 90;
        })) << describePlace();
    }
}

/// From a field to an approach of another, on a map that is turned by some degrees. Somewhere on the way the
/// pilot edits his plan, though nothing changes by that.
TEST_F(InterruptedFlight, GoesOnAsBeforeAfterAnEditThatChangesNothing) {
    const std::function<void()> edits[] = {
        [&] { plan.edit([](FlightPlan&) {}); },
        [&] { plan.edit([](FlightPlan& legs) { legs.setCurrentProcedure(0); }); },
        [&] {
            plan.insertFlightPlan("Trip");
            plan.retrieveFlightPlan("Trip");
        },
        [&] {
            plan.edit([&](FlightPlan& legs) { legs.insertShortest(directTo(at(90000, 90000))); });
            plan.edit([](FlightPlan& legs) { legs.deleteProcedure(legs.getProcedures().back().get()); });
        }};
    struct Told {
        double before, after;
    };
    const auto flyTrip = [&](unsigned seed, double turn, const std::function<void()>& edit) {
        random.seed(seed);
        const ChartPosition start =
            moveAlong(origin, draw(0, 360) + turn, draw(8, 15) * metresPerNauticalMile);
        const int runway = static_cast<int>(90 + turn);
        AirportElement home = makeAirfield("HOME", start, runway);
        home.elevationFt = 1000 * drawBelow(4);
        install(makeAirfield("XAAA", origin, runway), home);
        plan.edit(&FlightPlan::deleteAllProcedures);
        aircraft = {.position = start,
                    .altitude = home.elevationFt * metresPerFoot,
                    .heading = 90 + turn,
                    .airspeedKnots = 10};
        report(aircraft);
        plan.Update(false);
        begin(makeApproach(seed % 4));
        pieces.clear();
        const double editMiles = draw(0.2, 16);
        double flown = 0;
        fly(40, [&] {
            aircraft.airspeedKnots = std::min(100., aircraft.airspeedKnots + 2);
            flown += aircraft.getGroundSpeed() * GuidedAircraft::stepSecs / 3600;
            return flown > editMiles;
        });
        const IProcedure& leg = *plan.getCurrentProcedure();
        const double before = leg.commandedAltitude, feet = aircraft.altitude / metresPerFoot;
        const double climbOut = editMiles < 3 ? home.elevationFt + 1000 : 0;
        const bool isNear = calcDistance2(origin, aircraft.position) < 3 * metresPerNauticalMile;
        const double circuit = isNear ? 2000 : 0;
        edit();
        const double after = plan.getCurrentProcedure()->commandedAltitude;
        EXPECT_LT(after, std::max({before, climbOut, circuit}) + 50) << describePlace();
        EXPECT_GT(after, std::min(before, feet) - 50) << describePlace();
        return Told{before, after};
    };
    int flownOtherwise = 0;  // where two ways into a circuit are equally long
    for (unsigned seed = 1; seed <= 40; ++seed) {
        SCOPED_TRACE("trip " + std::to_string(seed));
        const Told told = flyTrip(seed, 0, edits[0]);
        const Told turned = flyTrip(seed, 10 * drawBelow(36), edits[seed / 4 % std::size(edits)]);
        flownOtherwise +=
            std::abs(turned.before - told.before) > 20 || std::abs(turned.after - told.after) > 20;
    }
    EXPECT_LE(flownOtherwise, 1) << "on a turned map";
}
