#pragma once

#include <cstdint>
#include <map>

class Traffic_Data;
struct TrafficGDL90Message;

/// Keeps the aircraft that a receiver hears in its record. Times are those of getSecs().
class GDL90Traffic {
public:
    explicit GDL90Traffic(Traffic_Data& traffic) : traffic_(traffic) {}

    void update(const TrafficGDL90Message& message, double now);

    /// Drops those that weren't heard for 20 s.
    void forgetLost(double now);

private:
    Traffic_Data& traffic_;
    std::map<std::uint32_t, double> lastHeard_;  // by the key in the record
};
