#pragma once

#include <cstddef>

#include "sensors/records/UATUplink_Data.h"

// The frames that follow the header of a ground uplink, one behind the other. A frame has two bytes with its
// type and the length of the rest. An offset counts from the start of the package; behind its end there are
// only empty frames of type 0.

constexpr std::size_t firstUATIFrameOffset = 8;
constexpr std::size_t uatIFrameHeaderSize = 2;
constexpr unsigned fisbFrameType = 0;  // its content begins with a UATFISBHeader

unsigned getUATIFrameLength(std::size_t offset, const UATUplinkPackage& package);
unsigned getUATIFrameType(std::size_t offset, const UATUplinkPackage& package);

/// 0 when there is no room for another frame, the size of the package when the next one is empty: both are
/// the end.
std::size_t getNextUATIFrameOffset(std::size_t offset, const UATUplinkPackage& package);
