#pragma once

#include <cstdint>
#include <map>
#include <optional>

class SensorRecords;
class TrafficElement;
class Traffic_Data;

/// Keeps the other aircraft that a receiver hears in its record, which is new also when one of them goes:
/// other displays are told of nothing else. Times are those of getSecs().
class HeardTraffic {
public:
    /// The records must have one of traffic.
    explicit HeardTraffic(SensorRecords& records);

    /// The key tells aircraft apart: their address, and whatever else that takes.
    void update(std::uint32_t key, const TrafficElement& target, double now);

    /// The receiver hears the transponder on board as well: what has this key is no traffic.
    void setOwn(std::uint32_t key);

    /// Drops those that weren't heard for 20 s.
    void forgetLost(double now);

private:
    void remove(std::uint32_t key);

    SensorRecords& records_;
    Traffic_Data& traffic_;
    std::optional<std::uint32_t> own_;
    std::map<std::uint32_t, double> lastHeard_;  // by the key in the record
};
