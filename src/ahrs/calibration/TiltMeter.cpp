/*
 * Blurs the acceleration in the device's own frame and reads pitch and roll from its direction.
 */
#include "ahrs/calibration/TiltMeter.h"

#include <cmath>

#include "foundation/math/angles.h"

bool TiltMeter::Reading::isAtRest() const {
    constexpr double leastUpright = 1e-8, weakestGravity = 8, strongestGravity = 11;
    return std::abs(down.Y) >= leastUpright && gStrength >= weakestGravity && gStrength <= strongestGravity;
}

TiltMeter::Reading TiltMeter::add(const irr::core::vector3d<double>& acceleration,
                                  const InstallationAngles& angles, double now) {
    // The transpose of a rotation undoes it, so samples taken under different installation angles
    // still blend in one frame.
    samples_.addSample(createInstallationMatrix(angles).getTranspose() * acceleration, now);
    irr::core::vector3d<double> down = samples_.calcLastValueBlured();
    const double strength = down.getLength();
    // A zero vector stays zero, and isAtRest then refuses the reading.
    if (strength != 0) down /= strength;
    return {.down = down,
            .gStrength = strength,
            .pitchDeg = Angle180(std::asin(std::clamp(down.Z, -1.0, 1.0)) * degreesPerRadian),
            .rollDeg = Angle180(180 + std::atan2(down.X, down.Y) * degreesPerRadian)};
}
