#pragma once

#include <cstdint>

// Formulas of flight. Altitudes in metres above mean sea level, pressures in hPa, temperatures in °C.

/// Over the ground. Who is faster has taken off, or is about to.
inline constexpr double slowestFlightKnots = 30;

/// With the standard pressure at sea level: the pressure altitude.
double calcAltitudeFromPressure(double pressure, double seaLevelPressure);

double calcPressureFromAltitude(double altitude, double seaLevelPressure);

/// The QNH from a pressure measured at an altitude.
double calcSeaLevelPressure(double altitude, double pressure);

/// The true altitude from the one that an altimeter set to the standard pressure shows.
double convertPressureAltitude2MSL(double pressureAltitude, double qnh);

/// In the unit of the indicated airspeed. `pressure` is the static one.
double calcTrueAirspeedFromIndicated(double indicatedAirspeed, double pressure, double temperature);

/// The glide path paired with an ILS localizer, both in Hz. 0 when that is no frequency of a localizer.
std::uint64_t getGlideSlopeFrequency(std::uint64_t localizer);
