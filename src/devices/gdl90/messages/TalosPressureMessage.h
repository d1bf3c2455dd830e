#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

struct TalosPressureMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// Takes over a part of what the message before it said.
    void smooth(const TalosPressureMessage& previous);

    float staticPressure = 0;  // hPa
    float pitotPressure = 0;
    float airspeed = 0;  // m/s
};
