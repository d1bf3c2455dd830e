/*
 * Checks the arithmetic of the two glide calculators without a window: the table of GlideComputer
 * and the short texts of GlideInfo. Inputs and time are passed into each update, so a test can
 * place samples exactly and leave gaps as long as it likes. Texts are read after an update.
 * GlideComputer takes its time in milliseconds and GlideInfo in seconds.
 */
#include <gtest/gtest.h>

#include "aircraft/Aircraft.h"
#include "foundation/text/UnitConverter.h"
#include "panels/info/glide/GlideComputer.h"
#include "panels/info/glide/GlideInfo.h"

TEST(GlideComputer, TellsWhetherTheGliderArrives) {
    Aircraft glider;
    glider.inverseGlideRatio = 50;
    glider.Vbg = 55;
    // In the first case 77.76 kt is 40 m/s, so 1 m/s of sink gives 1 : 40. Over 18520 m that costs
    // 463 m, and 2000 - 463 - 305 leaves 1232. Half the ratio costs 926 m and leaves 769. The
    // other cases climb, are too slow, hardly sink or have no distance.
    struct Case {
        double climb, knots;
        std::optional<double> distanceNm;
        std::wstring ratio, arrival, arrivalAtHalf, atBest;
    };
    // 2000 m high, 10 NM from a field at 1000 ft
    for (const Case& c : std::vector<Case>{{-1, 77.76, 10, L"1 : 40", L"1232", L"769", L"1324"},
                                           {1, 77.76, 10, L"-1 : 40", L"n/A", L"n/A", L"1324"},
                                           {-1, 4.9, 10, L"n/A", L"n/A", L"n/A", L"1324"},
                                           {-0.01, 77.76, 10, L"n/A", L"n/A", L"n/A", L"1324"},
                                           {-1, 77.76, {}, L"1 : 40", L"n/A", L"n/A", L"n/A"}}) {
        GlideComputer computer(GlideComputer::Metric, 60000);
        computer.update({2000, c.knots, c.climb, &glider, L"EDXY", c.distanceNm, 1000}, 0);
        EXPECT_EQ(computer.getText(1, 0), L"current GR: " + c.ratio);
        EXPECT_EQ(computer.getText(2, 2), L"BestGlideSpeed: 102");
        EXPECT_EQ(computer.getText(5, 1), c.arrival);
        EXPECT_EQ(computer.getText(7, 1), c.arrivalAtHalf);
        // The aircraft's own ratio of 50 costs 370 m whatever the present speed and climb are, so
        // this arrival needs just the distance.
        EXPECT_EQ(computer.getText(5, 3), c.atBest);
    }
}

TEST(GlideComputer, AveragesOneSampleASecondOverItsSpan) {
    // The sample at 999 ms comes too soon and is skipped. At 1000 ms the average is (1 + 3) / 2.
    // At 5500 ms the first sample has left the five seconds, so it is (3 + 5) / 2.
    GlideComputer computer(GlideComputer::Metric, 5000);
    for (const auto& [nowMs, climb, average] :
         {std::tuple{0u, 1., L"1.0"}, {999u, 9., L"1.0"}, {1000u, 3., L"2.0"}, {5500u, 5., L"4.0"}}) {
        computer.update({.verticalSpeed = climb}, nowMs);
        EXPECT_EQ(computer.getText(0, 2), std::wstring(L"Av. VSpeed: ") + average);
    }
}

TEST(GlideComputer, BeginsItsAveragesAnewAfterALongGapOnly) {
    for (const auto& [missingMs, average] :
         {std::pair{std::vector<std::uint32_t>{}, L"2.0"},  // another page was shown
          {{100, 9900}, L"2.0"},
          {{100, 10100}, L"1.0"}}) {
        // Time without updates does not count as a gap, so the old sample stays and gives (3 + 1)
        // / 2. Empty updates up to 9900 ms keep it too, but up to 10100 ms they drop it and leave
        // 1.0.
        GlideComputer computer(GlideComputer::Metric, 60000);
        computer.update({.verticalSpeed = 3}, 0);
        for (const std::uint32_t nowMs : missingMs) {
            computer.update({}, nowMs);
            EXPECT_EQ(computer.getText(0, 2), L"Av. VSpeed: n/A");
        }
        computer.update({.verticalSpeed = 1}, 20000);
        EXPECT_EQ(computer.getText(0, 2), std::wstring(L"Av. VSpeed: ") + average);
    }
}

TEST(GlideInfo, BeginsItsAveragesAnewAfterALongGapOnly) {
    const units::UnitConverter feet(true);
    for (const auto& [missingSecs, climb, ratio] :
         {std::tuple{std::vector<double>{}, L"-213", L"+1:22"},  // another page was shown
          {{1, 10.9}, L"-213", L"+1:22"},
          {{1, 11.1}, L"-118", L"+1:40"}}) {
        GlideInfo info;
        info.update({.groundSpeed = 24, .verticalSpeed = -1.2}, feet, 0);
        EXPECT_EQ(info.getTexts().verticalSpeed, L"-236");
        for (const double now : missingSecs) {
            info.update({}, feet, now);
            EXPECT_EQ(info.getTexts().verticalSpeed, L"n/A");
            EXPECT_EQ(info.getTexts().measuredRatio, L"-");
        }
        // With the history kept, the sink moves a fifth of the way from 1.2 to 0.6, to 1.08 m/s or
        // 213 ft/min, and 24 / 1.08 gives 1:22. Begun anew it is 0.6 m/s, hence 118 ft/min and
        // 1:40.
        info.update({.groundSpeed = 24, .verticalSpeed = -0.6}, feet, 12);
        EXPECT_EQ(info.getTexts().verticalSpeed, climb);
        EXPECT_EQ(info.getTexts().measuredRatio, ratio);
    }
}

TEST(GlideInfo, TellsTheAltitudeOfArrivalAtBothRatios) {
    const units::UnitConverter feet(true);
    // The arrival is an altitude and not a height above ground: 1000 m - 20000 / 40 = 500 m reads
    // +1640 ft. The elevation just sets the flag, so 499 m does not raise it and 501 m does.
    // Without an elevation even -328 ft is not flagged.
    struct Case {
        GlideInfo::Inputs inputs;
        std::wstring atSetRatio, measuredRatio, atMeasuredRatio;
        bool isSetBelowGround = false, isMeasuredBelowGround = false;
    };
    for (const Case& c :
         std::vector<Case>{{{1000, 20000, {}, 20, -1, 40}, L"+1640", L"+1:20", L"+0"},
                           {{1000, 20000, 499, 20, -1, 40}, L"+1640", L"+1:20", L"+0", false, true},
                           {{1000, 20000, 501, 20, 0, 40}, L"+1640", L"-", L"n/A", true, false},
                           {{400, 20000, {}, 20, 1, 40}, L"-328", L"-1:20", L"n/A"},
                           {{1000, 20000, 501, 20, 0, -1}, L"n/A", L"-", L"n/A"},
                           {{1000, 0, 501, 20, -1, 40}, L"n/A", L"+1:20", L"n/A"}}) {
        GlideInfo info;
        for (int second = 0; second <= 40; ++second) info.update(c.inputs, feet, second);
        EXPECT_EQ(info.getTexts().arrivalAtSetRatio.text, c.atSetRatio);
        EXPECT_EQ(info.getTexts().arrivalAtSetRatio.isBelowGround, c.isSetBelowGround);
        EXPECT_EQ(info.getTexts().measuredRatio, c.measuredRatio);
        EXPECT_EQ(info.getTexts().arrivalAtMeasuredRatio.text, c.atMeasuredRatio);
        EXPECT_EQ(info.getTexts().arrivalAtMeasuredRatio.isBelowGround, c.isMeasuredBelowGround);
    }
}
