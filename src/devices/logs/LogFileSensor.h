#pragma once

#include "devices/SensorClock.h"
#include "devices/SensorRecords.h"
#include "devices/logs/LogFileReader.h"
#include "sensors/core/ISeekableSensor.h"

class ISensorHost;

/// Plays a recorded flight: each frame takes the records that its play clock has reached since the last.
class LogFileSensor final : public ISeekableSensor {
public:
    /// All data get the one warning level.
    LogFileSensor(ISensorHost& host, SensorManager& sensors, const std::string& path, WarningLevel warning,
                  SensorClock clock = {});
    ~LogFileSensor() override;

    std::string getName() const override { return "LogFile: " + path_; }
    bool Update() override;
    bool lastTimeUpdated(ISensorData::Type type) const override { return records_.isNew(type); }
    ISensorData* getData(ISensorData::Type type) override;
    /// Only while records of the type come by.
    bool isDataTypeSupported(ISensorData::Type type) const override;
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return records_.getTypes(); }
    WarningLevel getWarning(ISensorData::Type) const override { return warning_; }

    /// Opens the playback controls.
    bool OnCalibrate() override;
    std::wstring getCalibLabelOverride() const override { return L"Playback"; }

    float getPlayPosition() const override;
    /// Playback jumps over no reset of the attitude: it goes on from the first one on the way.
    void setPlayPosition(float position) override;

private:
    void advancePlayClock();
    void setPlayClock(double timeMs);
    bool readSample();
    std::size_t findShownAt(std::uint32_t timeMs) const;
    bool applyRecords(std::size_t first, std::size_t last);
    void startOver();
    std::uint32_t getTimeMs(std::size_t record) const { return index_.entries[record].timeMs; }

    ISensorHost& host_;
    SensorManager& sensors_;
    const std::string path_;
    const WarningLevel warning_;
    const SensorClock clock_;
    bool isNoticeShown_ = false;

    LogFileReader file_;
    const LogIndex& index_;
    SensorRecords records_;
    double playedSecs_ = 0;  // stands still in a pause
    std::array<std::optional<double>, ISensorData::typeCount> lastUpdateSecs_;

    std::uint32_t playClockMs_ = 0;  // since the first record
    std::uint32_t lastTicks_;
    std::optional<std::size_t> lastRead_;
    std::uint32_t resetsMetMs_ = 0;  // those up to then, since playback last moved backwards
};
