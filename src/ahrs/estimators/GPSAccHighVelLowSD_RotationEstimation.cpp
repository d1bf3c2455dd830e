/*
 * Divides the change of velocity between two fixes by their time, adds one g upwards and aligns
 * the accelerometer's mean with the result along the mean track. Most refusals come before the
 * matrix is touched, but the last line may return false with it filled.
 */
#include "ahrs/estimators/GPSAccHighVelLowSD_RotationEstimation.h"

constexpr double shortestSpanSecs = 0.01;
constexpr double accInHardPullUp = 19.81;  // stands for all that is more than two g

bool GPSAccHighVelLowSD_RotationEstimation::calculateRotationMatrix(Matrix3x3& result) {
    const Fix newest = newestFix();
    const Fix previous = previousFix();
    if (std::abs(newest.time - previous.time) <= shortestSpanSecs) return false;

    Vector3d accAbs = (newest.velocity - previous.velocity) / (newest.time - previous.time);
    if (accAbs.Y < -oneG) return false;
    // A climb rate growing by 2 m/s² gives one g plus 2.
    accAbs.Y = accAbs.Y > oneG ? accInHardPullUp : accAbs.Y + oneG;
    if (isFlat(accAbs)) return false;

    const std::optional<Vector3d> measured = takeMeanAcc();
    if (!measured || isFlat(directionOf(*measured))) return false;
    result = alignWithFlightPath(*measured, accAbs, meanTrackDeg());
    return measured->getLength() > weightlessAcc && isFixAccepted();
}
