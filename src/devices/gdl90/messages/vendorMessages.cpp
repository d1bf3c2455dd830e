// What some makers send besides the standard messages.

#include "devices/gdl90/messages/FFAHRSMessage.h"
#include "devices/gdl90/messages/FFIdMessage.h"
#include "devices/gdl90/messages/LevilAoAMessage.h"
#include "devices/gdl90/messages/LevilGPSStatus.h"
#include "devices/gdl90/messages/StratuxAHRSMessage.h"
#include "devices/gdl90/messages/StratuxHeartbeatMessage.h"
#include "foundation/geo/units.h"

namespace {

/// Takes a signed number of 16 bits. False, with a value of 0, when `none` or nothing stands there.
bool readValue(ByteReader& message, double& value, double scale, std::uint16_t none = 0x7FFF) {
    const auto raw = message.big<std::uint16_t>();
    const bool available = message.ok() && raw != none;
    value = available ? static_cast<std::int16_t>(raw) * scale : 0;
    return available;
}

}  // namespace

void FFIdMessage::readFromRaw(ByteReader& message) {
    message.bytes(2);  // part of the id, version
    serialNumber = message.big<std::uint64_t>();
    deviceName.readFromRaw(message);
    deviceLongName.readFromRaw(message);
    isOwnShipMSLAltitude = message.big<std::uint32_t>() & 1;
}

void FFAHRSMessage::readFromRaw(ByteReader& message) {
    message.bytes(1);  // part of the id
    rollValid = readValue(message, roll, 0.1);
    pitchValid = readValue(message, pitch, 0.1);

    // The highest bit tells the kind of the heading, the next one is its sign.
    const auto kindAndHeading = message.big<std::uint16_t>();
    headingValid = message.ok() && kindAndHeading != 0xFFFF;
    isTrueHeading = !(kindAndHeading & 0x8000);
    const int tenths = static_cast<std::int16_t>(kindAndHeading << 1) / 2;
    heading = headingValid ? tenths / 10.0 : 0;

    indicatedAirspeedValid = readValue(message, indicatedAirspeed, 1, 0xFFFF);
    trueAirspeedValid = readValue(message, trueAirspeed, 1, 0xFFFF);
}

void StratuxHeartbeatMessage::readFromRaw(ByteReader& message) {
    const auto status = message.little<std::uint8_t>();
    isAHRSValid = status & 2;
    isGPSValid = status & 1;
    protocolVersion = status >> 2;
}

void StratuxAHRSMessage::readFromRaw(ByteReader& message) {
    constexpr double metresPerSecondPerFootPerMinute = metresPerFoot / 60;
    constexpr double lowestAltitude = -5000.5 * metresPerFoot;

    message.bytes(3);  // part of the id
    rollValid = readValue(message, roll, 0.1);
    pitchValid = readValue(message, pitch, 0.1);
    headingValid = readValue(message, heading, 0.1);
    slipSkidValid = readValue(message, slipSkid, 0.01);
    yawRateValid = readValue(message, yawRate, 0.1);
    gLoadValid = readValue(message, gLoad, 0.1 * oneG);
    indicatedAirspeedValid = readValue(message, indicatedAirspeed, 1);
    pressureAltitudeValid = readValue(message, pressureAltitude, metresPerFoot, 0xFFFF);
    if (pressureAltitudeValid) pressureAltitude += lowestAltitude;
    verticalSpeedValid = readValue(message, verticalSpeed, metresPerSecondPerFootPerMinute);
}

void LevilAoAMessage::readFromRaw(ByteReader& message) {
    message.bytes(3);  // part of the id
    const int angle = message.big<std::uint8_t>();
    aoaValid = angle != 255;
    aoa = static_cast<float>(angle * 0.01);
    const int temperature = message.big<std::uint8_t>();
    outsideTempValid = temperature != 255;
    outsideTemp = static_cast<float>(temperature - 50);
    speedOffset = message.big<std::int8_t>();
    altitudeOffset = message.big<std::int16_t>();
    turbineSpeed = message.big<std::uint16_t>();
}

void LevilGPSStatus::readFromRaw(ByteReader& message) {
    message.bytes(3);  // part of the id, version
    sbasValid = message.big<std::uint8_t>() == 3;
    numSats = message.big<std::uint8_t>();
    power = static_cast<float>(message.big<std::uint16_t>() * 0.1);
    outputRate = message.big<std::uint8_t>();
}
