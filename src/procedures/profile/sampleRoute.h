#pragma once

#include <cstdint>
#include <memory>

class FlightPlan;
class ITerrainPointCallback;
struct PointCall;

/// A request for the terrain at `count` evenly spaced places, two or more, along the plan from its current
/// leg on. Null when that has fewer than two points.
std::unique_ptr<PointCall> sampleRoute(const FlightPlan& plan, std::uint32_t count,
                                       ITerrainPointCallback* callback);
