#pragma once

#include "FlightSample.h"

struct FlightPhase {
    const char* name;
    double start;
    double end;
};

// Five minutes of a light aircraft in still air, worked out from the forces on it.
namespace phase {
inline constexpr FlightPhase rest{"rest", 20, 40};  // the engine has had 20 s to find its bearings
inline constexpr FlightPhase takeOff{"take-off", 40, 60};
inline constexpr FlightPhase climb{"climb", 60, 105};
inline constexpr FlightPhase cruise{"cruise", 105, 115};  // at 50 m/s
inline constexpr FlightPhase rollIn{"roll in", 115, 130};
inline constexpr FlightPhase turn{"turn", 130, 238};  // at 30° of bank
inline constexpr FlightPhase rollOut{"roll out", 238, 250};
inline constexpr FlightPhase pushOver{"push-over", 250, 275};
inline constexpr FlightPhase noGnss{"no GNSS", 275, 305};  // with a turn at 20° of bank
inline constexpr FlightPhase gnssBack{"GNSS back", 305, 320};
inline constexpr FlightPhase all[] = {rest, takeOff, climb,    cruise, rollIn,
                                      turn, rollOut, pushOver, noGnss, gnssBack};
}  // namespace phase

/// At the start, in rad/s.
inline const Vector3d modelGyroBias = Vector3d(0.2, -0.15, 0.15) / degreesPerRadian;

/// As cheap sensors measure it: with noise, a gyroscope bias that drifts, and fixes that come late.
std::vector<FlightSample> computeModelFlight(double fixesPerSec, double stepSecs = 0.02,
                                             double end = phase::gnssBack.end);
