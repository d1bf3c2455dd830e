#pragma once

#include <numeric>

#include "foundation/geo/units.h"
#include "foundation/math/Matrix3x3.h"
#include "foundation/math/SampleList.h"

// Bodies have x to the right, y up and z forward; the world has x east, y up and z north. An accelerometer
// measures gravity minus the acceleration of the flight path, in m/s². Times are seconds, speeds m/s.

using Vector3d = irr::core::vector3d<double>;

inline constexpr double halfTurnRadians = 3.141592654;

/// Up to this much, the direction of a measured acceleration is noise.
inline constexpr double weightlessAcc = 0.2;

inline const Vector3d upAxis(0, 1, 0);
inline const Vector3d forwardAxis(0, 0, 1);
inline const Vector3d accAtRest(0, -oneG, 0);

/// What a list of raw samples takes at most: one for each pass of the fusion thread.
inline constexpr double rawResolutionSecs = 0.001;

/// Of length 1; a zero vector stays as it is.
Vector3d directionOf(const Vector3d& vector);

/// The level unit vector in the world.
Vector3d trackDirection(double trackDeg);

/// Turns an attitude to the right, when multiplied from the left.
Matrix3x3 headingRotation(double headingDeg);

/// Half of the way from no rotation to this one.
Matrix3x3 halfOf(const Matrix3x3& rotation);

/// Of a body that flies where its nose points and turns by twice `halfTurn`, seen from halfway through.
Vector3d velocityChange(const Matrix3x3& halfTurn, double speedBefore, double speedAfter);

/// Axis times angle, in radians.
Vector3d rotationVectorOf(const Matrix3x3& rotation);

/// The attitude, heading about north, in which a body has gravity in the given direction of length 1.
Matrix3x3 Acceleration2RotationMatrix(const Vector3d& acc);

/// The degrees by which an attitude has to be turned to agree with the magnetometer, whose vector points away
/// from north.
double RotationAndMag2Heading(const Matrix3x3& rotation, const Vector3d& mag);

/// The attitude after that turn.
Matrix3x3 turnToMagneticHeading(const Matrix3x3& rotation, const Vector3d& mag);

/// False too for numbers so large that nothing can be computed with them.
bool isFinite(const Vector3d& vector);
bool isFinite(const Matrix3x3& matrix);

/// On the straight line through the two samples next to the time, also before the first and after the last.
/// The times must ascend.
template <class Value>
Value valueAt(const SampleList<Value>& series, double time) {
    if (series.size() < 2) return series.newest().value;
    std::size_t low = 1;
    std::size_t high = series.size() - 1;
    while (low < high) {
        const std::size_t middle = (low + high) / 2;
        if (series[middle].time > time) {
            high = middle;
        } else {
            low = middle + 1;
        }
    }
    const auto& before = series[low - 1];
    const auto& after = series[low];
    return (before.value * (after.time - time) + after.value * (time - before.time)) /
           (after.time - before.time);
}
