#pragma once

#include "foundation/files/ByteReader.h"

/// The own altitude by satellite.
struct OwnShipGeoAltGDL90Message {
    void readFromRaw(ByteReader& message);
    void print() const;

    double altitude = 0;  // metres, above what depends on the receiver
    bool vfomAvailable = false;
    bool vfomWarning = true;
    double vfom = 0;  // likely error of the altitude, metres
};
