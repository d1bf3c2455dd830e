#pragma once

#include <cstdint>

#include "devices/gdl90/messages/GDL90Text.h"

/// ForeFlight's extension: who the receiver is.
struct FFIdMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    std::uint64_t serialNumber = ~std::uint64_t{0};
    GDL90Text<8> deviceName;
    GDL90Text<16> deviceLongName;
    bool isOwnShipMSLAltitude = true;  // else the altitude by satellite is that above the ellipsoid
};
