#pragma once

#include "foundation/files/ByteReader.h"

struct LevilAoAMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    bool aoaValid = false;
    float aoa = 0;  // angle of attack, as a part of the greatest
    bool outsideTempValid = false;
    float outsideTemp = 0;  // °F
    float speedOffset = 0;
    float altitudeOffset = 0;
    float turbineSpeed = 0;
};
