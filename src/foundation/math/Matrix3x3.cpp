#include "foundation/math/Matrix3x3.h"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <locale>
#include <sstream>

#include "foundation/math/angles.h"

using Vector = irr::core::vector3d<double>;

namespace {

Vector toDouble(const irr::core::vector3df& vector) { return {vector.X, vector.Y, vector.Z}; }

/// The angle whose sine this is, also when rounding carried it out of range.
double arcSine(double sine) { return degreesPerRadian * std::asin(std::clamp(sine, -1.0, 1.0)); }

}  // namespace

Matrix3x3::Matrix3x3(const Vector& up, const Vector& forward) {
    const Vector right = up.crossProduct(forward);
    elements = {right.X, up.X, forward.X, right.Y, up.Y, forward.Y, right.Z, up.Z, forward.Z};
}

Matrix3x3 Matrix3x3::getTranspose() const {
    const auto& m = elements;
    return {m[0], m[3], m[6], m[1], m[4], m[7], m[2], m[5], m[8]};
}

Vector Matrix3x3::operator*(const Vector& vector) const {
    const auto& m = elements;
    return {m[0] * vector.X + m[1] * vector.Y + m[2] * vector.Z,
            m[3] * vector.X + m[4] * vector.Y + m[5] * vector.Z,
            m[6] * vector.X + m[7] * vector.Y + m[8] * vector.Z};
}

irr::core::vector3df Matrix3x3::operator*(const irr::core::vector3df& vector) const {
    const Vector result = *this * toDouble(vector);
    return {static_cast<float>(result.X), static_cast<float>(result.Y), static_cast<float>(result.Z)};
}

Matrix3x3 Matrix3x3::operator*(const Matrix3x3& other) const {
    Matrix3x3 product;
    for (int row = 0; row < 9; row += 3)
        for (int column = 0; column < 3; ++column)
            product.elements[row + column] = elements[row] * other.elements[column] +
                                             elements[row + 1] * other.elements[3 + column] +
                                             elements[row + 2] * other.elements[6 + column];
    return product;
}

std::string Matrix3x3::toString() const {
    const auto& m = elements;
    std::ostringstream text;
    text.imbue(std::locale::classic());
    text << '/' << m[0] << ", " << m[1] << ", " << m[2] << "\\\n";
    text << '|' << m[3] << ", " << m[4] << ", " << m[5] << "|\n";
    text << '\\' << m[6] << ", " << m[7] << ", " << m[8] << "/\n";
    return text.str();
}

void Matrix3x3::print() const { std::cout << toString() << std::endl; }

Matrix3x3 createPitchMatrix(double angle) {
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    return {1, 0, 0, 0, c, -s, 0, s, c};
}

Matrix3x3 createYawMatrix(double angle) {
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    return {c, 0, s, 0, 1, 0, -s, 0, c};
}

Matrix3x3 createRollMatrix(double angle) {
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    return {c, -s, 0, s, c, 0, 0, 0, 1};
}

Matrix3x3 removeHeadingFromMatrix(const Matrix3x3& matrix) {
    const Vector forward = matrix.getForwardVector();
    return createYawMatrix(-std::atan2(forward.X, forward.Z)) * matrix;
}

double CalcIndicatedPitch(const irr::core::vector3df& forward, const irr::core::vector3df& up) {
    const double pitch = arcSine(toDouble(forward).normalize().Y);
    return up.Y < 0 ? 180 - pitch : pitch;
}

double CalcIndicatedRoll(const irr::core::vector3df& forward, const irr::core::vector3df& up) {
    const Vector nose = toDouble(forward).normalize();
    const Vector top = toDouble(up).normalize();
    const Vector levelRight = Vector(nose.Z, 0, -nose.X).normalize();
    const double roll = arcSine(levelRight.dotProduct(top));
    const bool upsideDown = top.crossProduct(nose).dotProduct(levelRight) < 0;
    return upsideDown ? 180 - roll : roll;
}

irr::core::matrix4 Matrix3x32Matrix4x4(const Matrix3x3& matrix) {
    irr::core::matrix4 result;  // applied to row vectors, hence turned around
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            result[4 * column + row] = static_cast<float>(matrix.elements[3 * row + column]);
    return result;
}
