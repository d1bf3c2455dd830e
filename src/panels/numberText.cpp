/*
 * Formats numbers in a buffer on the stack and appends them to the caller's text character by
 * character.
 */
#include "panels/numberText.h"

#include <charconv>
#include <cmath>
#include <iterator>

void appendNumber(std::wstring& text, double value, int digits) {
    const double steps = std::pow(10, digits);
    const double rounded = std::round(value * steps) / steps;  // halves away from zero
    char number[32];
    // std::to_chars would round an exact half to even, hence the rounding before: 0.5 becomes 1,
    // not 0. Comparing with 0 also catches -0.0, which -0.04 gives with one digit. A number too
    // long for the buffer sets the error and is left out.
    const auto [end, error] =
        std::to_chars(number, std::end(number), rounded == 0 ? 0 : rounded, std::chars_format::fixed, digits);
    if (!std::isfinite(rounded) || error != std::errc()) return;
    for (const char* digit = number; digit != end; ++digit) text += static_cast<wchar_t>(*digit);
}

void appendTwoDigits(std::wstring& text, int number) {
    // 7 becomes 07, while a negative number gets no zero.
    if (number >= 0 && number < 10) text += L'0';
    appendNumber(text, number);
}

void appendTime(std::wstring& text, int hours, int minutes, int seconds) {
    appendTwoDigits(text, hours);
    text += L':';
    appendTwoDigits(text, minutes);
    text += L':';
    appendTwoDigits(text, seconds);
}
