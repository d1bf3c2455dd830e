#include "devices/HeardTraffic.h"

#include "devices/SensorRecords.h"
#include "sensors/records/Traffic_Data.h"

constexpr std::size_t maxTargets = 1000;  // more than any sky holds
constexpr double targetTimeOutSecs = 20;

/// How long its latest position counts against worse reports: for longer than the time between two of its
/// own, which are 12 s where they are relayed, and for less than the time-out, so that nobody vanishes.
static double getHoldSecs(HeardTraffic::PositionSource source) {
    return source == HeardTraffic::PositionSource::Relayed ? 15 : 5;
}

HeardTraffic::HeardTraffic(SensorRecords& records)
    : records_(records), traffic_(records.get<Traffic_Data>(ISensorData::TRAFFIC)) {}

void HeardTraffic::update(std::uint32_t key, TrafficElement target, PositionSource source, double now) {
    records_.setNew(ISensorData::TRAFFIC);  // whoever it is, the receiver hears them
    if (key == own_) return;
    if (reports_.size() >= maxTargets && !reports_.contains(key)) return;
    Report& latest = reports_[key];
    TrafficElement& known = traffic_.targets[key];
    if (target.name.empty()) target.name = std::move(known.name);  // relayed reports have none
    if (source < latest.source && now - latest.time <= getHoldSecs(latest.source)) {
        known.name = std::move(target.name);
        if (source == PositionSource::None && target.hasAltitude()) known.altitude = target.altitude;
        return;
    }
    latest = {source, now};
    known = std::move(target);
}

void HeardTraffic::remove(std::uint32_t key) {
    if (traffic_.targets.erase(key) > 0) records_.setNew(ISensorData::TRAFFIC);
}

void HeardTraffic::setOwn(std::uint32_t key, std::optional<TrafficElement> known) {
    own_ = key;
    traffic_.own = std::move(known);
    reports_.erase(key);
    remove(key);
}

void HeardTraffic::forgetLost(double now) {
    std::erase_if(reports_, [&](const auto& entry) {
        const auto& [key, latest] = entry;
        const bool isLost = now - latest.time > targetTimeOutSecs;
        if (isLost) remove(key);
        return isLost;
    });
}
