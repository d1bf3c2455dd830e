/*
 * Plays modelled flights through Replay and compares the attitude it yields with the true one,
 * phase by phase. A test computes a flight, often cuts a span out of it, spoils some samples, and
 * plays it from a fresh Replay, whose settings choose the mode and estimator. Tests that begin in
 * the air mostly call joinInFlight() before the first sample. The worst error within a phase is
 * then held against a bound in degrees, and the records, warnings and messages are read from
 * replay.exchange.
 */
#include "Replay.h"
#include "ahrs/near.h"

namespace {

using enum IRotationEstimationFactory::Type;
using enum EstimationMode;

// Keeps start <= time < end and leaves the times as they are, so cut(flight, 120, 135) still
// begins at about 120 s. The flight is taken by value, which lets a caller cut the same one
// several times. Callers read front() of the result, so the span must hold at least one sample.
std::vector<FlightSample> cut(std::vector<FlightSample> flight, double start, double end) {
    std::erase_if(flight,
                  [&](const FlightSample& sample) { return sample.time < start || sample.time >= end; });
    return flight;
}

/// As if the engine had been running since the aircraft stood on the ground.
void joinInFlight(Replay& replay, const FlightSample& first) {
    replay.source.setInterpolatedMatrix(first.attitude);
    const auto calibration = replay.exchange.calibration.lock();
    // The stored bias has the opposite sign of the error that the model adds to its gyroscope.
    calibration->bias.gyro = -modelGyroBias;
    calibration->isBiasPending = true;
}

// The parameter is the number of fixes per second that the modelled receiver delivers.
class ModelFlight : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(FixesPerSecond, ModelFlight, testing::Values(1, 5));

TEST_P(ModelFlight, RollAndPitchStayRightWithTheStandardSettings) {
    const std::vector<FlightSample> flight = computeModelFlight(GetParam());
    // This flight is played from its very beginning, so no joinInFlight() is needed. findWorst()
    // gets the flight beside the errors to tell which of them belong to a phase.
    const std::vector<AttitudeError> errors = Replay().fly(flight);
    for (const FlightPhase& each : phase::all) {
        const AttitudeError worst = findWorst(flight, errors, each);
        EXPECT_LT(worst.roll, 2.5) << each.name;
        EXPECT_LT(worst.pitch, 2.5) << each.name;
        // The first track after a gap is filed in the middle of it, and leads the heading astray for a
        // moment.
        EXPECT_LT(worst.heading, each.start == phase::gnssBack.start ? 10 : 5) << each.name;
    }
}

TEST(ModelFlights, ACheapGyroscopeIsCalibratedBeforeTheTakeOff) {
    std::vector<FlightSample> flight = computeModelFlight(5, 0.02, phase::climb.end);
    // Adds a constant 3°/s about X and 2°/s about Z, 0.052 and 0.035 in radians, to each sample
    // from the first one on. Nothing tells the fusion of it: without joinInFlight() it has to find
    // the offset by itself before the climb is judged.
    for (FlightSample& sample : flight) sample.gyro += Vector3d(3, 0, 2) / degreesPerRadian;
    const AttitudeError worst = findWorst(flight, Replay().fly(flight), phase::climb);
    EXPECT_LT(worst.roll, 2.5);
    EXPECT_LT(worst.pitch, 2.5);
}

TEST(ModelFlights, EachEstimatorIsRightWhereItIsMadeFor) {
    constexpr FlightPhase turn{"turn", 135, 150};
    constexpr FlightPhase speedingUp{"speeding up", 95, 100};
    // Each row pairs a mode and an estimator with the phase it has to master, and with the bounds
    // in degrees for the worst roll and pitch in that phase.
    const struct {
        EstimationMode mode;
        IRotationEstimationFactory::Type type;
        FlightPhase phase;
        double roll, pitch;
    } cases[] = {
        {GyroAndEstimator, ACC_AND_MAG_AT_REST, phase::rest, 0.3, 0.3},
        {EstimatorOnly, ACC_AND_MAG_AT_REST, phase::rest, 0.3, 0.3},
        {GyroAndEstimator, UNIT_MATRIX, phase::rest, 0.3, 0.3},
        // Their acceleration is over a second older than their track, which in a turn has moved on by then.
        {GyroAndEstimator, GPS_AND_ACC, speedingUp, 1.5, 1.5},
        {GyroAndEstimator, GPS_AND_ACC, turn, 5, 6},
        {GyroAndEstimator, GPS_AND_ACC_UNBLURED, speedingUp, 1.5, 2.5},
        {GyroAndEstimator, GPS_AND_ACC_UNBLURED, turn, 3, 6},
        // These two take the sine of the bank for its tangent: 26.6° for 30°.
        {GyroAndEstimator, GYRO_ACC_MAG_AT_VNO, turn, 4.5, 2},
        {GyroAndEstimator, GPS_AND_ACC_DELTA_ROTATIONS, turn, 4.5, 2.5},
        {GyroAndEstimator, GPS_AND_ACC_LOW_DEVIATION, turn, 1.5, 1.5},
        {GyroAndEstimator, FIXED_VELOCITY_DELTA_ROTATIONS, turn, 1.5, 2},
        {GyroAndEstimator, DELTA_ROTATIONS, turn, 1.5, 1.5},
        {GyroAndEstimator, PARTICLE_DELTA_ROTATIONS, turn, 1.5, 1.5},
        {GyroAndEstimator, NO_DELTA_ROTATIONS, turn, 1.5, 1.5},
        {Combined, UNIT_MATRIX, turn, 1.5, 1.5},
        {ParticleGrid, UNIT_MATRIX, turn, 1.5, 2},
        {SpeedParticles, UNIT_MATRIX, {"level", 111, 115}, 1.5, 1.5},
    };
    // Computing the flight once is enough, as cut() gives each case a copy of its own span.
    const std::vector<FlightSample> whole = computeModelFlight(5, 0.02, turn.end);
    for (const auto& each : cases) {
        // The 20 s before the phase let the filters settle and are not judged: for the turn the
        // replay begins at 115 s and the errors count from 135 s. A phase that begins earlier than
        // 20 s simply starts with the first sample.
        const auto flight = cut(whole, each.phase.start - 20, each.phase.end);
        // The speed is 50 m/s given in knots, about 97.
        Replay replay({.fallbackSpeedKnots = 50 / metresPerSecondPerKnot,
                       .estimationMode = each.mode,
                       .estimatorType = each.type});
        joinInFlight(replay, flight.front());
        const AttitudeError worst = findWorst(flight, replay.fly(flight), each.phase);
        // The difference of the addresses is the index of the row. It needs the loop variable to
        // be a reference into the table, not a copy.
        EXPECT_LT(worst.roll, each.roll) << "case " << &each - cases;
        EXPECT_LT(worst.pitch, each.pitch) << "case " << &each - cases;
    }
}

TEST(ModelFlights, ATurnStaysATurnWhenTheReceiverIsLost) {
    // The cut below starts at 110 s, which leaves 25 s with fixes before the loss and 30 s
    // without.
    constexpr FlightPhase lost{"lost", 135, 165};
    std::vector<FlightSample> flight = cut(computeModelFlight(5, 0.02, lost.end), 110, lost.end);
    for (FlightSample& sample : flight)
        if (sample.time >= lost.start) sample.newFix = GPS_Data();
    Replay replay;
    joinInFlight(replay, flight.front());
    const AttitudeError worst = findWorst(flight, replay.fly(flight), lost);
    EXPECT_LT(worst.roll, 2.5);
    EXPECT_LT(worst.pitch, 2.5);
    const FusionResults results = replay.exchange.results.copy();
    // The attitude is still delivered by the end, but marked as doubtful instead of wrong.
    EXPECT_EQ(results.warnings[ISensorData::ATTITUDE], ISensor::MAYBE_WRONG);
    // Records are stamped in milliseconds and samples in seconds, hence the factor: the position
    // may be no younger than 135000.
    EXPECT_LE(results.records.position.timeStamp, lost.start * 1000) << "it is the last one measured";
}

TEST(ModelFlights, ATurnWithoutGyroscopeIsNoLevelFlight) {
    constexpr double silent = 140;
    std::vector<FlightSample> flight = cut(computeModelFlight(5, 0.02, silent + 5), 110, silent + 5);
    // One component without a number is enough to make the whole reading of the gyroscope
    // unusable.
    for (FlightSample& sample : flight)
        if (sample.time >= silent) sample.gyro.X = NAN;
    Replay replay;
    joinInFlight(replay, flight.front());
    replay.fly(flight);
    const FusionResults results = replay.exchange.results.copy();
    EXPECT_EQ(results.warnings[ISensorData::ATTITUDE], ISensor::WRONG);
    // No attitude may be recorded from later than 140000 ms, although the flight goes on for 5 s.
    EXPECT_LE(results.records.attitude.timeStamp, silent * 1000);
    EXPECT_EQ(results.warnings[ISensorData::HEADING], ISensor::GOOD);
    // Angle180() folds the difference, so that a heading of 359° and a track of 1° are 2° apart
    // and not 358°. The heading has to stay good without the gyroscope.
    EXPECT_NEAR(Angle180(results.records.heading.heading - results.records.gps.groundTrack), 0, 3);
}

TEST(FusionLoop, TakesASmoothTurnWithoutReceiverForNoRest) {
    // A steady 0.05 rad/s, about 2.9°/s, while accelerometer and magnetometer read as at rest.
    // Except for this rate the aircraft could be standing.
    const Vector3d rates(0, 0.05, 0);
    // With 0 no step gets a fix, since the time starts at 0.05 s. With 1 the first 19 steps do, up
    // to 0.95 s, and the remaining 24 s have none.
    for (const double lastFix : {0, 1}) {
        Replay replay;
        for (int step = 1; step <= 500; ++step) {
            const double time = step * 0.05;
            replay.play({time,
                         accAtRest,
                         rates,
                         magIn({}),
                         time < lastFix ? makeFix(time, 11, 49, 500, 25, 0) : GPS_Data(),
                         {}});
        }
        // Were the turn taken for rest, its rate would be learnt as the bias of the gyroscope and
        // the turn would vanish from the attitude.
        EXPECT_THAT(replay.exchange.calibration.copy().bias.gyro, IsNear({})) << lastFix;
    }
}

TEST(ModelFlights, TheRecordsTellOfClimbAndTurn) {
    const std::vector<FlightSample> flight = computeModelFlight(5, 0.02, 135);
    Replay replay;
    replay.fly(cut(flight, 70, 85));
    FusionResults results = replay.exchange.results.copy();
    EXPECT_NEAR(results.records.verticalSpeed.verticalSpeed, 3.8, 0.4);
    EXPECT_NEAR(results.records.groundSpeed.groundSpeed, 74.5, 0.5);
    // Relies on the order of the enumerators: it covers the types from GPS up to TURN_RATE.
    for (int type = ISensorData::GPS; type <= ISensorData::TURN_RATE; ++type)
        EXPECT_EQ(results.warnings[type], ISensor::GOOD) << type;

    // A second Replay, so that nothing learnt in the climb can reach the values of the turn.
    Replay inTurn;
    inTurn.fly(cut(flight, 120, 135));
    results = inTurn.exchange.results.copy();
    EXPECT_NEAR(results.records.turnRate.turnRate, 5.6, 0.4);  // around the aircraft's own axis
    // A level turn at 30° of bank loads the aircraft with 1 / cos 30° = 1.155 g, about 11.3 m/s².
    EXPECT_NEAR(results.records.acceleration.Y, -oneG / std::cos(30 / degreesPerRadian), 0.2);

    Replay gnssOnly({.attitudeEnabled = false});
    gnssOnly.fly(cut(computeModelFlight(1, 0.02, 135), 130, 135));
    results = gnssOnly.exchange.results.copy();
    EXPECT_EQ(results.warnings[ISensorData::ATTITUDE], ISensor::WRONG);
    // Without attitude the rate is the one of the track, around the vertical. The aircraft's own
    // axis leans by 30° and sees cos 30° of it: 6.5 × 0.866 = 5.6, the value expected above.
    EXPECT_NEAR(results.records.turnRate.turnRate, 6.5, 0.4);
    // The orientation is then a level one along the ground track, not a leftover bank.
    EXPECT_THAT(results.records.attitude.orientation, IsAttitude(results.records.gps.groundTrack, 0, 0));
}

TEST(ModelFlights, WhatIsNoNumberStaysInNoFilter) {
    std::vector<FlightSample> flight = cut(computeModelFlight(5, 0.02, 135), 120, 135);
    // Each of these samples carries another kind of trouble, spaced out so that the effects can be
    // told apart: missing numbers, an infinite rate, a speed that is finite but overflows when
    // squared, a time step of zero, and vectors of zero length, which have no direction.
    flight[100].acc.X = NAN;
    flight[110].gyro.Y = INFINITY;
    flight[120].mag.Z = NAN;
    flight[130].newFix = makeFix(flight[130].time, NAN, 49, 500, 50, 0);
    flight[140].newFix = makeFix(flight[140].time, 11, 49, 500, 1e300, NAN);
    flight[150].time = flight[149].time;
    flight[160].acc = flight[160].mag = {};

    // Zero for all numbers puts the divisions by a setting to the test, as the default settings
    // would not.
    const FusionSettings allZero{0, 0, 0, 0, 0, 0, 0, 0, false, 0, 0, Automatic, UNIT_MATRIX, 0, 0, 0, 0};
    for (const FusionSettings& settings : {FusionSettings(), allZero}) {
        Replay replay(settings);
        joinInFlight(replay, flight.front());
        const std::vector<AttitudeError> errors = replay.fly(flight);
        // A comparison with NaN is false, so this bound catches NaN as well as infinity. The next
        // one demands that the last two seconds are right again.
        EXPECT_LT(findWorst(flight, errors, {"all", 0, 135}).roll, INFINITY);
        EXPECT_LT(findWorst(flight, errors, {"end", 133, 135}).roll, 2.5);

        const IMUData records = replay.exchange.results.copy().records;
        EXPECT_NEAR(records.acceleration.Y, -11.3, 1);
        EXPECT_TRUE(isFinite(Vector3d(records.turnRate.turnRate, records.verticalSpeed.verticalSpeed,
                                      records.position.longitude)));
        EXPECT_TRUE(isFinite(records.raw.deltaMatrix));
        // The estimators are asked directly, because a bad number kept inside one of them need not
        // show in the published records.
        for (const auto& estimator : replay.estimators) {
            Matrix3x3 attitude;
            estimator->calculateRotationMatrix(attitude);
            EXPECT_TRUE(isFinite(attitude));
        }
    }
}

TEST(FusionLoop, AnEstimatorWithoutAnAnswerLeavesTheHorizonAlone) {
    Replay replay({.estimationMode = GyroAndEstimator, .estimatorType = GPS_AND_ACC_LOW_DEVIATION});
    // Without a fix the chosen estimator has nothing to work with. The readings below fit a steady
    // 30° of bank, which therefore has to survive 3 s unchanged instead of being pulled level.
    const Matrix3x3 banked = makeAttitude(90, 0, 30);
    replay.source.setInterpolatedMatrix(banked);
    for (double time = 0; time < 3; time += 0.05)
        replay.play({time, accIn(banked), {}, magIn(banked), {}, {}});
    EXPECT_THAT(replay.exchange.results.lock()->records.attitude.orientation, IsAttitude(90, 0, 30));
}

TEST(FusionLoop, TellsOfAReceiverThatComesAndGoesAndKeepsItsLastPosition) {
    struct Receiver : IRawSource {
        std::string getName() const override { return "GPS-1"; }
        void receiveAndLockData(std::uint32_t) override {}
        void unLock() override {}
        bool getConnectivity() const override { return isConnected; }
        // Hands out the same fix, stamped 100 s, on each call and reports success even when
        // disconnected, so getConnectivity() is what makes the difference between the two passes.
        bool getGPS(GPS_Data& fix) override {
            fix = makeFix(100, 11, 49, 500, 50, 0);
            return true;
        }
        bool isConnected = true;
    };
    auto owned = std::make_unique<Receiver>();
    // Taken before the pointer is moved into the Replay, which owns the receiver from then on. The
    // reference is good for as long as the Replay lives.
    Receiver& receiver = *owned;
    Replay replay({}, std::move(owned));
    // The sample itself holds no fix, so whatever position appears in the results has come from
    // the receiver.
    const auto pass = [&](double time) {
        replay.play({time, accAtRest, {}, magIn({}), {}, {}});
        return replay.exchange.message.copy();
    };

    FusionMessage message = pass(1);
    EXPECT_EQ(std::tie(message.text, message.isUrgent, message.durationMs),
              std::tuple("Connection established: GPS-1", false, 30000));
    receiver.isConnected = false;
    message = pass(2);
    EXPECT_EQ(std::tie(message.text, message.isUrgent, message.durationMs),
              std::tuple("Connection lost: GPS-1\nWarning: Bad gps / Low pose accuracy.", true, 2000));

    // Position, altitude and speed of the last fix outlive the connection, but the position is
    // marked as doubtful. The speed is recorded in knots: 50 m/s are about 97.2.
    const FusionResults results = replay.exchange.results.copy();
    EXPECT_NEAR(results.records.position.latitude, 49, 1e-9);
    EXPECT_EQ(results.records.altitude.altitude, 500);
    EXPECT_NEAR(results.records.groundSpeed.groundSpeed, 50 / metresPerSecondPerKnot, 1e-6);
    EXPECT_EQ(results.warnings[ISensorData::POSITION], ISensor::MAYBE_WRONG);
    EXPECT_FALSE(replay.exchange.status.copy()->areAllConnected);
}

}  // namespace
