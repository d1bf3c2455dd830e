/*
 * Checks how a measured attitude becomes a horizon, first as numbers and then as pixels. A Flight
 * passes the matrices of getRecord() through the sensor manager, and getAttitude() and
 * getHorizon() make pitch, roll and the place of the picture from them. The window test draws such
 * records and tells sky from ground by colour.
 */
#include "panels/instruments/AttitudeIndicator.h"

#include <cmath>

#include "foundation/math/angles.h"
#include "panels/instruments/InstrumentWindow.h"
#include "sensors/records/Attitude_Data.h"

using namespace irr;

/// Nose up and right wing down are positive, all in degrees.
static Attitude_Data getRecord(double heading, double pitch, double roll) {
    // The matrices count pitch and roll the other way round, hence the two minus signs; without
    // them the horizon would move with the aircraft.
    return Attitude_Data(createYawMatrix(heading / degreesPerRadian) *
                         createPitchMatrix(-pitch / degreesPerRadian) *
                         createRollMatrix(-roll / degreesPerRadian));
}

TEST(Horizon, MovesAgainstTheAircraft) {
    // The picture moves 2.1 pixels per degree: a pitch of 10 puts it at 150 + 21, and 80 at 150 +
    // 168 = 318, outside the instrument. With a roll of 90 the same shift goes sideways.
    const struct {
        double pitch, roll;
        core::vector2df middle;  // of the picture, on an instrument of 300 × 300
    } cases[] = {
        {0, 0, {150, 150}},   {10, 0, {150, 171}}, {-10, 0, {150, 128}},
        {10, 90, {171, 150}}, {80, 0, {150, 318}},
    };
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    EXPECT_EQ(AttitudeIndicator::getAttitude(flight.sensors).trust, Trust::None);
    for (const auto& [pitch, roll, middle] : cases) {
        SCOPED_TRACE(pitch);
        flight.measure(getRecord(123, pitch, roll));
        const auto attitude = AttitudeIndicator::getAttitude(flight.sensors);
        EXPECT_EQ(attitude.trust, Trust::Good);
        EXPECT_NEAR(attitude.pitch, pitch, 0.1);
        const auto horizon = AttitudeIndicator::getHorizon(attitude, {300, 300});
        EXPECT_EQ(horizon.size, core::dimension2di(190, 190));
        EXPECT_LE(horizon.middle.getDistanceFrom(middle), 1);
    }
    Attitude_Data broken;
    broken.orientation.elements.fill(std::nan(""));
    flight.measure(broken);
    EXPECT_EQ(AttitudeIndicator::getAttitude(flight.sensors).trust, Trust::None);
}

TEST_F(InstrumentWindow, ShowsTheHorizonAsSeenFromTheCockpit) {
    AttitudeIndicator indicator(context);
    const auto isSky = [&](double radii, double degrees) {
        const video::SColor colour = at(radii, degrees);
        return colour.getBlue() > colour.getRed();
    };
    flight.measure(getRecord(0, 20, 0));
    draw(indicator, dial);
    // A pitch of 20 lowers the horizon by 42 pixels, a third of the dial's radius of 126, so 0.25
    // radii below the middle is still sky and 0.6 is ground.
    EXPECT_TRUE(isSky(0.25, 180)) << "the nose is up";
    EXPECT_FALSE(isSky(0.6, 185));

    flight.measure(getRecord(0, 0, 30));  // a turn to the right
    draw(indicator, dial);
    // The horizon now crosses the dial at 60 and 240 degrees, so the closest of these places are
    // 15 degrees away from it.
    EXPECT_TRUE(isSky(0.6, 290));
    EXPECT_FALSE(isSky(0.6, 70 + 5));
    EXPECT_TRUE(isSky(0.6, 45));
    EXPECT_FALSE(isSky(0.6, 225));

    for (const double pitch : {60, -60, 85, -85}) {  // the horizon is out of sight
        flight.measure(getRecord(0, pitch, 0));
        draw(indicator, dial);
        for (const double degrees : {0, 20, 90, 160, 200}) EXPECT_EQ(isSky(0.3, degrees), pitch > 0) << pitch;
    }

    flight.sensor->warnings[ISensorData::ATTITUDE] = ISensor::WRONG;
    draw(indicator, dial);
    for (const double degrees : {20, 160, 200, 340})
        EXPECT_TRUE(isNear(at(0.6, degrees), 0xFF000000)) << "a level horizon would look like an attitude";
}
