/*
 * Builds the byte strings that the two simulators would send, so that tests can hand them to the
 * sensors without a network. X-Plane's rows go out little-endian behind a short text header,
 * FlightGear's fields big-endian and without one.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "devices/simulators/FlightGearData.h"
#include "foundation/files/ByteWriter.h"

struct XPlaneRow {
    int index;
    std::array<float, 8> values;
};

inline std::string makeXPlaneDatagram(const std::vector<XPlaneRow>& rows) {
    ByteWriter bytes;
    bytes.text("DATA*");
    for (const XPlaneRow& row : rows) {
        bytes.little<std::int32_t>(row.index);
        for (const float value : row.values) bytes.little<float>(value);
    }
    return bytes.getBytes();
}

inline std::string makeFlightGearDatagram(const FlightGearData& data) {
    ByteWriter bytes;
    for (const double value :
         {data.pitch, data.heading, data.roll, data.rate[0], data.rate[1], data.rate[2], data.acc[0],
          data.acc[1], data.acc[2], data.groundTrack, data.groundSpeed, data.altitude, data.latitude,
          data.longitude, data.verticalSpeed, data.temperature})
        bytes.big<double>(value);
    /* The fields carry no marks, so their order is the format: 16 doubles, 6 integers and 2
       doubles make 168 bytes. */
    for (const int value : {data.hour, data.minute, data.second, data.day, data.month, data.year})
        bytes.big<std::int32_t>(value);
    bytes.big<double>(data.pressure);
    bytes.big<double>(data.airSpeed);
    return bytes.getBytes();
}
