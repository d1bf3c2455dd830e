#pragma once

#include <optional>

#include "foundation/math/angles.h"

/// The last ground track and how fast it changes.
struct TrackHistory {
    /// For the pilot's turn rate, which two fixes close together would make jump.
    static constexpr double turnRateResolutionSecs = 0.025;

    /// The first track has no rate, and another one of the same time keeps it. One that follows the last
    /// within `resolutionSecs` is ignored.
    void add(double newTrackDeg, double newTime, double resolutionSecs = 0) {
        if (trackDeg && newTime != time) {
            if (newTime > time && newTime - time <= resolutionSecs) return;
            degreesPerSec = Angle180(newTrackDeg - *trackDeg) / (newTime - time);
        }
        trackDeg = newTrackDeg;
        time = newTime;
    }

    std::optional<double> trackDeg;
    double time = 0;
    double degreesPerSec = 0;
};
