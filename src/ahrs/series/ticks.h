#pragma once

#include <cstdint>

/// The time stamp, as from getMilliSecs(), of a time in seconds.
inline std::uint32_t tickOf(double secs) {
    return static_cast<std::uint32_t>(static_cast<std::int64_t>(secs * 1000));
}
