/*
 * Checks that a reading in a second thread, joined before the comparison, is not behind an earlier
 * one here.
 */
#include <gtest/gtest.h>

#include <thread>

#include "foundation/clock.h"

TEST(ClockThreads, ReadsFromAnyThread) {
    std::uint64_t seen = 0;
    const std::uint64_t before = getMilliSecs();
    std::jthread([&] { seen = getMilliSecs(); }).join();
    EXPECT_GE(seen, before);
}
