#pragma once

#include <cstdint>

// Monotonic time since program start, from any thread. The first readings lie between 0 and 1 s.

double getSecs();

/// Most callers keep the low 32 bits and compare two ticks with TimeDiff().
std::uint64_t getMilliSecs();

void delay(std::uint32_t ms);

/// Wall clock: seconds since 1970-01-01 00:00 UTC.
std::int64_t getEpochSecs();

/// 0 to 1: the pulse that everything on the screen blinks with. Two pulses in 1.8 s.
double blink();
double blink(std::uint64_t ms);
