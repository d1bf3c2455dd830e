#pragma once

#include <array>
#include <string>

#include "foundation/irrlicht.h"

/// A rotation that turns vectors of a body (x right, y up, z forward) into the world (x east, y up, z north).
/// Its columns are the right, up and forward direction of the body.
class Matrix3x3 {
public:
    /// No rotation.
    Matrix3x3() = default;

    /// From two unit vectors at right angles.
    Matrix3x3(const irr::core::vector3d<double>& up, const irr::core::vector3d<double>& forward);

    /// The elements row by row.
    Matrix3x3(double a00, double a01, double a02, double a10, double a11, double a12, double a20, double a21,
              double a22)
        : elements{a00, a01, a02, a10, a11, a12, a20, a21, a22} {}

    irr::core::vector3d<double> getUpVector() const { return {elements[1], elements[4], elements[7]}; }
    irr::core::vector3d<double> getForwardVector() const { return {elements[2], elements[5], elements[8]}; }

    /// The rotation back.
    Matrix3x3 getTranspose() const;

    irr::core::vector3d<double> operator*(const irr::core::vector3d<double>& vector) const;
    irr::core::vector3df operator*(const irr::core::vector3df& vector) const;

    /// Turns as `other` does, then as this one.
    Matrix3x3 operator*(const Matrix3x3& other) const;

    /// Three lines for a reader, such as "|0, 1, 0|".
    std::string toString() const;

    /// Writes toString() and an empty line to standard output.
    void print() const;

    std::array<double, 9> elements = {1, 0, 0, 0, 1, 0, 0, 0, 1};  // row by row
};

// Rotations by an angle in radians. Positive angles turn the nose down, to the right, and the right wing up.
Matrix3x3 createPitchMatrix(double angle);
Matrix3x3 createYawMatrix(double angle);
Matrix3x3 createRollMatrix(double angle);

/// The same pitch and roll, with the nose to the north.
Matrix3x3 removeHeadingFromMatrix(const Matrix3x3& matrix);

// What an attitude indicator shows, in degrees, when the aircraft has these directions in the world.

/// Nose up is positive; beyond 90 when upside down.
double CalcIndicatedPitch(const irr::core::vector3df& forward, const irr::core::vector3df& up);

/// Right wing down is positive; beyond 90 when upside down.
double CalcIndicatedRoll(const irr::core::vector3df& forward, const irr::core::vector3df& up);

irr::core::matrix4 Matrix3x32Matrix4x4(const Matrix3x3& matrix);
