/*
 * Follows a fix through smoothing, the rejection of jumps, extrapolation and finally GnssPath,
 * which judges fixes and publishes them. The fixes lie on one meridian and are moved north by
 * metres, or changed in altitude and speed, so that a single number tells how far a result is off.
 * Times are passed in seconds, while a fix carries its stamp in milliseconds.
 */
#include "ahrs/gnss/GnssPath.h"
#include "ahrs/near.h"
#include "foundation/geo/geodesy.h"

namespace {

/// So many metres north of 49° N, and heading there.
GPS_Data fixAt(double time, double metres, double speed = 60, double altitude = 500) {
    return makeFix(time, 11, 49 + metres / metresPerDegree, altitude, speed, 0);
}

// The inverse of fixAt(), good for fixes near 49° N.
double metresOf(const GPS_Data& fix) { return (fix.latitude - 49) * metresPerDegree; }

TEST(GPSLowPassFilter, WeighsTheFixesOfTheLastSecond) {
    const double old = 100 * metresPerSecondPerKnot;
    // Milliseconds between the fixes and the knots left of 100. The old fix weighs exp(-(t / σ)² /
    // 2) with σ = 1/3 s: after 500 ms that is 0.325, and 0.325 / 1.325 gives 24.51. Past one
    // second, or when time runs backwards, it weighs nothing.
    for (const auto [ms, knots] : {std::array{500., 24.51}, {1000, 1.1}, {1001, 0}, {-500, 0}}) {
        GPSLowPassFilter filter(1.0 / 3);
        GPS_Data fix = fixAt(10, 0, old);
        filter.filter(fix);
        fix.timeStamp += static_cast<int>(ms);
        fix.groundSpeed = 0;
        // The new fix goes in twice and has to count once; counted twice, it would leave 14 knots
        // instead of 24.51 in the first case.
        filter.filter(fix);
        EXPECT_NEAR(filter.filter(fix).groundSpeed, knots, 0.01) << ms;
    }
}

TEST(GPSLowPassFilter, GivesAFixBackAndMixesNoMarkersIn) {
    GPSLowPassFilter filter(1.0 / 3);
    // Has a time, 200 ms before the first real fix, but no position. Its default values would drag
    // the mean far away if they were mixed in.
    GPS_Data searching;
    searching.timeStamp = 9800;
    filter.filter(searching);
    EXPECT_NEAR(metresOf(filter.filter(fixAt(10, 0))), 0, 1e-3);
    EXPECT_GT(metresOf(filter.filter(fixAt(10.25, 100))), 50);
    // Removes the newest fix and returns what remains: first the one at 0 m, then an empty fix,
    // which also shows that the searching one was not kept.
    EXPECT_NEAR(metresOf(filter.popLast()), 0, 1e-3);
    EXPECT_EQ(filter.popLast().timeStamp, 0u);
}

TEST(GPSLowPassFilter, TimeIsCarriedOverMidnight) {
    GPS_Data fix;
    extrapolateTime(fix, GPS_Data(), 250);
    // An unknown hour has to stay the marker -1 and not turn into a time of day. The time stamp
    // moves to 250 all the same.
    EXPECT_EQ(fix.hours, -1);
    std::tie(fix.hours, fix.minutes, fix.seconds, fix.milliseconds, fix.day) = std::tuple(23, 59, 59, 900, 7);
    // Source and target are the same object. 23:59:59.900 plus 250 ms is 0:00:00.150, the day is
    // left at 7, and the stamp reaches 500.
    extrapolateTime(fix, fix, 250);
    EXPECT_EQ(std::tie(fix.hours, fix.minutes, fix.seconds, fix.milliseconds, fix.day),
              std::tuple(0, 0, 0, 150, 7));
    EXPECT_EQ(fix.timeStamp, 500u);
}

class GpsFilter : public testing::Test {
protected:
    GpsFilter() {
        auto owned = std::make_unique<Extended_Acceleration_Subfilter>(0.5 * oneG);
        // The filter takes ownership of the subfilter; this plain pointer stays behind to feed it
        // accelerations.
        subfilter = owned.get();
        filter.addSubFilter(std::move(owned));
        for (int time = 10; time <= 15; ++time) EXPECT_EQ(pass(time, 0), GPS_Filter::NEW_DATA);
    }

    // The position agrees with 60 m/s northward, which leaves the altitude as the one thing to
    // object to.
    GPS_Filter::FilterResult pass(double time, double metresTooHigh) {
        return filter.filter(fixAt(time, 60 * time, 60, 500 + metresTooHigh), time);
    }

    GPS_Filter filter;
    Extended_Acceleration_Subfilter* subfilter;
};

TEST_F(GpsFilter, HoldsAJumpBackButNotForGood) {
    EXPECT_EQ(pass(15, 0), GPS_Filter::NEW_DATA);
    EXPECT_EQ(pass(15, 1), GPS_Filter::NO_NEW_DATA);
    // The last accepted fix is from 15 s. A jump is held back 3.4 s after it and let through after
    // 3.6 s, even a much higher one, so that the filter cannot lock itself out.
    for (const double time : {16., 16., 17., 18.4}) EXPECT_EQ(pass(time, 900), GPS_Filter::REJECTED);
    EXPECT_EQ(filter.getCurrentData()->altitude, 500);
    EXPECT_EQ(filter.getGPSQualityRating(), GPS_Filter::RATING_BAD);
    EXPECT_EQ(pass(18.6, 9000), GPS_Filter::NEW_DATA);
    EXPECT_EQ(filter.getCurrentData()->altitude, 9500);
}

TEST_F(GpsFilter, BelievesWhatTheAccelerometerHasFelt) {
    subfilter->setRelativeAcceleration(accAtRest * 2, 15);
    // The altitudes 0, 15 and 45 m mean climbs of 0, 15 and 30 m in successive seconds, thus the
    // same acceleration twice. The first has been announced by a reading of 2 g, the second has
    // not.
    EXPECT_EQ(pass(16, 15), GPS_Filter::NEW_DATA);
    EXPECT_EQ(filter.getGPSQualityRating(), GPS_Filter::RATING_GOOD);
    EXPECT_EQ(pass(17, 45), GPS_Filter::REJECTED) << "the same again, but not felt";
}

TEST_F(GpsFilter, RejectsTwoFixesAtOneTime) {
    // The position and stamp fit 16 s, but the time of arrival is still that of the last fix.
    EXPECT_EQ(filter.filter(fixAt(16, 960), 15), GPS_Filter::REJECTED);
}

TEST(GnssHistory, ExtrapolatesWithAnAccelerationThatDiesAway) {
    GnssHistory history(1000);
    GPS_Data fix;
    // The smoothed velocity is 0.25 s old.
    for (int secs = 1; secs <= 20; ++secs) history.add(fixAt(0, 0, 40.2592 + secs), 1000 + secs);
    ASSERT_THAT(history.velocity(0).value, IsNear({0, 0, 60}, 0.01));
    ASSERT_TRUE(history.extrapolate(fix, 1));
    // A constant 1 m/s² would lead to 60 + 0.5 = 60.5 m after one second; the fading one falls a
    // little short of it.
    EXPECT_NEAR(metresOf(fix), 60.474, 0.01);
    EXPECT_THAT(history.absoluteAcceleration(), IsNear({0, oneG, 1}, 0.01));

    // A fall of 100 m within a second is no basis for an extrapolation.
    history.add(fixAt(0, 0, 60, 400), 1021);
    EXPECT_FALSE(history.extrapolate(fix, 1));
}

TEST(GnssPath, JudgesAFix) {
    using enum GnssPath::Quality;
    // At 60 m/s each flaw makes a fix bad. At 1 m/s most are tolerated and a missing track does
    // not matter, but three satellites or an empty fix remain bad.
    const struct {
        void (*change)(GPS_Data&);
        GnssPath::Quality whenFast, whenSlow;
    } cases[] = {
        {[](GPS_Data&) {}, Good, Good},
        {[](GPS_Data& fix) { fix.satellites = 3; }, Bad, Bad},
        {[](GPS_Data& fix) { fix.pdop = 5; }, Bad, Tolerated},
        {[](GPS_Data& fix) { fix.fixQuality = 0; }, Bad, Tolerated},
        {[](GPS_Data& fix) { fix.status = 0; }, Bad, Tolerated},
        {[](GPS_Data& fix) { fix.altitudeAvailable = false; }, Bad, Tolerated},
        {[](GPS_Data& fix) { fix.trackAvailable = false; }, Bad, Good},
        {[](GPS_Data& fix) { fix = {}; }, Bad, Bad},
    };
    for (const auto& each : cases)
        for (const bool isFast : {true, false}) {
            GPS_Data fix = fixAt(1, 0, isFast ? 60 : 1);
            each.change(fix);
            GnssPath path({}, 0);
            path.update(fix, true, {}, 1);
            EXPECT_EQ(path.quality(), isFast ? each.whenFast : each.whenSlow) << &each - cases;
        }
}

class GnssPathInFlight : public testing::Test {
protected:
    GnssPathInFlight() {
        for (int i = 0; i <= 10; ++i) receive(90 + i * interval, 0);
    }

    void receive(double time, double metresOff) {
        now = time;
        fix = fixAt(now, 60 * now + metresOff);
        wait(0);
    }
    /// How far the published fix lags behind.
    double wait(double secs) {
        // Hands the old fix in again with a later clock, as between two receptions.
        now += secs;
        path.update(fix, false, {}, now);
        return 60 * now - metresOf(path.publishedFix());
    }

    static constexpr double interval = 1.01;  // so that the low pass holds one fix only
    GnssPath path{{}, 0};
    GPS_Data fix;
    double now = 0;
};

TEST_F(GnssPathInFlight, CarriesThePositionOnUntilTheFixIsStale) {
    EXPECT_NEAR(wait(1.9), 0, 0.1);
    EXPECT_EQ(path.warningLevel(), ISensor::GOOD);
    EXPECT_NEAR(path.publishedFix().timeStamp, now * 1000, 2);
    // Now 3 s after the reception, the fix itself is published again, and 3 × 60 = 180 m are
    // missing.
    EXPECT_NEAR(wait(1.1), 180, 0.1);
    EXPECT_EQ(path.warningLevel(), ISensor::MAYBE_WRONG);
}

TEST_F(GnssPathInFlight, NeverPublishesARejectedFix) {
    receive(now + interval, 2000);
    EXPECT_NEAR(wait(0.1), 0, 0.1);
    // A good fix 2.01 s after the last good one is published at once, though the velocity is not
    // known yet.
    receive(now + 0.9, 0);
    EXPECT_NEAR(wait(0), 0, 0.1);
    EXPECT_FALSE(path.isVelocityKnown());
}

}  // namespace
