#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

/// What FlightGear sends in one datagram: these fields in this order, each with its highest byte first.
struct FlightGearData {
    /// Nothing unless the datagram has the size of a record.
    static std::optional<FlightGearData> decode(std::string_view datagram);

    /// To the console, for diagnosis.
    void print() const;

    // Radians
    double pitch = 0;
    double heading = 0;
    double roll = 0;

    std::array<double, 3> rate{};  // of rotation
    std::array<double, 3> acc{};   // m/s²
    double groundTrack = 0;        // degrees
    double groundSpeed = 0;        // knots
    double altitude = 0;           // metres above mean sea level
    double latitude = 0;
    double longitude = 0;
    double verticalSpeed = 0;  // m/s
    double temperature = 0;    // °C, outside

    // UTC
    std::int32_t hour = 0;
    std::int32_t minute = 0;
    std::int32_t second = 0;
    std::int32_t day = 0;
    std::int32_t month = 0;
    std::int32_t year = 0;

    double pressure = 0;  // static, mbar
    double airSpeed = 0;  // indicated, knots
};
