/*
 * Checks the pressure, altitude and airspeed formulas against known values and by going there and
 * back, then the pairing of localizer with glide slope frequencies. Frequencies are whole hertz in
 * 64 bits, and 0 means that there is no glide slope.
 */
#include "foundation/geo/aviation.h"

#include <gtest/gtest.h>

#include <set>

#include "foundation/geo/units.h"

TEST(Atmosphere, TurnsPressureIntoAltitudeAndBack) {
    EXPECT_EQ(calcAltitudeFromPressure(1013.25, 1013.25), 0);
    EXPECT_NEAR(calcAltitudeFromPressure(700, standardPressure), 3012, 1);
    for (double altitude : {-300.0, 0.0, 1500.0, 11000.0}) {
        const double pressure = calcPressureFromAltitude(altitude, 990);
        EXPECT_NEAR(calcAltitudeFromPressure(pressure, 990), altitude, 1e-6);
        EXPECT_NEAR(calcSeaLevelPressure(altitude, pressure), 990, 1e-9);
        // At standard pressure both altitudes are the same, so the conversion must change nothing.
        EXPECT_NEAR(convertPressureAltitude2MSL(altitude, standardPressure), altitude, 1e-6);
    }
    // 10 hPa above standard at 27 ft each are 270 ft, or about 82 m.
    EXPECT_NEAR(convertPressureAltitude2MSL(0, 1023.25), 82.9, 0.2);  // some 27 ft for each hPa
}

TEST(Atmosphere, TurnsIndicatedIntoTrueAirspeed) {
    EXPECT_NEAR(calcTrueAirspeedFromIndicated(100, standardPressure, 15), 100, 0.01);
    EXPECT_NEAR(calcTrueAirspeedFromIndicated(100, 696.8, -4.8), 116.4, 0.1);  // 10,000 ft
}

TEST(GlideSlope, IsPairedWithEveryLocalizer) {
    const double expectedMHz[] = {334.7, 334.1, 329.9, 330.5, 329.3, 331.4, 332.0, 332.6, 333.2, 333.8,
                                  334.4, 335.0, 329.6, 330.2, 330.8, 331.7, 332.3, 332.9, 333.5, 331.1};
    std::uint64_t localizer = 108'100'000;
    for (double mHz : expectedMHz) {
        // Adding a half before the cut to whole kHz rounds, since 334.7 * 1000 may land just below
        // 334700.
        const auto expected = static_cast<std::uint64_t>(mHz * 1000 + 0.5) * 1000;
        EXPECT_EQ(getGlideSlopeFrequency(localizer), expected);
        // Anything below a full kHz is ignored, so the channel stays the same.
        EXPECT_EQ(getGlideSlopeFrequency(localizer + 999), expected);
        // The channel 50 kHz higher has its glide slope 150 kHz lower: 108.15 MHz goes with 334.55
        // MHz.
        EXPECT_EQ(getGlideSlopeFrequency(localizer + 50'000), expected - 150'000);
        localizer += 200'000;
    }
}

TEST(GlideSlope, ExistsForNoOtherFrequency) {
    std::set<std::uint64_t> found;
    for (std::uint64_t kHz = 0; kHz < 200'000; ++kHz) found.insert(getGlideSlopeFrequency(kHz * 1000));
    EXPECT_EQ(found.size(), 41u);  // 40 channels, and 0 for all the rest
    // The largest input must not wrap round onto a channel.
    EXPECT_EQ(getGlideSlopeFrequency(~std::uint64_t{0}), 0u);
}
