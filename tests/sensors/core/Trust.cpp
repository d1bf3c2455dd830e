/*
 * Checks how far data may be relied on, judged by its age, the warning of its source and its kind.
 * The tests change the records or warnings of the flight's sensor, let time pass and ask
 * getTrust() again, so the steps within a test build on each other. The last test asks about a
 * sensor of its own instead.
 */
#include "sensors/core/Trust.h"

#include <gtest/gtest.h>

#include "panels/instruments/Flight.h"
#include "sensors/core/NullSensor.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Traffic_Data.h"

namespace {

class TrustTest : public testing::Test {
protected:
    Trust getAltitudeTrust() const { return getTrust(flight.sensors, ISensorData::ALTITUDE); }

    // Has to stand before the flight, which is built from it: members are initialised in this
    // order.
    const units::UnitConverter unitConverter{true};
    Flight flight{unitConverter};
};

TEST_F(TrustTest, EndsWhenTheSourceFallsSilent) {
    EXPECT_EQ(getAltitudeTrust(), Trust::None);
    flight.sensor->add(Altitude_Data());
    flight.pass(1);
    EXPECT_EQ(getAltitudeTrust(), Trust::None) << "nothing was measured yet";

    flight.measure(Altitude_Data(1000, 0));
    flight.measure(Attitude_Data());
    EXPECT_EQ(getAltitudeTrust(), Trust::Good);
    // After 2 the altitude still counts and after 4 it doesn't, so its limit lies in between;
    // attitude is already over at 2.
    flight.pass(2);
    EXPECT_EQ(getAltitudeTrust(), Trust::Good);
    EXPECT_EQ(getTrust(flight.sensors, ISensorData::ATTITUDE), Trust::Old) << "it changes faster";
    flight.pass(2);
    EXPECT_EQ(getAltitudeTrust(), Trust::Old);
    flight.measure(Altitude_Data(1000, 0));
    EXPECT_EQ(getAltitudeTrust(), Trust::Good);

    flight.sensors.unload();
    EXPECT_EQ(getAltitudeTrust(), Trust::None);
}

TEST_F(TrustTest, IsWhatTheSourceThinksOfItsData) {
    flight.measure(Altitude_Data(1000, 0));
    flight.sensor->warnings[ISensorData::ALTITUDE] = ISensor::MAYBE_WRONG;
    EXPECT_EQ(getAltitudeTrust(), Trust::Doubtful);
    flight.sensor->warnings[ISensorData::ALTITUDE] = ISensor::WRONG;
    EXPECT_EQ(getAltitudeTrust(), Trust::None);
}

TEST_F(TrustTest, OfOtherAircraftOutlivesTheReceiverByAFewSeconds) {
    const auto getTrafficTrust = [this] { return getTrust(flight.sensors, ISensorData::TRAFFIC); };
    flight.sensor->add(Traffic_Data());
    flight.pass(1);
    EXPECT_EQ(getTrafficTrust(), Trust::Good);
    // For an altitude this warning ends the trust at once. Traffic fades instead: doubtful 8
    // later, old 10 later.
    flight.sensor->warnings[ISensorData::TRAFFIC] = ISensor::WRONG;
    flight.pass(8);
    EXPECT_EQ(getTrafficTrust(), Trust::Doubtful);
    flight.pass(2);
    EXPECT_EQ(getTrafficTrust(), Trust::Old) << "what comes is wrong";
}

TEST_F(TrustTest, KnowsPressuresWithoutATime) {
    // This one is added without measure(), so the 100 that pass don't make it old, unlike the same
    // record further down.
    flight.sensor->add(Pressure_Data(900, false, 0));
    flight.pass(100);
    EXPECT_EQ(getTrust(flight.sensors, ISensorData::OUTSIDE_PRESSURE), Trust::Good);
    flight.measure(Pressure_Data(900, false, 0));
    flight.pass(100);
    EXPECT_EQ(getTrust(flight.sensors, ISensorData::OUTSIDE_PRESSURE), Trust::Old);
}

TEST_F(TrustTest, IsLowForASimulatedPlace) {
    NullSensor simulation(flight.sensors);
    EXPECT_EQ(getTrust(flight.sensors, &simulation, ISensorData::ALTITUDE), Trust::None);
    // The position decides about the altitude too: a longitude of 11 is enough to lift it from
    // None.
    dynamic_cast<Position_Data*>(simulation.getData(ISensorData::POSITION))->longitude = 11;
    EXPECT_EQ(getTrust(flight.sensors, &simulation, ISensorData::ALTITUDE), Trust::Doubtful);
}

}  // namespace
