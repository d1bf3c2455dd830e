#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "sensors/records/TrafficElement.h"

class SensorRecords;
class Traffic_Data;

/// Keeps the other aircraft that a receiver hears in its record, which is new also when one of them goes:
/// other displays are told of nothing else. Times are those of getSecs().
class HeardTraffic {
public:
    /// The records must have one of traffic.
    explicit HeardTraffic(SensorRecords& records);

    /// Who told where the aircraft is, the best last. Ground stations relay where it was many seconds ago.
    enum class PositionSource { None, Relayed, Aircraft };

    /// The key tells aircraft apart: their address, and whatever else that takes. A report from a worse
    /// source tells where it is only when there was none from a better one for some seconds.
    void update(std::uint32_t key, TrafficElement target, PositionSource source, double now);

    /// The receiver hears the transponder on board as well: what has this key is no traffic. Unless the own
    /// aircraft is known for sure, others look for it too.
    void setOwn(std::uint32_t key, std::optional<TrafficElement> known);

    /// Drops those that weren't heard for 20 s.
    void forgetLost(double now);

private:
    struct Report {
        PositionSource source = PositionSource::None;
        double time = 0;
    };

    void remove(std::uint32_t key);

    SensorRecords& records_;
    Traffic_Data& traffic_;
    std::optional<std::uint32_t> own_;
    std::map<std::uint32_t, Report> reports_;  // the latest position that counted, by the key in the record
};
