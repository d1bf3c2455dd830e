#pragma once

#include "foundation/math/Matrix3x3.h"

/// A rotation as a unit quaternion: (axis * sin(angle / 2), cos(angle / 2)). Angles are in radians.
/// Operations that change it return it, and it may be one of their operands.
class Quaternion {
public:
    /// No rotation.
    Quaternion() = default;
    /// Stored as they are.
    Quaternion(double x, double y, double z, double w) : x(x), y(y), z(z), w(w) {}
    explicit Quaternion(const Matrix3x3& matrix);

    /// The axis must have length 1.
    Quaternion& fromAngleAxis(double axisX, double axisY, double axisZ, double angle);

    /// Mixes the components of two quaternions. The result is not of length 1.
    Quaternion& lerp(Quaternion from, Quaternion to, double part);

    /// The rotation that lies at `part` of the shorter way between two. They are mixed in a straight line
    /// when the cosine of half the angle between them is less than `threshold` away from 1.
    Quaternion& slerp(Quaternion from, Quaternion to, double part, double threshold);

    /// Turned from one rotation towards another, by `maxAngle` at most.
    Quaternion& slerpByAngle(Quaternion from, Quaternion to, double maxAngle, double threshold);

    void normalize();

    Matrix3x3 toMatrix() const;

    /// Angle 0 to 2π. Without a rotation the axis is the y axis.
    void toAngleAxis(double& axisX, double& axisY, double& axisZ, double& angle) const;

    double dotProduct(const Quaternion& other) const;

    /// Of the rotation between the two, 0 to π.
    double angleWith(const Quaternion& other) const;

    /// The rotation back.
    Quaternion getInverse() const { return {-x, -y, -z, w}; }

    /// This rotation without its part around a direction of length 1. Normalizes this quaternion first.
    Quaternion subtractRotationAround(double directionX, double directionY, double directionZ);

    Quaternion operator+(const Quaternion& other) const;
    Quaternion operator*(double factor) const;

    double x = 0;
    double y = 0;
    double z = 0;
    double w = 1;
};
