#include "devices/logs/LogFileSensor.h"

#include <algorithm>
#include <utility>

#include "foundation/math/angles.h"
#include "foundation/text/utf8.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Attitude_Data.h"

/// A type of which no record has come for longer, as the recording is played, is no longer offered.
constexpr double staleSecs = 5;
/// By then each type that was live when the recording began has its first record: sources may measure once a
/// second, and the recorder waits for it.
constexpr std::uint32_t openingMs = 2500;
constexpr int emptyFileMessageMs = 60000;

LogFileSensor::LogFileSensor(ISensorHost& host, SensorManager& sensors, const std::string& path,
                             WarningLevel warning, SensorClock clock)
    : host_(host),
      sensors_(sensors),
      path_(path),
      warning_(warning),
      clock_(std::move(clock)),
      file_(path),
      index_(file_.getIndex()),
      records_(sensors, file_.getTypes()),
      lastTicks_(clock_.getTicks()) {
    readSample();
    sensors.registerSeekableSensor(*this);
}

LogFileSensor::~LogFileSensor() { host_.removeMessage(this); }

ISensorData* LogFileSensor::getData(ISensorData::Type type) {
    return isDataTypeSupported(type) ? records_.find(type) : nullptr;
}

bool LogFileSensor::isDataTypeSupported(ISensorData::Type type) const {
    return records_.find(type) && lastUpdateSecs_[type] && playedSecs_ - *lastUpdateSecs_[type] <= staleSecs;
}

bool LogFileSensor::OnCalibrate() {
    sensors_.showPlaybackGUI();
    return true;
}

// The play clock

float LogFileSensor::getPlayPosition() const {
    const double durationMs = index_.getDurationMs();
    return durationMs > 0 ? static_cast<float>(playClockMs_ / durationMs) : 0;
}

void LogFileSensor::setPlayPosition(float position) {
    setPlayClock(double{position} * index_.getDurationMs());
}

void LogFileSensor::setPlayClock(double timeMs) {
    const double durationMs = index_.getDurationMs();
    timeMs = std::isfinite(timeMs) ? std::trunc(std::max(timeMs, 0.0)) : 0;
    if (timeMs > durationMs) {
        const bool loops = sensors_.getPlaybackLoop() && durationMs > 0;
        timeMs = loops ? std::fmod(timeMs - 1, durationMs) + 1 : durationMs;
    }
    playClockMs_ = static_cast<std::uint32_t>(timeMs);
}

void LogFileSensor::advancePlayClock() {
    const std::uint32_t ticks = clock_.getTicks();
    const std::uint32_t elapsedMs = ticks - std::exchange(lastTicks_, ticks);
    const double playedMs = sensors_.getPlaybackRate() * elapsedMs;
    playedSecs_ += playedMs / 1000;
    setPlayClock(sensors_.getPlaybackState() == SensorManager::AT_START ? 0 : playClockMs_ + playedMs);
}

// Following it

bool LogFileSensor::Update() {
    const bool isFirst = !std::exchange(isNoticeShown_, true);
    if (isFirst)
        host_.showNotice(L"A logfile is in use.\nThe visualizations do NOT represent the actual situation.");
    if (isFirst && index_.entries.empty())
        host_.setMessage(this, L"There is no flight in " + convertUtf8ToWString(path_), ISensorHost::RED,
                         emptyFileMessageMs);
    if (index_.entries.empty()) return false;

    if (!isFirst) records_.clearNews();  // nobody has seen yet what it began with
    advancePlayClock();
    return readSample();
}

bool LogFileSensor::readSample() {
    if (index_.entries.empty()) return false;
    std::size_t last = findShownAt(playClockMs_);
    if (lastRead_ && getTimeMs(last) == getTimeMs(*lastRead_)) return false;
    if (const auto reset = index_.findReset(resetsMetMs_, getTimeMs(last))) {
        playClockMs_ = getTimeMs(*reset);
        last = findShownAt(playClockMs_);
    }
    const bool isBehind = lastRead_ > last;
    const bool hasRead = applyRecords(isBehind || !lastRead_ ? 0 : *lastRead_ + 1, last);
    lastRead_ = last;
    resetsMetMs_ = getTimeMs(last);
    if (isBehind) startOver();
    return hasRead;
}

/// The last record that isn't later than the clock.
std::size_t LogFileSensor::findShownAt(std::uint32_t timeMs) const {
    return std::max<std::size_t>(index_.findLater(timeMs), 1) - 1;
}

/// After a jump only those that would still be offered, and no others from before it. A jump to the opening
/// also takes the first records of types that are still to come there. False when there was none that isn't
/// damaged.
bool LogFileSensor::applyRecords(std::size_t first, std::size_t last) {
    constexpr std::uint32_t staleMs = staleSecs * 1000;
    const std::size_t oldest = getTimeMs(last) > staleMs ? index_.findLater(getTimeMs(last) - staleMs) : 0;
    if (first == 0 || oldest > first) lastUpdateSecs_ = {};
    first = std::max(first, oldest);
    const std::size_t end = std::max(last + 1, first == 0 ? index_.findLater(openingMs) : 0);
    bool hasRead = false;
    for (std::size_t i = first; i < end; ++i) {
        const auto record = file_.read(i);
        if (!record || (i > last && lastUpdateSecs_[record->type])) continue;
        hasRead = true;
        if (records_.read(record->type, record->image)) lastUpdateSecs_[record->type] = playedSecs_;
    }
    return hasRead;
}

/// Playback has moved backwards. Whoever follows the attitude begins anew and meets its resets again.
void LogFileSensor::startOver() {
    constexpr int resetAll = 1;
    resetsMetMs_ = 0;
    if (records_.find(ISensorData::ATTITUDE))
        records_.get<Attitude_Data>(ISensorData::ATTITUDE).resetMode = resetAll;
}
