#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

/// Turn rates in radians per second.
struct TalosGyroMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// Takes over a part of what the message before it said.
    void smooth(const TalosGyroMessage& previous);

    float gyroX = 0;
    float gyroY = 0;
    float gyroZ = 0;
};
