#pragma once

#include <string>

// Numbers for texts that may change in every frame: once the text has had room for them, nothing is
// allocated.

/// With that many digits after the point, and never "-0". Appends nothing when the value is no number.
void appendNumber(std::wstring& text, double value, int digits = 0);

/// With zeros in front, up to two digits.
void appendTwoDigits(std::wstring& text, int number);

/// As in 01:02:05. Hours may have more than two digits.
void appendTime(std::wstring& text, int hours, int minutes, int seconds);
