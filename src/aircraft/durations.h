#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Durations and times of day as the logbook writes them: "HH:MM:SS".

/// At least two digits each; 100 hours are "100:00:00".
std::string createTimeString(std::int64_t seconds);

/// False when the text isn't made of three numbers; `seconds` is then what could be read. An empty text is 0.
bool parseTime(std::string_view text, std::int64_t& seconds);

constexpr std::int64_t secondsPerDay = 24 * 60 * 60;

/// How long after one time of day the next `end` comes: always less than a day.
std::int64_t getSecondsBetween(std::string_view begin, std::string_view end);

/// The sum. When only one of them is a duration, that one; "00:00:00" when none is.
std::string addTimeFields(const std::string& a, const std::string& b);

/// With one decimal. "0" when the text is no duration.
std::string convertTimeToDecimalHours(std::string_view duration);
