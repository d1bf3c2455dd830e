// Needles cover the ticks of the values that they show.

#include "panels/instruments/GMeter.h"
#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/VerticalSpeedIndicator.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

class Needles : public InstrumentWindow {
protected:
    /// Between the figures and the ticks only the needle is white.
    bool isNeedle(double degrees) { return at(0.72, degrees).getAverage() > 150; }
    void expectNeedleAt(IPanel& instrument, double degrees) {
        draw(instrument, dial);
        EXPECT_TRUE(isNeedle(degrees)) << degrees;
        EXPECT_FALSE(isNeedle(degrees - 4)) << degrees;
        EXPECT_FALSE(isNeedle(degrees + 4)) << degrees;
        EXPECT_GT(at(0.85, degrees).getAverage(), 150U) << "no tick at " << degrees;
    }
};

TEST_F(Needles, CoverTheTicksOfTheLoadFactor) {
    GMeter meter(context);
    for (int g = -5; g <= 5; ++g) {
        flight.measure(Acceleration_Data(0, -9.81 * g, 0));
        expectNeedleAt(meter, 270 + 27 * g);
    }
}

TEST_F(Needles, CoverTheTicksOfTheVerticalSpeed) {
    const struct {
        bool aviationUnits;
        double metresPerSecond;      // from one of the angles to the next
        std::vector<double> angles;  // from level flight on
    } dials[] = {{true, 5.08, {270, 336.6, 378.6, 405}}, {false, 5, {270, 335.8, 377.5, 404}}};
    for (const auto& [aviationUnits, metresPerSecond, angles] : dials) {
        *context.unitConverter = units::UnitConverter(aviationUnits);
        VerticalSpeedIndicator indicator(context);
        for (std::size_t i = 0; i < angles.size(); ++i)
            for (const int sign : {1, -1}) {
                flight.pass(60);  // outlasts the smoothing
                flight.measure(VerticalSpeed_Data(sign * metresPerSecond * double(i), 0));
                expectNeedleAt(indicator, 270 + sign * (angles[i] - 270));
            }
    }
}
