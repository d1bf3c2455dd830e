#include "devices/gdl90/GDL90FlightData.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "devices/SensorRecords.h"
#include "devices/measurements.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/geoid.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/AngleOfAttack_Data.h"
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

GDL90FlightData::GDL90FlightData(const GDL90Messages& messages, SensorRecords& records, const GDL90Trim& trim,
                                 GDL90Flavor flavor)
    : messages_(messages), records_(records), trim_(trim), flavor_(flavor) {}

void GDL90FlightData::updateDataExceptTrafficAndUAT(double now) {
    now_ = now;
    timeStamp_ = static_cast<std::uint32_t>(static_cast<std::uint64_t>(now * 1000));
    updateDirections();
    updateHeading();
    updateAttitude();
    updateExtendedHeading();
    updateAcceleration();
    updateTurnRate();
    set<AirSpeed_Data>(findAirSpeed());
    set<VerticalSpeed_Data>(findVerticalSpeed());
    updatePressures();
    updateTemperature();
    updateAngleOfAttack();
    updatePosition();
    set<GroundSpeed_Data>(findGroundSpeed());
    updateAltitude();
    updateGPS();
}

template <class Record>
void GDL90FlightData::set(const Record& record, double time, ISensor::WarningLevel warning) {
    if (isNew(time)) records_.set(record, warning);
}

template <class Record>
void GDL90FlightData::set(const Source& source) {
    if (source) {
        set(Record(source->value, timeStamp_), source->time);
    } else {
        records_.degrade(Record().getType());
    }
}

/// A Talos knows better by itself than what it makes up for the standard message.
const OwnShipGDL90Message* GDL90FlightData::getOwnShip() const {
    return flavor_ == GDL90Flavor::Talos ? nullptr : get<OwnShipGDL90Message>();
}

GDL90FlightData::Source GDL90FlightData::findStaticPressure() const {
    const auto* const air = get<TalosPressureMessage>();
    if (!air || air->staticPressure <= 0) return std::nullopt;
    return measure(*air, air->staticPressure);
}

void GDL90FlightData::updateDirections() {
    track_ = trueHeading_ = magneticHeading_ = std::nullopt;
    const auto update = [this](Source& direction, const auto& message, double degrees) {
        if (!direction) direction = measure(message, Angle0to360(degrees));
    };
    if (const auto* const gps = get<TalosGPSMessage>(); gps && gps->hasFix)
        update(track_, *gps, gps->groundtrack);
    if (const auto* const compass = get<TalosCompassMessage>()) {
        update(magneticHeading_, *compass, compass->heading);
        update(trueHeading_, *compass, compass->trueHeading);
    }
    if (const auto* const ahrs = get<StratuxAHRSMessage>(); ahrs && ahrs->headingValid)
        update(trueHeading_, *ahrs, ahrs->heading);
    if (const auto* const ahrs = get<FFAHRSMessage>(); ahrs && ahrs->headingValid)
        update(ahrs->isTrueHeading ? trueHeading_ : magneticHeading_, *ahrs, ahrs->heading);
    if (const auto* const ownShip = getOwnShip()) {
        if (ownShip->miscId == 1) update(track_, *ownShip, ownShip->track);
        if (ownShip->miscId == 2) update(magneticHeading_, *ownShip, ownShip->track);
        if (ownShip->miscId == 3) update(trueHeading_, *ownShip, ownShip->track);
    }
}

const GDL90FlightData::Source* GDL90FlightData::findHeading() const {
    for (const Source* const direction : {&track_, &trueHeading_, &magneticHeading_})
        if (*direction) return direction;
    return nullptr;
}

void GDL90FlightData::updateHeading() {
    const Source* const heading = findHeading();
    if (!heading) return records_.degrade(ISensorData::HEADING);
    set(Heading_Data((*heading)->value, timeStamp_), (*heading)->time,
        heading == &magneticHeading_ ? ISensor::MAYBE_WRONG : ISensor::GOOD);
}

void GDL90FlightData::updateAttitude() {
    // Degrees, positive with the right wing down and with the nose up
    const auto setAngles = [this](double roll, double pitch, double time) {
        const double heading = records_.get<Heading_Data>(ISensorData::HEADING).heading;
        set(makeAttitude(heading / degreesPerRadian, (pitch - trim_.pitch) / degreesPerRadian,
                         (roll - trim_.roll) / degreesPerRadian, timeStamp_),
            time);
        // Bank and pitch are measured without a heading, too.
        records_.setWarning(ISensorData::ATTITUDE,
                            std::min(records_.getWarning(ISensorData::HEADING), ISensor::MAYBE_WRONG));
    };
    const auto* const stratux = get<StratuxAHRSMessage>();
    const auto* const ahrs = get<FFAHRSMessage>();
    if (const auto* const talos = get<TalosAttitudeMessage>()) {
        setAngles(-talos->roll * degreesPerRadian, -talos->pitch * degreesPerRadian, getTime(*talos));
    } else if (stratux && stratux->rollValid && stratux->pitchValid) {
        setAngles(stratux->roll, stratux->pitch, getTime(*stratux));
    } else if (!stratux && ahrs && ahrs->rollValid && ahrs->pitchValid) {
        setAngles(ahrs->roll, ahrs->pitch, getTime(*ahrs));
    } else {
        records_.setWarning(ISensorData::ATTITUDE, ISensor::WRONG);
    }
}

void GDL90FlightData::updateExtendedHeading() {
    if (!trueHeading_ && !magneticHeading_) return records_.degrade(ISensorData::EXTENDED_HEADING);
    constexpr Measurement none = {std::numeric_limits<double>::quiet_NaN(), 0};
    const Measurement north = trueHeading_.value_or(none), magnetic = magneticHeading_.value_or(none);
    set(ExtendedHeading_Data(static_cast<float>(north.value), static_cast<float>(magnetic.value), timeStamp_),
        std::max(north.time, magnetic.time));
}

void GDL90FlightData::updateAcceleration() {
    const auto setVector = [this](double x, double y, double z, double time) {
        set(makeAcceleration(x, y, z, timeStamp_), time);
    };
    const auto* const ahrs = get<StratuxAHRSMessage>();
    if (const auto* const talos = get<TalosAccMessage>()) {
        const auto smoothed =
            accelerationFilter_.add({-talos->accY, talos->accZ, -talos->accX}, getTime(*talos));
        setVector(smoothed.X, smoothed.Y, smoothed.Z, getTime(*talos));
    } else if (ahrs && ahrs->gLoadValid && ahrs->slipSkidValid) {
        setVector(ahrs->slipSkid, -ahrs->gLoad, 0, getTime(*ahrs));
    } else {
        records_.degrade(ISensorData::ACCELERATION);
    }
}

void GDL90FlightData::updateTurnRate() {
    measureTurnRate();
    const auto* const ahrs = get<StratuxAHRSMessage>();
    if (const auto* const gyro = get<TalosGyroMessage>()) {
        const double time = getTime(*gyro);
        set<TurnRate_Data>(Measurement{gyroFilter_.add(-gyro->gyroZ * degreesPerRadian, time), time});
    } else if (ahrs && ahrs->yawRateValid) {
        set<TurnRate_Data>(measure(*ahrs, ahrs->yawRate));
    } else {
        set<TurnRate_Data>(turnRate_);
    }
}

/// From the change of the heading, about once a second. Reports that far apart come somewhat sooner or later.
void GDL90FlightData::measureTurnRate() {
    constexpr double shortestSecs = 0.75;
    const Source* const heading = findHeading();
    if (!heading || heading != headingSource_) {  // there is nothing to compare it with
        headingSource_ = heading;
        if (heading) headingReference_ = **heading;
        turnRate_ = std::nullopt;
        return;
    }
    const double seconds = (*heading)->time - headingReference_.time;
    if (seconds < shortestSecs) return;
    const double turn = Angle180((*heading)->value - headingReference_.value);
    headingReference_ = **heading;
    turnRate_ = {headingRateFilter_.add(turn / seconds, now_), now_};
}

GDL90FlightData::Source GDL90FlightData::findAirSpeed() const {
    if (const auto* const air = get<TalosPressureMessage>()) return measure(*air, toKnots(air->airspeed));
    if (const auto* const ahrs = get<StratuxAHRSMessage>(); ahrs && ahrs->indicatedAirspeedValid)
        return measure(*ahrs, ahrs->indicatedAirspeed);
    if (const auto* const ahrs = get<FFAHRSMessage>()) {
        if (ahrs->indicatedAirspeedValid) return measure(*ahrs, ahrs->indicatedAirspeed);
        if (ahrs->trueAirspeedValid) return measure(*ahrs, ahrs->trueAirspeed);
    }
    return std::nullopt;
}

GDL90FlightData::Source GDL90FlightData::findVerticalSpeed() {
    const Source climb = measureVerticalSpeed();
    if (climb && isNew(climb->time)) return climb;
    if (const auto* const ahrs = get<StratuxAHRSMessage>(); ahrs && ahrs->verticalSpeedValid)
        return measure(*ahrs, ahrs->verticalSpeed);
    if (const auto* const ownShip = getOwnShip(); ownShip && ownShip->verticalSpeedAvailable)
        return measure(*ownShip, ownShip->verticalSpeed);
    return climb;
}

/// From the change of the air pressure.
GDL90FlightData::Source GDL90FlightData::measureVerticalSpeed() {
    const Source pressure = findStaticPressure();
    const Source previous = pressureReference_;
    if (pressure && previous && pressure->time == previous->time) return climb_;
    pressureReference_ = pressure;
    climb_ = std::nullopt;
    if (pressure && previous) {
        const double climb = calcAltitudeFromPressure(pressure->value, standardPressure) -
                             calcAltitudeFromPressure(previous->value, standardPressure);
        climb_ = {climbFilter_.add(climb / (pressure->time - previous->time), now_), now_};
    }
    return climb_;
}

void GDL90FlightData::updatePressures() {
    const auto setInside = [this](double pressureAltitude, double time) {
        const double pressure = calcPressureFromAltitude(pressureAltitude, standardPressure);
        set(Pressure_Data(pressure, true, timeStamp_), time);
    };
    const auto* const ahrs = get<StratuxAHRSMessage>();
    const auto* const ownShip = getOwnShip();
    if (ahrs && ahrs->pressureAltitudeValid) {
        setInside(ahrs->pressureAltitude, getTime(*ahrs));
    } else if (ownShip && ownShip->altitudeValid) {
        setInside(ownShip->pressureAltitude, getTime(*ownShip));
    } else {
        records_.degrade(ISensorData::INSIDE_PRESSURE);
    }

    if (const Source outside = findStaticPressure()) {
        set(Pressure_Data(outside->value, false, timeStamp_), outside->time);
    } else {
        records_.degrade(ISensorData::OUTSIDE_PRESSURE);
    }
}

void GDL90FlightData::updateTemperature() {
    const auto* const levil = get<LevilAoAMessage>();
    if (const auto* const talos = get<TalosTemperatureMessage>()) {
        set(Temperature_Data(talos->temperature, false, timeStamp_), getTime(*talos));
    } else if (levil && levil->outsideTempValid) {
        set(Temperature_Data((levil->outsideTemp - 32) / 1.8, false, timeStamp_), getTime(*levil));
    } else {
        records_.degrade(ISensorData::OUTSIDE_TEMPERATURE);
    }
}

void GDL90FlightData::updateAngleOfAttack() {
    const auto* const levil = get<LevilAoAMessage>();
    if (levil && levil->aoaValid) {
        set(AngleOfAttack_Data(levil->aoa, 1, AngleOfAttack_Data::PARTS, timeStamp_), getTime(*levil));
    } else if (const auto* const talos = get<TalosAoAMessage>()) {
        float greatest = 17;  // of most wings
        if (talos->cleanAoA > 0 && talos->dirtyAoA > 0) {
            greatest = std::min(talos->cleanAoA, talos->dirtyAoA);
        } else if (talos->cleanAoA > 0 || talos->dirtyAoA > 0) {
            greatest = std::max(talos->cleanAoA, talos->dirtyAoA);
        }
        set(AngleOfAttack_Data(talos->AoA, greatest, AngleOfAttack_Data::DEGREES, timeStamp_),
            getTime(*talos));
    } else {
        records_.degrade(ISensorData::ANGLE_OF_ATTACK);
    }
}

void GDL90FlightData::updatePosition() {
    const auto setPosition = [this](double longitude, double latitude, double time) {
        set(Position_Data(Angle0to360(longitude), Latitudinize(latitude), timeStamp_), time);
    };
    // Some receivers send 0 as long as they have no position.
    const auto isThere = [](double angle) { return std::abs(angle) > 1e-8; };
    const auto* const gps = get<TalosGPSMessage>();
    const auto* const ownShip = getOwnShip();
    if (gps && gps->hasFix) {
        setPosition(gps->longitude, gps->latitude, getTime(*gps));
    } else if (ownShip && ownShip->posAvail && isThere(ownShip->pos.longitude) &&
               isThere(ownShip->pos.latitude)) {
        setPosition(ownShip->pos.longitude, ownShip->pos.latitude, getTime(*ownShip));
    } else {
        records_.degrade(ISensorData::POSITION);
    }
}

GDL90FlightData::Source GDL90FlightData::findGroundSpeed() const {
    if (const auto* const gps = get<TalosGPSMessage>(); gps && gps->hasFix)
        return measure(*gps, toKnots(gps->groundspeed));
    if (const auto* const ownShip = getOwnShip(); ownShip && ownShip->velocityAvailable)
        return measure(*ownShip, ownShip->velocity);
    return std::nullopt;
}

/// Above mean sea level.
void GDL90FlightData::updateAltitude() {
    const auto* const message = get<OwnShipGeoAltGDL90Message>();
    constexpr double noAltitudeOfLevil = 6240.78;
    if (!message || !isAltitude(message->altitude) ||
        (flavor_ == GDL90Flavor::Levil && std::abs(message->altitude - noAltitudeOfLevil) <= 0.1))
        return records_.degrade(ISensorData::ALTITUDE);

    const auto* const id = get<FFIdMessage>();
    const bool isMSL =
        trim_.altitude == GDL90Trim::Auto ? id && id->isOwnShipMSLAltitude : trim_.altitude == GDL90Trim::MSL;
    double altitude = message->altitude;
    // The last position does as long as there is no other: the geoid's height changes little on the way.
    const bool wasSomewhere = records_.getWarning(ISensorData::POSITION) != ISensor::WRONG;
    if (!isMSL && wasSomewhere) {
        const auto& position = records_.get<Position_Data>(ISensorData::POSITION);
        altitude = calcMSLFromWGS84Ellipsoid(altitude, position.longitude, position.latitude);
    }
    set(Altitude_Data(altitude, timeStamp_), getTime(*message),
        isMSL || wasSomewhere ? ISensor::GOOD : ISensor::MAYBE_WRONG);
}

void GDL90FlightData::updateGPS() {
    const auto isLive = [this](ISensorData::Type type) { return records_.getWarning(type) == ISensor::GOOD; };
    const auto* const heartbeat = get<HeartbeatGDL90Message>();
    const auto& last = records_.get<GPS_Data>(ISensorData::GPS);
    GPS_Data gps;
    gps.timeStamp = timeStamp_;
    // Without satellites a receiver tells the time of its own clock, which may never have been set.
    if (heartbeat && heartbeat->hasTime() && isLive(ISensorData::POSITION))
        gps.setTimeOfDay(heartbeat->secondsSinceMidnight + now_ - getTime(*heartbeat));
    double time = 0;
    bool hasFix = false;
    ISensor::WarningLevel warning = ISensor::GOOD;
    if (const auto* const talos = get<TalosGPSMessage>()) {
        time = getTime(*talos);
        hasFix = talos->hasFix;
        gps.altitudeAvailable = gps.speedAvailable = gps.trackAvailable = hasFix;
        gps.latitude = talos->latitude;
        gps.longitude = talos->longitude;
        gps.altitude = talos->altitude;
        gps.groundSpeed = toKnots(talos->groundspeed);
        gps.groundTrack = talos->groundtrack;
        gps.satellites = talos->numberOfSatellites;
        if (talos->hasTime && hasFix) {
            gps.hours = talos->hours;
            gps.minutes = talos->minutes;
            gps.seconds = talos->seconds;
            gps.milliseconds = talos->milliseconds;
            gps.timeAvailable = true;
        }
    } else if (const auto* const levil = get<LevilGPSStatus>(); levil && isLive(ISensorData::POSITION)) {
        // The rest of the fix is in other messages. One that has had a track is good without it.
        time = records_.isNew(ISensorData::POSITION) ? now_ : 0;
        hasFix = track_ || last.fixQuality;
        gps.altitudeAvailable = hasFix && isLive(ISensorData::ALTITUDE);
        gps.speedAvailable = hasFix && isLive(ISensorData::GROUND_SPEED);
        gps.trackAvailable = track_.has_value();
        const auto& position = records_.get<Position_Data>(ISensorData::POSITION);
        gps.latitude = position.latitude;
        gps.longitude = position.longitude;
        gps.altitude = records_.get<Altitude_Data>(ISensorData::ALTITUDE).altitude;
        gps.groundSpeed = records_.get<GroundSpeed_Data>(ISensorData::GROUND_SPEED).groundSpeed;
        gps.groundTrack = track_ ? track_->value : last.groundTrack;
        gps.satellites = levil->numSats;
    } else if (gps.timeAvailable && !last.hasSatelliteCount()) {  // a lost fix stays, and its time goes on
        time = getTime(*heartbeat);
        warning = ISensor::WRONG;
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
    set(gps, time, warning);
}
