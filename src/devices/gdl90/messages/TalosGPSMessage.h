#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

struct TalosGPSMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    bool hasFix = false;
    std::uint8_t numberOfSatellites = 0;

    // UTC
    std::uint8_t hours = 0;
    std::uint8_t minutes = 0;
    std::uint8_t seconds = 0;
    int milliseconds = 0;
    bool hasTime = false;

    float latitude = 0;
    float longitude = 0;
    float altitude = 0;     // metres
    float groundspeed = 0;  // m/s
    float groundtrack = 0;  // degrees
};
