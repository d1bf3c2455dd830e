#pragma once

#include <optional>

#include "procedures/course/CourseElement.h"

class SensorManager;
class TerrainManager;

// The aircraft as the default sensors see it, while they do. A source that lacks its own type of data gives
// its satellite fix.

std::optional<ChartPosition> findOwnPosition(const SensorManager& sensors);
/// Metres.
std::optional<double> findOwnAltitude(const SensorManager& sensors);
/// Degrees true.
std::optional<double> findOwnHeading(const SensorManager& sensors);
/// Knots.
std::optional<double> findOwnGroundSpeed(const SensorManager& sensors);

/// Whether the user has only chosen the position, to plan a flight from there.
bool isPlanning(const SensorManager& sensors);

/// Metres, by the last altitude that was measured. None before, and where the ground below is unknown.
std::optional<double> findHeightAboveGround(const SensorManager& sensors, const TerrainManager* terrain);
/// Whether it is certainly no height at which one stands.
bool isHighAboveGround(std::optional<double> heightMetres);

/// Whether an aircraft is certainly on the ground: slow, though not in a wind high above it. One of unknown
/// speed may be flying. Where the height is unknown the speed decides: many receivers tell no altitude, and
/// their pilots would be warned of the ground on which they stand.
bool isTaxiing(std::optional<double> groundSpeedKnots, std::optional<double> heightMetres = {});

/// Where a plan begins: at the last place and altitude that were measured. None before the first fix. Many
/// receivers never tell an altitude: then it is an ordinary one.
std::optional<CourseElement> findCourseStart(const SensorManager& sensors);

/// How much of that start is live. To plan a flight the user has chosen it.
enum class StartQuality { Unknown, Chosen, PositionOnly, Complete };
StartQuality rateCourseStart(const SensorManager& sensors);
