/*
 * Checks when a rating prompt is due, with the time passed in as seconds instead of read from a
 * clock. Each RatingSchedule built on the file counts as one launch, so the tests repeat launches
 * by building it anew.
 */
#include "net/web/RatingSchedule.h"

#include <gtest/gtest.h>

#include "support/TemporaryFolder.h"

constexpr std::int64_t day = 86400;

class Schedule : public testing::Test {
protected:
    RatingSchedule launch(std::int64_t now, int times = 1) {
        while (--times > 0) RatingSchedule(path, 20, 3, 5, now);
        // With times = 3 the loop makes two that are dropped, and this is the third.
        return {path, 20, 3, 5, now};
    }

    const TemporaryFolder folder;
    const std::string path = folder.path("rateMe.ini");
};

TEST_F(Schedule, IsDueAfterTwentyDaysAndThreeLaunches) {
    EXPECT_FALSE(launch(0, 2).isDue(30 * day));
    const RatingSchedule third = launch(10 * day);
    EXPECT_FALSE(third.isDue(20 * day - 1));
    EXPECT_TRUE(third.isDue(20 * day));
}

TEST_F(Schedule, AsksFiveTimesAtMost) {
    std::int64_t now = 0;
    for (int i = 0; i < 5; ++i) {
        launch(now, 2);
        RatingSchedule schedule = launch(now += 20 * day);
        EXPECT_TRUE(schedule.isDue(now)) << i;
        schedule.postpone(now);
        EXPECT_FALSE(schedule.isDue(now + 20 * day)) << "The launches count anew, too.";
    }
    launch(now, 2);
    // Three launches and 100 days would do, but the five prompts are used up.
    EXPECT_FALSE(launch(now + 100 * day).isDue(now + 100 * day));
}

TEST_F(Schedule, NeverAsksAgainAfterItsEnd) {
    launch(0, 3).end();
    EXPECT_FALSE(launch(100 * day, 3).isDue(100 * day));
}

TEST_F(Schedule, SurvivesABrokenFile) {
    for (const char* sign : {"", "-"}) {
        // Too large for 64 bits with either sign. Unusable values must count as a fresh start: it
        // is due 20 days after day 1, at the third launch.
        writeBytes(path, std::string("countedSince = ") + sign +
                             "99999999999999999999\nlaunches = x\nprompts = -7\n");
        launch(day, 2);
        EXPECT_TRUE(launch(21 * day).isDue(21 * day));
    }
}
