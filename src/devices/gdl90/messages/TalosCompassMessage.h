#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

/// Headings in degrees.
struct TalosCompassMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// Takes over a part of what the message before it said.
    void smooth(const TalosCompassMessage& previous);

    float heading = 0;  // magnetic
    float trueHeading = 0;
};
