#pragma once

#include <cstdint>

// Units of flight, and the standard atmosphere. Altitudes in metres above mean sea level, pressures in hPa,
// temperatures in °C.

inline constexpr double metresPerFoot = 0.3048;
inline constexpr double metresPerNauticalMile = 1852;
inline constexpr double metresPerSecondPerKnot = 0.514444444;
inline constexpr double hectopascalsPerInchHg = 33.86383613011467;

inline constexpr double oneG = 9.81;  // m/s²
inline constexpr double absoluteZeroCelsius = -273.15;
inline constexpr double standardPressure = 1013.25;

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
