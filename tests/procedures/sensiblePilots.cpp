#include <gtest/gtest.h>

#include <random>

#include "procedures/RouteProgram.h"
#include "procedures/approach/TrafficPatternApproach.h"

namespace {

/// Pilots who fly sensibly, though not as drawn. One rule judges them all: what such a pilot is told, he
/// flies now or within the next two minutes. Runway 09 begins at the origin, 1000 ft high.
struct SensiblePilot : RouteProgram {
    struct Point {
        double east, north, feet;  // metres from the origin
    };
    struct Second {
        double meantFeet, toldFeet;
    };

    SensiblePilot() { install(field); }

    double draw(double least, double most) { return std::uniform_real_distribution(least, most)(random); }

    auto circuit() {
        const AppRunway runway = AppRunway::of(0, field, 0, true);
        const FinalApproachFix fix{FinalApproachFix::ByDistance{1, runway.direction}, 1500 * metresPerFoot};
        return std::make_unique<TrafficPatternApproach>(
            context, runway, fix, true, 2000 * metresPerFoot,
            plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH));
    }

    /// Another pilot, who plans these legs on his way to the runway. While he stands the program forgets the
    /// last one.
    void begin(const Point& point, auto... legs) {
        report({.position = at(point.east, point.north),
                .altitude = point.feet * metresPerFoot,
                .heading = Angle0to360(courseOf({-point.east, -point.north})),
                .airspeedKnots = 0});
        planFlight(std::move(legs)...);
        here = point;
        flown.clear();
    }

    /// Straight on to each of the points, a frame a second, while the height changes evenly. An autopilot
    /// climbs no higher than the pilot is told.
    void fly(const std::vector<Point>& points, bool hasAutopilot = false) {
        for (const Point& next : points) {
            const FlatVector way(next.east - here.east, next.north - here.north);
            const double heading = Angle0to360(courseOf(way));
            const double speed = next.feet > 1000 ? knots + wind.dotProduct(directionOf(heading)) : 8;
            for (double metres = 0; metres < way.getLength(); metres += speed * metresPerSecondPerKnot) {
                const double share = metres / way.getLength();
                const double meant = std::lerp(here.feet, next.feet, share);
                const double told = plan.getCurrentProcedure()->commandedAltitude;
                if (plan.getProcedureCount() > 0) flown.push_back({meant, told});
                report({.position = at(here.east + share * way.X, here.north + share * way.Y),
                        .altitude = (hasAutopilot ? std::min(meant, told) : meant) * metresPerFoot,
                        .heading = heading,
                        .airspeedKnots = speed});
                plan.Update(false);
            }
            here = next;
        }
    }

    /// For how much of the time he is told what he doesn't mean to fly soon.
    double findMisledPercent() const {
        constexpr int soonSeconds = 120;
        constexpr double farFeet = 200;
        double misled = 0;
        for (auto now = flown.begin(); now != flown.end(); ++now) {
            const auto soon = flown.end() - now < soonSeconds ? flown.end() : now + soonSeconds;
            const auto [lowest, highest] = std::ranges::minmax_element(now, soon, {}, &Second::meantFeet);
            misled +=
                now->toldFeet < lowest->meantFeet - farFeet || now->toldFeet > highest->meantFeet + farFeet;
        }
        return 100 * misled / flown.size();
    }

    const AirportElement field = makeAirfield("XAAA", origin, 90);
    std::mt19937 random;
    double knots = 0;
    FlatVector wind{0, 0};
    Point here{};
    std::vector<Second> flown;
};

}  // namespace

TEST_F(SensiblePilot, IsToldWhatHeFliesSoon) {
    constexpr bool hasAutopilot = true;
    const std::pair<const char*, std::function<void()>> kinds[] = {
        {"joins the circuit overhead and sinks on its other side",
         [&] {
             begin({draw(-4000, 0), draw(1000, 3000), 3000}, circuit());
             fly({{400, 0, 3000}, {400, -1500, 2700}, {1300, -1500, 2000}, {1300, 1850, 2000}});
             fly({{-1100, 1850, 2000}, {-1500, 0, 1500}, {0, 0, 1040}});
         }},
        {"stays below clouds and doesn't hold his height exactly",
         [&] {
             begin({-9000, 0, 5000}, directTo(at(40000, 5000)), directTo(at(110000, 0)));
             fly({{draw(0, 9000), 0, 5000}});
             for (double east = 15000, side = 1; east < 110000; east += draw(900, 1800), side = -side)
                 fly({{east, 0, 4000 + side * draw(100, 150)}});
         }},
        {"passes a field low and rises a little before the next waypoint",
         [&] {
             const double feet = draw(1400, 1500), higher = feet + draw(120, 150);
             const double waypoint = draw(1900, 3100);
             begin({-15000, 0, feet}, directTo(at(waypoint, 500)), directTo(at(40000, 5000)));
             fly({{0, 500, feet}, {waypoint, 500, higher}, {25000, 3000, higher}});
         }},
        {"takes off and chooses his destination in the climb",
         [&] {
             const double feet = draw(1200, 1700);
             begin({-100, 0, 1000});
             fly({{0, 0, 1000}, {4 * (feet - 1000), 0, feet}});
             planFlight(directTo(at(draw(20000, 40000), draw(-40000, 40000))));
             fly({{4000, 0, 2000}, {20000, 0, 2000}}, hasAutopilot);
         }},
        {"goes around beside the runway",
         [&] {
             const double north = draw(-900, -200);
             begin({2800, 1850, 2000}, circuit());
             fly({{-1100, 1850, 2000}, {-1500, 0, 1500}, {draw(-900, -400), 0, draw(1100, 1300)}});
             fly({{1500, north, 1600}, {2800, north, 2000}, {2800, 1850, 2000}, {0, 1850, 2000}},
                 hasAutopilot);
         }},
    };
    constexpr int flights = 20;
    constexpr double mostPercent = 15;  // it takes minutes until he is believed to stay below clouds
    for (const auto& [what, flyOne] : kinds) {
        double sum = 0;
        std::pair<double, int> worst;
        for (int seed = 0; seed < flights; ++seed) {
            random.seed(seed);
            knots = draw(70, 120);
            wind = directionOf(draw(0, 360)) * draw(0, 20);
            flyOne();
            const double percent = findMisledPercent();
            sum += percent;
            worst = std::max(worst, {percent, seed});
        }
        EXPECT_LT(sum / flights, mostPercent)
            << "% of his time he is misled who " << what << ", most in flight " << worst.second;
    }
}
