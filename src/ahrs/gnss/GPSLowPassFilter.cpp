/*
 * Smooths fixes with a Gaussian weight by age, and carries the time of a fix forward. filter()
 * adds a fix to a short window and overwrites position, altitude, speed and track with the
 * weighted means, while the other fields come straight from the fix. popLast() undoes the newest
 * addition, for a fix that is rejected after smoothing.
 */
#include "ahrs/gnss/GPSLowPassFilter.h"

#include "foundation/files/Logger.h"
#include "foundation/geo/geodesy.h"

const GPS_Data& GPSLowPassFilter::filter(const GPS_Data& fix) {
    if (fix.timeStamp == data_.timeStamp) return data_;
    // The window must run forward in time, because the ages in recalculateLowPass() are unsigned
    // differences.
    if (!samples_.empty() && fix.timeStamp < samples_.back().timeStamp) {
        writeLog("GPS Lowpass filter cleared.");
        samples_.clear();
    }
    // Averaging a marker for an unknown value with real coordinates would give a place that no fix
    // reported.
    if (!hasSameCoordinates(fix, data_)) samples_.clear();

    data_ = fix;
    // Direction and velocity are stored as vectors so that they average across the wrap of an
    // angle. Equally fast tracks of 350° and 10° give 0°, not 180°.
    if (samples_.empty() || fix.timeStamp != samples_.back().timeStamp)
        samples_.push_back({fix.timeStamp, calcVectorFromChartPositionf64(fix.longitude, fix.latitude),
                            fix.altitude, trackDirection(fix.groundTrack) * fix.groundSpeed});
    recalculateLowPass();
    return data_;
}

const GPS_Data& GPSLowPassFilter::popLast() {
    if (samples_.empty()) return data_;
    samples_.pop_back();
    // Going back to the older time stamp means that the removed fix is smoothed afresh if it is
    // passed in again. When the window is empty, the values of the removed fix stay and only the 0
    // tells the caller.
    data_.timeStamp = samples_.empty() ? 0 : samples_.back().timeStamp;
    if (!samples_.empty()) recalculateLowPass();
    return data_;
}

void GPSLowPassFilter::recalculateLowPass() {
    // The window must hold at least one sample. The newest has age 0 and is kept, so the loop
    // ends.
    const std::uint32_t newest = samples_.back().timeStamp;
    while (newest - samples_.front().timeStamp > windowMs_) samples_.pop_front();

    FilteredGPSData sum{};
    double weights = 0;
    for (const FilteredGPSData& sample : samples_) {
        const double weight = gauss((newest - sample.timeStamp) / 1000.0, sigmaSecs_);
        sum.position += sample.position * weight;
        sum.altitude += sample.altitude * weight;
        sum.velocityKnots += sample.velocityKnots * weight;
        weights += weight;
    }
    calcChartPositionFromVector(sum.position / weights, data_.longitude, data_.latitude);
    data_.altitude = sum.altitude / weights;
    // This is the length of the mean velocity, not the mean of the speeds. 10 knots north and 10
    // knots east with equal weight give 7.1 knots at 45°.
    data_.groundSpeed = sum.velocityKnots.getLength() / weights;
    data_.groundTrack = Angle0to360(std::atan2(sum.velocityKnots.X, sum.velocityKnots.Z) * degreesPerRadian);
}

void extrapolateTime(GPS_Data& out, const GPS_Data& in, std::uint32_t ms) {
    // A field of -1, which is unknown, stays so as long as nothing is added to it.
    std::int64_t carry = 0;
    // The fields share the carry and must go from the smallest to the largest. At 59 s and 900 ms,
    // 250 ms more give 150 ms, 0 s and one more minute.
    const auto advance = [&](std::int64_t field, std::int64_t step, int limit) {
        const std::int64_t sum = field + step + carry;
        carry = sum >= limit ? sum / limit : 0;
        return static_cast<std::int32_t>(sum - carry * limit);
    };
    out.timeStamp = in.timeStamp + ms;
    out.milliseconds = advance(in.milliseconds, ms % 1000, 1000);
    out.seconds = advance(in.seconds, ms / 1000 % 60, 60);
    out.minutes = advance(in.minutes, ms / 60000 % 60, 60);
    out.hours = advance(in.hours, ms / 3600000, 24);
}

bool hasSameCoordinates(const GPS_Data& a, const GPS_Data& b) {
    return a.positionAvailable == b.positionAvailable && a.altitudeAvailable == b.altitudeAvailable;
}
