/*
 * Checks which traffic counts as news. add() takes the threats of one moment with its time in
 * seconds and returns whether one of them is new, has come into a nearer circle or has reached the
 * own height; findNews() then names one of them. Each test feeds a single KnownThreats a timeline,
 * so a row depends on the rows before it. The times lie close to both sides of the limits, such as
 * 29 and 31 seconds of absence.
 */
#include "sensors/core/KnownThreats.h"

#include <gtest/gtest.h>

#include <cmath>

#include "foundation/geo/units.h"

// Takes nautical miles and feet and hands over metres. Without a second argument the climb is 0,
// which is the own height, while {} means that the height is unknown.
static Threat at(double nauticalMiles, std::optional<double> climbFt = 0) {
    if (climbFt) *climbFt *= metresPerFoot;
    return {nauticalMiles * metresPerNauticalMile, climbFt};
}

TEST(KnownThreats, AreNewsOnceAndWhenTheyGetNearer) {
    const Threat red = at(0.4), yellow = at(0.9), grey = at(1.9);
    struct Case {
        const char* what;
        double secs;
        Threats threats;
        bool isNews;
    };
    KnownThreats known;
    // Target 1 is red at 101 and again at 130, which is no news after 29 seconds. It is last red
    // at 150 and grey at 181, 31 seconds later, so red at 182 is news again.
    for (const Case& it : {Case{"the first", 0, {{1, yellow}}, true},
                           {"still there", 100, {{1, yellow}}, false},
                           {"nearer", 101, {{1, red}}, true},
                           {"in the same circle", 120, {{1, yellow}}, false},
                           {"back", 130, {{1, red}}, false},
                           {"another one", 131, {{1, red}, {2, grey}}, true},
                           {"the first has left", 140, {{2, grey}}, false},
                           {"and is back", 150, {{1, red}, {2, grey}}, false},
                           {"farther for long", 181, {{1, grey}, {2, grey}}, false},
                           {"nearer anew", 182, {{1, red}, {2, grey}}, true},
                           {"gone for long", 213, {{2, grey}}, false},
                           {"anew", 214, {{1, grey}, {2, grey}}, true}})
        EXPECT_EQ(known.add(it.threats, it.secs), it.isNews) << it.what;
}

TEST(KnownThreats, AreNewsWhenTheyReachTheOwnHeight) {
    struct Case {
        const char* what;
        double secs;
        std::optional<double> climbFt;
        bool isNews;
    };
    KnownThreats known;
    // The distance stays the same, so after the first row only the height can make news. 510 ft is
    // still outside and 490 ft inside, but whoever is inside has not left at 790 ft, so -490 ft is
    // no news at 200.
    for (const Case& it : {Case{"the first", 0, 1500, true},
                           {"lower", 10, 510, false},
                           {"tells no height for a while", 20, {}, false},
                           {"at the own height", 30, 490, true},
                           {"about there", 100, 790, false},
                           {"at the own height again", 200, -490, false},
                           {"below", 210, -900, false},
                           {"in the same circle", 220, -400, false},
                           {"below for long", 260, -900, false},
                           {"anew", 261, -400, true},
                           {"far below", 300, -2000, false},
                           {"has told no height for long", 331, {}, true},
                           {"tells it again", 332, 100, false}})
        EXPECT_EQ(known.add({{1, at(0.3, it.climbFt)}}, it.secs), it.isNews) << it.what;
}

TEST(KnownThreats, StayKnownThroughAFlightInCompany) {
    KnownThreats known;
    int news = 0;
    // The first second brings the only news, as all five are there from then on. Target 2 swings
    // between 50 and 750 ft, and targets 3 and 4 tell no height in two of seven seconds.
    for (int secs = 0; secs < 1200; ++secs) {
        const double wave = std::sin(secs / 20.0);
        const auto atTimes = [secs](double climbFt) {
            return secs % 7 < 2 ? std::nullopt : std::optional(climbFt);
        };
        news += known.add({{1, at(0.03, -10)},              // towed
                           {2, at(0.1, 400 + 350 * wave)},  // in the same thermal
                           {3, at(0.3, atTimes(100 + 600 * wave))},
                           {4, at(0.2, atTimes(1500))},
                           {5, at(0.4, {})}},
                          secs);
    }
    EXPECT_EQ(news, 1);
}

TEST(KnownThreats, TellForTenSecondsWhoWasNewsUnlessItIsTheClosest) {
    constexpr int glider = 1, one = 2, other = 3;
    struct Case {
        const char* what;
        double secs;
        Threats threats;
        std::optional<std::uint32_t> news;
    };
    KnownThreats known;
    // At 7 the nearer of two news is told. At 15.1 the news of 5 is 10.1 seconds old, so the one
    // of 7 takes over. At 19 that target is the closest of all and nothing is told, but at 20 its
    // news of 18 still counts.
    for (const Case& it :
         {Case{"the closest is news", 0, {{glider, at(0.03)}, {one, at(1.9)}}, {}},
          {"one comes nearer", 5, {{glider, at(0.03)}, {one, at(0.9)}}, one},
          {"another one farther away", 7, {{glider, at(0.03)}, {one, at(0.8)}, {other, at(1.9)}}, one},
          {"the first news is old", 15.1, {{glider, at(0.03)}, {one, at(0.6)}, {other, at(1.8)}}, other},
          {"both are old", 17.1, {{glider, at(0.03)}, {one, at(0.6)}, {other, at(1.8)}}, {}},
          {"both come nearer", 18, {{glider, at(0.03)}, {one, at(0.4)}, {other, at(0.3)}}, other},
          {"the closest", 19, {{glider, at(0.03)}, {one, at(0.4)}, {other, at(0.02)}}, {}},
          {"was the closest", 20, {{glider, at(0.03)}, {one, at(0.4)}, {other, at(0.1)}}, other},
          {"gone", 21, {{glider, at(0.03)}, {one, at(0.4)}}, {}}}) {
        known.add(it.threats, it.secs);
        EXPECT_EQ(known.findNews(it.threats, it.secs), it.news) << it.what;
    }
}
