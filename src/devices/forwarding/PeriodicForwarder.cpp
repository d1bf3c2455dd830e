#include "devices/forwarding/PeriodicForwarder.h"

#include <utility>

#include "foundation/math/angles.h"

PeriodicForwarder::PeriodicForwarder(const DataSources& sources, int periodMs, SensorClock clock)
    : clock_(std::move(clock)), periodMs_(periodMs) {
    const std::uint32_t longAgo = clock_.getTicks() - 2 * static_cast<std::uint32_t>(periodMs);
    for (const auto& [type, sensor] : sources) sources_[sensor].push_back({type, longAgo});
}

const std::vector<ISensorData::Type>& PeriodicForwarder::takeDueTypes(ISensor& sensor) {
    dueTypes_.clear();
    const auto found = sources_.find(&sensor);
    if (isPaused_ || found == sources_.end()) return dueTypes_;

    const std::uint32_t now = clock_.getTicks();
    for (Source& source : found->second) {
        source.hasNews = source.hasNews || sensor.lastTimeUpdated(source.type);
        // The next uplink tells something else, and takes the place of this one.
        const bool isDue =
            source.type == ISensorData::UAT_UPLINK || TimeDiff(now, source.lastForwardMs) > periodMs_;
        if (!source.hasNews || !isDue || !sensor.getData(source.type)) continue;
        source.hasNews = false;
        source.lastForwardMs = now;
        dueTypes_.push_back(source.type);
    }
    return dueTypes_;
}
