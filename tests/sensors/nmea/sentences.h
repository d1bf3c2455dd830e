#pragma once

#include <cstdio>
#include <string>

#include "sensors/nmea/NMEA_Parser.h"

/// The sentence as a device sends it: "GPRMC,..." with "$", checksum and line end.
inline std::string frameSentence(const std::string& sentence) {
    char end[8];
    std::snprintf(end, sizeof end, "*%02X\r\n", calculateNMEAChecksum(sentence));
    return "$" + sentence + end;
}
