/*
 * Checks quaternions as rotations: to matrices and back, to angle and axis, the angle between two
 * of them, blending, and removing a part of a rotation. A quaternion and its negative are the same
 * rotation, so some tests compare up to the sign and others demand the exact components. Angles
 * are in radians.
 */
#include "foundation/math/Quaternion.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>

using testing::DoubleNear;
using testing::Pointwise;

namespace {

constexpr double pi = std::numbers::pi;

Quaternion about(double x, double y, double z, double angle) {
    // The axis is scaled to length 1, so callers can pass any direction except zero, which would
    // divide by zero.
    const double length = std::sqrt(x * x + y * y + z * z);
    return Quaternion().fromAngleAxis(x / length, y / length, z / length, angle);
}

void expectEqual(const Quaternion& a, const Quaternion& b) {
    // Here the sign counts: a quaternion and its negative are different.
    const auto components = [](const Quaternion& q) { return std::array{q.x, q.y, q.z, q.w}; };
    EXPECT_THAT(components(a), Pointwise(DoubleNear(1e-9), components(b)));
}

void expectSameRotation(const Quaternion& a, const Quaternion& b) {
    // For unit quaternions the dot product is 1 or -1 just when they are the same rotation, so the
    // sign is dropped. Other lengths would spoil the measure.
    EXPECT_NEAR(std::abs(a.dotProduct(b)), 1, 1e-12);
}

}  // namespace

TEST(Quaternion, BecomesAMatrixAndComesBack) {
    std::mt19937 random(1);
    std::normal_distribution<double> component;
    for (int i = 0; i < 10000; ++i) {
        // Every second one is a half turn, or nearly: the sum of the diagonal is of no use there.
        const double w = i % 2 == 0 ? component(random) : 1e-5 * (i % 5);
        // Odd rounds have w between 0 and 4e-5, with an exact 0 whenever i is a multiple of 5.
        Quaternion quaternion(component(random), component(random), component(random), w);
        quaternion.normalize();
        const Matrix3x3 matrix = quaternion.toMatrix();
        ASSERT_NEAR(std::abs(Quaternion(matrix).dotProduct(quaternion)), 1, 1e-12);
        ASSERT_THAT(Quaternion(matrix).toMatrix().elements, Pointwise(DoubleNear(1e-9), matrix.elements));
    }
}

TEST(Quaternion, TurnsAsTheMatricesDo) {
    expectSameRotation(Quaternion(createPitchMatrix(0.3)), about(1, 0, 0, 0.3));
    expectSameRotation(Quaternion(createYawMatrix(2.8)), about(0, 1, 0, 2.8));
    // Half turns to the left and to the right end in the same place.
    expectSameRotation(Quaternion(createRollMatrix(-pi)), about(0, 0, 1, pi));
}

TEST(Quaternion, TellsItsAngleAndAxis) {
    double x, y, z, angle;
    Quaternion().toAngleAxis(x, y, z, angle);
    // Without a rotation no axis is defined, so the Y axis is given with angle 0.
    EXPECT_EQ((std::array{x, y, z, angle}), (std::array{0.0, 1.0, 0.0, 0.0}));

    // An angle above pi is kept and not turned into the shorter 2 * pi - 5 about the opposite
    // axis.
    about(0, 3, 4, 5).toAngleAxis(x, y, z, angle);
    EXPECT_THAT((std::array{x, y, z, angle}), Pointwise(DoubleNear(1e-12), {0.0, 0.6, 0.8, 5.0}));
}

TEST(Quaternion, MeasuresTheAngleToAnother) {
    const Quaternion a = about(1, 2, 3, 0.5);
    const Quaternion b = about(1, 2, 3, 2);
    EXPECT_NEAR(a.angleWith(b), 1.5, 1e-12);
    EXPECT_NEAR(a.angleWith(b * -1), 1.5, 1e-12);
    // The dot product is a little above 1 here, and an arc cosine of that would be NaN.
    EXPECT_EQ(a.angleWith(a * (1 + 1e-15)), 0);
}

TEST(Quaternion, BlendsAlongTheShorterWay) {
    const Quaternion from = about(1, 2, 3, 0.5);
    // The last argument of slerp is the angle below which it blends linearly: 0.51 is 0.01 from
    // the start, under the 0.05. For 3.0 a part of 0.3 ends at 0.5 + 0.3 * 2.5 = 1.25.
    for (double angle : {0.51, 3.0})  // the first one in a straight line
        for (double part : {0.0, 0.3, 1.0}) {
            const Quaternion to = about(1, 2, 3, angle);
            const Quaternion expected = about(1, 2, 3, 0.5 + part * (angle - 0.5));
            expectSameRotation(Quaternion().slerp(from, to, part, 0.05), expected);
            expectSameRotation(Quaternion().slerp(from, to * -1, part, 0.05), expected);
        }
    Quaternion mine = from;
    // The target is also an input, so it must not be overwritten too early. The result carries the
    // sign of the second quaternion, which means that the start is the one turned over.
    mine.slerp(mine, mine * -1, 0.7, 0.05);
    expectEqual(mine, from * -1);
}

TEST(Quaternion, TurnsTowardsAnotherStepByStep) {
    const Quaternion from = about(1, 2, 3, 0.5);
    const Quaternion to = about(1, 2, 3, 2.5);
    // Steps of zero or less stay at the start, and 2.1 stops at the end, which is 2.0 away. Equal
    // ends, as in the last line, leave no angle to divide by.
    expectEqual(Quaternion().slerpByAngle(from, to, 0, 0.05), from);
    expectEqual(Quaternion().slerpByAngle(from, to, -1, 0.05), from);
    expectEqual(Quaternion().slerpByAngle(from, to, 0.25, 0.05), about(1, 2, 3, 0.75));
    expectEqual(Quaternion().slerpByAngle(from, to, 2.1, 0.05), to);
    expectEqual(Quaternion().slerpByAngle(from, from, 0.1, 0.05), from);
}

TEST(Quaternion, LosesItsRotationAroundADirection) {
    expectEqual(about(0, 1, 0, 1.2).subtractRotationAround(0, 1, 0), Quaternion());
    expectEqual(about(0, 1, 0, 1.2).subtractRotationAround(1, 0, 0), about(0, 1, 0, 1.2));
    // The rotation is taken as axis times angle: (0.6, 0.8, 0) * 0.5 is (0.3, 0.4, 0), and without
    // its Y part 0.3 about X remains.
    Quaternion tilted = about(3, 4, 0, 0.5) * 2;
    expectEqual(tilted.subtractRotationAround(0, 1, 0), about(1, 0, 0, 0.3));
    // The call has scaled its own object to length 1 but left its rotation alone.
    expectEqual(tilted, about(3, 4, 0, 0.5));
}
