/*
 * Checks the blink curve, the agreement of the two clock readings and the division helper. The
 * clock test brackets one reading in seconds between two in milliseconds, so their order matters.
 */
#include "foundation/clock.h"

#include <gtest/gtest.h>

#include <limits>

#include "foundation/math/divMod.h"

TEST(Clock, BlinksTwiceIn1800Milliseconds) {
    for (std::uint64_t start : {0, 1800, 180000}) {
        EXPECT_NEAR(blink(start), 0, 0.03);
        EXPECT_NEAR(blink(start + 450), 1, 0.03);
        EXPECT_NEAR(blink(start + 900), 0, 0.03);
        EXPECT_NEAR(blink(start + 1350), 1, 0.03);
    }
}

TEST(Clock, CountsSecondsAndMillisecondsAlike) {
    const std::uint64_t before = getMilliSecs();
    const double seconds = getSecs();
    const std::uint64_t after = getMilliSecs();
    EXPECT_LE(before, seconds * 1000 + 1e-3);
    // The count of milliseconds is whole, so the finer reading may be up to one ahead of it.
    EXPECT_LE(seconds * 1000, after + 1);
    delay(20);
    EXPECT_GE(getMilliSecs(), before + 20);
}

TEST(DivMod, DividesByZeroWithoutHarm) {
    std::uint64_t rest = 7;
    EXPECT_EQ(divMod(std::uint64_t{5}, std::uint64_t{0}, &rest), 0u);
    // A division by zero yields 0 and leaves the rest as it was.
    EXPECT_EQ(rest, 7u);
    EXPECT_EQ(divMod(std::uint64_t{10}, std::uint64_t{3}, &rest), 3u);
    EXPECT_EQ(rest, 1u);
}

TEST(DivMod, TruncatesSignedQuotientsTowardsZero) {
    std::int64_t rest = 0;
    EXPECT_EQ(divMod(std::int64_t{-10}, std::int64_t{3}, &rest), -3);
    // The rest comes without the sign of the dividend: -10 is -3 times 3 and 1 left over.
    EXPECT_EQ(rest, 1);
    // The magnitude of this value does not fit into the signed type, so plain negation would
    // overflow.
    const std::int64_t lowest = std::numeric_limits<std::int64_t>::min();
    EXPECT_EQ(divMod(lowest, std::int64_t{1}, &rest), lowest);
    EXPECT_EQ(rest, 0);
}
