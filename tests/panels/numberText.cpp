/*
 * Checks that appendNumber rounds halves away from zero, gives a rounded zero no minus, and
 * appends nothing for NaN, infinity or a number as huge as 1e300.
 */
#include "panels/numberText.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(NumberText, HasTheDigitsAskedFor) {
    const struct {
        double value;
        int digits;
        const wchar_t* text;
    } cases[] = {{2.5, 0, L"3"},        {-2.5, 0, L"-3"},       {-0.04, 1, L"0.0"}, {-0.06, 1, L"-0.1"},
                 {29.921, 2, L"29.92"}, {std::nan(""), 1, L""}, {INFINITY, 0, L""}, {1e300, 1, L""}};
    for (const auto& [value, digits, expected] : cases) {
        std::wstring text;
        appendNumber(text, value, digits);
        EXPECT_EQ(text, expected);
    }
}
