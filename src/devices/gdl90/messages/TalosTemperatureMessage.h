#pragma once

#include "devices/gdl90/messages/ATalosMessage.h"

struct TalosTemperatureMessage : ATalosMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// Takes over a part of what the message before it said.
    void smooth(const TalosTemperatureMessage& previous);

    float temperature = 0;  // °C
};
