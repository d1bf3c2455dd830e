/*
 * Feeds rotation estimators with made-up sensor readings and GNSS fixes and checks the attitude,
 * validity and warning level they answer with. The fixture holds one estimator, a clock and the
 * current readings. A test makes an estimator, changes the readings, lets time pass with sense,
 * files a fix and then asks. The compass points to 200 degrees unless a test changes it, while
 * tracks point elsewhere, so the heading in an answer tells which source it came from.
 */
#include <sstream>

#include "ahrs/estimators/IRotationEstimationFactory.h"
#include "ahrs/near.h"

namespace {

using enum IRotationEstimationFactory::Type;

/// One estimator, fed as the fusion thread does it, 100 times a second.
class Estimators : public testing::Test {
protected:
    // Starts a new estimator at time 100, but keeps readings a test has changed, so a loop over
    // types feeds them all alike.
    void make(IRotationEstimationFactory::Type type) {
        now = 100;
        estimator = createRotationEstimationFactories()[type]->create(now);
        estimator->setUserConvergenceParameter(0.7);
    }

    void sense(double secs) {
        // Rounding matters here: a product such as 3.1 * 100 may fall just below a whole number,
        // and a plain cast would then drop a step.
        for (int steps = static_cast<int>(std::lround(secs * 100)); steps > 0; --steps) {
            now += 0.01;
            estimator->setIterationTime(now);
            estimator->setAcc_rel(acc, now);
            estimator->setBluredAcc_rel(acc, now);
            if (mag) estimator->setMag_rel(*mag, now);
            if (mag) estimator->setBluredMag_rel(*mag, now);
            estimator->setGyro_rel(gyro, now);
            estimator->setBluredGyro_rel(gyro, now);
            // The turn during the last hundredth of a second, from pitch and yaw rates. Roll is
            // left out, so a test that sets gyro.Z would feed a delta rotation that contradicts
            // the gyroscope.
            estimator->setDeltaRotation(createPitchMatrix(gyro.X / 100) * createYawMatrix(gyro.Y / 100),
                                        now - 0.01, now);
        }
    }

    /// Filed under the present time.
    void fix(double speed, double trackDeg, double verticalSpeed = 0) {
        estimator->setGPSFilterResult(GPS_Filter::NEW_DATA);
        estimator->setAverageVel_abs(trackDirection(trackDeg) * speed + upAxis * verticalSpeed, now, now);
        estimator->setAverageGroundtrack(trackDeg, now, now);
        estimator->setAverageGroundspeed(speed, now, now);
    }

    // Each fix comes after its second of readings and is followed by an answer, so an estimator
    // sees every fix while it is new. On return the last fix has age 0.
    void cruise(int secs, double speed, double trackDeg) {
        for (int i = 0; i < secs; ++i) {
            sense(1);
            fix(speed, trackDeg);
            ask();
        }
    }

    // The warning levels and the multi-pass constants have to be set before the matrix is
    // computed. Each call overwrites isValid and levels, so they belong to the latest answer.
    Matrix3x3 ask(ISensor::WarningLevel gnssLevel = ISensor::GOOD) {
        estimator->setWarningLevels(levels, gnssLevel);
        estimator->calculateMultiPassConstants();
        Matrix3x3 attitude;
        isValid = estimator->calculateRotationMatrix(attitude);
        return attitude;
    }

    std::unique_ptr<IRotationEstimation> estimator;
    double now = 0;
    Vector3d acc = accAtRest;
    Vector3d gyro;
    std::optional<Vector3d> mag = magIn(headingRotation(200));
    WarningLevels levels{};
    bool isValid = false;
};

TEST_F(Estimators, AreListedByTypeAndKnowWhenTheyHaveNoData) {
    const RotationEstimationFactories factories = createRotationEstimationFactories();
    ASSERT_EQ(factories.size(), 11u);
    EXPECT_EQ(factories[3]->getName(), "unblured gps+acc at high velocities");
    for (int type = 0; type < 11; ++type) {
        EXPECT_EQ(factories[type]->getType(), type);
        make(factories[type]->getType());
        estimator->setIterationTime(now);
        EXPECT_TRUE(isFinite(ask(ISensor::MAYBE_WRONG))) << type;
        // Before any reading arrives these two types already call their answer valid. The others
        // say it is invalid, but still return a finite matrix.
        EXPECT_EQ(isValid, type == ACC_AND_MAG_AT_REST || type == UNIT_MATRIX) << type;
        EXPECT_NE(levels[ISensorData::ATTITUDE], ISensor::GOOD) << type;
    }
}

TEST_F(Estimators, TakeTheHeadingFromTheTrackWhileItIsFreshAndFast) {
    for (const auto type : {ACC_AND_MAG_AT_REST, DELTA_ROTATIONS, FIXED_VELOCITY_DELTA_ROTATIONS,
                            PARTICLE_DELTA_ROTATIONS, NO_DELTA_ROTATIONS}) {
        SCOPED_TRACE(type);
        make(type);
        // At 0.1 m/s the track says nothing about the heading, so the compass wins.
        cruise(6, 0.1, 80);
        EXPECT_THAT(ask(), IsAttitude(200, 0, 0));
        cruise(6, 40, 80);
        EXPECT_THAT(ask(), IsAttitude(80, 0, 0));
        EXPECT_TRUE(isValid);
        // Seven seconds make the last fix too old, and the heading falls back from the track's 80
        // to the compass's 200.
        sense(7);
        EXPECT_THAT(ask(ISensor::MAYBE_WRONG), IsAttitude(200, 0, 0));
        EXPECT_EQ(estimator->getAxisReliability().Y, 0.1);
        EXPECT_EQ(levels[ISensorData::ATTITUDE], ISensor::MAYBE_WRONG);
    }
}

TEST_F(Estimators, ReadTheCompassRightOnASlope) {
    // The field is seen from a pitched and banked aircraft, so a heading taken from it without
    // allowing for the tilt would miss 70.
    const Matrix3x3 attitude = makeAttitude(70, 8, -15);
    acc = accIn(attitude);
    mag = magIn(attitude);
    for (const auto type : {ACC_AND_MAG_AT_REST, GYRO_ACC_MAG_AT_VNO, DELTA_ROTATIONS,
                            FIXED_VELOCITY_DELTA_ROTATIONS, PARTICLE_DELTA_ROTATIONS, NO_DELTA_ROTATIONS}) {
        make(type);
        sense(4);
        EXPECT_THAT(ask(), IsAttitude(70, 8, -15)) << type;
    }
}

TEST_F(Estimators, AtVnoBanksByTheYawRate) {
    make(GYRO_ACC_MAG_AT_VNO);
    gyro.Y = 0.1;
    sense(0.01);
    // In a coordinated turn tan(bank) = speed * yaw rate / g. With 0.1 rad/s and 9.81 m/s², 32.18
    // degrees stand for a speed of about 61.7 m/s, as no fix has given one.
    EXPECT_THAT(ask(), IsAttitude(200, 0, 32.18));
    // Almost weightless, the accelerometer no longer tells where down is.
    acc.Y = -0.2;
    sense(0.01);
    ask();
    EXPECT_FALSE(isValid);
}

TEST_F(Estimators, DeltaRotationsTellSpeedingUpFromClimbing) {
    make(DELTA_ROTATIONS);
    cruise(1, 40, 0);
    // The fixes gain 10 m/s in 2 s, which explains these 5 m/s² entirely. Read as gravity they
    // would mean a pitch of atan(5 / 9.81), about 27 degrees.
    acc.Z = -5;
    sense(2);
    fix(50, 0);
    EXPECT_THAT(ask(), IsAttitude(0, 0, 0, 0.1));

    // The receiver falls silent, and the aircraft stops speeding up.
    acc.Z = 0;
    // An old speed change that was still subtracted now would tilt the answer by the same 27
    // degrees.
    sense(10);
    EXPECT_THAT(ask(ISensor::MAYBE_WRONG), IsAttitude(200, 0, 0));
}

TEST_F(Estimators, DeltaRotationsIgnoreWhatTheWindDoesToTheSpeedInATurn) {
    make(DELTA_ROTATIONS);
    gyro.Y = 6 / degreesPerRadian;
    // 45 is the mean of the speeds 40 and 50, and 12 degrees of track in 2 s match the yaw rate.
    // The sideways pull is thus all due to the turn, and no bank is left.
    acc.X = -45 * gyro.Y;  // a flat turn
    cruise(1, 40, 0);
    sense(2);
    // The accelerometer has felt no speeding up along Z, so taking these 10 m/s for real would
    // pitch the answer.
    fix(50, 12);
    EXPECT_THAT(removeHeadingFromMatrix(ask()), IsAttitude(0, 0, 0, 0.2));
}

TEST_F(Estimators, DeltaRotationsWriteToTheConsoleOnceASecond) {
    make(DELTA_ROTATIONS);
    testing::internal::CaptureStdout();
    for (int i = 0; i < 250; ++i) {
        sense(0.01);
        ask();
    }
    const std::string console = testing::internal::GetCapturedStdout();
    // 250 answers span 2.5 s: one line at the first, and one after each full second.
    EXPECT_EQ(std::ranges::count(console, '\n'), 3);
    EXPECT_THAT(console, testing::StartsWith("a: 0.000000 -9.810000 0.000000  a_lin: "));
}

TEST_F(Estimators, TellADebugStreamWhereTheirHeadingComesFrom) {
    const struct {
        IRotationEstimationFactory::Type type;
        const char *cruising, *withoutFixes;
    } cases[] = {
        {ACC_AND_MAG_AT_REST, "useGt: 1 dtgt: 0 dtgs: 0 timeout: 5\n",
         "useGt: 0 dtgt: 7 dtgs: 7 timeout: 5\n"},
        {DELTA_ROTATIONS, "yaw/s in Delta: 0 in gt: 0 diff: 0 correction: 0\nUsing groundvec\n",
         "yaw/s in Delta: 0 in gt: 0 diff: 0 correction: 0\nUsing heading\n"},
        {FIXED_VELOCITY_DELTA_ROTATIONS, "using groundtrack\n", "using heading\n"},
        {PARTICLE_DELTA_ROTATIONS, "", ""},
        {NO_DELTA_ROTATIONS,
         "NoDeltaState: 2\nvel fac: 1\nthrust: 0 v: 32\nUsing groundvec\nExtrapolation angle: 0 dt: 2.8\n",
         "NoDeltaState: 0\nUsing heading\nExtrapolation angle: 0 dt: 2.8\n"},
    };
    for (const auto& each : cases) {
        std::ostringstream text;
        make(each.type);
        estimator->setFallbackSpeed(1);
        cruise(6, 32, 80);
        // Set after the cruise, so that the text holds a single answer.
        estimator->setDebugStream(&text);
        ask();
        EXPECT_EQ(text.str(), each.cruising);
        text.str("");
        sense(7);
        ask(ISensor::MAYBE_WRONG);
        EXPECT_EQ(text.str(), each.withoutFixes);
    }
}

TEST_F(Estimators, FixedVelocityCarriesTheTrackOnForThreeSeconds) {
    make(FIXED_VELOCITY_DELTA_ROTATIONS);
    cruise(1, 40, 90);
    sense(1);
    EXPECT_THAT(ask(), IsAttitude(90, 0, 0)) << "the first track is no turn";
    fix(40, 92);
    // The same fix twice at one time must not spoil the turn rate, which is 2 degrees in the
    // second since the track of 90.
    fix(40, 92);
    sense(3.1);
    // 92 + 2 * 3.1 = 98.2. Two seconds later the heading stands still instead of going on to
    // 102.2.
    EXPECT_THAT(ask(), IsAttitude(98.2, 0, 0));
    sense(2);
    EXPECT_THAT(ask(), IsAttitude(98.2, 0, 0));
    // A negative track means that there is none, so the compass takes over.
    fix(40, -1);
    EXPECT_THAT(ask(), IsAttitude(200, 0, 0));
}

TEST_F(Estimators, ParticlesSpreadByTheLargestChangeOfSpeed) {
    make(PARTICLE_DELTA_ROTATIONS);
    for (const double speed : {20, 22, 23}) cruise(1, speed, 0);
    // The changes are 2, 1 and 0 m/s, and the largest counts, not the latest. Weights of -1, 0 and
    // 1 then stand for accelerations of -2, 2 and 6 m/s².
    fix(23, 0);
    for (const double weight : {-1, 0, 1}) {
        estimator->setCustomData({.forwardWeight = weight, .speedWeight = 0});
        EXPECT_THAT(ask(), IsAttitude(0, -std::atan2(2 + 4 * weight, oneG) * degreesPerRadian, 0));
    }
}

TEST_F(Estimators, GpsAccDeltaAddsTheTurnOfTheFlightPath) {
    make(GPS_AND_ACC_DELTA_ROTATIONS);
    sense(1);
    fix(50, 90);
    sense(1);
    fix(50, 100);
    // The velocity turns by 10 degrees in a second, a change of 2 * 50 * sin(5°) = 8.72 m/s, and
    // atan(8.72 / 9.81) is 41.62 degrees. The heading is that of the middle, 95.
    EXPECT_THAT(ask(), IsAttitude(95, 0, 41.62));
    EXPECT_TRUE(isValid);

    estimator->setGPSFilterRating(GPS_Filter::RATING_DOUBTFUL);
    ask();
    EXPECT_FALSE(isValid);
    estimator->setGPSFilterRating(GPS_Filter::RATING_GOOD);
    sense(1.6);
    ask();
    EXPECT_FALSE(isValid);
}

TEST_F(Estimators, LowDeviationAveragesAcrossNorthAndGivesUpInAFall) {
    make(GPS_AND_ACC_LOW_DEVIATION);
    cruise(1, 50, 355);
    cruise(1, 50, 5);
    // The mean of 355 and 5 has to be 0, not 180.
    EXPECT_THAT(ask(), IsAttitude(0, 0, 41.62));
    sense(1);
    // Sinking 10 m/s faster after one second is more than gravity gives, so no upright attitude
    // fits.
    fix(50, 5, -10);
    EXPECT_THAT(ask(), IsAttitude(0, 0, 0));
    EXPECT_FALSE(isValid);
}

TEST_F(Estimators, GpsAndAccTurnTheMeasuredAccelerationToTheAbsoluteOne) {
    for (const auto type : {GPS_AND_ACC, GPS_AND_ACC_UNBLURED}) {
        make(type);
        estimator->setGPSSigmaOverT(0);
        cruise(2, 50, 90);
        // Equal vertical and north-south parts, the latter across the eastward track, make a bank
        // of 45 degrees.
        estimator->setAverageAcc_abs({0, oneG, -oneG}, now, now - 1);
        EXPECT_THAT(ask(), IsAttitude(90, 0, 45)) << type;
        EXPECT_TRUE(isValid);

        estimator->setGPSFilterResult(GPS_Filter::REJECTED);
        ask();
        EXPECT_FALSE(isValid);
        EXPECT_THAT(estimator->getAxisReliability(), IsNear({0.1, 0, 0}));
    }
}

TEST_F(Estimators, NoDeltaKeepsTrackingWhenFixesComeALittleLate) {
    make(NO_DELTA_ROTATIONS);
    for (int i = 0; i < 20; ++i) {
        estimator->setAverageGroundtrack(0, now, now - 1.02);
        sense(1.02);
        ask();
        // Three fixes are not enough to be valid; the fourth is. Fixes 1.02 s apart must not count
        // as an interruption, but the 2.02 s after the loop do.
        EXPECT_EQ(isValid, i >= 3) << i;
    }
    sense(1);
    ask();
    EXPECT_FALSE(isValid);
}

TEST_F(Estimators, NoDeltaStaysUprightInAPushOver) {
    make(NO_DELTA_ROTATIONS);
    gyro.X = 0.1;
    // Pushing over at 60 m/s and 0.1 rad/s takes 6 m/s² off the load. The 3.81 that remain must
    // not be mistaken for another attitude.
    acc.Y = -oneG + 60 * gyro.X;
    cruise(6, 60, 0);
    EXPECT_THAT(ask(), IsAttitude(0, -0.275 * degreesPerRadian, 0, 0.1));
    EXPECT_NEAR(estimator->getConvergenceParameter(), 0.7 + 0.3 * std::sqrt(0.275 / halfTurnRadians), 1e-3);
}

}  // namespace
