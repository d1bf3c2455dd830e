#include "devices/HeardTraffic.h"

#include "sensors/records/Traffic_Data.h"

constexpr std::size_t maxTargets = 1000;  // more than any sky holds
constexpr double targetTimeOutSecs = 20;

void HeardTraffic::update(std::uint32_t key, const TrafficElement& target, double now) {
    if (key == own_) return;
    if (lastHeard_.size() >= maxTargets && !lastHeard_.contains(key)) return;
    lastHeard_[key] = now;
    traffic_.targets[key] = target;
}

void HeardTraffic::setOwn(std::uint32_t key) {
    own_ = key;
    lastHeard_.erase(key);
    traffic_.targets.erase(key);
}

void HeardTraffic::forgetLost(double now) {
    std::erase_if(lastHeard_, [&](const auto& heard) {
        const auto& [key, time] = heard;
        const bool isLost = now - time > targetTimeOutSecs;
        if (isLost) traffic_.targets.erase(key);
        return isLost;
    });
}
