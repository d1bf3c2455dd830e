/*
 * Checks the altimeter in two halves: the angles of its hands, worked out from sensor data without
 * a window, and its response to touches. The hands come with a trust that says whether there was
 * an altitude to show. Touches depend on the area of the last draw, so the instrument has to be
 * drawn before it can be hit.
 */
#include "panels/instruments/Altimeter.h"

#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "panels/instruments/InstrumentWindow.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Pressure_Data.h"

using namespace irr;

TEST(AltimeterHands, TurnOncePerThousandTenThousandAndHundredThousand) {
    constexpr double metresPerFoot = 0.3048;
    // At 12350 ft the hands show 350 of 1000, 2350 of 10000 and 12350 of 100000, which is 126,
    // 84.6 and 44.46 degrees. Below zero they turn backwards: -100 ft stands at 324, the place of
    // 900.
    const struct {
        bool aviationUnits;
        double metres;
        double hundreds, thousands, tenThousands;
    } cases[] = {
        {true, 5000 * metresPerFoot, 0, 180, 18},
        {true, 12350 * metresPerFoot, 126, 84.6, 44.46},
        {true, -100 * metresPerFoot, 324, 356.4, 359.64},
        {false, 1250, 90, 45, 4.5},
    };
    for (const auto& [aviationUnits, metres, hundreds, thousands, tenThousands] : cases) {
        SCOPED_TRACE(metres);
        const units::UnitConverter unitConverter(aviationUnits);
        Flight flight(unitConverter);
        flight.measure(Altitude_Data(metres, 0));
        const Altimeter::Hands hands = Altimeter::getHands(flight.sensors, unitConverter);
        EXPECT_EQ(hands.trust, Trust::Good);
        // The remainder compares along the shorter way round, so 359.99 and 0 degrees count as
        // nearly equal.
        EXPECT_NEAR(std::remainder(hands.hundreds - hundreds, 360), 0, 0.1);
        EXPECT_NEAR(std::remainder(hands.thousands - thousands, 360), 0, 0.1);
        EXPECT_NEAR(std::remainder(hands.tenThousands - tenThousands, 360), 0, 0.1);
    }
}

TEST(AltimeterHands, FollowThePressureOnceThePilotSetsIt) {
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    // The pressure is that of 1000 ft when sea level has 1000 hPa. It gives no altitude until the
    // fallback is forced, and then the thousands hand stands at a tenth of a turn, 36 degrees.
    flight.measure(Pressure_Data(calcPressureFromAltitude(304.8, 1000), false, 0));
    EXPECT_EQ(Altimeter::getHands(flight.sensors, unitConverter).trust, Trust::None);
    flight.sensors.setForceAltimeterFallback(true);
    flight.sensors.setFallbackSeaLevelPressure(1000);
    const Altimeter::Hands hands = Altimeter::getHands(flight.sensors, unitConverter);
    EXPECT_EQ(hands.trust, Trust::Good);
    EXPECT_NEAR(hands.thousands, 36, 0.1);
}

TEST_F(InstrumentWindow, AltimeterIsSetWithATap) {
    int taps = 0;
    AltimeterFactory factory(context, [&] { ++taps; });
    const auto altimeter = factory.Create();
    const auto touch = [&](EMOUSE_INPUT_EVENT kind, int x, int y) {
        altimeter->processEvent(mouse(kind, x, y));
        // The count is reset as it is returned, so each result covers a single touch.
        return std::exchange(taps, 0);
    };
    EXPECT_EQ(touch(EMIE_LMOUSE_LEFT_UP, 0, 0), 0);
    // In this wide area the dial is a centred square from x = 100 to 300. Its corner at 300, 200
    // still counts, and 90, 100 does not.
    draw(*altimeter, {0, 0, 400, 200});
    EXPECT_EQ(touch(EMIE_LMOUSE_PRESSED_DOWN, 200, 100), 0);
    EXPECT_FALSE(altimeter->processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 200, 100))) << "the finger is its";
    EXPECT_TRUE(altimeter->processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 90, 100)));
    EXPECT_EQ(touch(EMIE_LMOUSE_LEFT_UP, 200, 100), 1);
    EXPECT_EQ(touch(EMIE_LMOUSE_LEFT_UP, 300, 200), 1);
    EXPECT_EQ(touch(EMIE_LMOUSE_LEFT_UP, 90, 100), 0);
    // A page change forgets the drawn area, so the spot that worked before no longer does.
    altimeter->OnPageChange();
    EXPECT_EQ(touch(EMIE_LMOUSE_LEFT_UP, 200, 100), 0);
}
