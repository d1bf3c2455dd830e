#include "devices/flybox/FlyBoxDecoder.h"

#include "devices/measurements.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

constexpr int fixTimeOutMs = 5000;
constexpr double turnRateDecay = 1.3862943611198906;  // per second: to a quarter

std::vector<ISensorData::Type> FlyBoxDecoder::getTypes() {
    using enum ISensorData::Type;
    return {ACCELERATION, ATTITUDE,  AIR_SPEED,      ALTITUDE,        GPS, GROUND_SPEED, HEADING,
            POSITION,     TURN_RATE, VERTICAL_SPEED, OUTSIDE_PRESSURE};
}

FlyBoxDecoder::FlyBoxDecoder(SensorRecords& records)
    : records_(records),
      nmea_(NMEA_Parser::ANY_TALKER, fixTimeOutMs),
      turnRate_(std::log(10) / turnRateDecay) {
    nmea_.setAdditionalParser(&parser_);
}

bool FlyBoxDecoder::decode(std::string_view bytes, double nowSecs, std::uint32_t nowMs) {
    bool hasMeasured = false;
    for (const char byte : bytes) {
        if (!nmea_.doStep(byte)) continue;
        if (parser_.hasNewData()) {
            takeMeasurements(nowSecs, nowMs);
            hasMeasured = true;
        } else {
            takeFix();
        }
    }
    return hasMeasured;
}

std::optional<double> FlyBoxDecoder::getQNH() const {
    constexpr double lowest = 100;
    const std::optional<double> qnh = parser_.getValues().qnh;
    return qnh > lowest ? qnh : std::nullopt;
}

/// What the sentence leaves out stays as old as it is.
void FlyBoxDecoder::takeMeasurements(double nowSecs, std::uint32_t nowMs) {
    const FlyBoxParser::Values& values = parser_.getValues();
    if (values.acceleration) records_.set(makeAcceleration(*values.acceleration * oneG, -oneG, 0, nowMs));
    if (values.airSpeed) records_.set(AirSpeed_Data(*values.airSpeed, nowMs));
    if (values.verticalSpeed) records_.set(VerticalSpeed_Data(*values.verticalSpeed, nowMs));
    if (values.altitude && values.qnh) {
        const std::optional<double> qnh = getQNH();
        records_.set(Pressure_Data(
            qnh ? calcPressureFromAltitude(*values.altitude, *qnh) : Pressure_Data::missing, false, nowMs));
    }
    if (values.yaw)
        takeYaw({*values.yaw * degreesPerRadian, nowSecs}, nowMs);
    else
        previousYaw_.reset();
    // Its pitch and roll are positive with the nose down and the right wing up.
    if (values.pitch && values.roll)
        records_.set(makeAttitude(headingDeg_ / degreesPerRadian, -*values.pitch, -*values.roll, nowMs));
}

void FlyBoxDecoder::takeYaw(const Yaw& yaw, std::uint32_t nowMs) {
    if (!yawAtFixDeg_) yawAtFixDeg_ = yaw.degrees;
    headingDeg_ = Angle0to360(Angle180(yaw.degrees - *yawAtFixDeg_) + trackAtFixDeg_.value_or(0));
    if (trackAtFixDeg_) records_.set(Heading_Data(headingDeg_, nowMs));
    takeTurnRate(yaw, nowMs);
}

/// Of sentences that come together only the first counts: the next rate includes what the others have turned.
void FlyBoxDecoder::takeTurnRate(const Yaw& yaw, std::uint32_t nowMs) {
    if (previousYaw_) {
        if (yaw.secs <= previousYaw_->secs) return;
        const double rate = Angle180(yaw.degrees - previousYaw_->degrees) / (yaw.secs - previousYaw_->secs);
        records_.set(TurnRate_Data(turnRate_.add(rate, yaw.secs), nowMs));
    }
    previousYaw_ = yaw;
}

void FlyBoxDecoder::takeFix() {
    const GPS_Data& fix = nmea_.getGPSData();
    const bool hasFix = fix.fixQuality != 0 && fix.status != 0;
    records_.set(fix, hasFix ? ISensor::GOOD : ISensor::WRONG);
    if (!hasFix) return;  // the rest is from before
    if (fix.positionAvailable) records_.set(Position_Data(fix.longitude, fix.latitude, fix.timeStamp));
    if (fix.altitudeAvailable) records_.set(Altitude_Data(fix.altitude, fix.timeStamp));
    if (!nmea_.hasNewVelocity()) return;  // a track from before doesn't belong to the yaw of now
    if (fix.speedAvailable) records_.set(GroundSpeed_Data(fix.groundSpeed, fix.timeStamp));
    if (fix.trackAvailable) takeTrack(fix.groundTrack, fix.timeStamp);
}

/// Without a yaw it is all that tells where the aircraft is heading.
void FlyBoxDecoder::takeTrack(double degrees, std::uint32_t timeStamp) {
    const std::optional<double> yaw = parser_.getValues().yaw;
    yawAtFixDeg_ = yaw ? std::optional(*yaw * degreesPerRadian) : std::nullopt;
    trackAtFixDeg_ = headingDeg_ = Angle0to360(degrees);
    records_.set(Heading_Data(headingDeg_, timeStamp));
}
