#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

struct TalosAttitudeMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// Takes over a part of what the message before it said.
    void smooth(const TalosAttitudeMessage& previous);

    // Radians. Nose down and right wing up are positive.
    float roll = 0;
    float pitch = 0;
    float yaw = 0;

    float slipBall = 0;
    float turnCoordinator = 0;
    float qx = 0;
    float qy = 0;
    float qz = 0;
    float qw = 0;
};
