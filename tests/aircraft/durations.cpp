/*
 * Checks how times are read from text, added and turned into decimal hours, with the odd inputs
 * that a logbook edited by hand can contain.
 */
#include "aircraft/durations.h"

#include <gtest/gtest.h>

TEST(durations, AreReadAsFarAsPossible) {
    // Seconds are delivered even if the text is no proper time. A bad field counts as zero, a
    // fourth one replaces the seconds, and too many hours stop at the largest int.
    const struct {
        const char* text;
        bool isTime;
        std::int64_t seconds;
    } cases[] = {
        {"", true, 0},
        {"07:05:09", true, 7 * 3600 + 5 * 60 + 9},
        {"25:99:99", true, 25 * 3600 + 99 * 60 + 99},
        {"::7", true, 7},
        {"12:30", false, 12 * 3600 + 30},
        {"1:2:3:4", false, 3600 + 2 * 60 + 4},
        {"12:30:1x", false, 12 * 3600 + 30 * 60},
        {"99999999999:0:0", true, std::int64_t{2147483647} * 3600},
    };
    for (const auto& expected : cases) {
        // Starts at -1 to prove that a value is written in each case.
        std::int64_t seconds = -1;
        EXPECT_EQ(parseTime(expected.text, seconds), expected.isTime) << expected.text;
        EXPECT_EQ(seconds, expected.seconds) << expected.text;
    }
}

TEST(durations, AreAdded) {
    EXPECT_EQ(addTimeFields("23:30:00", "01:45:00"), "25:15:00");
    EXPECT_EQ(addTimeFields("99:59:59", "00:00:01"), "100:00:00");
    EXPECT_EQ(addTimeFields("", "01:00:00"), "01:00:00");
    // An unreadable text leaves the other one as it is, without padding.
    EXPECT_EQ(addTimeFields("1:0:0", "long"), "1:0:0");
    EXPECT_EQ(addTimeFields("long", "1:0:0"), "1:0:0");
    EXPECT_EQ(addTimeFields("long", "short"), "00:00:00");
}

TEST(durations, AreHours) {
    EXPECT_EQ(convertTimeToDecimalHours("01:30:00"), "1.5");
    EXPECT_EQ(convertTimeToDecimalHours("00:20:00"), "0.3");
    EXPECT_EQ(convertTimeToDecimalHours("00:00:00"), "0.0");
    // Unreadable gives "0", whereas a true zero gives "0.0".
    EXPECT_EQ(convertTimeToDecimalHours("1h"), "0");
}
