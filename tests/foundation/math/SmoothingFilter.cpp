/*
 * Checks a filter whose old value fades with elapsed time, however many values arrive meanwhile.
 */
#include "foundation/math/SmoothingFilter.h"

#include <gtest/gtest.h>

TEST(SmoothingFilter, ForgetsByTimeAndNotByTheNumberOfValues) {
    // The first number is a time and the second the share left after it, 0.1 by default: 100 falls
    // to 10 in 2.
    SmoothingFilter<double> often(2), rarely(2), faster(1, 0.2);
    EXPECT_EQ(often.add(100, 5), 100) << "the first value counts at once";
    rarely.add(100, 5);
    faster.add(100, 5);
    for (int i = 1; i <= 200; ++i) often.add(0, 5 + i / 100.0);
    EXPECT_NEAR(often.value(), 10, 1e-9);
    EXPECT_NEAR(rarely.add(0, 7), 10, 1e-9);
    EXPECT_NEAR(faster.add(0, 6), 20, 1e-9);
}

TEST(SmoothingFilter, IgnoresValuesThatComeTooSoonOrLate) {
    SmoothingFilter<double> filter(2);
    filter.add(100, 5);
    // Repeated, nearly equal and earlier times leave the value unchanged.
    for (const double time : {5.0, 5.0005, 4.0}) EXPECT_EQ(filter.add(0, time), 100);
}
