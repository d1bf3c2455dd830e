#include "view3d/FlightReader.h"

#include <algorithm>
#include <cmath>

#include "aircraft/AircraftManager.h"
#include "foundation/text/UnitConverter.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/Trust.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/AngleOfAttack_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "shell/Context.h"

namespace {

using Type = ISensorData::Type;

/// Recordings and the network may bring any bits.
bool isSane(double value) { return std::abs(value) < 1e6; }
std::optional<double> ifSane(std::optional<double> value) {
    return value && isSane(*value) ? value : std::nullopt;
}

FlightData::Status getStatus(const SensorManager& sensors) {
    constexpr FlightData::Status byWarning[] = {FlightData::Good, FlightData::Doubtful, FlightData::Wrong};
    return byWarning[sensors.getDefaultSensorsWarningLevel()];
}

std::optional<double> getBeamDeflection(const SensorManager& sensors, Type type) {
    constexpr double weight90Hz = 0.8064516129032259;
    const auto* const beam = sensors.getDefaultData<LocGs_Data>(type);
    if (!beam || !beam->hasSignal()) return {};
    const double weighted = beam->amplitude90Hz * weight90Hz;
    return ifSane(2 * weighted / (beam->amplitude150Hz + weighted) - 1);
}

}  // namespace

void FlightReader::update() {
    readPose();
    readSpeeds();
    readAltitudes();
    readDirections();
    readProfile();
    readGuidance();
}

void FlightReader::readPose() {
    const SensorManager& sensors = *context_.sensorManager;
    const auto* const position = sensors.getLastData<Position_Data>(Type::POSITION);
    if (position && isSane(position->longitude) && isSane(position->latitude))
        flight_.position = {position->longitude, position->latitude};
    flight_.hasPosition = isLive(getTrust(sensors, Type::POSITION));

    const auto* const altitude = sensors.getLastData<Altitude_Data>(Type::ALTITUDE);
    const bool isAltitude = altitude && isSane(altitude->altitude);
    if (isAltitude) flight_.altitude = altitude->altitude;
    flight_.hasAltitude = isAltitude && isLive(getTrust(sensors, Type::ALTITUDE));

    const auto* const heading = sensors.getLastData<Heading_Data>(Type::HEADING);
    if (heading && isSane(heading->heading)) flight_.heading = heading->heading;
    flight_.hasHeading = isLive(getTrust(sensors, Type::HEADING));

    const auto* const attitude = sensors.getDefaultData<Attitude_Data>(Type::ATTITUDE);
    flight_.hasAttitude = attitude && std::ranges::all_of(attitude->orientation.elements, isSane);
    // A source without gyroscopes has no attitude to lose: its scene is level, but follows the flight.
    const bool isAttitudeLost = !flight_.hasAttitude && std::isfinite(sensors.getDataAge(Type::ATTITUDE));
    if (!isAttitudeLost)
        flight_.orientation = flight_.hasAttitude ? std::optional(attitude->orientation) : std::nullopt;

    flight_.isFrozen = !flight_.hasPosition || !flight_.hasAltitude || !flight_.hasHeading || isAttitudeLost;
    flight_.status = getStatus(sensors);
}

void FlightReader::readSpeeds() {
    const SensorManager& sensors = *context_.sensorManager;
    const auto* const ground = sensors.getDefaultData<GroundSpeed_Data>(Type::GROUND_SPEED);
    flight_.groundSpeed = ground ? ifSane(ground->groundSpeed) : std::nullopt;

    const auto* const air = sensors.getDefaultData<AirSpeed_Data>(Type::AIR_SPEED);
    flight_.airSpeed = air && air->hasAirSpeed() ? ifSane(air->airSpeed) : std::nullopt;

    const double trueAirspeed = sensors.getTrueAirspeed();
    flight_.trueAirspeed = trueAirspeed >= 0 ? ifSane(trueAirspeed) : std::nullopt;

    const auto* const attack = sensors.getDefaultData<AngleOfAttack_Data>(Type::ANGLE_OF_ATTACK);
    flight_.angleOfAttack =
        attack && attack->hasAngle() ? ifSane(attack->angle / attack->maxAngle) : std::nullopt;
}

void FlightReader::readAltitudes() {
    const SensorManager& sensors = *context_.sensorManager;
    flight_.indicatedAltitude = ifSane(sensors.getIndicatedAltitude());
    flight_.verticalSpeed = isLive(getTrust(sensors, sensors.getVerticalSpeedSource()))
                                ? ifSane(sensors.getFilteredVerticalSpeed())
                                : std::nullopt;

    const std::tuple<int, double, int> altimeter{sensors.getIndicatedAltitudeSource(),
                                                 sensors.getFallbackSeaLevelPressure(),
                                                 context_.unitConverter->getDefaultUnit(units::PRESSURE)};
    if (altimeter != altimeter_) flight_.altimeterSetting = sensors.getAltimeterSetting();
    altimeter_ = altimeter;

    flight_.terrainElevation = flight_.hasPosition ? navigation_.getTerrainElevation() : std::nullopt;

    flight_.glideslope = getBeamDeflection(sensors, Type::GLIDESLOPE);
}

void FlightReader::readDirections() {
    const SensorManager& sensors = *context_.sensorManager;
    flight_.slip.reset();
    if (const auto* const acceleration = sensors.getDefaultData<Acceleration_Data>(Type::ACCELERATION)) {
        const double length = std::hypot(acceleration->X, acceleration->Y, acceleration->Z);
        flight_.slip = length > 0 ? ifSane(acceleration->X / length) : 0;
    }

    const auto* const turn = sensors.getDefaultData<TurnRate_Data>(Type::TURN_RATE);
    flight_.turnRate = turn ? ifSane(turn->turnRate) : std::nullopt;

    const auto* const headings = sensors.getDefaultData<ExtendedHeading_Data>(Type::EXTENDED_HEADING);
    flight_.trueHeading = headings ? ifSane(headings->trueHeading) : std::nullopt;
    flight_.magneticHeading = headings ? ifSane(headings->magneticHeading) : std::nullopt;

    flight_.localizer = getBeamDeflection(sensors, Type::LOCALIZER);
}

void FlightReader::readProfile() {
    const AircraftManager& profiles = *context_.aircraftManager;
    const Aircraft* const own = profiles.getAircraft(profiles.getCurrentAircraftIndex());
    flight_.vSpeeds = own ? FlightData::VSpeeds{own->Vso, own->Vs, own->Vfe, own->Vno, own->Vne, own->Vsse}
                          : FlightData::VSpeeds{};
}

void FlightReader::readGuidance() {
    FlightData::Guidance& guidance = flight_.guidance;
    const ProcedureManager& plan = *context_.procedureManager;
    guidance.isActive = plan.getCurrentProcedure() != plan.getNullProcedure();
    if (!guidance.isActive) return;

    guidance.target = navigation_.getTarget();
    guidance.bearing = ifSane(navigation_.getBearing());
    guidance.lengthNm = ifSane(navigation_.getLength());
    constexpr int secondsPerWeek = 604800;
    guidance.secondsToGo = navigation_.getETE();
    if (guidance.secondsToGo >= secondsPerWeek) guidance.secondsToGo.reset();
}
