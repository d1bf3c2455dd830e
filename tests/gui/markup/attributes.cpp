/*
 * Pins down how attribute values in markup turn into numbers, truth values and colours, and when
 * the caller's fallback is used instead.
 */
#include "gui/markup/attributes.h"

#include <gtest/gtest.h>

using irr::video::SColor;

TEST(MarkupAttributes, ReadNumbers) {
    for (const char* text : {"", "auto"}) EXPECT_EQ(getF32Value(text, 7), 7);
    // Reading stops behind the number, but text without any number gives 0 and not the fallback.
    EXPECT_EQ(getF32Value(" 0.25 of it", 7), 0.25f);
    EXPECT_EQ(getF32Value("child", 7), 0);
}

TEST(MarkupAttributes, ReadYesAndNo) {
    for (const bool usual : {true, false}) {
        EXPECT_TRUE(getBooleanValue("yes", usual));
        EXPECT_FALSE(getBooleanValue("no", usual));
        for (const char* text : {"", "true", "Yes", " no"}) EXPECT_EQ(getBooleanValue(text, usual), usual);
    }
}

TEST(MarkupAttributes, ReadColors) {
    const SColor usual(100, 10, 20, 30);
    // Colours are written red, green, blue, alpha, while SColor takes alpha first. Blanks vanish
    // even within a number, values wrap at 256, and components that are left out come from the
    // fallback.
    const struct {
        const char* text;
        SColor color;
    } cases[] = {{"", usual},
                 {"0,128,255", {100, 0, 128, 255}},
                 {" 1 2 , 3,\t4, 5", {5, 12, 3, 4}},
                 {"x", {100, 0, 20, 30}},
                 {"1,", {100, 1, 0, 30}},
                 {"1,2,3,4,5", {5, 1, 2, 3}},
                 {"256,-1", {100, 0, 255, 30}}};
    for (const auto& [text, color] : cases) EXPECT_EQ(getColorValue(text, usual), color) << text;
}
