#pragma once

#include <fstream>
#include <string>

#include "devices/forwarding/PeriodicForwarder.h"
#include "devices/logs/LogIndex.h"

class ISensorHost;

/// Records a flight in a log file for as long as it lives.
class LogFileForwarder final : public PeriodicForwarder {
public:
    /// Replaces a file of that path, and begins with what is new at this moment.
    LogFileForwarder(ISensorHost& host, std::string path, const DataSources& sources, SensorClock clock = {});
    /// Writes the index.
    ~LogFileForwarder() override;

    void forward(ISensor& sensor) override;
    std::string getName() const override { return "LogFileForwarder: " + path_; }

    /// True once the disk is nearly full or something couldn't be written. The pilot has been told, and
    /// nothing more is recorded.
    bool fail() const override { return hasStopped_; }

    /// Whether the path, which may be spelled otherwise, leads to the file that it is writing.
    bool isWriting(const std::string& path) const;

private:
    void writePending();
    void writeIndex();
    void stop(const std::wstring& reason);

    ISensorHost& host_;
    const std::string path_;
    std::ofstream file_;
    std::uint64_t inode_ = 0;
    ByteWriter pending_;
    std::uint64_t size_ = 0;
    LogIndex index_;
    bool hasStopped_ = false;
};
