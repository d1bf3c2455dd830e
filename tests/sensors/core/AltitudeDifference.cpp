/*
 * Checks how a running estimate of altimeter minus satellite altitude settles. Each call of
 * measure() hands over a time and both heights, and get() tells what is believed by then. The
 * first test flies whole flights described by functions of time, the second takes single steps and
 * adds catchUp().
 */
#include "sensors/core/AltitudeDifference.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

namespace {

/// Feet at a second of the flight.
using Feet = std::function<double(double)>;

/// What it believes at the end of a flight, with a fix a second.
double believeAfter(double seconds, const Feet& altimeter, const Feet& satellites) {
    AltitudeDifference difference;
    // Both ends count, so a flight of 0 seconds still gives one fix.
    for (double now = 0; now <= seconds; ++now) difference.measure(now, altimeter(now), satellites(now));
    return difference.get();
}

Feet level(double feet) {
    return [feet](double) { return feet; };
}

/// From that second on.
Feet change(double second, double before, double after) {
    return [=](double now) { return now < second ? before : after; };
}

}  // namespace

TEST(AltitudeDifference, FollowsTheAirButNotTheErrorsOfSatellites) {
    const struct {
        const char* name;
        double seconds;
        Feet altimeter, satellites;
        // Zero demands the exact value. Weather adds 600 / 6 = 100 ft, and frost 0.1 * 33 * 180 =
        // 594 ft. A jump of 300 ft may move the belief by 15.5 ft at most after 30 seconds, must
        // be followed to within 50 ft after 45, and wholly after 200.
        double expectedFt, within;
    } cases[] = {
        {"the first fix", 0, level(4700), level(5000), -300, 0},
        {"changing weather", 600, [](double now) { return 5000 + now / 6; }, level(5000), 100, 0},
        {"2000 ft a minute through frost", 180, [](double now) { return 1.1 * 33 * now; },
         [](double now) { return 33 * now; }, 0.1 * 33 * 180, 0.1},
        {"too high for half a minute", 330, level(5000), change(300, 5000, 5300), 0, 15.5},
        {"for good", 345, level(5000), change(300, 5000, 5300), -300, 50},
        {"in the end all of it", 500, level(5000), change(300, 5000, 5300), -300, 0},
        {"right again after a minute", 361, level(5000),
         [](double now) { return (now >= 300 && now < 360 ? 5300 : 5000) + 8 * std::sin(now / 5); }, 0, 60},
        {"a wrong first one", 12, level(5000), change(5, 4600, 5000), 0, 50},
    };
    for (const auto& flight : cases)
        EXPECT_NEAR(believeAfter(flight.seconds, flight.altimeter, flight.satellites), flight.expectedFt,
                    flight.within)
            << flight.name;
}

TEST(AltitudeDifference, CatchesUpWithAllButErrors) {
    AltitudeDifference difference;
    for (int now = 0; now < 100; ++now) difference.measure(now, 5000, 5000);
    // A single fix 40 ft off hardly counts until catchUp() takes it over.
    difference.measure(100, 5000, 5040);
    EXPECT_NEAR(difference.get(), 0, 0.5);
    difference.catchUp();
    EXPECT_EQ(difference.get(), -40);
    // Now 260 ft from the belief, too far for catchUp() to accept.
    difference.measure(101, 5000, 5300);
    difference.catchUp();
    EXPECT_NEAR(difference.get(), -40, 0.5);
    // After a gap of 99 seconds the same heights are taken at once, as with a first fix.
    difference.measure(200, 5000, 5300);  // nobody knows what has been since
    EXPECT_EQ(difference.get(), -300);
}
