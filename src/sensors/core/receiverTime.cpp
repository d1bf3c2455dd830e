#include "sensors/core/receiverTime.h"

#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/GPS_Data.h"

using std::chrono::sys_days;

/// With its century. None when there is no such day.
static std::optional<sys_days> getDate(const GPS_Data& gps) {
    using namespace std::chrono;
    constexpr int firstOfSatellites = 80;
    const int century = gps.year >= 100 ? 0 : gps.year >= firstOfSatellites ? 1900 : 2000;
    const year_month_day date(year(century + gps.year), month(static_cast<unsigned>(gps.month)),
                              day(static_cast<unsigned>(gps.day)));
    return gps.dateAvailable && date.ok() ? std::optional<sys_days>(date) : std::nullopt;
}

/// Recordings are of any day. So are simulators, which always have a fix.
static bool isOfToday(const ISensor& source, const GPS_Data& gps) {
    const bool isRecording = dynamic_cast<const ISeekableSensor*>(&source);
    return source.tellsRealTime() || (!gps.hasFix() && !isRecording);
}

static bool isImpossible(const ISensor& source, const GPS_Data& gps) {
    using namespace std::chrono_literals;
    constexpr sys_days earliest = 2020y / 1 / 1;  // in 2019 the satellites began to count their weeks anew
    const auto date = getDate(gps);
    return date && *date < earliest && isOfToday(source, gps);
}

std::optional<sys_days> readUTCDate(const SensorManager& sensors) {
    const auto* const gps = sensors.getLastData<GPS_Data>(ISensorData::GPS);
    if (!gps || isImpossible(*sensors.getDefaultSensor(ISensorData::GPS), *gps)) return {};
    return getDate(*gps);
}

std::optional<int> readUTCTimeOfDay(const SensorManager& sensors) {
    const auto* const gps = sensors.getLastData<GPS_Data>(ISensorData::GPS);
    if (!gps || (!gps->hasFix() && isImpossible(*sensors.getDefaultSensor(ISensorData::GPS), *gps)))
        return {};
    return gps->getTimeOfDay();
}
