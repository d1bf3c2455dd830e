#pragma once

#include <cstdint>

#include "devices/gdl90/messages/GDL90Text.h"
#include "foundation/geo/ChartPosition.h"

/// What the receiver knows of another aircraft.
struct TrafficGDL90Message {
    void readFromRaw(ByteReader& message);
    void print() const;

    bool trafficAlertStatus = false;
    int addressType = 1;
    std::uint32_t address = 0;  // 24 bits
    bool posAvail = false;
    ChartPosition pos;
    double pressureAltitude = 0;  // metres
    bool altitudeValid = false;
    int miscId = 0;  // what `track` is: 0 nothing, 1 track, 2 magnetic heading, 3 true heading
    bool isExtrapolated = true;
    bool isAirborne = false;
    std::uint8_t navigationIntegrityCategory = 0;
    std::uint8_t navigationAccuracyCategoryPosition = 0;
    double velocity = 0;  // over ground, knots
    bool velocityAvailable = false;
    double verticalSpeed = 0;  // m/s
    bool verticalSpeedAvailable = false;
    double track = 0;  // degrees
    std::uint8_t emitterCategory = 0;
    GDL90Text<8> callSign;
    std::uint8_t emergencyPriorityCode = 0;
};
