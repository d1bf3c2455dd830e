#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

/// Accelerations in m/s².
struct TalosAccMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// Takes over a part of what the message before it said.
    void smooth(const TalosAccMessage& previous);

    float accX = 0;
    float accY = 0;
    float accZ = 0;
};
