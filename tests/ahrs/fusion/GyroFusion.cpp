/*
 * Tests the parts that blend the gyroscope's attitude with the estimators' references. GyroFusion
 * pulls the attitude towards a reference, learns a gyroscope offset from the corrections it has to
 * make, and measures the bias at rest. FlightRegime remembers whether the aircraft was moving when
 * GNSS drops out, and ConvergenceFactor weakens the pull during jolts. The objects keep history,
 * so the steps within a test build on each other and their times must grow.
 */
#include "ahrs/fusion/GyroFusion.h"

#include "ahrs/fusion/ConvergenceFactor.h"
#include "ahrs/fusion/FlightRegime.h"
#include "ahrs/near.h"

namespace {

class GyroFusions : public testing::Test {
protected:
    // The fused result goes back into attitude, which is also the input, hence the copy. The base
    // is the share of the error that is left after one second.
    bool fuse(double secs, const std::vector<Matrix3x3>& references, double base = 0.7) {
        now += secs;
        return fusion.fuseN(now, Matrix3x3(attitude), references, base, estimator, {1, 0.1, 1}, attitude);
    }

    /// With a gyroscope that turns by itself.
    void drift(double secs, const Vector3d& rates) {
        // A sixteenth is exact in binary, so the clock gathers no rounding error over minutes of
        // drift.
        for (int i = 0; i < secs * 16; ++i) {
            attitude = attitude * createPitchMatrix(rates.X / 16) * createYawMatrix(rates.Y / 16);
            fuse(1.0 / 16, {{}});
        }
    }

    GyroFusion fusion{0.4, 0.1, 0.24, 36000, 0};
    double now = 0;
    const void* estimator = nullptr;
    Matrix3x3 attitude = makeAttitude(0, 0, 10);
    Vector3d offset;
};

TEST_F(GyroFusions, PullsTheSameInASecondAtAnyRate) {
    EXPECT_TRUE(fuse(1, {{}}));
    EXPECT_THAT(attitude, IsAttitude(0, 0, 7));
    // 0.02 s is too short for a correction, so every second call makes one for both. After 50
    // calls one second has passed, and 7 * 0.7 = 4.9.
    for (int i = 0; i < 50; ++i) EXPECT_EQ(fuse(0.02, {{}}), i % 2 == 1);
    EXPECT_THAT(attitude, IsAttitude(0, 0, 4.9));
}

TEST_F(GyroFusions, LeavesTheAttitudeWithoutAReferenceOrWithNonsense) {
    EXPECT_FALSE(fuse(60, {}));
    EXPECT_FALSE(fuse(0.5, {{}}, -1));
    // The 60.5 s of the refused calls are not made up for: only one second of pull shows, 10 * 0.7
    // = 7.
    EXPECT_TRUE(fuse(1, {{}}));
    EXPECT_THAT(attitude, IsAttitude(0, 0, 7));
}

TEST_F(GyroFusions, PrefersReferencesThatAgreeInPitchAndRoll) {
    // With base 0 the chosen reference is taken over whole. The second agrees in roll with the
    // present 10 degrees and wins although its heading is 120 degrees off.
    fuse(1, {makeAttitude(0, 0, 70), makeAttitude(120, 0, 10), makeAttitude(0, 0, 190)}, 0);
    EXPECT_THAT(attitude, IsAttitude(120, 0, 10));
    EXPECT_EQ(GyroFusion::angle2weight(0), 1);
    EXPECT_EQ(GyroFusion::angle2weight(halfTurnRadians / 2), 1e-7);
}

TEST_F(GyroFusions, LearnsTheOffsetFromSteadyCorrections) {
    const Vector3d rates(0.002, 0.001, 0);
    drift(30 + 60, rates);
    EXPECT_FALSE(fusion.checkGyroOffset(now, offset, 60, 0.1));
    drift(30, rates);
    EXPECT_TRUE(fusion.checkGyroOffset(now, offset, 60, 0.1));
    // The offset opposes the drift. The weights {1, 0.1, 1} given to fuseN show in it: X is -0.002
    // * 0.75 * 0.4 = -0.0006, and Y gets a tenth of its share.
    EXPECT_THAT(offset, IsNear(-rates * Vector3d(1, 0.1, 1) * 0.75 * 0.4, 1e-5));

    // Dated so that after the next 120 s exactly 18000 s have passed, half of the 36000 given to
    // the fusion.
    fusion.OnManuallyCalibrated(now + 120 - 18000, -36000);
    drift(120, rates);
    EXPECT_TRUE(fusion.checkGyroOffset(now, offset, 60, 0.1));
    EXPECT_NEAR(offset.X, -rates.X * 0.4 / 100, 1e-7) << "halfway to recovery";

    drift(50, rates);
    // Another address stands for another estimator. Its corrections must not be mixed with the
    // earlier ones, so 80 s after the change are too few, though 130 s have passed in all.
    estimator = this;
    drift(80, rates);
    EXPECT_FALSE(fusion.checkGyroOffset(now, offset, 60, 0.1));
}

TEST_F(GyroFusions, MeasuresTheBiasEveryTenSecondsOfRest) {
    Vector3d rates(0, 0, 0.01);
    const auto countMeans = [&](double secs, double knots, double shaking, bool isSpeedSure = false) {
        int means = 0;
        for (int i = 0; i < secs * 20; ++i) {
            now += 0.05;
            const Vector3d acc(shaking * std::sin(now), -9.7, 0);
            means += fusion.detectRest(acc, rates, knots, isSpeedSure, now) == RestDetector::NewMeans;
        }
        return means;
    };
    fusion.setCalibrationMatrix(headingRotation(90));
    // Rates are turned by the calibration matrix, so the 0.01 about Z is reported about X. The
    // length 0.11 is 9.81 - 9.7.
    EXPECT_EQ(countMeans(30, 0, 0), 2);
    EXPECT_THAT(fusion.getRestParams().gyro, IsNear({0.01, 0, 0}));
    EXPECT_NEAR(fusion.getRestParams().accLength, 0.11, 1e-9);
    EXPECT_EQ(countMeans(15, 1, 0), 0);
    EXPECT_EQ(countMeans(15, 0, 1), 0);

    rates.Z = 0.07;  // a turn, or a cheap gyroscope
    EXPECT_EQ(countMeans(30, 0, 0), 0);
    // About 4 degrees a second count as rest only when the speed is sure to be 0.
    EXPECT_EQ(countMeans(30, 0, 0, true), 2);
    EXPECT_THAT(fusion.getRestParams().gyro, IsNear({0.07, 0, 0}));
    EXPECT_EQ(countMeans(15, 1, 0, true), 0);
    fusion.OnManuallyCalibrated(now, -36000);
    EXPECT_EQ(countMeans(20, 0, 0), 0);
}

TEST(FlightRegime, RemembersThePhaseForHoursWithoutGnss) {
    using enum FlightRegime::Regime;
    const struct {
        double time;
        bool isGood, isSlow;
        // Slow holds for 10800 s after the last good fix at 100. Moving without GNSS holds for
        // 18000 s, counted from 12000, when the loss was first seen.
        FlightRegime::Regime regime;
    } story[] = {{1, false, false, Unknown},
                 {2, false, true, Unknown},
                 {3, true, true, Slow},
                 {100, true, true, Slow},
                 {10900, false, true, Slow},
                 {10901, false, true, Unknown},
                 {11000, true, false, Moving},
                 {12000, false, false, MovingWithoutGnss},
                 {30000, false, false, MovingWithoutGnss},
                 {30001, false, false, Unknown},
                 {30002, true, false, Moving},
                 {30003, false, true, Slow},
                 {30004, false, false, MovingWithoutGnss}};
    FlightRegime regime(0);
    for (const auto& step : story)
        EXPECT_EQ(regime.update(step.isGood, step.isSlow, step.time), step.regime) << step.time;
}

TEST(ConvergenceFactor, SparesTheGyroscopeInAJoltButNotForEver) {
    const Vector3d jolt(0, 0, 2);
    ConvergenceFactor factor(0);
    // The 9 along Y does not count as a jolt.
    EXPECT_DOUBLE_EQ(factor.apply(0.7, {0, 9, 0.3}, false, 1), 0.7);
    EXPECT_DOUBLE_EQ(factor.apply(0.7, jolt, true, 2), 0.7);
    EXPECT_DOUBLE_EQ(factor.apply(0.7, jolt, false, 3.9), 0.7);
    // A factor of 1 means no pull at all. It outlasts the jolt until 6.2, so that the pull does
    // not return at once.
    EXPECT_EQ(factor.apply(0.7, jolt, false, 4.1), 1);
    EXPECT_EQ(factor.apply(0.7, {}, false, 6.2), 1);
    EXPECT_DOUBLE_EQ(factor.apply(0.7, {}, false, 6.3), 0.7);

    factor.OnCalibrated(7);
    EXPECT_EQ(factor.apply(0.7, jolt, false, 12.1), 0.7);
    EXPECT_EQ(factor.apply(0.7, jolt, false, 50), 1);
    // A jolt that goes on gives way: 0.85 is halfway from 1 back to 0.7.
    EXPECT_DOUBLE_EQ(factor.apply(0.7, jolt, false, 51), 0.85);
}

}  // namespace
