/*
 * Encodes flight data and weather texts as the bytes of single messages, which the caller still
 * has to frame. Each function writes its fields in the fixed order of its message with a
 * ByteWriter, so no line can move without changing the format. Most values are converted from
 * metric units to scaled integers first. Byte order differs between the messages, hence the mix of
 * big and little.
 */
#include "messages.h"

#include <algorithm>
#include <cmath>

#include "foundation/files/ByteWriter.h"
#include "foundation/geo/units.h"
#include "textUplink.h"

namespace {

// Rounds to the nearest, where a bare cast would cut towards 0.
int toInt(double value) { return static_cast<int>(std::lround(value)); }

std::string padded(std::string text, std::size_t size) {
    // Also cuts longer texts, so the fields behind keep their place.
    text.resize(size, ' ');
    return text;
}

std::string report(std::uint8_t id, const FlightReport& flight) {
    constexpr double degreesPerUnit = 180.0 / (1 << 23);
    constexpr int isTrueTrack = 1;
    // Brings 350 to -10, as the field is a signed 24-bit number that spans -180 to 180.
    const double longitude = std::remainder(flight.position.longitude, 360);
    // Steps of 25 feet from -1000 up: 3000 feet become 160. The limit leaves out 0xFFF, which
    // means that the altitude is unknown.
    const int altitude = std::clamp(toInt((flight.pressureAltitude / metresPerFoot + 1000) / 25), 0, 0xFFE);
    // Steps of 64 feet per minute: 4 m/s are 787 feet per minute and become 12.
    const int climb = std::clamp(toInt(flight.climb / metresPerFoot * 60 / 64), -510, 510);

    ByteWriter message;
    message.big<std::uint8_t>(id);
    message.big<std::uint8_t>(0);
    message.big<std::uint32_t, 3>(flight.address);
    message.big<std::int32_t, 3>(toInt(flight.position.latitude / degreesPerUnit));
    message.big<std::int32_t, 3>(toInt(longitude / degreesPerUnit));
    // Twelve bits of altitude, then four flags: 160 in the air gives 0xA09.
    message.big<std::uint16_t>(
        static_cast<std::uint16_t>(altitude << 4 | (flight.isAirborne ? 8 : 0) | isTrueTrack));
    message.big<std::uint8_t>(0xA9);  // as exact as usual
    // Twelve bits each for knots and climb. Without the mask the sign of a descent would overwrite
    // the speed: 60 knots and -5 give 0x03CFFB.
    message.big<std::int32_t, 3>(toInt(flight.speed / metresPerSecondPerKnot) << 12 | (climb & 0xFFF));
    // Just below 360 degrees this rounds to 256, which the cast turns into 0, north again.
    message.big<std::uint8_t>(static_cast<std::uint8_t>(toInt(flight.track * 256 / 360)));
    message.big<std::uint8_t>(1);  // a light aircraft
    message.text(padded(flight.callsign, 8));
    message.big<std::uint8_t>(0);
    return message.getBytes();
}

}  // namespace

std::string heartbeat(int secondsOfDay) {
    ByteWriter message;
    message.little<std::uint8_t>(0x00);
    message.little<std::uint8_t>(0x81);  // works, has a position
    // The seconds of a day need 17 bits. The highest goes into this byte, the other 16 follow:
    // 70000 gives 0x81 and 4464.
    message.little<std::uint8_t>(secondsOfDay > 0xFFFF ? 0x81 : 0x01);
    message.little<std::uint16_t>(static_cast<std::uint16_t>(secondsOfDay));
    message.little<std::uint16_t>(0);
    return message.getBytes();
}

std::string identification(const std::string& name) {
    ByteWriter message;
    message.big<std::uint16_t>(0x6500);
    message.big<std::uint8_t>(1);
    message.big<std::uint64_t>(1);
    message.text(padded("Sample", 8));
    message.text(padded(name, 16));
    message.big<std::uint32_t>(1);  // altitudes are above mean sea level
    return message.getBytes();
}

std::string ownReport(const FlightReport& flight) { return report(0x0A, flight); }
std::string trafficReport(const FlightReport& flight) { return report(0x14, flight); }

std::string uplink(const std::vector<std::string>& texts) {
    constexpr std::size_t payloadSize = 432;
    UATUplinkPackage payload = makeTextUplink(texts);
    // The message has a fixed length, so short payloads are filled up and anything beyond 432
    // bytes is cut off.
    payload.resize(payloadSize);
    ByteWriter message;
    message.little<std::uint8_t>(0x07);
    message.little<std::uint32_t, 3>(0xFFFFFF);  // no time of reception
    message.text(std::string(payload.begin(), payload.end()));
    return message.getBytes();
}

std::string altitudeBySatellite(const FlightReport& flight) {
    ByteWriter message;
    message.big<std::uint8_t>(0x0B);
    // Steps of 5 feet: 1000 m become 656.
    message.big<std::int16_t>(static_cast<std::int16_t>(toInt(flight.altitude / metresPerFoot / 5)));
    message.big<std::uint16_t>(5);  // metres it may be wrong
    return message.getBytes();
}

std::string fix(const FlightReport& flight, int secondsOfDay, double secs) {
    ByteWriter message;
    message.little<std::uint8_t>(0x42);
    // The time of day is split into hours, minutes and seconds: 45296 gives 12, 34 and 56.
    for (const int value : {1, 1, 11, secondsOfDay / 3600, secondsOfDay / 60 % 60, secondsOfDay % 60, 0, 0})
        message.little<std::uint8_t>(static_cast<std::uint8_t>(value));
    message.little<double>(secs);
    // Metres, m/s and degrees go out as they are, unlike in the other messages.
    for (const double value :
         {flight.position.latitude, flight.position.longitude, flight.altitude, flight.speed, flight.track})
        message.little<float>(static_cast<float>(value));
    return message.getBytes();
}

std::string attitude(const Attitude& attitude, const FlightReport& flight) {
    // Angles, turn rate and load are in tenths, speed in knots, height in feet and climb in feet
    // per minute. Each must fit 16 signed bits; with its offset the pressure altitude does so up
    // to some 27,700 feet.
    const double values[] = {attitude.bank * 10,
                             attitude.pitch * 10,
                             attitude.heading * 10,
                             0,  // no slip
                             attitude.turnRate * 10,
                             attitude.load * 10,
                             attitude.indicatedAirspeed / metresPerSecondPerKnot,
                             flight.pressureAltitude / metresPerFoot + 5000.5,
                             flight.climb / metresPerFoot * 60};
    ByteWriter message;
    message.big<std::uint32_t>(0x4C450101);
    for (const double value : values) message.big<std::int16_t>(static_cast<std::int16_t>(toInt(value)));
    return message.getBytes();
}
