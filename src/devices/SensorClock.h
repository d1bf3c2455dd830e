#pragma once

#include <cmath>
#include <cstdint>
#include <functional>

#include "foundation/clock.h"

/// The monotonic time of a sensor or forwarder. Tests hand in one that they move themselves.
struct SensorClock {
    std::function<double()> getSecs = ::getSecs;
    std::function<void(std::uint32_t ms)> delay = ::delay;

    std::uint64_t getMilliSecs() const { return static_cast<std::uint64_t>(std::llround(getSecs() * 1000)); }
    /// The low 32 bits of that: for time stamps and TimeDiff().
    std::uint32_t getTicks() const { return static_cast<std::uint32_t>(getMilliSecs()); }
};
