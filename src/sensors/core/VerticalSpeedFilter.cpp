#include "sensors/core/VerticalSpeedFilter.h"

#include <cmath>

#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

/// As when a recording is taken back to another moment: what was smoothed there doesn't count here.
static bool isBefore(std::uint32_t timeStamp, std::uint32_t last) {
    return static_cast<std::int32_t>(timeStamp - last) < 0;
}

bool VerticalSpeedFilter::isDerivedFrom(const Pressure_Data* pressure) const {
    return derive_ && pressure && pressure->timeStamp != 0;
}

void VerticalSpeedFilter::update(const Pressure_Data* pressure, const VerticalSpeed_Data* measured,
                                 double now) {
    if (isDerivedFrom(pressure)) {
        addPressure(*pressure, now);
    } else if (measured && measured->timeStamp != lastMeasured_) {
        if (isBefore(measured->timeStamp, lastMeasured_)) lastStep_.reset();
        lastMeasured_ = measured->timeStamp;
        add(measured->verticalSpeed, now);
    }
}

void VerticalSpeedFilter::addPressure(const Pressure_Data& pressure, double now) {
    if (lastAltitude_ && pressure.timeStamp == lastAltitude_->timeStamp) return;
    const auto previous = lastAltitude_;
    lastAltitude_ = {calcAltitudeFromPressure(pressure.pressure, standardPressure), pressure.timeStamp};
    if (!previous) return;
    if (isBefore(pressure.timeStamp, previous->timeStamp)) return lastStep_.reset();
    const double seconds = TimeDiff(lastAltitude_->timeStamp, previous->timeStamp) / 1000.0;
    add((lastAltitude_->metres - previous->metres) / seconds, now);
}

void VerticalSpeedFilter::add(double verticalSpeed, double now) {
    if (!std::isfinite(verticalSpeed)) return;
    if (!lastStep_) {
        smoothed_ = verticalSpeed;
        lastStep_ = now;
        return;
    }
    const double step = now - *lastStep_;
    if (step <= 0.0001) return;
    const double halfLife = derive_ ? 2.5 : 2;  // seconds
    const double kept = std::exp2(-step / halfLife);
    smoothed_ = kept * smoothed_ + (1 - kept) * verticalSpeed;
    lastStep_ = now;
}
