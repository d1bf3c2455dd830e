#pragma once

#include <cstdint>
#include <deque>

#include "ahrs/series/motion.h"
#include "sensors/records/GPS_Data.h"

/// Smooths position, altitude, ground speed and track over the fixes of the last three sigmas.
class GPSLowPassFilter {
public:
    explicit GPSLowPassFilter(double sigmaSecs)
        : sigmaSecs_(sigmaSecs), windowMs_(static_cast<std::uint32_t>(sigmaSecs * 3 * 1000)) {}

    /// The fix with those values smoothed. A time stamp counts only once.
    const GPS_Data& filter(const GPS_Data& fix);

    /// Takes the newest fix out again and gives the mean of the others. Its time stamp is 0 when none is
    /// left.
    const GPS_Data& popLast();

private:
    struct FilteredGPSData {
        std::uint32_t timeStamp;
        Vector3d position;  // direction from the centre of the earth
        double altitude;
        Vector3d velocityKnots;
    };

    void recalculateLowPass();

    double sigmaSecs_;
    std::uint32_t windowMs_;
    std::deque<FilteredGPSData> samples_;  // oldest first
    GPS_Data data_;
};

/// Sets the time stamp and the time of day to those of `in`, some milliseconds later. The date stays.
void extrapolateTime(GPS_Data& out, const GPS_Data& in, std::uint32_t ms);

/// Whether both have a position and an altitude, or lack the same: what a fix lacks holds a marker.
bool hasSameCoordinates(const GPS_Data& a, const GPS_Data& b);
