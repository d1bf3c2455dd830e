#pragma once

#include <chrono>
#include <optional>

/// Tells which of two reports of one kind and airport is the newer one. They name neither month nor year.
struct ReportIssue {
    struct Time {
        int day, hour, minute;  // UTC
    };

    std::optional<Time> time;  // as told, be it right or wrong
    int correction = 0;        // counts them: a correction keeps the time of what it corrects

    // `utcMinute` is the minute of the day, if anybody has told it. Without the date, yesterday's report may
    // be taken for one of today.

    /// False in doubt, so that a wrong time keeps no right one away for long.
    bool isOlderThan(const ReportIssue& known, std::optional<int> utcMinute,
                     std::optional<std::chrono::sys_days> utcDate = {}) const;
    /// Of an hourly report: another one has been due for an hour. False in doubt.
    bool isOutdated(std::optional<int> utcMinute, std::optional<std::chrono::sys_days> utcDate = {}) const;
};
