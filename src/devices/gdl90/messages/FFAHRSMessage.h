#pragma once

#include "foundation/files/ByteReader.h"

/// ForeFlight's extension: the own attitude. Nose up and right wing down are positive.
struct FFAHRSMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    // Degrees
    double roll = 0;
    bool rollValid = false;
    double pitch = 0;
    bool pitchValid = false;
    double heading = 0;
    bool headingValid = false;
    bool isTrueHeading = true;  // else magnetic

    // Knots
    double indicatedAirspeed = 0;
    bool indicatedAirspeedValid = false;
    double trueAirspeed = 0;
    bool trueAirspeedValid = false;
};
