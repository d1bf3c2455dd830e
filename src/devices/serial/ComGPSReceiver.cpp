#include "devices/serial/ComGPSReceiver.h"

#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

constexpr int parserTimeOutMs = 5000;
constexpr SampleListSettings derivativeSettings{.resolution = 0.025, .sigma = 1, .angles = true};

std::vector<ISensorData::Type> ComGPSReceiver::getTypes() {
    using enum ISensorData::Type;
    return {GPS, HEADING, ALTITUDE, POSITION, GROUND_SPEED, TURN_RATE, VERTICAL_SPEED};
}

ComGPSReceiver::ComGPSReceiver(const SensorManager& sensors, const SerialSettings& settings, double width,
                               double rate, SensorClock clock)
    : SerialSensor(sensors, getTypes(), settings, std::move(clock)),
      parser_(NMEA_Parser::ANY_TALKER, parserTimeOutMs),
      altitudes_({.resolution = 1 / rate, .sigma = width}, 0, 0),
      tracks_({.resolution = 1 / rate, .sigma = width, .angles = true}, 0, 0) {
    altitudes_.addDerivative(derivativeSettings, 0, 0);
    tracks_.addDerivative(derivativeSettings, 0, 0);
}

bool ComGPSReceiver::take(std::string_view bytes) {
    bool hasFix = false;
    for (const char byte : bytes) {
        if (!parser_.doStep(byte)) continue;
        takeFix(parser_.getGPSData());
        hasFix = true;
    }
    return hasFix;
}

/// A record of the change per second between the last two samples.
template <class Record>
static Record getChange(SampleList<double>& samples) {
    const auto change = samples.derivative()->newest();
    return {change.value, static_cast<std::uint32_t>(change.time * 1000)};
}

void ComGPSReceiver::takeFix(const GPS_Data& fix) {
    lastSignOfLifeMs_ = clock_.getTicks();
    records_.set(fix);
    if (!fix.hasFix()) return;
    records_.set(Altitude_Data(fix.altitude, fix.timeStamp));
    records_.set(Heading_Data(fix.groundTrack, fix.timeStamp));
    records_.set(Position_Data(fix.longitude, fix.latitude, fix.timeStamp));
    records_.set(GroundSpeed_Data(fix.groundSpeed, fix.timeStamp));

    const double secs = fix.timeStamp / 1000.0;
    altitudes_.addSample(fix.altitude, secs);
    tracks_.addSample(fix.groundTrack, secs);
    records_.set(getChange<TurnRate_Data>(tracks_));
    records_.set(getChange<VerticalSpeed_Data>(altitudes_));
}

ISensor::WarningLevel ComGPSReceiver::getWarning(ISensorData::Type type) const {
    return isConnected() ? judgeFix(records_.get<GPS_Data>(ISensorData::GPS), type) : WRONG;
}

ISensor::WarningLevel judgeFix(const GPS_Data& fix, ISensorData::Type type) {
    if (fix.fixQuality == 0 || fix.status == 0 || fix.fixType == 1 || !fix.positionAvailable)
        return ISensor::WRONG;

    const auto judge = [](bool isUsable, bool isGood) {
        return !isUsable ? ISensor::WRONG : isGood ? ISensor::GOOD : ISensor::MAYBE_WRONG;
    };
    const bool is3D = fix.satellites >= 4 && fix.fixType >= 3;
    const bool isMotionCertain = fix.satellites > 4 && fix.groundSpeed >= 10;
    switch (type) {
        case ISensorData::GPS:
            return judge(fix.trackAvailable,
                         isMotionCertain && is3D && fix.altitudeAvailable && fix.dopAvailable);
        case ISensorData::HEADING:
        case ISensorData::TURN_RATE:
            return judge(fix.trackAvailable, isMotionCertain && fix.altitudeAvailable);
        case ISensorData::ALTITUDE:
        case ISensorData::VERTICAL_SPEED:
            return judge(is3D && fix.altitudeAvailable,
                         isMotionCertain && fix.trackAvailable && fix.dopAvailable);
        case ISensorData::POSITION:
            return judge(true, is3D && fix.dopAvailable);
        case ISensorData::GROUND_SPEED:
            return judge(fix.speedAvailable, is3D && fix.dopAvailable);
        default:
            return ISensor::WRONG;
    }
}
