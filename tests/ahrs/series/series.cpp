/*
 * Checks the time series beneath the fusion, with numbers that can be worked out by hand: attitude
 * from gravity and field, interpolation, the rate of the track, mean accelerations and chained
 * rotations.
 */
#include "ahrs/near.h"
#include "ahrs/series/AccelerationHistory.h"
#include "ahrs/series/DeltaRotationList.h"
#include "ahrs/series/TrackHistory.h"

TEST(Motion, GravityAndFieldGiveTheAttitudeBack) {
    EXPECT_THAT(Acceleration2RotationMatrix({0, -1, 0}), IsAttitude(0, 0, 0));
    EXPECT_NEAR(Angle180(RotationAndMag2Heading({}, {0, 0, -1})), 0, 1e-6);
    for (const auto [heading, pitch, roll] :
         {std::array{90., 0., 0.}, {200, 15, -40}, {10, -60, 170}, {300, 0, 90}}) {
        const Matrix3x3 attitude = makeAttitude(heading, pitch, roll);
        // Gravity fixes pitch and roll but not the heading, which the magnetic field adds in the
        // next step.
        const Matrix3x3 levelled = Acceleration2RotationMatrix(directionOf(accIn(attitude)));
        EXPECT_THAT(turnToMagneticHeading(levelled, magIn(attitude)), IsAttitude(heading, pitch, roll));
    }
}

TEST(Motion, ASeriesIsALineThroughItsSamplesAndBeyond) {
    SampleList<double> series({.resolution = 0.1, .sigma = 1}, 10, 1);
    EXPECT_EQ(valueAt(series, 5), 10);
    series.addSample(20, 2);
    series.addSample(0, 4);
    // The samples are 10 at 1 s, 20 at 2 s and 0 at 4 s. The first and last lines are prolonged:
    // 10 per second back to 0 at 0 s, and -10 per second on to -10 at 5 s.
    for (const auto [time, value] : {std::array{0., 0.}, {1.5, 15}, {2, 20}, {3, 10}, {5, -10}})
        EXPECT_DOUBLE_EQ(valueAt(series, time), value);
}

TEST(TrackHistory, TellsTheRateAcrossNorthAndNotFromFixesCloseTogether) {
    TrackHistory track;
    track.add(359, 10);
    EXPECT_EQ(track.degreesPerSec, 0);
    track.add(1, 10.5);
    track.add(1, 10.5);
    // From 359° to 1° are 2° in 0.5 s, thus 4°/s. This fix comes 0.02 s later, under the minimum
    // of 0.025 s, and is skipped: the next rate is (0 - 1) / 0.5 = -2, counted from 10.5 s.
    track.add(5, 10.52, 0.025);
    EXPECT_DOUBLE_EQ(track.degreesPerSec, 4);
    track.add(0, 11, 0.025);
    EXPECT_DOUBLE_EQ(track.degreesPerSec, -2);
}

TEST(AccelerationHistory, AveragesOverTimeNotOverSamples) {
    AccelerationHistory history(60);
    EXPECT_FALSE(history.takeMean(0, 1));
    history.add({0, 0, 0}, 1);
    history.add({99, 0, 0}, 1.0005);
    history.add({2, 0, 0}, 3);
    // Each sample stands for the time up to halfway to its neighbour: 0 for two seconds and 2 for
    // three, (0 × 2 + 2 × 3) / 5 = 1.2. The 99, half a millisecond after its predecessor, is left
    // out.
    EXPECT_THAT(history.takeMean(0, 5).value(), IsNear({1.2, 0, 0}));
    EXPECT_THAT(history.takeMean(1, 3).value(), IsNear({1, 0, 0}));
    EXPECT_THAT(history.takeMean(1.5, 2).value(), IsNear({2, 0, 0}));
    EXPECT_FALSE(history.takeMean(2, 2));
    EXPECT_FALSE(history.takeMean(4, 5));
}

TEST(DeltaRotationList, ChainsTheStepsOfASpanInTheirOrder) {
    DeltaRotationList list(1);
    for (int i = 0; i <= 20; ++i) list.addSample({headingRotation(1), i * 0.1, (i + 1) * 0.1});
    // Of the 21 steps of 1° the list still holds the last 12.
    EXPECT_THAT(list.integrate(0, 9), IsAttitude(12, 0, 0));
    EXPECT_THAT(list.integrate(1, 1.5), IsAttitude(5, 0, 0));

    list.addSample({makeAttitude(0, 0, 30), 2.1, 2.2});
    // Counts the steps that begin after 1.85 s, two of 1° and then the bank. It also forgets older
    // ones, which is why the whole list yields 3° afterwards.
    EXPECT_THAT(list.integrateSince(1.85), IsAttitude(2, 0, 30));
    EXPECT_THAT(list.integrate(0, 9), IsAttitude(3, 0, 30));
}
