#include "procedures/ownAircraft.h"

#include <cmath>
#include <utility>

#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "terrain/TerrainManager.h"

using enum ISensorData::Type;

namespace {

/// Whether a measurement that may have gone silent or wrong since still counts.
enum class Age { Live, Any };

/// What `read` makes of the source's record, or of its fix when it has no records of that type.
template <class Record, class Read, class ReadFix>
auto find(const SensorManager& sensors, ISensorData::Type type, Age age, Read read, ReadFix readFix)
    -> std::optional<decltype(read(std::declval<const Record&>()))> {
    ISensor* const source = sensors.getDefaultSensor(type);
    if (!source) return {};
    const bool hasOwn = source->isDataTypeSupported(type);
    const ISensorData::Type delivered = hasOwn ? type : GPS;
    const bool isMeasured = age == Age::Any && std::isfinite(sensors.getDataAge(source, delivered));
    if (!isMeasured && !isLive(getTrust(sensors, source, delivered))) return {};
    if (const auto* record = dynamic_cast<const Record*>(source->getData(type)); record && hasOwn)
        return read(*record);
    const auto* fix = hasOwn ? nullptr : dynamic_cast<const GPS_Data*>(source->getData(GPS));
    return fix ? readFix(*fix) : std::nullopt;
}

std::optional<double> ifAvailable(bool available, double value) {
    return available ? std::optional(value) : std::nullopt;
}

std::optional<ChartPosition> findPosition(const SensorManager& sensors, Age age) {
    const auto read = [](const Position_Data& own) { return ChartPosition{own.longitude, own.latitude}; };
    return find<Position_Data>(sensors, POSITION, age, read, [](const GPS_Data& fix) {
        return fix.positionAvailable ? std::optional(ChartPosition{fix.longitude, fix.latitude})
                                     : std::nullopt;
    });
}

std::optional<double> findAltitude(const SensorManager& sensors, Age age) {
    return find<Altitude_Data>(
        sensors, ALTITUDE, age, [](const Altitude_Data& record) { return record.altitude; },
        [](const GPS_Data& fix) { return ifAvailable(fix.altitudeAvailable, fix.altitude); });
}

}  // namespace

std::optional<ChartPosition> findOwnPosition(const SensorManager& sensors) {
    return findPosition(sensors, Age::Live);
}

std::optional<double> findOwnAltitude(const SensorManager& sensors) {
    return findAltitude(sensors, Age::Live);
}

std::optional<double> findOwnHeading(const SensorManager& sensors) {
    return find<Heading_Data>(
        sensors, HEADING, Age::Live, [](const Heading_Data& record) { return double{record.heading}; },
        [](const GPS_Data& fix) { return ifAvailable(fix.trackAvailable, fix.groundTrack); });
}

std::optional<double> findOwnGroundSpeed(const SensorManager& sensors) {
    return find<GroundSpeed_Data>(
        sensors, GROUND_SPEED, Age::Live, [](const GroundSpeed_Data& record) { return record.groundSpeed; },
        [](const GPS_Data& fix) { return ifAvailable(fix.speedAvailable, fix.groundSpeed); });
}

bool isPlanning(const SensorManager& sensors) {
    return isLive(getTrust(sensors, POSITION)) && std::isinf(sensors.getDataAge(POSITION));
}

std::optional<double> findHeightAboveGround(const SensorManager& sensors, const TerrainManager* terrain) {
    const std::optional<float> ground = terrain ? terrain->getCurrentElevation() : std::nullopt;
    const std::optional<double> altitude = findAltitude(sensors, Age::Any);
    return ground && altitude ? std::optional(*altitude - *ground) : std::nullopt;
}

bool isHighAboveGround(std::optional<double> heightMetres) {
    constexpr double highestMetres = 100;  // as far as altimeter and terrain may be wrong
    return heightMetres > highestMetres;
}

bool isTaxiing(std::optional<double> groundSpeedKnots, std::optional<double> heightMetres) {
    constexpr double fastestKnots = 15;
    return groundSpeedKnots && *groundSpeedKnots <= fastestKnots && !isHighAboveGround(heightMetres);
}

std::optional<CourseElement> findCourseStart(const SensorManager& sensors) {
    const std::optional<ChartPosition> position = findPosition(sensors, Age::Any);
    if (!position) return std::nullopt;
    const double altitude = findAltitude(sensors, Age::Any).value_or(Altitude_Data().altitude);
    return CourseElement{*position, altitude, findOwnHeading(sensors).value_or(0)};
}

StartQuality rateCourseStart(const SensorManager& sensors) {
    if (!findOwnPosition(sensors)) return StartQuality::Unknown;
    if (isPlanning(sensors)) return StartQuality::Chosen;
    return findOwnAltitude(sensors) ? StartQuality::Complete : StartQuality::PositionOnly;
}
