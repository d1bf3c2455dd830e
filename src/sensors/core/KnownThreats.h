#pragma once

#include <cstdint>
#include <map>

#include "sensors/core/ISensorHost.h"

/// The aircraft of which the pilot has been warned lately.
class KnownThreats {
public:
    /// How near each of them is, by its key in the record of the traffic.
    using Levels = std::map<std::uint32_t, ISensorHost::MessageLevel>;

    /// Whether anybody is new among them, or nearer than lately. Whoever circles beside the own aircraft
    /// stays known.
    bool add(const Levels& threats, double nowSecs);

private:
    struct Threat {
        ISensorHost::MessageLevel level;
        double secs;  // when it was last that near
    };
    std::map<std::uint32_t, Threat> threats_;
};
