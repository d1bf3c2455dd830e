#include "sensors/core/Trust.h"

#include <cmath>

#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/NullSensor.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Position_Data.h"

namespace {

/// To plan a flight, the user puts a placeholder somewhere. It then has values, but no times and no quality.
bool isSimulated(ISensor& source) {
    if (!dynamic_cast<NullSensor*>(&source)) return false;
    const auto* const position = dynamic_cast<Position_Data*>(source.getData(ISensorData::POSITION));
    const Position_Data nowhere;
    return position && (position->longitude != nowhere.longitude || position->latitude != nowhere.latitude);
}

}  // namespace

double getSilenceLimit(ISensorData::Type type) {
    switch (type) {
        case ISensorData::ATTITUDE:
            return 1;
        case ISensorData::TRAFFIC:
            return 20;  // a radar on the ground tells of them every 12 s
        default:
            return 2.5;
    }
}

bool isVouchedFor(const ISensor& source, ISensorData::Type type) {
    return source.getWarning(type) != ISensor::WRONG || dynamic_cast<const ISeekableSensor*>(&source);
}

Trust getTrust(const SensorManager& sensors, ISensorData::Type type) {
    return getTrust(sensors, sensors.getDefaultSensor(type), type);
}

Trust getTrust(const SensorManager& sensors, ISensor* source, ISensorData::Type type) {
    if (!source || !source->getData(type)) return Trust::None;
    if (isSimulated(*source)) return Trust::Doubtful;
    const bool isVouched = isVouchedFor(*source, type);
    if (!isVouched && type != ISensorData::TRAFFIC) return Trust::None;
    const double age = sensors.getDataAge(source, type);
    if (std::isinf(age)) return Trust::None;
    constexpr double stillAroundSecs = 9;  // aircraft that were heard a moment before the receiver failed
    if (age > (isVouched ? getSilenceLimit(type) : stillAroundSecs)) return Trust::Old;
    return source->getWarning(type) == ISensor::GOOD ? Trust::Good : Trust::Doubtful;
}

bool hasFallenSilent(const SensorManager& sensors, ISensorData::Type type) {
    const double age = sensors.getDataAge(type);
    return std::isfinite(age) && age > getSilenceLimit(type);
}
