#pragma once

#include <cstdint>
#include <istream>
#include <optional>
#include <string>
#include <vector>

#include "foundation/files/ByteReader.h"
#include "sensors/records/ISensorData.h"

// A log file is a header, the records as they came and, once the recording is closed, an index. All numbers
// in it are little-endian and have 32 bits.

/// Readers take a greater offset of the index for none.
inline constexpr std::uint32_t greatestLogOffset = 0x7FFFFFFF;

/// Version, offset of the index, number of types, the types.
struct LogHeader {
    static constexpr std::uint32_t currentVersion = 1;
    static constexpr int indexOffsetPlace = 4;

    /// From the start of the file. Nothing when it ends too soon. Of a later version only the number is read.
    static std::optional<LogHeader> read(std::istream& file);
    void write(ByteWriter& bytes) const;

    std::uint32_t version = currentVersion;
    std::uint32_t indexOffset = 0;         // 0 until there is a whole index
    std::vector<ISensorData::Type> types;  // without numbers that are no type
};

/// What stands before the image of each record.
struct LogRecordHead {
    static constexpr std::uint32_t size = 12;

    static std::optional<LogRecordHead> read(std::istream& file);
    static LogRecordHead read(ByteReader& bytes);
    void write(ByteWriter& bytes) const;

    std::uint32_t timeMs;  // by the recorder's clock
    std::uint32_t type;    // an ISensorData::Type unless the file is damaged
    std::uint32_t length;  // of the image
};

/// Fills `bytes` with the next ones of the file. False when there are fewer.
[[nodiscard]] bool readLogBytes(std::istream& file, std::size_t count, std::string& bytes);
