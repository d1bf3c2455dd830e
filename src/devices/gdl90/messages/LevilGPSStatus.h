#pragma once

#include "foundation/files/ByteReader.h"

struct LevilGPSStatus {
    void readFromRaw(ByteReader& message);
    void print() const;

    bool sbasValid = false;
    int numSats = 0;
    float power = 0;
    int outputRate = 0;
};
