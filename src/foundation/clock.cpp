#include "foundation/clock.h"

#include <unistd.h>

#include <cmath>
#include <ctime>

/// Also counts the time in which the computer sleeps: afterwards all data are as old as they are.
static timespec monotonic() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return now;
}

static const std::int64_t offSeconds = monotonic().tv_sec;

double getSecs() {
    const timespec now = monotonic();
    return static_cast<double>(now.tv_sec - offSeconds) + static_cast<double>(now.tv_nsec) / 1e9;
}

std::uint64_t getMilliSecs() {
    const timespec now = monotonic();
    return static_cast<std::uint64_t>(now.tv_sec - offSeconds) * 1000 +
           static_cast<std::uint64_t>(now.tv_nsec) / 1000000;
}

void delay(std::uint32_t ms) { usleep(ms * 1000); }

std::int64_t getEpochSecs() { return std::time(nullptr); }

double blink(std::uint64_t ms) {
    const auto phase = static_cast<double>(ms / 5 % 360);
    return std::abs(std::sin(phase * 3.14 / 180));
}

double blink() { return blink(getMilliSecs()); }
