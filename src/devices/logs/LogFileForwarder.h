#pragma once

#include <memory>
#include <string>

#include "devices/forwarding/PeriodicForwarder.h"
#include "devices/logs/LogFileWriter.h"

class ISensorHost;

/// Records a flight in a log file for as long as it lives.
class LogFileForwarder final : public PeriodicForwarder {
public:
    /// Replaces a file of that path, and begins with what is new at this moment.
    LogFileForwarder(ISensorHost& host, std::string path, const DataSources& sources, SensorClock clock = {});
    /// Has the file get its index, and waits for it unless somebody else holds the writer.
    ~LogFileForwarder() override { file_->end(); }

    void forward(ISensor& sensor) override;
    std::string getName() const override { return "LogFileForwarder: " + file_->getPath(); }

    /// True once the disk is nearly full or something couldn't be written. Nothing more is recorded, and the
    /// pilot is told.
    bool fail() const override { return !file_->getFailure().empty(); }

    std::shared_ptr<LogFileWriter> getWriter() const { return file_; }

private:
    void record(ISensor& sensor);

    ISensorHost& host_;
    const std::shared_ptr<LogFileWriter> file_;
    bool isFailureTold_ = false;
};
