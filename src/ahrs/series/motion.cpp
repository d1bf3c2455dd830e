/*
 * Turns headings, tracks, measured gravity and magnetometer vectors into directions and rotation
 * matrices for the attitude computation. Degrees come in and go out, radians are used in between.
 * An attitude is first built from gravity alone, then turned about the vertical to fit the
 * magnetometer.
 */
#include "ahrs/series/motion.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/Quaternion.h"

Vector3d directionOf(const Vector3d& vector) {
    const double length = vector.getLength();
    return length == 0 ? vector : vector / length;
}

Vector3d trackDirection(double trackDeg) {
    const double track = trackDeg / degreesPerRadian;
    return {std::sin(track), 0, std::cos(track)};
}

Matrix3x3 headingRotation(double headingDeg) { return createYawMatrix(headingDeg / degreesPerRadian); }

Matrix3x3 halfOf(const Matrix3x3& rotation) {
    return Quaternion().slerp({}, Quaternion(rotation), 0.5, 0.05).toMatrix();
}

Vector3d velocityChange(const Matrix3x3& halfTurn, double speedBefore, double speedAfter) {
    // The transpose undoes the half turn, so it gives the nose before the midpoint. At a constant
    // speed v and a half turn of 45 degrees the change is 1.41 v, straight to the side.
    return halfTurn.getForwardVector() * speedAfter -
           halfTurn.getTranspose().getForwardVector() * speedBefore;
}

Vector3d rotationVectorOf(const Matrix3x3& rotation) {
    Vector3d axis;
    double angle = 0;
    Quaternion(rotation).toAngleAxis(axis.X, axis.Y, axis.Z, angle);
    return axis * angle;
}

Matrix3x3 Acceleration2RotationMatrix(const Vector3d& acc) {
    const bool isOnEdge = std::abs(acc.Y) < 1e-8;
    // At right angles to gravity: acc (0, -0.8, 0.6) gives (0, 0.75, 1), and -0.8 * 0.75 + 0.6 =
    // 0. Near acc.Y = 0 the quotient would blow up, so the forward axis loses its part along
    // gravity instead.
    const Vector3d north = isOnEdge ? forwardAxis - acc * acc.Z : Vector3d(0, -acc.Z / acc.Y, 1);
    return Matrix3x3(-acc, directionOf(north)).getTranspose();
}

double RotationAndMag2Heading(const Matrix3x3& rotation, const Vector3d& mag) {
    const Vector3d field = rotation * mag;
    // A field of (0, 0, -1) already points south: atan2 gives 180 degrees and the turn is 0.
    return Angle0to360(180 - std::atan2(field.X, field.Z) * degreesPerRadian);
}

Matrix3x3 turnToMagneticHeading(const Matrix3x3& rotation, const Vector3d& mag) {
    return headingRotation(RotationAndMag2Heading(rotation, mag)) * rotation;
}

bool isFinite(const Vector3d& vector) { return std::isfinite(vector.getLengthSQ()); }

bool isFinite(const Matrix3x3& matrix) {
    return std::ranges::all_of(matrix.elements, [](double value) { return std::isfinite(value * value); });
}
