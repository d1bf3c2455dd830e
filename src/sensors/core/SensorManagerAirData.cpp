// What no sensor delivers by itself: altitudes and speeds worked out from several of them.

#include <cmath>

#include "foundation/clock.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"

const Pressure_Data* SensorManager::getMostSuitablePressureData() const {
    constexpr double lowest = 100;  // less than this stands for a missing value
    for (const auto type : {ISensorData::OUTSIDE_PRESSURE, ISensorData::INSIDE_PRESSURE}) {
        const auto* const data = getDefaultData<Pressure_Data>(type);
        if (data && data->pressure >= lowest) return data;
    }
    return nullptr;
}

bool SensorManager::isAltimeterSetByHand() const {
    return forceAltimeterFallback_ && !forceGNSSAltitude_ && getMostSuitablePressureData();
}

ISensorData::Type SensorManager::getIndicatedAltitudeSource() const {
    return isAltimeterSetByHand() ? getMostSuitablePressureData()->getType() : ISensorData::ALTITUDE;
}

ISensorData::Type SensorManager::getVerticalSpeedSource() const {
    const Pressure_Data* const pressure = getMostSuitablePressureData();
    return pressure && verticalSpeed_.isDerivedFromPressure() ? pressure->getType()
                                                              : ISensorData::VERTICAL_SPEED;
}

double SensorManager::getIndicatedAltitude() const {
    if (isAltimeterSetByHand())
        return calcAltitudeFromPressure(getMostSuitablePressureData()->pressure, fallbackSeaLevelPressure_);
    const auto* const altitude = getDefaultData<Altitude_Data>(ISensorData::ALTITUDE);
    return altitude ? altitude->altitude : -1;
}

double SensorManager::getSeaLevelPressure() const {
    const auto* const altitude = getDefaultData<Altitude_Data>(ISensorData::ALTITUDE);
    const Pressure_Data* const pressure = getMostSuitablePressureData();
    if (forceAltimeterFallback_ || !altitude || !pressure) return fallbackSeaLevelPressure_;
    const double seaLevelPressure = calcSeaLevelPressure(altitude->altitude, pressure->pressure);
    return std::isfinite(seaLevelPressure) ? seaLevelPressure : fallbackSeaLevelPressure_;
}

std::wstring SensorManager::getAltimeterSetting() const {
    if (!isAltimeterSetByHand()) return L"GPS/GNSS";
    if (unitConverter_.getDefaultUnit(units::PRESSURE) == units::MBAR)
        return convertToWString(std::lround(fallbackSeaLevelPressure_));
    const double inchesOfMercury =
        unitConverter_.convertToDefaultUnit(units::PRESSURE, fallbackSeaLevelPressure_, units::MBAR);
    return convertStringToWString(roundToString(inchesOfMercury, 2));
}

double SensorManager::getTrueAirspeed() const {
    const auto* const airSpeed = getDefaultData<AirSpeed_Data>(ISensorData::AIR_SPEED);
    const auto* const temperature = getDefaultData<Temperature_Data>(ISensorData::OUTSIDE_TEMPERATURE);
    const Pressure_Data* const pressure = getMostSuitablePressureData();
    if (!airSpeed || !temperature || !pressure) return -1;
    const bool known = airSpeed->airSpeed >= 0 && temperature->temperature > -280;
    if (!known) return -1;
    return calcTrueAirspeedFromIndicated(airSpeed->airSpeed, pressure->pressure, temperature->temperature);
}

void SensorManager::getUTCTime(int& hours, int& minutes, int& seconds) const {
    std::int64_t time = getEpochSecs();
    const auto* const gps = getDefaultData<GPS_Data>(ISensorData::GPS);
    if (gps && gps->hasTime()) {
        hours = gps->hours;
        minutes = gps->minutes;
        seconds = gps->seconds;
        const double silence = getDataAge(ISensorData::GPS);
        if (silence < 1 || std::isinf(silence)) return;
        time = std::int64_t{hours} * 3600 + std::int64_t{minutes} * 60 + seconds +
               static_cast<std::int64_t>(silence);
    }
    const int ofDay = static_cast<int>(time % 86400);
    hours = ofDay / 3600;
    minutes = ofDay / 60 % 60;
    seconds = ofDay % 60;
}
