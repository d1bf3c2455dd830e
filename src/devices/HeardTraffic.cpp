#include "devices/HeardTraffic.h"

#include "devices/SensorRecords.h"
#include "sensors/records/Traffic_Data.h"

constexpr std::size_t maxTargets = 1000;  // more than any sky holds
constexpr double targetTimeOutSecs = 20;
/// Together with the 12 s between two relayed reports less than the time-out, so nobody vanishes in between.
constexpr double betterSourceHoldsSecs = 5;

HeardTraffic::HeardTraffic(SensorRecords& records)
    : records_(records), traffic_(records.get<Traffic_Data>(ISensorData::TRAFFIC)) {}

void HeardTraffic::update(std::uint32_t key, TrafficElement target, PositionSource source, double now) {
    records_.setNew(ISensorData::TRAFFIC);  // whoever it is, the receiver hears them
    if (key == own_) return;
    if (reports_.size() >= maxTargets && !reports_.contains(key)) return;
    Report& latest = reports_[key];
    if (source < latest.source && now - latest.time <= betterSourceHoldsSecs) return;
    latest = {source, now};
    TrafficElement& known = traffic_.targets[key];
    if (target.name.empty()) target.name = std::move(known.name);  // relayed reports have none
    known = std::move(target);
}

void HeardTraffic::remove(std::uint32_t key) {
    if (traffic_.targets.erase(key) > 0) records_.setNew(ISensorData::TRAFFIC);
}

void HeardTraffic::setOwn(std::uint32_t key) {
    own_ = key;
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
