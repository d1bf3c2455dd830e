// The messages that every receiver sends.

#include <algorithm>

#include "devices/gdl90/messages/HeartbeatGDL90Message.h"
#include "devices/gdl90/messages/OwnShipGeoAltGDL90Message.h"
#include "devices/gdl90/messages/TrafficGDL90Message.h"
#include "devices/gdl90/messages/UATUplinkGDL90Message.h"
#include "foundation/geo/units.h"

void HeartbeatGDL90Message::readFromRaw(ByteReader& message) {
    statusByte1 = message.little<std::uint8_t>();
    statusByte2 = message.little<std::uint8_t>();
    const std::uint32_t highestBit = statusByte2 >> 7;
    secondsSinceMidnight = highestBit << 16 | message.little<std::uint16_t>();
    messageCount = message.little<std::uint16_t>();
}

void TrafficGDL90Message::readFromRaw(ByteReader& message) {
    constexpr double degreesPerUnit = 2.14576721191406e-05;
    constexpr double verticalSpeedPerUnit = 64 * metresPerFoot / 60;

    const int alertAndType = message.big<std::uint8_t>();
    trafficAlertStatus = alertAndType >> 4 == 1;
    addressType = std::min(alertAndType & 0xF, 6);
    address = message.big<std::uint32_t, 3>();

    const int latitude = message.big<std::int32_t, 3>();
    const int longitude = message.big<std::int32_t, 3>();
    pos = {longitude * degreesPerUnit, latitude * degreesPerUnit};

    const int altitudeAndMisc = message.big<std::uint16_t>();
    const int altitude = altitudeAndMisc >> 4;
    altitudeValid = altitude != 0xFFF;
    pressureAltitude = altitudeValid ? (altitude * 25 - 1000) * metresPerFoot : 0;
    miscId = altitudeAndMisc & 3;
    isExtrapolated = altitudeAndMisc & 4;
    isAirborne = altitudeAndMisc & 8;

    const int categories = message.big<std::uint8_t>();
    navigationIntegrityCategory = categories >> 4;
    navigationAccuracyCategoryPosition = categories & 0xF;
    posAvail = latitude != 0 || longitude != 0 || navigationIntegrityCategory != 0;

    const int speeds = message.big<std::int32_t, 3>();
    const int groundSpeed = speeds >> 12 & 0xFFF;
    velocityAvailable = groundSpeed != 0xFFF;
    velocity = velocityAvailable ? groundSpeed : 0;
    const int climb = speeds & 0xFFF;
    verticalSpeedAvailable = climb != 0x800;
    verticalSpeed = verticalSpeedAvailable ? ((climb ^ 0x800) - 0x800) * verticalSpeedPerUnit : 0;

    track = message.big<std::uint8_t>() * 360 / 256.0;
    emitterCategory = message.big<std::uint8_t>();
    callSign.readFromRaw(message);
    emergencyPriorityCode = message.big<std::uint8_t>() >> 4;
}

void OwnShipGeoAltGDL90Message::readFromRaw(ByteReader& message) {
    altitude = message.big<std::int16_t>() * 5 * metresPerFoot;
    const int vfomAndWarning = message.big<std::uint16_t>();
    vfomAvailable = message.ok() && vfomAndWarning != 0x7FFF;
    vfomWarning = vfomAndWarning & 0x8000;
    vfom = vfomAndWarning & 0x7FFF;
}

void UATUplinkGDL90Message::readFromRaw(ByteReader& message) {
    tor = message.little<std::uint32_t, 3>();
    torvalid = tor != 0xFFFFFF;
    std::ranges::copy(message.bytes(std::min(message.left(), payload.size())), payload.begin());
}
