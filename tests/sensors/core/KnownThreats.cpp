#include "sensors/core/KnownThreats.h"

#include <gtest/gtest.h>

TEST(KnownThreats, AreNewsOnceAndWhenTheyGetNearer) {
    using enum ISensorHost::MessageLevel;
    struct Case {
        const char* what;
        double secs;
        KnownThreats::Levels levels;
        bool isNews;
    };
    KnownThreats known;
    for (const Case& it : {Case{"the first", 0, {{1, YELLOW}}, true},
                           {"still there", 100, {{1, YELLOW}}, false},
                           {"nearer", 101, {{1, RED}}, true},
                           {"in the same circle", 120, {{1, YELLOW}}, false},
                           {"back", 130, {{1, RED}}, false},
                           {"another one", 131, {{1, RED}, {2, GREY}}, true},
                           {"the first has left", 140, {{2, GREY}}, false},
                           {"and is back", 150, {{1, RED}, {2, GREY}}, false},
                           {"farther for long", 181, {{1, GREY}, {2, GREY}}, false},
                           {"nearer anew", 182, {{1, RED}, {2, GREY}}, true},
                           {"gone for long", 213, {{2, GREY}}, false},
                           {"anew", 214, {{1, GREY}, {2, GREY}}, true}})
        EXPECT_EQ(known.add(it.levels, it.secs), it.isNews) << it.what;
}
