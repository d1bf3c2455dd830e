#include "devices/logs/LogFileSensor.h"

#include <algorithm>
#include <utility>

#include "foundation/math/angles.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Attitude_Data.h"

/// A type of which no record has come for longer is no longer offered.
constexpr double staleSecs = 5;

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
      nowSecs_(clock_.getSecs()),
      lastTicks_(clock_.getTicks()) {
    readSample();
    records_.clearNews();
    sensors.registerSeekableSensor(*this);
}

ISensorData* LogFileSensor::getData(ISensorData::Type type) {
    return isDataTypeSupported(type) ? records_.find(type) : nullptr;
}

bool LogFileSensor::isDataTypeSupported(ISensorData::Type type) const {
    return records_.find(type) && nowSecs_ - lastUpdateSecs_[type] <= staleSecs;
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
    const SensorManager::PLAYBACK_STATE state = sensors_.getPlaybackState();
    if (state == SensorManager::PLAYING)
        return setPlayClock(playClockMs_ + double{sensors_.getPlaybackSpeed()} * elapsedMs);

    if (state == SensorManager::AT_START) playClockMs_ = 0;
    // What was there when playback stopped stays.
    for (double& lastUpdate : lastUpdateSecs_)
        if (nowSecs_ - lastUpdate < staleSecs) lastUpdate = nowSecs_;
}

// Following it

bool LogFileSensor::Update() {
    if (!std::exchange(isNoticeShown_, true))
        host_.showNotice(L"A logfile is in use.\nThe visualizations do NOT represent the actual situation.");
    nowSecs_ = clock_.getSecs();
    if (index_.entries.empty()) return false;

    records_.clearNews();
    advancePlayClock();
    if (isNextRecordCurrent()) return false;
    next_ = index_.findRecord(playClockMs_, next_);
    return readSample();
}

/// Whether the clock is no further from it than the record after it is.
bool LogFileSensor::isNextRecordCurrent() const {
    if (playClockMs_ == 0) return getTimeMs(next_) == 0;  // even where a long pause follows the record
    const std::size_t following = std::min(next_ + 1, index_.entries.size() - 1);
    return TimeDiff(playClockMs_, getTimeMs(next_)) <= TimeDiff(getTimeMs(next_), getTimeMs(following));
}

bool LogFileSensor::readSample() {
    if (index_.entries.empty() || next_ == lastRead_) return false;
    const std::optional<std::size_t> previous = lastRead_;
    stopAtReset();
    if (!applyRecordsOfOneTime()) return false;
    if (previous > next_) startOver();
    return true;
}

void LogFileSensor::stopAtReset() {
    if (!lastRead_) return;
    if (const auto reset = index_.findReset(getTimeMs(*lastRead_), getTimeMs(next_))) {
        next_ = *reset;
        playClockMs_ = getTimeMs(*reset);
    }
}

/// From the next one on, up to a damaged one. False when that is the first.
bool LogFileSensor::applyRecordsOfOneTime() {
    bool hasRead = false;
    while (const auto record = file_.read(next_)) {
        if (ISensorData* const data = records_.find(record->type)) {
            data->deserialize(record->image);
            records_.setNew(record->type);
            lastUpdateSecs_[record->type] = nowSecs_;
        }
        hasRead = true;
        lastRead_ = next_;
        if (next_ + 1 == index_.entries.size() || getTimeMs(next_ + 1) != getTimeMs(next_)) break;
        ++next_;
    }
    return hasRead;
}

/// Playback has moved backwards. Whoever follows the attitude begins anew and meets its resets again.
void LogFileSensor::startOver() {
    constexpr int resetAll = 1;
    next_ = 0;
    lastRead_ = 0;
    if (records_.find(ISensorData::ATTITUDE))
        records_.get<Attitude_Data>(ISensorData::ATTITUDE).resetMode = resetAll;
}
