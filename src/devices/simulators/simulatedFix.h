#pragma once

#include "sensors/records/GPS_Data.h"

/// A fix as good as one can be, still without time, place and speed.
inline GPS_Data makeSimulatedFix() {
    GPS_Data fix;
    fix.fixQuality = 1;
    fix.satellites = 99;
    fix.fixType = 3;
    fix.pdop = fix.hdop = fix.vdop = 1;
    fix.status = 1;
    fix.timeAvailable = fix.positionAvailable = fix.altitudeAvailable = fix.dopAvailable = true;
    fix.dateAvailable = fix.speedAvailable = fix.trackAvailable = true;
    return fix;
}
