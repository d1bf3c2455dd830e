#pragma once

#include "sensors/records/UATUplink_Data.h"

/// Who sent a ground uplink: its first 8 bytes.
struct UATUplinkHeader {
    void print() const;

    bool positionValid = false;
    bool utcCoupled = false;
    bool appDataValid = false;
    double longitude = 0;  // of the station, 0 to 360 degrees
    double latitude = 0;
    int slotId = 0;
    int tisbSiteId = 0;
};

/// What is missing at the end of a short package is 0.
UATUplinkHeader readUATUplinkHeader(const UATUplinkPackage& package);
