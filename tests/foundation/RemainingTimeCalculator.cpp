#include "foundation/RemainingTimeCalculator.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(RemainingTimeCalculator, ExtrapolatesTheFirstProgress) {
    RemainingTimeCalculator calculator(0, 100, 0.5);
    EXPECT_FALSE(calculator.hasRemainingTime());
    calculator.update(0.5, 110);
    EXPECT_TRUE(calculator.hasRemainingTime());
    EXPECT_DOUBLE_EQ(calculator.getRemainingTime(), 10);
}

TEST(RemainingTimeCalculator, SmoothsAChangeOfPace) {
    RemainingTimeCalculator calculator(0, 0, 0.5);
    calculator.update(0.1, 10);  // 0.01 per second, measured at 5 s
    calculator.update(0.5, 20);  // 0.04 per second, measured at 15 s: the first rate keeps a tenth
    EXPECT_NEAR(calculator.getRemainingTime(), 0.5 / (0.9 * 0.04 + 0.1 * 0.01), 1e-9);
}

TEST(RemainingTimeCalculator, KeepsItsEstimateWhileNothingIsToBeLearnt) {
    RemainingTimeCalculator calculator(0, 0, 0.5);
    calculator.update(0.5, 10);
    calculator.update(0.9, 10.5);      // too soon
    calculator.update(0.50005, 1000);  // no progress to speak of
    calculator.update(NAN, 1001);
    EXPECT_DOUBLE_EQ(calculator.getRemainingTime(), 10);

    calculator.update(1, 1010);  // the standstill counts into the new rate
    EXPECT_FALSE(calculator.hasRemainingTime());
}
