#include "devices/gdl90/GDL90FlightData.h"

#include <algorithm>
#include <cmath>

#include "devices/SensorRecords.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/geoid.h"
#include "foundation/math/angles.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/AngleOfAttack_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

namespace {

double toKnots(double metresPerSecond) { return metresPerSecond / metresPerSecondPerKnot; }

}  // namespace

GDL90FlightData::GDL90FlightData(const GDL90Messages& messages, SensorRecords& records, GDL90Flavor flavor)
    : messages_(messages), records_(records), flavor_(flavor) {}

void GDL90FlightData::updateDataExceptTrafficAndUAT(double now) {
    now_ = now;
    timeStamp_ = static_cast<std::uint32_t>(static_cast<std::uint64_t>(now * 1000));
    updateRecords();
}

void GDL90FlightData::expire(double now) {
    if (!messages_.hasAnyExpired(now_, now)) return;
    now_ = now;
    updateRecords();  // with the time stamp that they have
    records_.clearNews();
}

void GDL90FlightData::updateRecords() {
    updateDirections();
    updateAttitude();
    updateExtendedHeading();
    updateAcceleration();
    updateTurnRate();
    set<AirSpeed_Data>(findAirSpeed());
    set<VerticalSpeed_Data>(findVerticalSpeed());
    updatePressures();
    updateTemperature();
    updateAngleOfAttack();
    const bool isPositionNew = updatePosition();
    set<GroundSpeed_Data>(findGroundSpeed());
    set<Altitude_Data>(findAltitude());
    updateGPS(isPositionNew);
}

template <class Record>
void GDL90FlightData::set(std::optional<double> value) {
    if (value) {
        records_.set(Record(*value, timeStamp_));
    } else {
        records_.degrade(Record().getType());
    }
}

/// A Talos knows better by itself than what it makes up for the standard message.
const OwnShipGDL90Message* GDL90FlightData::getOwnShip() const {
    return flavor_ == GDL90Flavor::Talos ? nullptr : get<OwnShipGDL90Message>();
}

std::optional<double> GDL90FlightData::getStaticPressure() const {
    const auto* const air = get<TalosPressureMessage>();
    if (!air || air->staticPressure <= 0) return std::nullopt;
    return air->staticPressure;
}

void GDL90FlightData::Direction::update(double newDegrees) {
    if (isLive) return;
    degrees = static_cast<float>(Angle0to360(newDegrees));
    isLive = true;
}

bool GDL90FlightData::Direction::isKnown() const { return !std::isnan(degrees); }

void GDL90FlightData::updateDirections() {
    for (Direction* const direction : {&track_, &trueHeading_, &magneticHeading_}) direction->isLive = false;

    if (const auto* const gps = get<TalosGPSMessage>(); gps && gps->hasFix) track_.update(gps->groundtrack);
    if (const auto* const compass = get<TalosCompassMessage>()) {
        magneticHeading_.update(compass->heading);
        trueHeading_.update(compass->trueHeading);
    }
    if (const auto* const ahrs = get<StratuxAHRSMessage>(); ahrs && ahrs->headingValid)
        trueHeading_.update(ahrs->heading);
    if (const auto* const ahrs = get<FFAHRSMessage>(); ahrs && ahrs->headingValid)
        (ahrs->isTrueHeading ? trueHeading_ : magneticHeading_).update(ahrs->heading);
    if (const auto* const ownShip = getOwnShip()) {
        if (ownShip->miscId == 1) track_.update(ownShip->track);
        if (ownShip->miscId == 2) magneticHeading_.update(ownShip->track);
        if (ownShip->miscId == 3) trueHeading_.update(ownShip->track);
    }
}

const GDL90FlightData::Direction* GDL90FlightData::findHeading() const {
    const auto directions = {&track_, &trueHeading_, &magneticHeading_};
    for (const Direction* const direction : directions)
        if (direction->isLive) return direction;
    for (const Direction* const direction : directions)
        if (direction->isKnown()) return direction;
    return nullptr;
}

void GDL90FlightData::updateAttitude() {
    const Direction* const heading = findHeading();
    const bool isSure = heading && heading->isLive && heading != &magneticHeading_;
    const ISensor::WarningLevel warning = !heading ? ISensor::WRONG
                                          : isSure ? ISensor::GOOD
                                                   : ISensor::MAYBE_WRONG;
    const double degrees = heading ? heading->degrees : 0;
    records_.set(Heading_Data(degrees, timeStamp_), warning);

    const bool isAttitudeValid = updateRollAndPitch();
    Attitude_Data attitude(createYawMatrix(degrees / degreesPerRadian) * createPitchMatrix(pitch_) *
                           createRollMatrix(roll_));
    attitude.timeStamp = timeStamp_;
    records_.set(attitude, isAttitudeValid ? warning : ISensor::WRONG);
}

bool GDL90FlightData::updateRollAndPitch() {
    const auto setAngles = [&](double rollDegrees, double pitchDegrees) {
        roll_ = (trim.roll + rollDegrees) / degreesPerRadian;
        pitch_ = (trim.pitch + pitchDegrees) / degreesPerRadian;
    };
    if (const auto* const attitude = get<TalosAttitudeMessage>()) {
        setAngles(attitude->roll * degreesPerRadian, attitude->pitch * degreesPerRadian);
        return true;
    }
    if (const auto* const ahrs = get<StratuxAHRSMessage>()) {
        setAngles(-ahrs->roll, -ahrs->pitch);
        return ahrs->rollValid && ahrs->pitchValid;
    }
    if (const auto* const ahrs = get<FFAHRSMessage>()) {
        setAngles(-ahrs->roll, -ahrs->pitch);
        return ahrs->rollValid && ahrs->pitchValid;
    }
    return false;
}

void GDL90FlightData::updateExtendedHeading() {
    if (!trueHeading_.isLive && !magneticHeading_.isLive) {
        records_.degrade(ISensorData::EXTENDED_HEADING);
        return;
    }
    const auto isHeld = [](const Direction& heading) { return heading.isKnown() && !heading.isLive; };
    const bool isSure = !isHeld(trueHeading_) && !isHeld(magneticHeading_);
    records_.set(ExtendedHeading_Data(trueHeading_.degrees, magneticHeading_.degrees, timeStamp_),
                 isSure ? ISensor::GOOD : ISensor::MAYBE_WRONG);
}

void GDL90FlightData::updateAcceleration() {
    Acceleration_Data acceleration(0, -oneG, 0);
    const auto* const ahrs = get<StratuxAHRSMessage>();
    if (const auto* const talos = get<TalosAccMessage>()) {
        const auto smoothed = accelerationFilter_.add({-talos->accY, talos->accZ, -talos->accX}, now_);
        acceleration.X = smoothed.X;
        acceleration.Y = smoothed.Y;
        acceleration.Z = smoothed.Z;
    } else if (ahrs && ahrs->gLoadValid && ahrs->slipSkidValid) {
        acceleration.X = ahrs->slipSkid;
        acceleration.Y = -ahrs->gLoad;
    } else {
        auto& stored = records_.get<Acceleration_Data>(ISensorData::ACCELERATION);
        acceleration.timeStamp = stored.timeStamp;  // that of the last measurement
        stored = acceleration;
        records_.setWarning(ISensorData::ACCELERATION, ISensor::MAYBE_WRONG);
        return;
    }
    acceleration.timeStamp = timeStamp_;
    records_.set(acceleration);
}

void GDL90FlightData::updateTurnRate() {
    const std::optional<double> rateOfHeading = measureTurnRate();
    const auto* const ahrs = get<StratuxAHRSMessage>();
    if (const auto* const gyro = get<TalosGyroMessage>()) {
        set<TurnRate_Data>(gyroFilter_.add(-gyro->gyroZ * degreesPerRadian, now_));
    } else if (ahrs && ahrs->yawRateValid) {
        set<TurnRate_Data>(ahrs->yawRate);
    } else if (rateOfHeading) {
        set<TurnRate_Data>(rateOfHeading);
    } else if (!headingSource_) {
        records_.degrade(ISensorData::TURN_RATE);
    }
}

/// From the change of the heading, about once a second.
std::optional<double> GDL90FlightData::measureTurnRate() {
    constexpr double shortestSecs = 1;
    const Direction* const heading = findHeading();
    const Direction* const source = heading && heading->isLive ? heading : nullptr;
    if (!source || source != headingSource_) {  // there is nothing to compare it with
        headingSource_ = source;
        if (source) headingReference_ = {source->degrees, now_};
        return std::nullopt;
    }
    const double seconds = now_ - headingReference_.time;
    if (seconds <= shortestSecs) return std::nullopt;
    const double turn = Angle180(source->degrees - headingReference_.value);
    headingReference_ = {source->degrees, now_};
    return headingRateFilter_.add(turn / seconds, now_);
}

std::optional<double> GDL90FlightData::findAirSpeed() const {
    if (const auto* const air = get<TalosPressureMessage>()) return toKnots(air->airspeed);
    if (const auto* const ahrs = get<StratuxAHRSMessage>(); ahrs && ahrs->indicatedAirspeedValid)
        return ahrs->indicatedAirspeed;
    if (const auto* const ahrs = get<FFAHRSMessage>()) {
        if (ahrs->indicatedAirspeedValid) return ahrs->indicatedAirspeed;
        if (ahrs->trueAirspeedValid) return ahrs->trueAirspeed;
    }
    return std::nullopt;
}

std::optional<double> GDL90FlightData::findVerticalSpeed() {
    if (const auto verticalSpeed = measureVerticalSpeed()) return verticalSpeed;
    if (const auto* const ahrs = get<StratuxAHRSMessage>(); ahrs && ahrs->verticalSpeedValid)
        return ahrs->verticalSpeed;
    if (const auto* const ownShip = getOwnShip(); ownShip && ownShip->verticalSpeedAvailable)
        return ownShip->verticalSpeed;
    return std::nullopt;
}

/// From the change of the air pressure.
std::optional<double> GDL90FlightData::measureVerticalSpeed() {
    const auto pressure = getStaticPressure();
    if (!pressure) return std::nullopt;
    const auto previous = pressureReference_;
    if (previous && (previous->value == *pressure || previous->time == now_)) return std::nullopt;
    pressureReference_ = {*pressure, now_};
    if (!previous) return std::nullopt;
    const double climb = calcAltitudeFromPressure(*pressure, standardPressure) -
                         calcAltitudeFromPressure(previous->value, standardPressure);
    return climbFilter_.add(climb / (now_ - previous->time), now_);
}

void GDL90FlightData::updatePressures() {
    const auto setInside = [&](double pressureAltitude) {
        const double pressure = calcPressureFromAltitude(pressureAltitude, standardPressure);
        records_.set(Pressure_Data(pressure, true, timeStamp_));
    };
    const auto* const ahrs = get<StratuxAHRSMessage>();
    const auto* const ownShip = getOwnShip();
    if (ahrs && ahrs->pressureAltitudeValid) {
        setInside(ahrs->pressureAltitude);
    } else if (ownShip && ownShip->altitudeValid) {
        setInside(ownShip->pressureAltitude);
    } else {
        records_.degrade(ISensorData::INSIDE_PRESSURE);
    }

    if (const auto outside = getStaticPressure()) {
        records_.set(Pressure_Data(*outside, false, timeStamp_));
    } else {
        records_.degrade(ISensorData::OUTSIDE_PRESSURE);
    }
}

void GDL90FlightData::updateTemperature() {
    const auto* const levil = get<LevilAoAMessage>();
    if (const auto* const talos = get<TalosTemperatureMessage>()) {
        records_.set(Temperature_Data(talos->temperature, false, timeStamp_));
    } else if (levil && levil->outsideTempValid) {
        records_.set(Temperature_Data((levil->outsideTemp - 32) / 1.8, false, timeStamp_));
    } else {
        records_.degrade(ISensorData::OUTSIDE_TEMPERATURE);
    }
}

void GDL90FlightData::updateAngleOfAttack() {
    const auto* const levil = get<LevilAoAMessage>();
    if (levil && levil->aoaValid) {
        records_.set(AngleOfAttack_Data(levil->aoa, 1, AngleOfAttack_Data::PARTS, timeStamp_));
    } else if (const auto* const talos = get<TalosAoAMessage>()) {
        float greatest = 17;  // of most wings
        if (talos->cleanAoA > 0 && talos->dirtyAoA > 0) {
            greatest = std::min(talos->cleanAoA, talos->dirtyAoA);
        } else if (talos->cleanAoA > 0 || talos->dirtyAoA > 0) {
            greatest = std::max(talos->cleanAoA, talos->dirtyAoA);
        }
        records_.set(AngleOfAttack_Data(talos->AoA, greatest, AngleOfAttack_Data::DEGREES, timeStamp_));
    } else {
        records_.degrade(ISensorData::ANGLE_OF_ATTACK);
    }
}

bool GDL90FlightData::updatePosition() {
    const auto setPosition = [&](double longitude, double latitude) {
        records_.set(Position_Data(Angle0to360(longitude), Latitudinize(latitude), timeStamp_));
        return true;
    };
    if (const auto* const gps = get<TalosGPSMessage>(); gps && gps->hasFix)
        return setPosition(gps->longitude, gps->latitude);
    // Some receivers send 0 as long as they have no position.
    const auto isThere = [](double angle) { return std::abs(angle) > 1e-8; };
    const auto* const ownShip = getOwnShip();
    if (ownShip && ownShip->posAvail && isThere(ownShip->pos.longitude) && isThere(ownShip->pos.latitude))
        return setPosition(ownShip->pos.longitude, ownShip->pos.latitude);
    records_.degrade(ISensorData::POSITION);
    return false;
}

std::optional<double> GDL90FlightData::findGroundSpeed() const {
    if (const auto* const gps = get<TalosGPSMessage>(); gps && gps->hasFix) return toKnots(gps->groundspeed);
    if (const auto* const ownShip = getOwnShip(); ownShip && ownShip->velocityAvailable)
        return ownShip->velocity;
    return std::nullopt;
}

/// Above mean sea level.
std::optional<double> GDL90FlightData::findAltitude() const {
    const auto* const message = get<OwnShipGeoAltGDL90Message>();
    constexpr double endOfAtmosphere = 44330;  // metres; no altimeter setting goes with more
    if (!message || message->altitude >= endOfAtmosphere) return std::nullopt;
    constexpr double noAltitudeOfLevil = 6240.78;
    if (flavor_ == GDL90Flavor::Levil && std::abs(message->altitude - noAltitudeOfLevil) <= 0.1)
        return std::nullopt;

    const auto* const id = get<FFIdMessage>();
    const bool isMSL =
        trim.altitude == GDL90Trim::Auto ? id && id->isOwnShipMSLAltitude : trim.altitude == GDL90Trim::MSL;
    const auto* const ownShip = get<OwnShipGDL90Message>();
    if (isMSL || !ownShip || !ownShip->posAvail) return message->altitude;
    return calcMSLFromWGS84Ellipsoid(message->altitude, ownShip->pos.longitude, ownShip->pos.latitude);
}

void GDL90FlightData::updateGPS(bool isPositionNew) {
    GPS_Data gps = records_.get<GPS_Data>(ISensorData::GPS);
    gps.timeStamp = timeStamp_;
    bool hasFix = false;
    if (const auto* const talos = get<TalosGPSMessage>()) {
        hasFix = talos->hasFix;
        gps.altitudeAvailable = gps.speedAvailable = gps.trackAvailable = hasFix;
        gps.latitude = talos->latitude;
        gps.longitude = talos->longitude;
        gps.altitude = talos->altitude;
        gps.groundSpeed = toKnots(talos->groundspeed);
        gps.groundTrack = talos->groundtrack;
        gps.satellites = talos->numberOfSatellites;
        gps.hours = talos->hours;
        gps.minutes = talos->minutes;
        gps.seconds = talos->seconds;
        gps.milliseconds = talos->milliseconds;
        gps.timeAvailable = talos->hasTime;
    } else if (const auto* const levil = get<LevilGPSStatus>(); levil && isPositionNew) {
        // The rest of the fix is in other messages.
        hasFix = track_.isKnown();
        gps.altitudeAvailable = hasFix && records_.isNew(ISensorData::ALTITUDE);
        gps.speedAvailable = hasFix && records_.isNew(ISensorData::GROUND_SPEED);
        gps.trackAvailable = track_.isLive;
        const auto& position = records_.get<Position_Data>(ISensorData::POSITION);
        gps.latitude = position.latitude;
        gps.longitude = position.longitude;
        gps.altitude = records_.get<Altitude_Data>(ISensorData::ALTITUDE).altitude;
        gps.groundSpeed = records_.get<GroundSpeed_Data>(ISensorData::GROUND_SPEED).groundSpeed;
        gps.groundTrack = hasFix ? track_.degrees : 0;
        gps.satellites = levil->numSats;
        gps.timeAvailable = false;
    } else {
        records_.degrade(ISensorData::GPS);
        return;
    }
    gps.fixQuality = hasFix;
    gps.fixType = 3;
    gps.status = hasFix;
    gps.positionAvailable = hasFix;
    gps.pdop = gps.hdop = gps.vdop = 0;
    gps.dopAvailable = false;
    gps.magneticVariationAvailable = false;
    gps.day = 0;
    records_.set(gps);
}
