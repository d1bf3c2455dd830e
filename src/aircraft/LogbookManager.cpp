#include "aircraft/LogbookManager.h"

#include <chrono>
#include <cstdio>
#include <utility>

#include "aircraft/AircraftManager.h"
#include "aircraft/ILogbookHost.h"
#include "aircraft/durations.h"
#include "foundation/files/files.h"
#include "foundation/files/keptFiles.h"
#include "foundation/text/strings.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Position_Data.h"

namespace {

std::string createDateString(std::chrono::year_month_day date) {
    char text[32];
    std::snprintf(text, sizeof text, "%d-%02u-%02u", int{date.year()}, unsigned{date.month()},
                  unsigned{date.day()});
    return text;
}

}  // namespace

LogbookManager::LogbookManager(SensorManager& sensors, const AircraftManager& aircrafts, ILogbookHost& host,
                               const std::string& dataFolder, std::function<std::int64_t()> clock)
    : sensors_(sensors),
      aircrafts_(aircrafts),
      host_(host),
      path_(dataFolder + "logbook.csv"),
      configurationPath_(dataFolder + "logbookConfig.ini"),
      clock_(std::move(clock)),
      configuration_(configurationPath_),
      mode_(convertStringTo<int>(configuration_.get("", "logMode")) == AUTOMATIC ? AUTOMATIC : MANUAL) {
    const auto text = readFile(path_, longestFile);
    if (text && (!readCSV(*text, entries_) || !isLogbook(*text))) reportDamagedFile(path_);
    sensors_.registerSensorDataReceiver(*this);
}

LogbookManager::~LogbookManager() {
    sensors_.unregisterSensorDataReceiver(*this);
    stopLogging(true);
    if (!saved_) save();
}

void LogbookManager::showLogbook() { host_.showLogbook(*this); }

void LogbookManager::setLogMode(Mode mode) {
    if (mode == mode_) return;
    mode_ = mode;
    configuration_.set("", "logMode", std::to_string(mode));
    if (!configuration_.save(configurationPath_)) host_.showMessage(L"Logbook: The mode couldn't be saved.");
}

void LogbookManager::OnSensorUpdate(SensorManager& sensors) {
    constexpr double takeOffKnots = 30, landingKnots = 18;
    if (mode_ != AUTOMATIC || !isReceiver(ISensorData::GROUND_SPEED)) return;
    const auto* const data = sensors.getDefaultData<GroundSpeed_Data>(ISensorData::GROUND_SPEED);
    if (!data) return;
    if (isLogging() && data->groundSpeed < landingKnots) {
        stopLogging(true);
    } else if (!isLogging() && data->groundSpeed > takeOffKnots) {
        startLogging(true);
    }
}

void LogbookManager::startLogging(bool showMessage) {
    hasReceiver_ = isReceiver(ISensorData::POSITION);
    Entry entry;
    entry[DATE] = createDateString(getDate());
    if (const Aircraft* const aircraft = aircrafts_.getAircraft(aircrafts_.getCurrentAircraftIndex())) {
        entry[AIRCRAFT_MODEL] = aircraft->Name;
        entry[REGISTRATION] = aircraft->callsign;
    }
    entry[DEPARTURE_PLACE] = getClosesAirportEntry();
    std::int64_t departure = getSecondsOfDay();
    do {
        entry[DEPARTURE_TIME] = createTimeString(departure++ % secondsPerDay);
    } while (entries_.contains(getKeyFromEntry(entry)));

    openEntry_ = &entries_.emplace(getKeyFromEntry(entry), entry).first->second;
    save();
    if (showMessage) host_.showMessage(L"Logbook: Logging started");
}

void LogbookManager::stopLogging(bool showMessage) {
    if (!isLogging()) return;
    Entry& entry = *std::exchange(openEntry_, nullptr);
    entry[ARRIVAL_PLACE] = getClosesAirportEntry();
    entry[ARRIVAL_TIME] = createTimeString(getSecondsOfDay());
    // The departure lies ahead when it was moved on to a free second, or when another clock tells the
    // arrival. No flight lasts almost a day.
    constexpr std::int64_t farthestAhead = 60 * 60;
    if (getSecondsBetween(entry[ARRIVAL_TIME], entry[DEPARTURE_TIME]) <= farthestAhead)
        entry[ARRIVAL_TIME] = entry[DEPARTURE_TIME];
    recalculateTotalTime(entry);
    entry[LANDINGS] = "1";
    save();
    if (!saved_)
        host_.showMessage(L"Logbook: The flight couldn't be saved. Aurilon will try again.");
    else if (showMessage)
        host_.showMessage(L"Logbook: Logging stopped");
}

bool LogbookManager::isReceiver(ISensorData::Type type) const {
    const ISensor* const sensor = sensors_.getDefaultSensor(type);
    return sensor && sensor->isUsableForAutomaticLogging();
}

/// Whether it may take place and time from there. A recording shows another flight, and so does a simulator
/// when this one has begun with a receiver.
bool LogbookManager::isOfThisFlight(ISensorData::Type type) const {
    if (dynamic_cast<const ISeekableSensor*>(sensors_.getDefaultSensor(type))) return false;
    return isReceiver(type) || !hasReceiver_;
}

/// The receiver's: without a battery of its own a computer's clock starts anywhere. Simulators make dates up.
std::chrono::year_month_day LogbookManager::getDate() const {
    using namespace std::chrono;
    constexpr int coldStart = 80;  // a receiver counts from 1980 until it has heard a satellite
    const auto* const gps = sensors_.getLastData<GPS_Data>(ISensorData::GPS);
    if (isReceiver(ISensorData::GPS) && gps && gps->dateAvailable) {
        const year_month_day date(year(2000 + gps->year % 100), month(gps->month), day(gps->day));
        if (date.ok() && gps->year % 100 < coldStart) return date;
    }
    return floor<days>(sys_seconds(seconds(clock_())));
}

std::int64_t LogbookManager::getSecondsOfDay() const {
    if (!isOfThisFlight(ISensorData::GPS)) return clock_() % secondsPerDay;
    int hours = 0, minutes = 0, seconds = 0;
    sensors_.getUTCTime(hours, minutes, seconds);
    const std::int64_t time =
        (std::int64_t{hours} * 3600 + std::int64_t{minutes} * 60 + seconds) % secondsPerDay;
    return time < 0 ? time + secondsPerDay : time;  // receivers send anything
}

std::string LogbookManager::getClosesAirportEntry() const {
    constexpr double radiusNM = 6;
    const auto* const position = sensors_.getDefaultData<Position_Data>(ISensorData::POSITION);
    if (!position || !isOfThisFlight(ISensorData::POSITION)) return "-";
    const auto airport = host_.findClosestAirport({position->longitude, position->latitude}, radiusNM);
    if (!airport) return "-";
    const bool hasBoth = !airport->identifier.empty() && !airport->name.empty();
    return airport->identifier + (hasBoth ? "\n" : "") + airport->name;
}
