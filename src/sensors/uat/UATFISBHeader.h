#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "sensors/records/UATUplink_Data.h"

/// What a frame with a weather or flight information product begins with.
struct UATFISBHeader {
    void print() const;

    bool a_flag = false;
    bool g_flag = false;
    bool p_flag = false;
    bool s_flag = false;
    bool monthday_valid = false;
    bool seconds_valid = false;
    std::uint16_t product_id = 0;  // see fisbProducts.h
    std::uint8_t month = 0;
    std::uint8_t day = 0;
    std::uint8_t hours = 0;
    std::uint8_t minutes = 0;
    std::uint8_t seconds = 0;
    std::span<const std::uint8_t> payload;  // lies in the package
};

/// False when the frame at the offset holds no whole header or reaches beyond the package. What the frame
/// doesn't tell keeps its value.
bool readUATFISBHeader(UATFISBHeader& header, std::size_t offset, const UATUplinkPackage& package);
