#include "devices/serial/LevilSensor.h"

#include "devices/measurements.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/TurnRate_Data.h"

namespace {

/// The values of "$RPYL". Angles are in tenths of a degree, the load is in thousandths of g.
enum Value { Roll, Pitch, Heading, LoadDirection, TurnRate, Load, Status, ValueCount = 8 };

}  // namespace

std::vector<ISensorData::Type> LevilSensor::getTypes() {
    using enum ISensorData::Type;
    return {ATTITUDE, ACCELERATION, HEADING, TURN_RATE};
}

std::string LevilSensor::getSensorDetails() const {
    return isConnected() ? "Warning: Sensor data integrity can not be determined."
                         : "Error: Device not connected.";
}

bool LevilSensor::take(std::string_view bytes) {
    lastSignOfLifeMs_ = clock_.getTicks();
    bool hasNews = false;
    for (const char byte : bytes)
        if (parser_.parse(byte)) hasNews |= takeSentence();
    return hasNews;
}

bool LevilSensor::takeSentence() {
    if (parser_.getName() != "$RPYL" || parser_.getValueCount() != ValueCount) return false;
    if (convertStringTo<int>(parser_.getValue(Status)) != 0) return false;

    const auto get = [this](Value value) { return convertStringTo<double>(parser_.getValue(value)); };
    const auto getDegrees = [&](Value value) { return get(value) / 10; };
    const auto getRadians = [&](Value value) { return getDegrees(value) / degreesPerRadian; };
    const std::uint32_t nowMs = lastSignOfLifeMs_;
    const double load = get(Load) * oneG / 1000, direction = getRadians(LoadDirection);
    records_.set(makeAttitude(getRadians(Heading), getRadians(Pitch), getRadians(Roll), nowMs));
    records_.set(Heading_Data(getDegrees(Heading), nowMs));
    records_.set(makeAcceleration(load * std::sin(direction), -load * std::cos(direction), 0, nowMs));
    records_.set(TurnRate_Data(getDegrees(TurnRate), nowMs));
    return true;
}
