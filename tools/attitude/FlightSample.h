#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ahrs/series/motion.h"
#include "sensors/records/GPS_Data.h"

/// What raw sensors read at one moment of a flight, and the attitude that they should lead to.
struct FlightSample {
    double time = 0;
    Vector3d acc;
    Vector3d gyro;  // the mean since the sample before
    Vector3d mag;
    std::optional<GPS_Data> newFix;
    Matrix3x3 attitude;
};

/// A complete and trusted fix.
GPS_Data makeFix(double time, double longitude, double latitude, double altitude, double speed,
                 double trackDeg);

/// From degrees as a pilot counts them: nose up and right wing down are positive.
Matrix3x3 makeAttitude(double heading, double pitch, double roll);

/// By how many degrees two attitudes differ.
struct AttitudeError {
    AttitudeError() = default;
    AttitudeError(const Matrix3x3& shown, const Matrix3x3& truth);

    double roll = 0;
    double pitch = 0;
    double heading = 0;
};
