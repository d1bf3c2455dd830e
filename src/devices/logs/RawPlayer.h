#pragma once

#include <fstream>
#include <string>
#include <string_view>
#include <vector>

#include "devices/SensorClock.h"

/// Hands out the records of a raw recording in the rhythm in which they came, again and again. One file holds
/// their bytes; a second one holds offset, time and length of each as little-endian 32-bit numbers.
class RawPlayer {
public:
    /// Playback stands at the first record, as if that had just been read.
    RawPlayer(const std::string& dataFileName, const std::string& indexFileName, SensorClock clock = {});

    /// The next record if it is due, valid until the next call. Else empty, as is a record that the data file
    /// doesn't hold.
    std::string_view read();

    /// Goes on after the record nearest to that share of all records, from 0 to 1.
    void setPlayPosition(float position);

private:
    struct Entry {
        std::uint32_t offset;
        std::uint32_t timeMs;
        std::int32_t length;
    };

    void makeCurrent(std::size_t entry);
    std::string_view readCurrentIndex();

    const SensorClock clock_;
    std::ifstream data_;
    std::int64_t dataSize_;  // below 0 without the file
    std::vector<Entry> index_;

    std::size_t current_ = 0;
    std::uint32_t currentSinceMs_ = 0;
    std::string record_;
};
