/*
 * Reads durations written as text and calculates with them in whole seconds. Each calculation
 * starts at parseTime, and a result made of seconds is written by createTimeString or as decimal
 * hours.
 */
#include "aircraft/durations.h"

#include <algorithm>
#include <cstdio>

#include "foundation/text/strings.h"

std::string createTimeString(std::int64_t seconds) {
    char text[64];
    std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", seconds / 3600LL, seconds / 60 % 60LL,
                  seconds % 60LL);
    return text;
}

bool parseTime(std::string_view text, std::int64_t& seconds) {
    const std::string_view readable = text.substr(0, text.find_first_not_of("0123456789:"));
    const bool isReadable = readable.size() == text.size();
    std::int64_t fields[] = {0, 0, 0};  // of any size, so an int each
    int colons = 0;
    std::string digits;
    for (const char ch : readable) {
        if (ch != ':') {
            digits += ch;
            continue;
        }
        // A fourth number lands in the last field too, so "1:2:3:4" stays within the array and
        // fails by its three colons.
        fields[std::min(colons++, 2)] = convertStringTo<int>(digits);
        digits.clear();
    }
    // No colon closes the last number, so it is still in `digits` here.
    if (isReadable) fields[2] = convertStringTo<int>(digits);
    seconds = fields[0] * 3600 + fields[1] * 60 + fields[2];
    return isReadable && (colons == 2 || text.empty());
}

std::int64_t getSecondsBetween(std::string_view begin, std::string_view end) {
    std::int64_t first = 0, last = 0;
    parseTime(begin, first);
    parseTime(end, last);
    // The added day keeps the difference from being negative: from 23:50:00 to 00:10:00 it is 600
    // - 85800 + 86400 = 1200 seconds.
    return (last % secondsPerDay - first % secondsPerDay + secondsPerDay) % secondsPerDay;
}

std::string addTimeFields(const std::string& a, const std::string& b) {
    std::int64_t secondsOfA = 0, secondsOfB = 0;
    const bool isA = parseTime(a, secondsOfA), isB = parseTime(b, secondsOfB);
    if (isA && isB) return createTimeString(secondsOfA + secondsOfB);
    if (isA) return a;
    return isB ? b : createTimeString(0);
}

std::string convertTimeToDecimalHours(std::string_view duration) {
    std::int64_t seconds = 0;
    return parseTime(duration, seconds) ? roundToString(seconds / 3600.0, 1) : "0";
}
