#pragma once

#include <cstdint>
#include <string>

class ByteReader;
class ByteWriter;

/// Another aircraft, as far as it is known.
class TrafficElement {
public:
    static constexpr std::int32_t invalidInt = -100000;
    static constexpr float invalidAngle = -360;
    static constexpr std::size_t imageSize = 53;

    bool hasPosition() const;
    bool hasAltitude() const { return altitude != invalidInt; }
    bool hasVelocity() const { return velocity != invalidInt; }
    bool hasClimbRate() const { return climbRate != invalidInt; }
    bool hasTrack() const { return track != invalidAngle; }

    void write(ByteWriter& image) const;
    void read(ByteReader& image);
    void print() const;

    std::uint32_t icaoAddress = 0;
    double longitude = invalidAngle;
    double latitude = invalidAngle;
    std::int32_t altitude = invalidInt;   // feet, by the standard pressure
    std::int32_t velocity = invalidInt;   // knots
    std::int32_t climbRate = invalidInt;  // feet per minute
    std::int32_t squawk = 0;
    std::int32_t capabilityIndex = 100000;  // from 8 to 10 it tells how near a target without position is
    float track = invalidAngle;             // degrees
    std::string name;                       // callsign; its first nine bytes are recorded and sent
};
