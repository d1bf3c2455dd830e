#pragma once

#include <optional>

#include "procedures/course/CourseElement.h"

class SensorManager;

// The aircraft as the default sensors see it, while they do. A source that lacks its own type of data gives
// its satellite fix.

std::optional<ChartPosition> findOwnPosition(const SensorManager& sensors);
/// Metres.
std::optional<double> findOwnAltitude(const SensorManager& sensors);
/// Degrees true.
std::optional<double> findOwnHeading(const SensorManager& sensors);
/// Knots.
std::optional<double> findOwnGroundSpeed(const SensorManager& sensors);

/// Whether an aircraft of this speed is certainly on the ground. An unknown one may be flying.
bool isTaxiing(std::optional<double> groundSpeedKnots);

/// Where a plan begins: at the last place and altitude that were measured. None before the first fix. Many
/// receivers never tell an altitude: then it is an ordinary one.
std::optional<CourseElement> findCourseStart(const SensorManager& sensors);

/// How much of that start is live.
enum class StartQuality { Unknown, PositionOnly, Complete };
StartQuality rateCourseStart(const SensorManager& sensors);
