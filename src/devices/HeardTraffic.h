#pragma once

#include <cstdint>
#include <map>

class TrafficElement;
class Traffic_Data;

/// Keeps the aircraft that a receiver hears in its record. Times are those of getSecs().
class HeardTraffic {
public:
    explicit HeardTraffic(Traffic_Data& traffic) : traffic_(traffic) {}

    /// The key tells aircraft apart: their address, and whatever else that takes.
    void update(std::uint32_t key, const TrafficElement& target, double now);

    /// Drops those that weren't heard for 20 s.
    void forgetLost(double now);

private:
    Traffic_Data& traffic_;
    std::map<std::uint32_t, double> lastHeard_;  // by the key in the record
};
