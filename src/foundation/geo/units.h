#pragma once

// Units of flight, and what the standard atmosphere starts from.

inline constexpr double metresPerFoot = 0.3048;
inline constexpr double metresPerNauticalMile = 1852;
inline constexpr double metresPerSecondPerKnot = 0.514444444;
inline constexpr double hectopascalsPerInchHg = 33.86383613011467;

inline constexpr double oneG = 9.81;  // m/s²
inline constexpr double absoluteZeroCelsius = -273.15;
inline constexpr double standardPressure = 1013.25;  // hPa, at sea level
