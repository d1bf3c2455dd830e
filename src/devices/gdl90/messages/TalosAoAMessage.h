#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

/// Angles of attack in degrees.
struct TalosAoAMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// Takes over a part of what the message before it said.
    void smooth(const TalosAoAMessage& previous);

    float AoA = 0;
    float cleanAoA = 0;  // the greatest with flaps up
    float dirtyAoA = 0;  // the greatest with flaps down
};
