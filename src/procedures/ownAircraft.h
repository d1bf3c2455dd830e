#pragma once

#include <optional>

#include "procedures/course/CourseElement.h"

class SensorManager;

// The aircraft as the default sensors see it.

std::optional<ChartPosition> findOwnPosition(const SensorManager& sensors);
/// Metres.
std::optional<double> findOwnAltitude(const SensorManager& sensors);
/// Degrees true.
std::optional<double> findOwnHeading(const SensorManager& sensors);

/// Where a plan begins. Falls back on the satellite fix; none without position or altitude.
std::optional<CourseElement> findCourseStart(const SensorManager& sensors);

/// How much of that start has been measured: a receiver without a fix has records too, of (0, 0) at sea
/// level.
enum class StartQuality { Unknown, PositionOnly, Complete };
StartQuality rateCourseStart(const SensorManager& sensors);

struct FlightState {
    ChartPosition position;
    double altitudeMetres = 0;
    double groundSpeedKnots = 0;
    double headingDeg = 0;
};
/// What guidance needs. A source that lacks its own type of data gives its satellite fix, or else 0.
FlightState getFlightState(const SensorManager& sensors);
