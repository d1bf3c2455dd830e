#pragma once

#include "foundation/files/ByteReader.h"
#include "foundation/geo/units.h"

/// Attitude and air data of a Stratux. Nose up and right wing down are positive.
struct StratuxAHRSMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    double roll = 0;  // degrees
    bool rollValid = false;
    double pitch = 0;  // degrees
    bool pitchValid = false;
    double heading = 0;  // degrees
    bool headingValid = false;
    double slipSkid = 0;
    bool slipSkidValid = false;
    double yawRate = 0;  // degrees per second
    bool yawRateValid = false;
    double gLoad = oneG;  // m/s²
    bool gLoadValid = false;
    double indicatedAirspeed = 0;  // knots
    bool indicatedAirspeedValid = false;
    double pressureAltitude = 0;  // metres
    bool pressureAltitudeValid = false;
    double verticalSpeed = 0;  // m/s
    bool verticalSpeedValid = false;
};
