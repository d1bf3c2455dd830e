#pragma once

#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct LogRecordHead;

/// Where the records of a log file are, by their time. In the file: the number of entries, the entries, the
/// number of resets, the resets.
struct LogIndex {
    struct Entry {
        std::uint32_t timeMs;  // since the first record
        std::uint32_t offset;
    };

    /// Goes through the records from where the file stands. It ends before one that is cut off or older than
    /// the one before: what follows a crash or a power cut is no flight.
    static LogIndex scan(std::istream& file, std::uint64_t fileSize);

    /// Takes up the next record, which begins at the offset.
    void add(const LogRecordHead& head, std::string_view image, std::uint64_t offset);

    /// From where the file stands. Nothing when it doesn't hold a whole index.
    static std::optional<LogIndex> read(std::istream& file, std::uint64_t fileSize);
    void write(std::ostream& file) const;
    std::uint64_t getSizeInFile() const;

    /// 0 without entries.
    std::uint32_t getDurationMs() const { return entries.empty() ? 0 : entries.back().timeMs; }

    /// The first record that is later, or the number of records.
    std::size_t findLater(std::uint32_t timeMs) const;

    /// The first reset that is later than the one time and not later than the other.
    std::optional<std::size_t> findReset(std::uint32_t afterMs, std::uint32_t untilMs) const;

    std::vector<Entry> entries;
    std::vector<std::uint32_t> resets;  // the entries of attitudes that ask for a reset, ascending

private:
    std::uint32_t firstMs_ = 0;  // by the recorder's clock, while records are added
};

/// Appends its index to a log file that has none. Without room for it the file stays as it was, for another
/// try. Faults go to the console.
void appendLogIndex(const std::string& path, const LogIndex& index);

/// The same for a recording that was never closed, by going through its records.
void calculateLogIndex(const std::string& path);
