#include "devices/gdl90/GDL90Traffic.h"

#include <cmath>

#include "devices/gdl90/messages/TrafficGDL90Message.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "sensors/records/Traffic_Data.h"

namespace {

constexpr std::size_t maxTargets = 1000;  // more than any sky holds
constexpr double timeoutSecs = 20;

int toInt(double value) { return static_cast<int>(std::lround(value)); }

void fill(TrafficElement& target, const TrafficGDL90Message& message) {
    const TrafficElement unknown;
    target.icaoAddress = message.address;
    target.longitude = message.posAvail ? Angle0to360(message.pos.longitude) : unknown.longitude;
    target.latitude = message.posAvail ? Latitudinize(message.pos.latitude) : unknown.latitude;
    target.altitude =
        message.altitudeValid ? toInt(message.pressureAltitude / metresPerFoot) : unknown.altitude;
    target.velocity = message.velocityAvailable ? toInt(message.velocity) : unknown.velocity;
    target.climbRate = message.verticalSpeedAvailable ? toInt(message.verticalSpeed * 60 / metresPerFoot)
                                                      : unknown.climbRate;
    // Receivers that know only how near a target is tell it here.
    const int accuracy = message.navigationAccuracyCategoryPosition;
    target.capabilityIndex = accuracy >= 13 && accuracy <= 15 ? accuracy - 5 : unknown.capabilityIndex;
    target.track = static_cast<float>(message.track);
    target.name = message.callSign.get();
}

}  // namespace

void GDL90Traffic::update(const TrafficGDL90Message& message, double now) {
    const std::uint32_t key = message.address | static_cast<std::uint32_t>(message.addressType) << 24;
    if (lastHeard_.size() >= maxTargets && !lastHeard_.contains(key)) return;
    lastHeard_[key] = now;
    fill(traffic_.targets[key], message);
}

void GDL90Traffic::forgetLost(double now) {
    std::erase_if(lastHeard_, [&](const auto& heard) {
        const auto& [key, time] = heard;
        const bool isLost = now - time > timeoutSecs;
        if (isLost) traffic_.targets.erase(key);
        return isLost;
    });
}
