#pragma once

#include <chrono>
#include <optional>

class SensorManager;

// What the GPS source tells of date and time, as far as it can know them. Until a receiver has heard a
// satellite it counts from a day of its own, and an old one tells of a day 1024 weeks ago. That isn't
// believed.

std::optional<std::chrono::sys_days> readUTCDate(const SensorManager& sensors);

/// In seconds.
std::optional<int> readUTCTimeOfDay(const SensorManager& sensors);
