#pragma once

#include <cstdint>
#include <string>

/// When to ask the user for a rating: after enough days and enough launches, and not too often. Remembers
/// that in a file.
class RatingSchedule {
public:
    /// Counts this launch. `now` is getEpochSecs().
    RatingSchedule(std::string path, int days, int launches, int maxPrompts, std::int64_t now);

    bool isDue(std::int64_t now) const;

    /// The user was asked and may be asked again: both counts start anew.
    void postpone(std::int64_t now);
    /// Never asks again.
    void end();

private:
    void save() const;

    const std::string path_;
    const int days_;
    const int launches_;
    const int maxPrompts_;

    std::int64_t countedSince_;
    int launchCount_;
    int promptCount_;
};
