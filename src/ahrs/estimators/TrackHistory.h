#pragma once

#include <optional>

#include "foundation/math/angles.h"

/// The last ground track and how fast it changes.
struct TrackHistory {
    /// The first track has no rate, and another one of the same time keeps it.
    void add(double newTrackDeg, double newTime) {
        if (trackDeg && newTime != time) degreesPerSec = Angle180(newTrackDeg - *trackDeg) / (newTime - time);
        trackDeg = newTrackDeg;
        time = newTime;
    }

    std::optional<double> trackDeg;
    double time = 0;
    double degreesPerSec = 0;
};
