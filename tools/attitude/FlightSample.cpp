/*
 * Builds GNSS fixes and attitude matrices from plain numbers, and takes two attitudes apart into
 * angles to compare them. Angles come in degrees, while the matrix functions get radians, with
 * pitch and roll negated.
 */
#include "FlightSample.h"

#include "ahrs/series/ticks.h"

GPS_Data makeFix(double time, double longitude, double latitude, double altitude, double speed,
                 double trackDeg) {
    GPS_Data fix;
    fix.timeStamp = tickOf(time);
    fix.longitude = longitude;
    fix.latitude = latitude;
    fix.altitude = altitude;
    // Comes in m/s and is kept in knots: 50 m/s become about 97.
    fix.groundSpeed = speed / metresPerSecondPerKnot;
    fix.groundTrack = Angle0to360(trackDeg);
    fix.fixQuality = fix.status = 1;
    fix.fixType = 3;
    fix.satellites = 9;
    fix.pdop = 1.5;
    fix.positionAvailable = fix.altitudeAvailable = fix.speedAvailable = fix.trackAvailable = true;
    return fix;
}

Matrix3x3 makeAttitude(double heading, double pitch, double roll) {
    return createYawMatrix(heading / degreesPerRadian) * createPitchMatrix(-pitch / degreesPerRadian) *
           createRollMatrix(-roll / degreesPerRadian);
}

AttitudeError::AttitudeError(const Matrix3x3& shown, const Matrix3x3& truth) {
    const auto anglesOf = [](const Matrix3x3& attitude) {
        const auto& m = attitude.elements;
        // The second argument for the pitch cannot be negative, which keeps the pitch within ±90°.
        return Vector3d(std::atan2(-m[3], m[4]), std::atan2(m[5], std::hypot(m[2], m[8])),
                        std::atan2(m[2], m[8]));
    };
    // Without the wrap, headings of 359° and 1° would count as 358° apart instead of 2°.
    const Vector3d difference = Angle180((anglesOf(shown) - anglesOf(truth)) * degreesPerRadian);
    roll = std::abs(difference.X);
    pitch = std::abs(difference.Y);
    heading = std::abs(difference.Z);
}
