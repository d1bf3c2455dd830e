#include "view3d/FlightReader.h"

#include <algorithm>
#include <cmath>

#include "aircraft/AircraftManager.h"
#include "charts/IChart.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/utf8.h"
#include "panels/instruments/Trust.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/SensorManager.h"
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
#include "terrain/TerrainManager.h"

namespace view3d {
namespace {

using Type = ISensorData::Type;

/// Recordings and the network may bring any bits.
bool isSane(double value) { return std::abs(value) < 1e6; }
std::optional<double> ifSane(double value) { return isSane(value) ? std::optional(value) : std::nullopt; }

bool isReliable(const SensorManager& sensors, Type type) { return getTrust(sensors, type) < Trust::Old; }

/// The source has a record that is no measurement: it has never heard anything, fallen silent or failed.
bool isLost(const SensorManager& sensors, Type type) {
    return sensors.getDefaultData<ISensorData>(type) && !isReliable(sensors, type);
}

template <class Record>
const Record* getUnlessLost(const SensorManager& sensors, Type type) {
    return isLost(sensors, type) ? nullptr : sensors.getDefaultData<Record>(type);
}

ISensor::WarningLevel getWarning(const SensorManager& sensors, Type type) {
    const ISensor* const source = sensors.getDefaultSensor(type);
    return source ? source->getWarning(type) : ISensor::WRONG;
}

template <class Record>
const Record* getUnlessWrong(const SensorManager& sensors, Type type) {
    return getWarning(sensors, type) == ISensor::WRONG ? nullptr : getUnlessLost<Record>(sensors, type);
}

FlightData::Status getStatus(const SensorManager& sensors) {
    ISensor::WarningLevel worst = ISensor::GOOD;
    for (const Type type : {Type::POSITION, Type::HEADING, Type::ALTITUDE, Type::ATTITUDE})
        worst = std::max(worst, getWarning(sensors, type));
    if (worst == ISensor::GOOD) return FlightData::Good;
    return worst == ISensor::MAYBE_WRONG ? FlightData::Doubtful : FlightData::Wrong;
}

std::optional<double> getBeamDeflection(const SensorManager& sensors, Type type) {
    constexpr double weight90Hz = 0.8064516129032259, weakestSignal = 1e-05;
    const auto* const beam = sensors.getDefaultData<LocGs_Data>(type);
    if (!beam || beam->amplitude90Hz + beam->amplitude150Hz < weakestSignal) return {};
    // Beams have no time stamps: only its warning tells of a silent source. A recording takes its own away.
    const bool isRecording = dynamic_cast<const ISeekableSensor*>(sensors.getDefaultSensor(type));
    if (getWarning(sensors, type) == ISensor::WRONG && !isRecording) return {};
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
    const auto* const position = sensors.getDefaultData<Position_Data>(Type::POSITION);
    if (position && isSane(position->longitude) && isSane(position->latitude))
        flight_.position = {position->longitude, position->latitude};

    const auto* const altitude = sensors.getDefaultData<Altitude_Data>(Type::ALTITUDE);
    const bool isAltitude = altitude && isSane(altitude->altitude);
    if (isAltitude) flight_.altitude = altitude->altitude;
    flight_.hasAltitude = isAltitude && isReliable(sensors, Type::ALTITUDE);

    const auto* const heading = sensors.getDefaultData<Heading_Data>(Type::HEADING);
    if (heading && isSane(heading->heading)) flight_.heading = heading->heading;
    flight_.hasHeading = !isLost(sensors, Type::HEADING);

    const auto* const attitude = sensors.getDefaultData<Attitude_Data>(Type::ATTITUDE);
    const Trust trust = getTrust(sensors, Type::ATTITUDE);
    const bool isAttitude =
        attitude && trust != Trust::None && std::ranges::all_of(attitude->orientation.elements, isSane);
    flight_.orientation = isAttitude ? std::optional(attitude->orientation) : std::nullopt;
    flight_.hasAttitude = isAttitude && trust != Trust::Old;

    // A source without gyroscopes has no attitude to lose: its scene is level, but follows the flight.
    flight_.isFrozen =
        isLost(sensors, Type::POSITION) || (!flight_.hasAttitude && hasFallenSilent(sensors, Type::ATTITUDE));
    flight_.status = getStatus(sensors);
}

void FlightReader::readSpeeds() {
    const SensorManager& sensors = *context_.sensorManager;
    const auto* const ground = getUnlessLost<GroundSpeed_Data>(sensors, Type::GROUND_SPEED);
    flight_.groundSpeed = ground ? ifSane(ground->groundSpeed) : std::nullopt;

    const bool isGroundSpeedLost = isLost(sensors, Type::GROUND_SPEED);
    const bool isAirSpeedLost = isLost(sensors, Type::AIR_SPEED);
    const auto* const air = getUnlessLost<AirSpeed_Data>(sensors, Type::AIR_SPEED);
    const bool isPlaceholder = air && air->airSpeed == 0 && air->timeStamp == 0;
    const bool takeAirSpeed = air && !(isPlaceholder && (ground || isGroundSpeedLost));
    flight_.airSpeed = takeAirSpeed ? ifSane(air->airSpeed) : std::nullopt;
    flight_.isSpeedLost = !flight_.airSpeed && !flight_.groundSpeed && (isAirSpeedLost || isGroundSpeedLost);

    const double trueAirspeed = sensors.getTrueAirspeed();
    flight_.trueAirspeed = trueAirspeed >= 0 && !isAirSpeedLost ? ifSane(trueAirspeed) : std::nullopt;

    const auto* const attack = getUnlessWrong<AngleOfAttack_Data>(sensors, Type::ANGLE_OF_ATTACK);
    flight_.angleOfAttack =
        attack && attack->maxAngle != 0 ? ifSane(attack->angle / attack->maxAngle) : std::nullopt;
}

void FlightReader::readAltitudes() {
    const SensorManager& sensors = *context_.sensorManager;
    const Type source = sensors.getIndicatedAltitudeSource();
    flight_.indicatedAltitude =
        isReliable(sensors, source) ? ifSane(sensors.getIndicatedAltitude()) : std::nullopt;
    flight_.verticalSpeed = isLost(sensors, sensors.getVerticalSpeedSource())
                                ? std::nullopt
                                : ifSane(sensors.getFilteredVerticalSpeed());

    const std::tuple<int, double, int> altimeter{source, sensors.getFallbackSeaLevelPressure(),
                                                 context_.unitConverter->getDefaultUnit(units::PRESSURE)};
    if (altimeter != altimeter_) flight_.altimeterSetting = sensors.getAltimeterSetting();
    altimeter_ = altimeter;

    const double elevation = context_.terrainManager ? context_.terrainManager->getCurrentElevation() : 0;
    flight_.terrainElevation = std::abs(elevation) > 0.0001 ? std::optional(elevation) : std::nullopt;

    flight_.glideslope = getBeamDeflection(sensors, Type::GLIDESLOPE);
}

void FlightReader::readDirections() {
    const SensorManager& sensors = *context_.sensorManager;
    flight_.slip.reset();
    flight_.isSlipLost = isLost(sensors, Type::ACCELERATION);
    if (const auto* const acceleration = getUnlessLost<Acceleration_Data>(sensors, Type::ACCELERATION)) {
        const double length = std::hypot(acceleration->X, acceleration->Y, acceleration->Z);
        flight_.slip = length > 0 ? ifSane(acceleration->X / length) : 0;
    }

    const auto* const turn = getUnlessLost<TurnRate_Data>(sensors, Type::TURN_RATE);
    flight_.turnRate = turn ? ifSane(turn->turnRate) : std::nullopt;

    const auto* const headings = getUnlessWrong<ExtendedHeading_Data>(sensors, Type::EXTENDED_HEADING);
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

    constexpr int secondsPerWeek = 604800;
    const IProcedure& procedure = *plan.getCurrentProcedure();
    const int ete = procedure.getETE();
    guidance.bearing = procedure.getBearing() >= 0 ? ifSane(procedure.getBearing()) : std::nullopt;
    guidance.lengthNm = procedure.getLength() > -1e-08 ? ifSane(procedure.getLength()) : std::nullopt;
    guidance.secondsToGo = ete >= 0 && ete < secondsPerWeek ? std::optional(ete) : std::nullopt;

    const bool isElement =
        context_.chart && procedure.getLocationType() == IProcedure::LOCATION_CHART_ELEMENT;
    const IChartElement* const element =
        isElement ? context_.chart->getChartElement(procedure.getLocationChartIndex()) : nullptr;
    const std::string target = element ? element->getIndicatedLabel(false, *context_.unitConverter) : "";
    if (target == target_) return;
    target_ = target;
    guidance.target = convertUtf8ToWString(target);
}

}  // namespace view3d
