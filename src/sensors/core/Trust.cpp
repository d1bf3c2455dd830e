#include "sensors/core/Trust.h"

#include <cmath>
#include <limits>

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

/// Their entries age one by one, and leave when their source does.
bool isList(ISensorData::Type type) {
    return type == ISensorData::TRAFFIC || type == ISensorData::UAT_UPLINK;
}

/// Beams have no time, and some sources give pressures none. Those that are no measurement are sorted out by
/// their value.
bool mayLackTime(ISensorData::Type type) {
    return type == ISensorData::INSIDE_PRESSURE || type == ISensorData::OUTSIDE_PRESSURE ||
           type == ISensorData::LOCALIZER || type == ISensorData::GLIDESLOPE;
}

/// After this many seconds without a new measurement something is wrong with the source. Satellite receivers
/// measure once a second, and a report may get lost.
double getSilenceLimit(ISensorData::Type type) { return type == ISensorData::ATTITUDE ? 1 : 2.5; }

}  // namespace

Trust getTrust(const SensorManager& sensors, ISensorData::Type type) {
    return getTrust(sensors, sensors.getDefaultSensor(type), type);
}

Trust getTrust(const SensorManager& sensors, ISensor* source, ISensorData::Type type) {
    const ISensorData* const data = source ? source->getData(type) : nullptr;
    if (!data) return Trust::None;
    if (isList(type)) return Trust::Good;
    if (isSimulated(*source)) return Trust::Doubtful;
    const ISensor::WarningLevel warning = source->getWarning(type);
    // A recording counts as wrong because it isn't the actual situation. It is there to be watched.
    if (warning == ISensor::WRONG && !dynamic_cast<ISeekableSensor*>(source)) return Trust::None;

    constexpr double never = std::numeric_limits<double>::infinity();
    const double age = source == sensors.getDefaultSensor(type) ? sensors.getDataAge(type)
                       : data->getTimeStamp() == 0              ? never
                                                                : 0;
    if (age == never && !mayLackTime(type)) return Trust::None;
    if (age != never && age > getSilenceLimit(type)) return Trust::Old;
    return warning == ISensor::GOOD ? Trust::Good : Trust::Doubtful;
}

bool hasFallenSilent(const SensorManager& sensors, ISensorData::Type type) {
    const double age = sensors.getDataAge(type);
    return std::isfinite(age) && age > getSilenceLimit(type);
}
