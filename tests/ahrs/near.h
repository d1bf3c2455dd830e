/*
 * Matchers for vectors and attitudes, together with the sensor readings that belong to an
 * attitude, for use by the tests of fusion, fixes and series.
 */
#pragma once

#include <gmock/gmock.h>

#include "FlightSample.h"

inline auto IsNear(const Vector3d& vector, double tolerance = 1e-6) {
    using testing::DoubleNear;
    using testing::Field;
    // The tolerance applies to each component, not to the distance.
    return testing::AllOf(Field("X", &Vector3d::X, DoubleNear(vector.X, tolerance)),
                          Field("Y", &Vector3d::Y, DoubleNear(vector.Y, tolerance)),
                          Field("Z", &Vector3d::Z, DoubleNear(vector.Z, tolerance)));
}

/// In degrees; see makeAttitude().
inline auto IsAttitude(double heading, double pitch, double roll, double tolerance = 0.01) {
    const auto getErrors = [=](const Matrix3x3& attitude) {
        const AttitudeError error(attitude, makeAttitude(heading, pitch, roll));
        return std::vector{error.heading, error.pitch, error.roll};
    };
    // Le() bounds from above, so the errors have to come as magnitudes.
    return testing::ResultOf("errors of heading, pitch and roll", getErrors,
                             testing::Each(testing::Le(tolerance)));
}

/// What sensors at rest read in an attitude, where the field dips by 65°.
inline Vector3d accIn(const Matrix3x3& attitude) { return attitude.getTranspose() * accAtRest; }
// The transpose turns a vector of the world into the aircraft's axes. 43 vertical to 20 level
// gives the dip: atan(43 / 20) = 65°.
inline Vector3d magIn(const Matrix3x3& attitude) { return attitude.getTranspose() * Vector3d(0, 43, -20); }
