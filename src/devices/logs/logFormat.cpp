/*
 * Translates the header and the record heads of a log between their fields and little-endian
 * numbers. Reading a header leaves the stream at the first record, from where heads and images
 * alternate.
 */
#include "devices/logs/logFormat.h"

#include <algorithm>

bool readLogBytes(std::istream& file, std::size_t count, std::string& bytes) {
    // The string gets its full size even if the read fails, so callers have to bound the count
    // first.
    bytes.resize(count);
    return !file.read(bytes.data(), static_cast<std::streamsize>(count)).fail();
}

/// 0 when the file has failed.
static std::uint32_t readNumber(std::istream& file) {
    std::string bytes;
    return readLogBytes(file, 4, bytes) ? ByteReader(bytes).little<std::uint32_t>() : 0;
}

std::optional<LogHeader> LogHeader::read(std::istream& file) {
    LogHeader header;
    // A failed read gives version 0 and goes on; the check of the stream at the end turns it into
    // nothing.
    header.version = readNumber(file);
    if (header.version > currentVersion) return header;
    header.indexOffset = readNumber(file);
    constexpr std::uint32_t mostTypes = 1000;  // a damaged count would go on through the whole flight
    std::uint32_t left = readNumber(file);
    if (left > mostTypes) return {};
    for (; left > 0 && file; --left) {
        const std::uint32_t number = readNumber(file);
        // Compared before the cast, so that no number outside the enumeration becomes a type. Such
        // types are skipped, not treated as damage.
        if (number >= ISensorData::typeCount) continue;
        const auto type = static_cast<ISensorData::Type>(number);
        // Types that are named twice are kept once, in the order of their first appearance.
        if (std::ranges::find(header.types, type) == header.types.end()) header.types.push_back(type);
    }
    if (!file) return {};
    return header;
}

void LogHeader::write(ByteWriter& bytes) const {
    bytes.little<std::uint32_t>(version);
    bytes.little<std::uint32_t>(indexOffset);
    bytes.little<std::uint32_t>(static_cast<std::uint32_t>(types.size()));
    for (const ISensorData::Type type : types) bytes.little<std::int32_t>(type);
}

std::optional<LogRecordHead> LogRecordHead::read(std::istream& file) {
    char bytes[size];
    if (!file.read(bytes, size)) return {};
    ByteReader reader(std::string_view(bytes, size));
    return read(reader);
}

LogRecordHead LogRecordHead::read(ByteReader& bytes) {
    // The initializers run in this order, which has to be that of the file.
    return {.timeMs = bytes.little<std::uint32_t>(),
            .type = bytes.little<std::uint32_t>(),
            .length = bytes.little<std::uint32_t>()};
}

void LogRecordHead::write(ByteWriter& bytes) const {
    bytes.little<std::uint32_t>(timeMs);
    bytes.little<std::uint32_t>(type);
    bytes.little<std::uint32_t>(length);
}
