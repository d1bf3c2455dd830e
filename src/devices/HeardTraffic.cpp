#include "devices/HeardTraffic.h"

#include "devices/SensorRecords.h"
#include "sensors/records/Traffic_Data.h"

constexpr std::size_t maxTargets = 1000;  // more than any sky holds
constexpr double targetTimeOutSecs = 20;

HeardTraffic::HeardTraffic(SensorRecords& records)
    : records_(records), traffic_(records.get<Traffic_Data>(ISensorData::TRAFFIC)) {}

void HeardTraffic::update(std::uint32_t key, const TrafficElement& target, double now) {
    records_.setNew(ISensorData::TRAFFIC);  // whoever it is, the receiver hears them
    if (key == own_) return;
    if (lastHeard_.size() >= maxTargets && !lastHeard_.contains(key)) return;
    lastHeard_[key] = now;
    traffic_.targets[key] = target;
}

void HeardTraffic::remove(std::uint32_t key) {
    if (traffic_.targets.erase(key) > 0) records_.setNew(ISensorData::TRAFFIC);
}

void HeardTraffic::setOwn(std::uint32_t key) {
    own_ = key;
    lastHeard_.erase(key);
    remove(key);
}

void HeardTraffic::forgetLost(double now) {
    std::erase_if(lastHeard_, [&](const auto& heard) {
        const auto& [key, time] = heard;
        const bool isLost = now - time > targetTimeOutSecs;
        if (isLost) remove(key);
        return isLost;
    });
}
