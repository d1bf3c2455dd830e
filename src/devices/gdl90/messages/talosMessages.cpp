#include <cmath>
#include <iostream>

#include "devices/gdl90/messages/TalosAccMessage.h"
#include "devices/gdl90/messages/TalosAoAMessage.h"
#include "devices/gdl90/messages/TalosAttitudeMessage.h"
#include "devices/gdl90/messages/TalosCompassMessage.h"
#include "devices/gdl90/messages/TalosGPSMessage.h"
#include "devices/gdl90/messages/TalosGyroMessage.h"
#include "devices/gdl90/messages/TalosPressureMessage.h"
#include "devices/gdl90/messages/TalosTemperatureMessage.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"
#include "sensors/core/faultReports.h"

namespace {

/// False also for what is no number.
template <class Number>
bool isBetween(Number value, std::type_identity_t<Number> low, std::type_identity_t<Number> high) {
    return low < value && value < high;
}

/// Exactly 0 is what a sensor sends that has no angle yet.
bool isAngle(float radians) { return isBetween(std::abs(radians), 1.7453292e-05F, 6.2832026F); }
bool isHeading(float degrees) { return isAngle(static_cast<float>(degrees / degreesPerRadian)); }

constexpr double keptPart = 0.7;  // of the value before

void smoothValue(float& value, float previous) {
    value = static_cast<float>(keptPart * previous + (1 - keptPart) * value);
}

/// In degrees, the shorter way round. Gives -180 to 180.
double filter_iir_m180_p180(double value, double previous) {
    return Angle180(value + keptPart * Angle180(previous - value));
}

void smoothDegrees(float& angle, float previous) {
    angle = static_cast<float>(filter_iir_m180_p180(angle, previous));
}

void smoothRadians(float& angle, float previous) {
    angle = static_cast<float>(filter_iir_m180_p180(angle * degreesPerRadian, previous * degreesPerRadian) /
                               degreesPerRadian);
}

void smoothHeading(float& heading, float previous) {
    heading = static_cast<float>(Angle0to360(filter_iir_m180_p180(heading, previous)));
}

}  // namespace

std::span<const std::uint8_t> ATalosMessage::readHeader(ByteReader& message) {
    valid = message.little<std::uint8_t>() == 1;
    const auto details = message.bytes(7);
    timeStamp = message.little<double>();
    return details;
}

void TalosPressureMessage::readFromRaw(ByteReader& message) {
    readHeader(message);
    staticPressure = message.little<float>();
    pitotPressure = message.little<float>();
    airspeed = message.little<float>();
    valid = valid && message.ok() && isBetween<double>(staticPressure, -0.0001, 10000) &&
            isBetween<double>(airspeed, -0.0001, 1000);
}

void TalosPressureMessage::smooth(const TalosPressureMessage& previous) {
    smoothValue(staticPressure, previous.staticPressure);
    smoothValue(pitotPressure, previous.pitotPressure);
    smoothValue(airspeed, previous.airspeed);
}

void TalosTemperatureMessage::readFromRaw(ByteReader& message) {
    readHeader(message);
    temperature = message.little<float>();
    valid = valid && message.ok() && isBetween(temperature, -273.15F, 1000);
}

void TalosTemperatureMessage::smooth(const TalosTemperatureMessage& previous) {
    smoothValue(temperature, previous.temperature);
}

void TalosGyroMessage::readFromRaw(ByteReader& message) {
    readHeader(message);
    for (float* const rate : {&gyroX, &gyroY, &gyroZ}) {
        *rate = message.little<float>();
        valid = valid && isBetween(*rate, -6.2832856F, 6.2832856F);
    }
    valid = valid && message.ok();
}

void TalosGyroMessage::smooth(const TalosGyroMessage& previous) {
    smoothValue(gyroX, previous.gyroX);
    smoothValue(gyroY, previous.gyroY);
    smoothValue(gyroZ, previous.gyroZ);
}

void TalosAccMessage::readFromRaw(ByteReader& message) {
    readHeader(message);
    for (float* const acceleration : {&accX, &accY, &accZ}) {
        *acceleration = message.little<float>();
        valid = valid && isBetween(*acceleration, -98.1F, 98.1F);
    }
    valid = valid && message.ok();
}

void TalosAccMessage::smooth(const TalosAccMessage& previous) {
    smoothValue(accX, previous.accX);
    smoothValue(accY, previous.accY);
    smoothValue(accZ, previous.accZ);
}

void TalosAoAMessage::readFromRaw(ByteReader& message) {
    readHeader(message);
    AoA = message.little<float>();
    message.bytes(20);
    cleanAoA = message.little<float>();
    dirtyAoA = message.little<float>();
    valid = valid && message.ok();
    for (const float angle : {AoA, cleanAoA, dirtyAoA})
        valid = valid && isBetween(angle, -360.0001F, 360.0001F);
}

void TalosAoAMessage::smooth(const TalosAoAMessage& previous) {
    smoothDegrees(AoA, previous.AoA);
    smoothDegrees(cleanAoA, previous.cleanAoA);
    smoothDegrees(dirtyAoA, previous.dirtyAoA);
}

void TalosGPSMessage::readFromRaw(ByteReader& message) {
    ByteReader fix(readHeader(message));
    hasFix = fix.little<std::uint8_t>() != 0;
    numberOfSatellites = fix.little<std::uint8_t>();
    hours = fix.little<std::uint8_t>();
    minutes = fix.little<std::uint8_t>();
    seconds = fix.little<std::uint8_t>();
    milliseconds = fix.little<std::uint16_t>();
    hasTime = hours != 0 || minutes != 0 || seconds != 0;

    latitude = message.little<float>();
    longitude = message.little<float>();
    altitude = message.little<float>();
    groundspeed = message.little<float>();
    groundtrack = message.little<float>();
    valid = valid && message.ok() && isBetween<double>(latitude, -90.0001, 90.0001) &&
            isBetween<double>(longitude, -360.0001, 360.0001) && isBetween(altitude, -10000, 100000) &&
            isBetween(groundspeed, -10, 1000) && isBetween<double>(groundtrack, -360.0001, 360.0001);
}

void TalosAttitudeMessage::readFromRaw(ByteReader& message) {
    readHeader(message);
    for (float* const value : {&roll, &pitch, &yaw, &slipBall, &turnCoordinator, &qx, &qy, &qz, &qw})
        *value = message.little<float>();
    valid = valid && message.ok() && isAngle(roll) && isAngle(pitch) && isAngle(yaw);
    if (!valid && mayReportFault())
        std::cout << "Bad angles: roll: " + convertToString(roll * degreesPerRadian) +
                         " pitch: " + convertToString(pitch * degreesPerRadian) +
                         " yaw: " + convertToString(yaw * degreesPerRadian) + "\n";
}

void TalosAttitudeMessage::smooth(const TalosAttitudeMessage& previous) {
    smoothRadians(roll, previous.roll);
    smoothRadians(pitch, previous.pitch);
    smoothRadians(yaw, previous.yaw);
}

void TalosCompassMessage::readFromRaw(ByteReader& message) {
    readHeader(message);
    heading = message.little<float>();
    trueHeading = message.little<float>();
    valid = valid && message.ok() && isHeading(heading) && isHeading(trueHeading);
    if (!valid && mayReportFault())
        std::cout << "Invalid heading: " + convertToString(heading) +
                         " trueHeading: " + convertToString(trueHeading) + "\n";
}

void TalosCompassMessage::smooth(const TalosCompassMessage& previous) {
    smoothHeading(heading, previous.heading);
    smoothHeading(trueHeading, previous.trueHeading);
}
