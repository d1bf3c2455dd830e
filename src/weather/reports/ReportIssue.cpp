#include "weather/reports/ReportIssue.h"

using std::chrono::sys_days;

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

/// At most half a day from now, unless the report tells an earlier day than that.
int calcMinutesAhead(const ReportIssue::Time& time, int utcMinute, std::optional<sys_days> utcDate) {
    constexpr int halfDay = minutesPerDay / 2;
    const int minutes = minuteOfDay(time) - utcMinute;
    const int nearestDay = minutes >= halfDay ? -1 : minutes < -halfDay ? 1 : 0;  // 0 is today
    const auto isOfDay = [&](int day) {
        const std::chrono::year_month_day date = *utcDate + std::chrono::days(day);
        return date.day() == std::chrono::day(static_cast<unsigned>(time.day));
    };
    // Just after midnight a receiver may have told the new time and not yet the new date.
    const bool isEarlier = utcDate && !isOfDay(nearestDay) && !isOfDay(nearestDay + 1);
    return minutes + (isEarlier ? nearestDay - 1 : nearestDay) * minutesPerDay;
}

}  // namespace

bool ReportIssue::isOlderThan(const ReportIssue& known, std::optional<int> utcMinute,
                              std::optional<sys_days> utcDate) const {
    if (!time || !known.time) return false;
    if (utcMinute && calcMinutesAhead(*known.time, *utcMinute, utcDate) > longestPredating) return false;
    const int minutes = minutesBetween(*time, *known.time);
    return minutes == 0 ? correction < known.correction : minutes > 0 && minutes <= longestRepetition;
}

bool ReportIssue::isOutdated(std::optional<int> utcMinute, std::optional<sys_days> utcDate) const {
    constexpr int longestValidity = 2 * 60;
    if (!time || !utcMinute) return false;
    const int minutes = calcMinutesAhead(*time, *utcMinute, utcDate);
    return minutes > longestPredating || minutes < -longestValidity;
}
