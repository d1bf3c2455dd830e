/*
 * Checks the turn instruments from the numbers outwards: first the bank and ball offset for plain
 * values, then the trust that TurnAndSlip gives to its two sources, then pixels of the drawn dial
 * and the settings form. Flight feeds the records, and the drawing tests look at the dial by
 * radius and angle, where 90 is to the right and 270 to the left.
 */
#include "panels/instruments/TurnRateIndicator.h"

#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/TurnAndSlip.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/TurnRate_Data.h"

using namespace irr;

TEST(TurnCoordinator, ReachesItsMarksInAStandardTurn) {
    // Turn rate and expected bank: 3 banks by 20 degrees, and a rate of 1000 stops at 90.
    const std::pair<double, double> banks[] = {{0, 0}, {3, 20}, {-3, -20}, {1000, 90}};
    for (const auto& [turnRate, bank] : banks)
        EXPECT_NEAR(TurnRateIndicator::getBank(turnRate), bank, 1e-9) << turnRate;
    EXPECT_EQ(TurnRateIndicator::getBallOffset(0), 0);
    EXPECT_NEAR(TurnRateIndicator::getBallOffset(1), 0.2765, 1e-4);
    EXPECT_NEAR(TurnRateIndicator::getBallOffset(-1), -0.2765, 1e-4);
}

TEST(TurnAndSlip, AreWorthWhatTheirSourcesAre) {
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    const auto expect = [&](Trust whole, Trust turnRate, Trust slip) {
        // Read afresh each time, because dropWorse comes first and the two parts are then checked
        // as it leaves them.
        TurnAndSlip data = TurnAndSlip::read(flight.sensors);
        EXPECT_EQ(data.dropWorse(), whole);
        EXPECT_EQ(data.turnRate.trust, turnRate);
        EXPECT_EQ(data.slip.trust, slip);
    };
    expect(Trust::None, Trust::None, Trust::None);
    flight.measure(TurnRate_Data(3, 0));
    expect(Trust::Good, Trust::Good, Trust::None);
    flight.measure(Acceleration_Data(0, 0, 0));
    expect(Trust::Good, Trust::Good, Trust::Good);
    flight.sensor->warnings[ISensorData::ACCELERATION] = ISensor::MAYBE_WRONG;
    // A doubtful slip stays beside a good turn rate and lowers the whole.
    expect(Trust::Doubtful, Trust::Good, Trust::Doubtful);
    flight.pass(10);
    expect(Trust::Old, Trust::Old, Trust::Old);
    flight.measure(TurnRate_Data(3, 0));
    // The acceleration dates from before pass(10). Beside a fresh turn rate it is dropped, so the
    // slip is None and the whole stays Good.
    expect(Trust::Good, Trust::Good, Trust::None);
    flight.measure(TurnRate_Data(std::nan(""), 0));
    // A rate that is not a number counts as none, so the old slip is all there is and is kept.
    expect(Trust::Old, Trust::None, Trust::Old);
}

class TurnRateIndicatorWindow : public InstrumentWindow {
protected:
    std::unique_ptr<IPanel> create(const char* settings) { return createPanel(factory, settings); }
    bool isWhite(double radii, double degrees) { return at(radii, degrees).getAverage() > 200; }
    bool hasText() {
        int white = 0;
        // One bright pixel among the 41 around the centre column is enough. Row 147 is absolute,
        // so it has to follow if the dial is moved.
        for (int x = -20; x <= 20; ++x) white += window.pixel(dial.getCenter().X + x, 147).getAverage() > 150;
        return white > 0;
    }

    TurnRateIndicatorFactory factory{context};
};

TEST_F(TurnRateIndicatorWindow, BanksIntoTheTurnAndRollsTheBall) {
    const auto indicator = create("[P1]\nDrawText? = 1\n");
    flight.measure(TurnRate_Data(3, 0));
    flight.measure(Acceleration_Data(1, 0, 0));
    draw(*indicator, dial);
    // Level wings lie at 90 and 270. A bank of 20 turns them to 110 and 290, and a turn the other
    // way to 70.
    EXPECT_TRUE(isWhite(0.4, 110)) << "the right wing is down";
    EXPECT_TRUE(isWhite(0.4, 290));
    EXPECT_FALSE(isWhite(0.4, 70));
    EXPECT_TRUE(hasText());
    // The ball is darker than its surroundings, 58 pixels below the centre.
    const auto isBall = [&](s32 x) {
        return window.pixel(dial.getCenter().X + x, dial.getCenter().Y + 58).getAverage() < 60;
    };
    EXPECT_TRUE(isBall(83));
    EXPECT_FALSE(isBall(0));
    flight.measure(TurnRate_Data(-3, 0));
    // Made without settings, so this one draws no text.
    draw(*create(""), dial);
    EXPECT_TRUE(isWhite(0.4, 70));
    EXPECT_FALSE(isWhite(0.4, 110));
    EXPECT_FALSE(hasText());
}

TEST_F(TurnRateIndicatorWindow, NeverLooksLevelWithoutARate) {
    const auto indicator = create("[P1]\nDrawText? = 1\n");
    // Gravity alone, with no turn rate: the wings must not show at 90, even though the slip is
    // known.
    flight.measure(Acceleration_Data(0, -9.81, 0));
    draw(*indicator, dial);
    EXPECT_FALSE(isWhite(0.4, 90));
    EXPECT_FALSE(hasText());
    EXPECT_TRUE(isNear(at(0, 0), 0xFFFF1E1E));
}

TEST_F(TurnRateIndicatorWindow, IsSetUpInAForm) {
    IniFile ini;
    // The taps are arranged beforehand, since setup returns only with the answer of its form.
    tapInDialog({L"Ok"});
    EXPECT_TRUE(factory.setup(ini, "P3"));
    EXPECT_EQ(ini.get("P3", "DrawText?"), "1");
    EXPECT_EQ(ini.get("P3", "SensorCount"), "2");
    EXPECT_EQ(ini.get("P3", "Sensor1"), "-1");
    tapInDialog({L"Cancel"});
    EXPECT_FALSE(factory.setup(ini, "P4"));
    // Cancel leaves the section unwritten.
    EXPECT_EQ(ini.get("P4", "SensorCount"), "");
}
