#include "devices/logs/LogFileForwarder.h"

#include <utility>

#include "devices/SensorRecords.h"
#include "devices/logs/logFormat.h"
#include "sensors/core/ISensorHost.h"

constexpr int recordingPeriodMs = 20;

LogFileForwarder::LogFileForwarder(ISensorHost& host, std::string path, const DataSources& sources,
                                   SensorClock clock)
    : PeriodicForwarder(sources, recordingPeriodMs, std::move(clock)),
      host_(host),
      file_(std::make_shared<LogFileWriter>(std::move(path), clock_)) {
    for (const auto& [type, sensor] : sources) forward(*sensor);
}

void LogFileForwarder::forward(ISensor& sensor) {
    if (isFailureTold_) return;
    record(sensor);
    const std::wstring failure = file_->getFailure();
    if (failure.empty()) return;
    isFailureTold_ = true;
    constexpr int messageMs = 60000;
    host_.setMessage(this, L"Recording stopped: " + failure, ISensorHost::RED, messageMs);
}

void LogFileForwarder::record(ISensor& sensor) {
    const std::vector<ISensorData::Type>& dueTypes = takeDueTypes(sensor);
    if (dueTypes.empty()) return;
    const std::uint32_t now = clock_.getTicks();  // one for all: playback takes records of one time together
    ByteWriter records;
    for (const ISensorData::Type type : dueTypes) {
        const std::string_view image = sensor.getData(type)->serialize();
        LogRecordHead{now, static_cast<std::uint32_t>(type), static_cast<std::uint32_t>(image.size())}.write(
            records);
        records.text(image);
    }
    file_->write(records.getBytes());
}
