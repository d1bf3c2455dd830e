#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/geo/ChartPosition.h"

// Messages as receivers send them, still without frames.

/// What is said of any aircraft.
struct FlightReport {
    std::uint32_t address;
    std::string callsign;
    ChartPosition position;
    double altitude;          // above mean sea level, metres
    double pressureAltitude;  // metres
    double speed;             // m/s
    double climb;             // m/s
    double track;             // degrees
    bool isAirborne;
};

/// What is measured in the own one. Degrees.
struct Attitude {
    double bank;
    double pitch;
    double heading;
    double turnRate;           // per second
    double load;               // g
    double indicatedAirspeed;  // m/s
};

std::string heartbeat(int secondsOfDay);
std::string identification(const std::string& name);
std::string ownReport(const FlightReport& flight);
std::string trafficReport(const FlightReport& flight);
std::string altitudeBySatellite(const FlightReport& flight);
std::string fix(const FlightReport& flight, int secondsOfDay, double secs);
/// Weather reports as a ground station sends them; some 500 characters fit.
std::string uplink(const std::vector<std::string>& texts);
std::string attitude(const Attitude& attitude, const FlightReport& flight);
