#include "foundation/math/angles.h"

#include <cmath>
#include <limits>

double Angle0to360(double angle) {
    double folded = std::fmod(angle, 360);
    if (folded < 0) folded += 360;
    return folded == 360 ? 0 : folded;  // -1e-20 + 360 is 360
}

double Angle360(double angle) { return angle == 360 ? angle : Angle0to360(angle); }

double Angle180(double angle) {
    const double folded = std::fmod(angle, 360);
    if (folded > 180) return folded - 360;
    if (folded < -180) return folded + 360;
    return folded;
}

irr::core::vector3d<double> Angle180(const irr::core::vector3d<double>& angles) {
    return {Angle180(angles.X), Angle180(angles.Y), Angle180(angles.Z)};
}

double Latitudinize(double angle) {
    const double folded = Angle180(angle);
    if (folded > 90) return 180 - folded;
    if (folded < -90) return -180 - folded;
    return folded;
}

double transformLongitude(double longitude, double reference) { return Angle180(longitude - reference); }

double AngleDiff(double a, double b) {
    const double difference = a - b;
    if (difference > 180) return difference - 360;
    if (difference < -180) return difference + 360;
    return difference;
}

double headingDiff(double a, double b) { return std::abs(AngleDiff(a, b)); }

double gauss(double x, double sigma) {
    const double sigmas = x / sigma;
    return std::exp(-0.5 * sigmas * sigmas);
}

std::int32_t TimeDiff(std::uint32_t a, std::uint32_t b) {
    const auto difference = static_cast<std::int32_t>(a - b);
    if (difference == std::numeric_limits<std::int32_t>::min())
        return std::numeric_limits<std::int32_t>::max();
    return std::abs(difference);
}
