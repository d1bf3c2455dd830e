#include "foundation/geo/aviation.h"

#include <array>
#include <cmath>

#include "foundation/geo/units.h"

namespace {

constexpr double scaleHeight = 44330;
constexpr double exponent = 5.255;
constexpr double inverseExponent = 0.19029495718363465;

/// Pressure at an altitude as a part of that at sea level.
double pressureRatio(double altitude) { return std::pow(1 - altitude / scaleHeight, exponent); }

}  // namespace

double calcAltitudeFromPressure(double pressure, double seaLevelPressure) {
    return (1 - std::pow(pressure / seaLevelPressure, inverseExponent)) * scaleHeight;
}

double calcPressureFromAltitude(double altitude, double seaLevelPressure) {
    return seaLevelPressure * pressureRatio(altitude);
}

double calcSeaLevelPressure(double altitude, double pressure) { return pressure / pressureRatio(altitude); }

double convertPressureAltitude2MSL(double pressureAltitude, double qnh) {
    return calcAltitudeFromPressure(calcPressureFromAltitude(pressureAltitude, standardPressure), qnh);
}

double calcTrueAirspeedFromIndicated(double indicatedAirspeed, double pressure, double temperature) {
    constexpr double seaLevelDensity = 1.225;  // kg/m³
    constexpr double gasConstant = 287.058;    // of dry air, J/(kg K)
    const double density = pressure * 100 / ((temperature - absoluteZeroCelsius) * gasConstant);
    return indicatedAirspeed * std::sqrt(seaLevelDensity / density);
}

std::uint64_t getGlideSlopeFrequency(std::uint64_t localizer) {
    // For 108.1, 108.3 … 111.9 MHz. Each has a neighbour 50 kHz higher whose glide path lies 150 kHz lower.
    constexpr std::array<std::uint64_t, 20> glidePathsKHz = {
        334700, 334100, 329900, 330500, 329300, 331400, 332000, 332600, 333200, 333800,
        334400, 335000, 329600, 330200, 330800, 331700, 332300, 332900, 333500, 331100};
    constexpr std::uint64_t firstKHz = 108100;
    constexpr std::uint64_t stepKHz = 200;

    const std::uint64_t kHz = localizer / 1000;
    if (kHz < firstKHz) return 0;
    const std::uint64_t channel = (kHz - firstKHz) / stepKHz;
    if (channel >= glidePathsKHz.size()) return 0;
    switch ((kHz - firstKHz) % stepKHz) {
        case 0:
            return glidePathsKHz[channel] * 1000;
        case 50:
            return (glidePathsKHz[channel] - 150) * 1000;
        default:
            return 0;
    }
}
