// What no sensor delivers by itself: altitudes and speeds worked out from several of them.

#include <cmath>

#include "foundation/clock.h"
#include "foundation/geo/aviation.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/receiverTime.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"

/// From outside, else from inside the cabin, of the records that `find` gives.
template <class Find>
static const Pressure_Data* findPressure(const Find& find) {
    for (const auto type : {ISensorData::OUTSIDE_PRESSURE, ISensorData::INSIDE_PRESSURE}) {
        const Pressure_Data* const data = find(type);
        if (data && data->hasPressure()) return data;
    }
    return nullptr;
}

const Pressure_Data* SensorManager::getMostSuitablePressureData() const {
    return findPressure([this](auto type) { return getDefaultData<Pressure_Data>(type); });
}

/// The last one when none is live.
const Pressure_Data* SensorManager::findAltimeterPressure() const {
    const Pressure_Data* const live = getMostSuitablePressureData();
    return live ? live : findPressure([this](auto type) { return getLastData<Pressure_Data>(type); });
}

ISensorData::Type SensorManager::getIndicatedAltitudeSource() const {
    const bool isSetByHand = forceAltimeterFallback_ && !forceGNSSAltitude_;
    const Pressure_Data* const pressure = isSetByHand ? findAltimeterPressure() : nullptr;
    return pressure ? pressure->getType() : ISensorData::ALTITUDE;
}

ISensorData::Type SensorManager::getVerticalSpeedSource() const {
    const Pressure_Data* const pressure = getMostSuitablePressureData();
    return verticalSpeed_.isDerivedFrom(pressure) ? pressure->getType() : ISensorData::VERTICAL_SPEED;
}

std::optional<double> SensorManager::getIndicatedAltitude() const {
    return isLive(getTrust(*this, getIndicatedAltitudeSource())) ? std::optional(getLastIndicatedAltitude())
                                                                 : std::nullopt;
}

double SensorManager::getLastIndicatedAltitude() const {
    const ISensorData::Type source = getIndicatedAltitudeSource();
    if (source != ISensorData::ALTITUDE)
        return calcAltitudeFromPressure(getLastData<Pressure_Data>(source)->pressure,
                                        getFallbackSeaLevelPressure());
    const auto* const altitude = getLastData<Altitude_Data>(source);
    return altitude ? altitude->altitude : -1;
}

double SensorManager::getSeaLevelPressure() const {
    const auto* const altitude = getDefaultData<Altitude_Data>(ISensorData::ALTITUDE);
    const Pressure_Data* const pressure = getMostSuitablePressureData();
    if (!altitude || !pressure) return getFallbackSeaLevelPressure();
    const double seaLevelPressure = calcSeaLevelPressure(altitude->altitude, pressure->pressure);
    return std::isfinite(seaLevelPressure) ? seaLevelPressure : getFallbackSeaLevelPressure();
}

std::wstring SensorManager::getAltimeterSetting() const {
    if (getIndicatedAltitudeSource() == ISensorData::ALTITUDE) return L"GPS/GNSS";
    const double pressure =
        unitConverter_.convertToDefaultUnit(units::PRESSURE, getFallbackSeaLevelPressure(), units::MBAR);
    const int digits = unitConverter_.getPressureDigits();
    // Half a millibar goes up, as in the altimeter's window.
    return convertStringToWString(roundToString(digits == 0 ? std::round(pressure) : pressure, digits));
}

double SensorManager::getTrueAirspeed() const {
    const auto* const airSpeed = getDefaultData<AirSpeed_Data>(ISensorData::AIR_SPEED);
    const auto* const temperature = getDefaultData<Temperature_Data>(ISensorData::OUTSIDE_TEMPERATURE);
    const Pressure_Data* const pressure = getMostSuitablePressureData();
    if (!airSpeed || !temperature || !pressure) return -1;
    if (!(airSpeed->airSpeed >= 0) || !temperature->hasTemperature()) return -1;
    return calcTrueAirspeedFromIndicated(airSpeed->airSpeed, pressure->pressure, temperature->temperature);
}

bool SensorManager::getUTCTime(int& hours, int& minutes, int& seconds) const {
    std::optional<double> time = readUTCTimeOfDay(*this);
    if (const double age = getDataAge(ISensorData::GPS); time && std::isfinite(age)) *time += age;
    if (!time) time = receiverUTC_;
    const std::int64_t whole = time ? static_cast<std::int64_t>(*time) : getEpochSecs();
    const int ofDay = static_cast<int>(whole % 86400);
    hours = ofDay / 3600;
    minutes = ofDay / 60 % 60;
    seconds = ofDay % 60;
    return time.has_value();
}

/// For the time when no source tells it any more, not even a new one.
void SensorManager::keepUTC(double elapsed) {
    if (receiverUTC_) *receiverUTC_ += elapsed;
    const ISensor* const source = getDefaultSensor(ISensorData::GPS);
    if (!source || !source->tellsRealTime() || getDataAge(ISensorData::GPS) > 0) return;
    const auto* const gps = getLastData<GPS_Data>(ISensorData::GPS);
    if (const auto time = readUTCTimeOfDay(*this)) {
        receiverUTC_ = time;
        isReceiverUTCSure_ = gps->hasFix() || readUTCDate(*this);
    } else if (gps && gps->getTimeOfDay() && !isReceiverUTCSure_) {
        receiverUTC_.reset();
    }
}
