#pragma once

#include "FlightSample.h"

/// Reads the log of an autopilot: tables with a heading line, the time in ms first, and vectors with x
/// forward, y right and z down. Empty when one is missing.
///   inertial.csv.gz  rad/s and m/s²
///   magnetic.csv.gz  without offsets
///   attitude.csv.gz  roll, pitch, heading
///   gnss.csv.gz      satellites, latitude, longitude, m, m/s, track
std::vector<FlightSample> readRecordedFlight(const std::string& folder);
