#include "aircraft/LogbookManager.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <utility>

#include "aircraft/AircraftManager.h"
#include "aircraft/ILogbookHost.h"
#include "aircraft/durations.h"
#include "foundation/files/files.h"
#include "foundation/files/keptFiles.h"
#include "foundation/geo/aviation.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/Trust.h"
#include "sensors/core/receiverTime.h"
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

std::int64_t getSecondsOfDay(std::chrono::sys_seconds time) {
    return (time - std::chrono::floor<std::chrono::days>(time)).count();
}

}  // namespace

LogbookManager::LogbookManager(SensorManager& sensors, const AircraftManager& aircrafts, ILogbookHost& host,
                               const std::string& dataFolder, std::function<std::int64_t()> clock,
                               std::function<double()> steadyClock)
    : sensors_(sensors),
      aircrafts_(aircrafts),
      host_(host),
      path_(dataFolder + "logbook.csv"),
      configurationPath_(dataFolder + "logbookConfig.ini"),
      clock_(std::move(clock)),
      steadyClock_(std::move(steadyClock)),
      configuration_(configurationPath_),
      mode_(configuration_.getInt("", "logMode") == AUTOMATIC ? AUTOMATIC : MANUAL) {
    const auto text = readFile(path_, longestFile);
    if (text && (!readCSV(*text, entries_) || !isLogbook(*text))) reportDamagedFile(path_);
    sensors_.registerSensorDataReceiver(*this);
}

LogbookManager::~LogbookManager() {
    sensors_.unregisterSensorDataReceiver(*this);
    stopLogging(true);
    finish();
}

void LogbookManager::showLogbook() { host_.showLogbook(*this); }

void LogbookManager::setLogMode(Mode mode) {
    if (mode == mode_) return;
    mode_ = mode;
    configuration_.set("", "logMode", std::to_string(mode));
    if (!configuration_.save(configurationPath_)) host_.showMessage(L"Logbook: The mode couldn't be saved.");
}

void LogbookManager::OnSensorUpdate(SensorManager& sensors) {
    tellOfLateFailure();
    correctDeparture();
    const ISensor* const source = sensors.getDefaultSensor(ISensorData::GROUND_SPEED);
    const bool isWatched = mode_ == AUTOMATIC && source && source->isUsableForAutomaticLogging();
    const auto* const data =
        isWatched ? sensors.getDefaultData<GroundSpeed_Data>(ISensorData::GROUND_SPEED) : nullptr;
    if (!data) {
        slowSince_.reset();  // it may fly on unseen
    } else if (isLogging() && hasLanded(data->groundSpeed)) {
        stopLogging(true);
    } else if (!isLogging() && data->groundSpeed > slowestFlightKnots) {
        startLogging(true);
    }
}

/// In a strong wind one flies slowly, too: for some seconds of each circle, and for hours in a wave. So high
/// above the ground only who stands has landed, with a wrong altitude: the pressure may be set wrong.
bool LogbookManager::hasLanded(double groundSpeedKnots) {
    using enum ILogbookHost::Height;
    constexpr double landingKnots = 18, standingKnots = 2;
    constexpr double longestInCircleSecs = 15, longestInWaveSecs = 120;
    const ILogbookHost::Height height = host_.getHeight();
    if (groundSpeedKnots >= (height == High ? standingKnots : landingKnots)) {
        slowSince_.reset();
        return false;
    }
    const double now = steadyClock_();
    if (!slowSince_) slowSince_ = now;
    if (height == Low) return true;
    return now - *slowSince_ >= (height == High ? longestInWaveSecs : longestInCircleSecs);
}

void LogbookManager::startLogging(bool showMessage) {
    hasReceiver_ = isReceiver(ISensorData::POSITION);
    departure_ = readClock();
    lastBegin_ = departure_.utc;
    departureSecs_ = steadyClock_();
    slowSince_.reset();
    Entry entry;
    setDeparture(entry);
    if (const Aircraft* const aircraft = aircrafts_.getAircraft(aircrafts_.getCurrentAircraftIndex())) {
        entry[AIRCRAFT_MODEL] = aircraft->Name;
        entry[REGISTRATION] = aircraft->callsign;
    }
    entry[DEPARTURE_PLACE] = getClosesAirportEntry();
    openEntry_ = &entries_.emplace(departureKey_, entry).first->second;
    saveInFlight();
    if (showMessage) host_.showMessage(L"Logbook: Logging started");
}

void LogbookManager::closeEntry() {
    Entry& entry = *std::exchange(openEntry_, nullptr);
    entry[ARRIVAL_PLACE] = getClosesAirportEntry();
    const Clock now = readClock();
    const Time end = departure_.isTold && now.isTold ? now.utc : departure_.utc + getFlightTime();
    const auto sinceArrival = slowSince_ ? getSecondsSince(*slowSince_) : std::chrono::seconds(0);
    entry[ARRIVAL_TIME] = createTimeString(getSecondsOfDay(end - sinceArrival));
    // The departure lies ahead when it was moved on to a free second. No flight lasts almost a day.
    constexpr std::int64_t farthestAhead = 60 * 60;
    if (getSecondsBetween(entry[ARRIVAL_TIME], entry[DEPARTURE_TIME]) <= farthestAhead)
        entry[ARRIVAL_TIME] = entry[DEPARTURE_TIME];
    recalculateTotalTime(entry);
    entry[LANDINGS] = "1";
}

void LogbookManager::finish() {
    if (isLogging()) {
        closeEntry();
        startSaving();
    }
    if (saving_.valid() && !saving_.get()) save();
}

void LogbookManager::stopLogging(bool showMessage) {
    if (!isLogging()) return;
    closeEntry();
    saveInFlight();
    if (!isSaved())
        host_.showMessage(savingFailed);
    else if (showMessage)
        host_.showMessage(L"Logbook: Logging stopped");
}

bool LogbookManager::isReceiver(ISensorData::Type type) const {
    const ISensor* const sensor = sensors_.getDefaultSensor(type);
    return sensor && sensor->tellsRealTime();
}

/// Whether it may take place and time from there. A recording shows another flight, and so does a simulator
/// when this one has begun with a receiver.
bool LogbookManager::isOfThisFlight(ISensorData::Type type) const {
    if (dynamic_cast<const ISeekableSensor*>(sensors_.getDefaultSensor(type))) return false;
    return isReceiver(type) || !hasReceiver_;
}

/// The date of the last fix with its time. Simulators make dates up.
std::optional<LogbookManager::Time> LogbookManager::findDatedFix() const {
    constexpr int noon = 12 * 60 * 60;
    const auto date = readUTCDate(sensors_);
    if (!date || !isReceiver(ISensorData::GPS)) return {};
    const auto* const gps = sensors_.getLastData<GPS_Data>(ISensorData::GPS);
    return *date + std::chrono::seconds(gps->getTimeOfDay().value_or(noon));
}

LogbookManager::Clock LogbookManager::readClock() const {
    using namespace std::chrono;
    const Time own{seconds(clock_())};
    int hour, minute, second;
    if (!isOfThisFlight(ISensorData::GPS) || !sensors_.getUTCTime(hour, minute, second))
        return {own, false, false};
    // Midnight may have passed by one clock and not yet by the other.
    const bool knowsDay = isLogging() && departure_.isTold;
    const std::optional<Time> fix = findDatedFix();
    const Time about = fix.value_or(knowsDay ? departure_.utc + getFlightTime() : own);
    const Time told = floor<days>(about) + hours(hour) + minutes(minute) + seconds(second);
    const bool isSure = fix && sensors_.getLastData<GPS_Data>(ISensorData::GPS)->status != 0;
    return {told + round<days>(about - told), true, isSure};
}

std::chrono::seconds LogbookManager::getSecondsSince(double steadySecs) const {
    return std::chrono::seconds(std::llround(steadyClock_() - steadySecs));
}

/// When the clock jumps it has been set right, and the departure was wrong by as much: as told by the
/// computer, or by a receiver that didn't know time or date yet. Once that is sure it stays, since after
/// midnight and after a new start a receiver is wrong for a while.
void LogbookManager::correctDeparture() {
    using namespace std::chrono_literals;
    if (!isLogging() || departure_.isSure) return;
    const Clock now = readClock();
    if (departure_.isTold && !now.isTold) return;
    const Time begin = now.utc - getFlightTime();
    const auto jump = begin - std::exchange(lastBegin_, begin);
    departure_.isTold = now.isTold;
    departure_.isSure = now.isSure;
    if (abs(jump) <= 10s) return;
    departure_.utc += jump;
    if (getKeyFromEntry(*openEntry_) != departureKey_) return;  // the pilot has corrected it
    auto node = entries_.extract(departureKey_);
    setDeparture(node.mapped());
    node.key() = departureKey_;
    entries_.insert(std::move(node));
    saveInFlight();
}

/// In the first second from then on in which no other flight has departed.
void LogbookManager::setDeparture(Entry& entry) {
    const auto day = std::chrono::floor<std::chrono::days>(departure_.utc);
    entry[DATE] = createDateString(day);
    for (Time free = departure_.utc;; free += std::chrono::seconds(1)) {
        entry[DEPARTURE_TIME] = createTimeString(getSecondsOfDay(free));
        departureKey_ = getKeyFromEntry(entry);
        if (!entries_.contains(departureKey_)) return;
    }
}

/// The last one may be from far away. But who stood still a while ago has only switched the receiver off.
const Position_Data* LogbookManager::findPosition() const {
    if (const auto* const live = sensors_.getDefaultData<Position_Data>(ISensorData::POSITION)) return live;
    constexpr double longestSecs = 15 * 60, standingKnots = 5;  // a balloon drifts faster
    const auto* const speed = sensors_.getLastData<GroundSpeed_Data>(ISensorData::GROUND_SPEED);
    const double speedAge = sensors_.getDataAge(ISensorData::GROUND_SPEED);
    // Some receivers tell no speed but 0 as long as they have no satellites.
    const bool stoodThere =
        speed && speed->groundSpeed < standingKnots && speedAge < longestSecs &&
        sensors_.getDataAge(ISensorData::POSITION) < speedAge + getSilenceLimit(ISensorData::POSITION);
    return stoodThere ? sensors_.getLastData<Position_Data>(ISensorData::POSITION) : nullptr;
}

std::string LogbookManager::getClosesAirportEntry() const {
    constexpr double radiusNM = 6;
    const Position_Data* const position = findPosition();
    if (!position || !isOfThisFlight(ISensorData::POSITION)) return "-";
    const auto airport = host_.findClosestAirport({position->longitude, position->latitude}, radiusNM);
    if (!airport) return "-";
    const bool hasBoth = !airport->identifier.empty() && !airport->name.empty();
    return airport->identifier + (hasBoth ? "\n" : "") + airport->name;
}
