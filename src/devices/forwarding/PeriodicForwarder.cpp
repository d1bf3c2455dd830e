#include "devices/forwarding/PeriodicForwarder.h"

#include <utility>

#include "foundation/math/angles.h"

PeriodicForwarder::PeriodicForwarder(const DataSources& sources, int periodMs, SensorClock clock)
    : clock_(std::move(clock)), periodMs_(periodMs) {
    for (const auto& [type, sensor] : sources) {
        Source& source = sources_[sensor];
        source.types.push_back(type);
        source.lastForwardMs = clock_.getTicks() - 2 * static_cast<std::uint32_t>(periodMs);
    }
}

const std::vector<ISensorData::Type>& PeriodicForwarder::takeDueTypes(ISensor& sensor) {
    dueTypes_.clear();
    const auto found = sources_.find(&sensor);
    if (isPaused_ || found == sources_.end()) return dueTypes_;

    Source& source = found->second;
    const std::uint32_t now = clock_.getTicks();
    if (TimeDiff(now, source.lastForwardMs) <= periodMs_) return dueTypes_;
    source.lastForwardMs = now;
    for (const ISensorData::Type type : source.types)
        if (sensor.lastTimeUpdated(type) && sensor.getData(type)) dueTypes_.push_back(type);
    return dueTypes_;
}
