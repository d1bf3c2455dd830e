#include "procedures/ownAircraft.h"

#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"

using enum ISensorData::Type;

static bool supports(const SensorManager& sensors, ISensorData::Type source, ISensorData::Type type) {
    const ISensor* sensor = sensors.getDefaultSensor(source);
    return sensor && sensor->isDataTypeSupported(type);
}

std::optional<ChartPosition> findOwnPosition(const SensorManager& sensors) {
    const auto* record = sensors.getDefaultData<Position_Data>(POSITION);
    return record ? std::optional(ChartPosition{record->longitude, record->latitude}) : std::nullopt;
}

std::optional<double> findOwnAltitude(const SensorManager& sensors) {
    const auto* record = sensors.getDefaultData<Altitude_Data>(ALTITUDE);
    return record ? std::optional(record->altitude) : std::nullopt;
}

std::optional<double> findOwnHeading(const SensorManager& sensors) {
    const auto* record = sensors.getDefaultData<Heading_Data>(HEADING);
    return record ? std::optional<double>(record->heading) : std::nullopt;
}

std::optional<CourseElement> findCourseStart(const SensorManager& sensors) {
    const auto* fix = sensors.getDefaultData<GPS_Data>(GPS);
    const bool mayUseFix = fix && supports(sensors, POSITION, GPS);

    std::optional<ChartPosition> position;
    if (supports(sensors, POSITION, POSITION))
        position = findOwnPosition(sensors);
    else if (mayUseFix && fix->positionAvailable)
        position = {fix->longitude, fix->latitude};

    std::optional<double> altitude;
    if (supports(sensors, ALTITUDE, ALTITUDE))
        altitude = findOwnAltitude(sensors);
    else if (mayUseFix && fix->altitudeAvailable)
        altitude = fix->altitude;

    if (!position || !altitude) return std::nullopt;
    const double track = fix && fix->trackAvailable ? fix->groundTrack : 0;
    return CourseElement{*position, *altitude, findOwnHeading(sensors).value_or(track)};
}

StartQuality rateCourseStart(const SensorManager& sensors) {
    const auto isWrong = [&](ISensorData::Type type) {
        const ISensor* sensor = sensors.getDefaultSensor(type);
        return !sensor || sensor->getWarning(type) == ISensor::WRONG;
    };
    if (isWrong(POSITION) || !findCourseStart(sensors)) return StartQuality::Unknown;
    return isWrong(ALTITUDE) ? StartQuality::PositionOnly : StartQuality::Complete;
}

template <class Record>
static double readValue(const SensorManager& sensors, ISensorData::Type type, double Record::*own,
                        double GPS_Data::*ofFix) {
    if (supports(sensors, type, type)) {
        const auto* record = sensors.getDefaultData<Record>(type);
        return record ? record->*own : 0;
    }
    if (!supports(sensors, type, GPS)) return 0;
    const auto* fix = dynamic_cast<const GPS_Data*>(sensors.getDefaultSensor(type)->getData(GPS));
    return fix ? fix->*ofFix : 0;
}

FlightState getFlightState(const SensorManager& sensors) {
    return {{readValue(sensors, POSITION, &Position_Data::longitude, &GPS_Data::longitude),
             readValue(sensors, POSITION, &Position_Data::latitude, &GPS_Data::latitude)},
            readValue(sensors, ALTITUDE, &Altitude_Data::altitude, &GPS_Data::altitude),
            readValue(sensors, GROUND_SPEED, &GroundSpeed_Data::groundSpeed, &GPS_Data::groundSpeed),
            readValue(sensors, HEADING, &Heading_Data::heading, &GPS_Data::groundTrack)};
}
