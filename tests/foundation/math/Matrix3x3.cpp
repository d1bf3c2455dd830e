/*
 * Checks rotation matrices in a frame with X to the right, Y up and Z forward: how they are built,
 * multiplied, printed and handed to Irrlicht, and what an attitude indicator reads from them. Most
 * tests build their matrix from heading, pitch and roll in the pilot's sense, then compare
 * elements, turned vectors or angles with a tolerance for rounding.
 */
#include "foundation/math/Matrix3x3.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

using testing::DoubleNear;
using testing::Pointwise;
using Vector = irr::core::vector3d<double>;
using Single = irr::core::vector3df;

namespace {

constexpr double degree = std::numbers::pi / 180;

void expectEqual(const Matrix3x3& a, const Matrix3x3& b) {
    EXPECT_THAT(a.elements, Pointwise(DoubleNear(1e-12), b.elements));
}

// The length of the difference is compared with a limit, so a NaN in either vector fails too.
void expectNear(const Vector& a, const Vector& b) { EXPECT_LT((a - b).getLength(), 1e-12); }

/// An attitude as a pilot tells it, in degrees: nose up and right wing down are positive.
Matrix3x3 attitude(double heading, double pitch, double roll) {
    // The rightmost matrix acts first: roll, then pitch, then heading. Pitch and roll change sign
    // because a positive createPitchMatrix lowers the nose and a positive createRollMatrix lifts
    // the right wing.
    return createYawMatrix(heading * degree) * createPitchMatrix(-pitch * degree) *
           createRollMatrix(-roll * degree);
}

Single toSingle(const Vector& vector) { return Single(vector.X, vector.Y, vector.Z); }

}  // namespace

TEST(Matrix3x3, IsBuiltFromUpAndForward) {
    expectEqual(Matrix3x3({0, 1, 0}, {0, 0, 1}), Matrix3x3());
    const Matrix3x3 turned = attitude(130, 20, -40);
    expectEqual(Matrix3x3(turned.getUpVector(), turned.getForwardVector()), turned);
}

TEST(Matrix3x3, TurnsAboutEachAxis) {
    const double quarter = 90 * degree;
    expectNear(createYawMatrix(quarter) * Vector(0, 0, 1), Vector(1, 0, 0));
    expectNear(createPitchMatrix(quarter) * Vector(0, 0, 1), Vector(0, -1, 0));
    expectNear(createRollMatrix(quarter) * Vector(1, 0, 0), Vector(0, 1, 0));
}

TEST(Matrix3x3, MultipliesAndTurnsBack) {
    const Matrix3x3 a = attitude(10, 20, 30);
    const Matrix3x3 b = attitude(-70, 5, 100);
    const Vector vector(1, -2, 3);
    expectNear((a * b) * vector, a * (b * vector));
    // The inverse of a rotation is its transpose, so the product is the identity.
    expectEqual(a * a.getTranspose(), Matrix3x3());
    // Exact equality needs the product to be worked out in double and rounded to single once, at
    // the end.
    EXPECT_EQ(a * Single(1, -2, 3), toSingle(a * vector));
}

TEST(Matrix3x3, IsWrittenForReaders) {
    EXPECT_EQ(Matrix3x3().toString(), "/1, 0, 0\\\n|0, 1, 0|\n\\0, 0, 1/\n");
    // Elements are given row by row and written with six significant digits.
    EXPECT_EQ(Matrix3x3(0.5, 1e-7, -2, 1.0 / 3, 0, 0, 0, 0, 1234567).toString(),
              "/0.5, 1e-07, -2\\\n|0.333333, 0, 0|\n\\0, 0, 1.23457e+06/\n");
}

TEST(Matrix3x3, LosesItsHeadingOnly) {
    expectEqual(removeHeadingFromMatrix(createYawMatrix(0.3)), Matrix3x3());
    expectEqual(removeHeadingFromMatrix(attitude(200, 15, -35)), attitude(0, 15, -35));
    // With the nose straight up, forward has no horizontal part to take a heading from, yet the
    // nose must stay up.
    const Matrix3x3 upright = createPitchMatrix(-90 * degree);
    EXPECT_NEAR(removeHeadingFromMatrix(upright).getForwardVector().Y, 1, 1e-12);
}

TEST(AttitudeIndicator, ShowsPitchAndRoll) {
    // Once the aircraft is inverted, pitch counts on over the top: 20 degrees at a roll of 120
    // show as 180 - 20 = 160. Roll runs from -90 to 270, so -120 shows as 240.
    struct {
        double pitch, roll, shownPitch, shownRoll;
    } const cases[] = {
        {0, 0, 0, 0},       {10, 0, 10, 0},      {-30, 20, -30, 20},  {5, -60, 5, -60},
        {0, 180, 180, 180}, {20, 120, 160, 120}, {0, -120, 180, 240},
    };
    for (double heading : {0.0, 75.0, 300.0})
        for (const auto& [pitch, roll, shownPitch, shownRoll] : cases) {
            const Matrix3x3 matrix = attitude(heading, pitch, roll);
            // The vectors are stretched differently, as the results must not depend on their
            // lengths.
            const Single forward = toSingle(matrix.getForwardVector()) * 3;
            const Single up = toSingle(matrix.getUpVector()) * 2;
            EXPECT_NEAR(CalcIndicatedPitch(forward, up), shownPitch, 1e-3) << pitch << ' ' << roll;
            EXPECT_NEAR(CalcIndicatedRoll(forward, up), shownRoll, 1e-3) << pitch << ' ' << roll;
        }
    EXPECT_NEAR(CalcIndicatedRoll({0, 0, 1}, {0.5f, 0.866f, 0}), 30, 0.01);
    // Flying straight up leaves no horizon to measure roll against, so 0 is the answer.
    EXPECT_EQ(CalcIndicatedRoll({0, 1, 0}, {0, 0, -1}), 0);
}

TEST(Matrix3x3, TurnsIrrlichtVectorsAlike) {
    const Matrix3x3 matrix = attitude(130, 20, -40);
    const irr::core::matrix4 matrix4 = Matrix3x32Matrix4x4(matrix);
    Single vector(1, -2, 3);
    // Worked out first, because transformVect overwrites its argument.
    const Single expected = matrix * vector;
    matrix4.transformVect(vector);
    EXPECT_LT((vector - expected).getLength(), 1e-5);
    // Elements 12 to 14 hold the translation in Irrlicht. With these zeros and the 1 in the corner
    // the matrix does nothing but rotate.
    for (int i : {3, 7, 11, 12, 13, 14}) EXPECT_EQ(matrix4[i], 0);
    EXPECT_EQ(matrix4[15], 1);
}
