/*
 * Builds, stores, reads and searches the table that leads from a time in the flight to a place in
 * the log file. When a recording is indexed afterwards, reading the header leaves the stream at
 * the first record, scan goes on from there and hands each record to add, and appendLogIndex puts
 * the result behind the records. The header learns the offset of the index last, after the index
 * itself has been forced to the disk. If appending fails, the file is cut back to its former size.
 */
#include "devices/logs/LogIndex.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "devices/logs/logFormat.h"
#include "foundation/files/disk.h"
#include "sensors/records/Attitude_Data.h"

namespace {

constexpr std::size_t numberSize = 4;
constexpr std::size_t entrySize = 2 * numberSize;
// A multiple of both item sizes, so no item is split between two pieces: 65536 bytes are 8192
// entries or 16384 resets.
constexpr std::size_t bytesPerPiece = 64 * 1024;  // the index of a long flight has tens of megabytes

bool isReset(std::string_view image) {
    Attitude_Data attitude;
    return attitude.deserialize(image) && attitude.resetMode > 0;
}

// A failed stream tells -1, which would become the greatest 64-bit number, so readList asks only
// after a successful read.
std::uint64_t getPosition(std::istream& file) { return static_cast<std::uint64_t>(file.tellg()); }

/// Reads a count and as many items. False when the file doesn't hold them.
template <class Item, class ReadItem>
bool readList(std::istream& file, std::uint64_t fileSize, std::size_t itemSize, std::vector<Item>& items,
              ReadItem readItem) {
    std::string bytes;
    if (!readLogBytes(file, numberSize, bytes)) return false;
    // Kept in 64 bits, so the product below can't overflow: 4294967295 entries of 8 bytes are
    // 34359738360 bytes.
    const std::uint64_t count = ByteReader(bytes).little<std::uint32_t>();
    // Has to come before the reserve, or a damaged count could ask for gigabytes of memory.
    if (getPosition(file) + count * itemSize > fileSize) return false;
    items.reserve(count);
    while (items.size() < count) {
        // 10000 entries are 80000 bytes, read as 65536 and then 14464.
        const auto size = std::min<std::uint64_t>((count - items.size()) * itemSize, bytesPerPiece);
        if (!readLogBytes(file, size, bytes)) return false;
        for (ByteReader reader(bytes); reader.left() > 0;) items.push_back(readItem(reader));
    }
    return true;
}

void writeAndClear(std::ostream& file, ByteWriter& bytes) {
    file << bytes.getBytes();
    bytes.clear();
}

/// Waits until what was written is on the disk.
bool synchronize(const std::string& path) {
    // Needs a descriptor of its own because the stream doesn't give out its one. The stream must
    // be flushed before, since the system knows nothing of bytes that are still in its buffer.
    const int handle = open(path.c_str(), O_WRONLY | O_CLOEXEC);
    if (handle < 0) return false;
    const bool isDone = fdatasync(handle) == 0;
    close(handle);
    return isDone;
}

/// The header names the index only when all of it is there.
bool appendIndex(const std::string& path, const LogIndex& index, std::uint32_t offset) {
    // Opening for reading as well keeps the records; for writing alone the file would be emptied.
    // A failed opening shows in the flush below.
    std::fstream file(path, std::ios::binary | std::ios::in | std::ios::out | std::ios::ate);
    index.write(file);
    if (!file.flush() || !synchronize(path)) return false;

    ByteWriter bytes;
    bytes.little<std::uint32_t>(offset);
    // Overwrites the four bytes behind the version. Until then they hold 0, so an interruption
    // leaves a file without an index.
    file.seekp(LogHeader::indexOffsetPlace);
    writeAndClear(file, bytes);
    return !file.flush().fail();
}

}  // namespace

LogIndex LogIndex::scan(std::istream& file, std::uint64_t fileSize) {
    LogIndex index;
    std::uint32_t lastMs = 0;
    std::string image;
    std::uint64_t offset = getPosition(file);
    while (const auto head = LogRecordHead::read(file)) {
        const std::uint64_t end = offset + LogRecordHead::size + head->length;
        // The signed difference survives the wrap of the clock: 5 after 0xFFFFFFFB is 10 ms later,
        // not older.
        const bool isOlder = !index.entries.empty() && static_cast<std::int32_t>(head->timeMs - lastMs) < 0;
        // The end is checked before the image is read, so a damaged length can't make the buffer
        // grow beyond the file.
        if (end > fileSize || isOlder || !readLogBytes(file, head->length, image)) break;
        index.add(*head, image, offset);
        lastMs = head->timeMs;
        offset = end;
    }
    return index;
}

void LogIndex::add(const LogRecordHead& head, std::string_view image, std::uint64_t offset) {
    // The first record sets the zero: records at 5000 and 5250 get the times 0 and 250.
    if (entries.empty()) firstMs_ = head.timeMs;
    // Runs before the entry is added, while the number of entries is still the index that this
    // record will get.
    if (head.type == ISensorData::ATTITUDE && isReset(image))
        resets.push_back(static_cast<std::uint32_t>(entries.size()));
    entries.push_back({head.timeMs - firstMs_, static_cast<std::uint32_t>(offset)});
}

std::optional<LogIndex> LogIndex::read(std::istream& file, std::uint64_t fileSize) {
    const auto readNumber = [](ByteReader& reader) { return reader.little<std::uint32_t>(); };
    // Braces evaluate from left to right, so the time is read before the offset, as write puts
    // them.
    const auto readEntry = [&](ByteReader& reader) { return Entry{readNumber(reader), readNumber(reader)}; };
    LogIndex index;
    if (!readList(file, fileSize, entrySize, index.entries, readEntry) ||
        !readList(file, fileSize, numberSize, index.resets, readNumber))
        return {};
    // findReset uses these numbers as indices without a check.
    std::erase_if(index.resets, [&index](std::uint32_t reset) { return reset >= index.entries.size(); });
    return index;
}

void LogIndex::write(std::ostream& file) const {
    ByteWriter bytes;
    bytes.little<std::uint32_t>(static_cast<std::uint32_t>(entries.size()));
    for (const Entry& entry : entries) {
        bytes.little<std::uint32_t>(entry.timeMs);
        bytes.little<std::uint32_t>(entry.offset);
        if (bytes.getBytes().size() >= bytesPerPiece) writeAndClear(file, bytes);
    }
    bytes.little<std::uint32_t>(static_cast<std::uint32_t>(resets.size()));
    for (const std::uint32_t reset : resets) bytes.little<std::uint32_t>(reset);
    writeAndClear(file, bytes);
}

std::uint64_t LogIndex::getSizeInFile() const {
    // 3 entries and 1 reset take 4 + 24 + 4 + 4 = 36 bytes.
    return numberSize + entries.size() * entrySize + numberSize + resets.size() * numberSize;
}

std::size_t LogIndex::findLater(std::uint32_t timeMs) const {
    // Relies on ascending times. With entries at 0, 100, 100 and 250, a search for 100 gives 3 and
    // one for 250 gives 4.
    return static_cast<std::size_t>(std::ranges::upper_bound(entries, timeMs, {}, &Entry::timeMs) -
                                    entries.begin());
}

std::optional<std::size_t> LogIndex::findReset(std::uint32_t afterMs, std::uint32_t untilMs) const {
    const auto getTime = [this](std::uint32_t reset) { return entries[reset].timeMs; };
    // With resets at 400 and 900, the span from 400 to 900 gives the second one. Spans that adjoin
    // therefore don't find a reset twice.
    const auto reset = std::ranges::upper_bound(resets, afterMs, {}, getTime);
    if (reset == resets.end() || getTime(*reset) > untilMs) return {};
    return *reset;
}

void appendLogIndex(const std::string& path, const LogIndex& index) {
    std::error_code error;
    const std::uint64_t size = std::filesystem::file_size(path, error);
    // The old size is where the index will begin. The limit also makes it fit into 32 bits.
    if (!error && size <= greatestLogOffset && hasRoomFor(index.getSizeInFile(), path) &&
        appendIndex(path, index, static_cast<std::uint32_t>(size)))
        return;
    if (!error) std::filesystem::resize_file(path, size, error);  // half an index would pass for records
    std::cout << "Error: Unable to write the index of LogFile: " << path << "\n";
}

// The version is tested before the offset, because the header of a later version comes back with
// the offset still at its default of 0.
void calculateLogIndex(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::error_code error;
    const std::uint64_t size = std::filesystem::file_size(path, error);
    const std::optional<LogHeader> header = LogHeader::read(file);
    if (error || !header) {
        std::cout << "Error: Unable to open LogFile: " << path << "\n";
    } else if (header->version > LogHeader::currentVersion) {
        std::cout << "Error: LogFileVersion " << static_cast<int>(header->version) << " not supported.\n";
    } else if (header->indexOffset != 0) {
        std::cout << "Error: Index already calculated.\n";
    } else {
        // Has to be taken before appending, which changes it.
        const auto recorded = std::filesystem::last_write_time(path, error);  // lists are sorted by it
        appendLogIndex(path, LogIndex::scan(file, size));
        if (!error) std::filesystem::last_write_time(path, recorded, error);
    }
}
