#include "foundation/math/Quaternion.h"

#include <algorithm>
#include <cmath>

namespace {

// Below this length a rotation vector has no direction worth keeping.
constexpr double noRotation = 1e-9;

}  // namespace

Quaternion::Quaternion(const Matrix3x3& matrix) {
    const auto& m = matrix.elements;
    const double fourWSquared = 1 + m[0] + m[4] + m[8];
    // Near a half turn w is little more than rounding: the largest of the others must then be the divisor.
    if (fourWSquared > 1e-6) {
        const double divisor = 2 * std::sqrt(fourWSquared);
        w = divisor / 4;
        x = (m[7] - m[5]) / divisor;
        y = (m[2] - m[6]) / divisor;
        z = (m[3] - m[1]) / divisor;
    } else if (m[0] > m[4] && m[0] > m[8]) {
        const double divisor = 2 * std::sqrt(1 + m[0] - m[4] - m[8]);
        x = divisor / 4;
        y = (m[1] + m[3]) / divisor;
        z = (m[2] + m[6]) / divisor;
        w = (m[7] - m[5]) / divisor;
    } else if (m[4] > m[8]) {
        const double divisor = 2 * std::sqrt(1 + m[4] - m[0] - m[8]);
        y = divisor / 4;
        x = (m[1] + m[3]) / divisor;
        z = (m[5] + m[7]) / divisor;
        w = (m[2] - m[6]) / divisor;
    } else {
        const double divisor = 2 * std::sqrt(1 + m[8] - m[0] - m[4]);
        z = divisor / 4;
        x = (m[2] + m[6]) / divisor;
        y = (m[5] + m[7]) / divisor;
        w = (m[3] - m[1]) / divisor;
    }
    normalize();
}

Quaternion& Quaternion::fromAngleAxis(double axisX, double axisY, double axisZ, double angle) {
    const double sine = std::sin(angle / 2);
    return *this = {axisX * sine, axisY * sine, axisZ * sine, std::cos(angle / 2)};
}

Quaternion& Quaternion::lerp(Quaternion from, Quaternion to, double part) {
    return *this = from * (1 - part) + to * part;
}

Quaternion& Quaternion::slerp(Quaternion from, Quaternion to, double part, double threshold) {
    double cosine = from.dotProduct(to);
    if (cosine < 0) {  // both signs mean the same rotation, this one is nearer
        from = from * -1;
        cosine = -cosine;
    }
    if (cosine > 1 - threshold) {
        lerp(from, to, part);
    } else {
        const double angle = std::acos(std::min(cosine, 1.0));
        const double sine = std::sin(angle);
        *this = from * (std::sin((1 - part) * angle) / sine) + to * (std::sin(part * angle) / sine);
    }
    normalize();
    return *this;
}

Quaternion& Quaternion::slerpByAngle(Quaternion from, Quaternion to, double maxAngle, double threshold) {
    if (maxAngle <= 0) return *this = from;
    const double angle = from.angleWith(to);
    if (maxAngle >= angle) return *this = to;
    return slerp(from, to, maxAngle / angle, threshold);
}

void Quaternion::normalize() {
    const double squaredLength = dotProduct(*this);
    if (squaredLength == 1 || squaredLength == 0) return;
    const double length = std::sqrt(squaredLength);
    *this = {x / length, y / length, z / length, w / length};
}

Matrix3x3 Quaternion::toMatrix() const {
    return {1 - 2 * (y * y + z * z), 2 * (x * y - z * w),     2 * (x * z + y * w),
            2 * (x * y + z * w),     1 - 2 * (x * x + z * z), 2 * (y * z - x * w),
            2 * (x * z - y * w),     2 * (y * z + x * w),     1 - 2 * (x * x + y * y)};
}

void Quaternion::toAngleAxis(double& axisX, double& axisY, double& axisZ, double& angle) const {
    const double length = std::sqrt(x * x + y * y + z * z);
    const bool rotates = length >= noRotation && std::abs(w) <= 1;
    angle = rotates ? 2 * std::acos(w) : 0;
    axisX = rotates ? x / length : 0;
    axisY = rotates ? y / length : 1;
    axisZ = rotates ? z / length : 0;
}

double Quaternion::dotProduct(const Quaternion& other) const {
    return x * other.x + y * other.y + z * other.z + w * other.w;
}

double Quaternion::angleWith(const Quaternion& other) const {
    return 2 * std::acos(std::min(std::abs(dotProduct(other)), 1.0));
}

Quaternion Quaternion::subtractRotationAround(double directionX, double directionY, double directionZ) {
    using Vector = irr::core::vector3d<double>;
    normalize();
    Vector axis;
    double angle = 0;
    toAngleAxis(axis.X, axis.Y, axis.Z, angle);
    const Vector rotation = axis * angle;
    const Vector direction(directionX, directionY, directionZ);
    Vector rest = rotation - direction * rotation.dotProduct(direction);
    const double restAngle = rest.getLength();
    if (restAngle < noRotation) return {};
    rest /= restAngle;
    return Quaternion().fromAngleAxis(rest.X, rest.Y, rest.Z, restAngle);
}

Quaternion Quaternion::operator+(const Quaternion& other) const {
    return {x + other.x, y + other.y, z + other.z, w + other.w};
}

Quaternion Quaternion::operator*(double factor) const {
    return {x * factor, y * factor, z * factor, w * factor};
}
