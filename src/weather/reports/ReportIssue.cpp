#include "weather/reports/ReportIssue.h"

namespace {

constexpr int minutesPerDay = 24 * 60;
constexpr int longestRepetition = 12 * 60;  // of a forecast. What seems to be older has a wrong date
constexpr int longestPredating = 60;        // some bear the full hour that is to come

int minuteOfDay(const ReportIssue::Time& time) { return time.hour * 60 + time.minute; }

/// Right for neighbouring days, whatever the length of the month.
int minutesBetween(const ReportIssue::Time& from, const ReportIssue::Time& to) {
    constexpr int shortestMonth = 28;
    const int days = to.day == 1 && from.day >= shortestMonth   ? 1
                     : from.day == 1 && to.day >= shortestMonth ? -1
                                                                : to.day - from.day;
    return days * minutesPerDay + minuteOfDay(to) - minuteOfDay(from);
}

int calcMinutesAhead(const ReportIssue::Time& time, int utcMinute) {
    return (minuteOfDay(time) - utcMinute + minutesPerDay) % minutesPerDay;
}

bool isAhead(const ReportIssue::Time& time, int utcMinute) {
    const int minutes = calcMinutesAhead(time, utcMinute);
    return minutes > longestPredating && minutes < minutesPerDay / 2;
}

}  // namespace

bool ReportIssue::isOlderThan(const ReportIssue& known, std::optional<int> utcMinute) const {
    if (!time || !known.time || (utcMinute && isAhead(*known.time, *utcMinute))) return false;
    const int minutes = minutesBetween(*time, *known.time);
    return minutes == 0 ? correction < known.correction : minutes > 0 && minutes <= longestRepetition;
}

bool ReportIssue::isOutdated(std::optional<int> utcMinute) const {
    constexpr int longestValidity = 2 * 60;
    if (!time || !utcMinute) return false;
    const int minutes = calcMinutesAhead(*time, *utcMinute);
    return minutes > longestPredating && minutes < minutesPerDay - longestValidity;
}
