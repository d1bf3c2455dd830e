#pragma once

#include <fstream>

#include "devices/logs/LogIndex.h"
#include "devices/logs/logFormat.h"

/// A log file that is open for playback.
class LogFileReader {
public:
    struct Record {
        ISensorData::Type type;
        std::string_view image;  // valid until the next read()
    };

    /// Gives a recording that was never closed its index, and plays it also where that can't be written. A
    /// file that can't be used has no entries.
    explicit LogFileReader(const std::string& path);

    const LogIndex& getIndex() const { return index_; }
    /// Those that the header names; all types for a file that can't be used.
    const std::vector<ISensorData::Type>& getTypes() const { return types_; }

    /// The record of an entry of the index. Nothing when it is damaged.
    std::optional<Record> read(std::size_t entry);

private:
    std::ifstream file_;
    std::vector<ISensorData::Type> types_;
    LogIndex index_;
    std::uint64_t recordsEnd_ = 0;
    std::optional<std::uint64_t> position_;  // of the file, if known: seeking empties its buffer
    std::string image_;
};
