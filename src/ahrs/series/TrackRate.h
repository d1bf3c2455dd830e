#pragma once

#include "foundation/math/SampleList.h"

/// How fast the ground track has turned between the last two fixes.
class TrackRate {
public:
    TrackRate() { tracks_.addDerivative(settings, 0, 0); }

    /// Ignores a track that follows the last one within 25 ms.
    void add(double trackDeg, double time) { tracks_.addSample(trackDeg, time); }

    double getDegreesPerSec() { return tracks_.derivative()->newest().value; }

private:
    static constexpr SampleListSettings settings{.resolution = 0.025, .sigma = 1, .angles = true};

    SampleList<double> tracks_{settings};  // starts empty: the first track is no turn from north
};
