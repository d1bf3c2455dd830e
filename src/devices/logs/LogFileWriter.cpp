#include "devices/logs/LogFileWriter.h"

#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <iostream>
#include <utility>

#include "devices/logs/LogIndex.h"
#include "devices/logs/logFormat.h"
#include "foundation/text/utf8.h"
#include "sensors/records/allDataTypes.h"

/// Many minutes of a flight. A disk that pauses for longer won't come back.
constexpr std::size_t mostWaitingBytes = 16 << 20;
/// More than is written until the next look at the disk, so that the index finds the room kept for it.
constexpr std::uint64_t roomForRecords = 256 << 10;

/// 0 when there is no such file.
static std::uint64_t getInode(const std::string& path) {
    struct stat status = {};
    return stat(path.c_str(), &status) == 0 ? status.st_ino : 0;
}

/// The first of the records comes to lie at the offset.
static void addRecords(LogIndex& index, std::string_view records, std::uint64_t offset) {
    for (ByteReader reader(records); reader.left() > 0;) {
        const std::uint64_t place = offset + records.size() - reader.left();
        const LogRecordHead head = LogRecordHead::read(reader);
        index.add(head, reader.text(head.length), place);
    }
}

LogFileWriter::LogFileWriter(std::string path, SensorClock clock, RoomCheck hasRoom)
    : path_(std::move(path)),
      clock_(std::move(clock)),
      hasRoom_(std::move(hasRoom)),
      thread_([this] { run(); }) {
    std::unique_lock lock(mutex_);
    waitBriefly(lock);
}

LogFileWriter::~LogFileWriter() { end(); }

void LogFileWriter::write(std::string records) {
    std::unique_lock lock(mutex_);
    if (isEnding_ || isDone_) return;
    if (waitingBytes_ + records.size() > mostWaitingBytes) {
        failure_ = L"its disk does not respond";
        isEnding_ = true;
        return;
    }
    const bool wasIdle = std::exchange(isIdle_, false);
    waitingBytes_ += records.size();
    waiting_.push_back(std::move(records));
    changed_.notify_all();
    if (wasIdle) waitBriefly(lock);
}

/// So that a failure is known at once, and a crash takes no record along. Once for each pause of the disk.
void LogFileWriter::waitBriefly(std::unique_lock<std::mutex>& lock) {
    constexpr double halfAFrameSecs = 0.02;
    const double start = clock_.getSecs();
    while (!isIdle_ && !isDone_ && clock_.getSecs() - start < halfAFrameSecs)
        changed_.wait_for(lock, std::chrono::milliseconds(1));
}

void LogFileWriter::end() {
    const std::lock_guard lock(mutex_);
    isEnding_ = true;
    changed_.notify_all();
}

std::wstring LogFileWriter::getFailure() const {
    const std::lock_guard lock(mutex_);
    return failure_;
}

bool LogFileWriter::isDone() const {
    const std::lock_guard lock(mutex_);
    return isDone_;
}

void LogFileWriter::run() {
    const std::wstring failure = writeFile();
    const std::lock_guard lock(mutex_);
    if (!failure.empty()) failure_ = failure;
    isDone_ = true;
    waiting_.clear();
    changed_.notify_all();
}

/// Nothing once no more come.
std::optional<std::string> LogFileWriter::takeNext() {
    std::unique_lock lock(mutex_);
    isIdle_ = waiting_.empty();
    if (isIdle_) changed_.notify_all();
    changed_.wait(lock, [this] { return !waiting_.empty() || isEnding_; });
    if (waiting_.empty()) return {};
    std::string records = std::move(waiting_.front());
    waiting_.pop_front();
    waitingBytes_ -= records.size();
    return records;
}

/// Returns what went wrong.
std::wstring LogFileWriter::writeFile() {
    unlink(path_.c_str());  // whoever plays the old file keeps it
    std::ofstream file(path_, std::ios::binary);
    const std::uint64_t inode = getInode(path_);
    std::uint64_t size = 0;
    // Hands the bytes to the system at once, so that the end of the program can't take them along.
    const auto append = [&](const std::string& bytes) {
        size += bytes.size();
        return size <= greatestLogOffset && (file << bytes).flush();
    };
    ByteWriter header;
    LogHeader{.types = getAllDataTypes()}.write(header);
    bool isWritten = append(header.getBytes());

    LogIndex index;
    bool hasRoom = true;
    while (isWritten) {
        const std::optional<std::string> records = takeNext();
        if (!records) break;
        hasRoom = hasRoom_(index.getSizeInFile() + roomForRecords, path_);
        if (!hasRoom) break;
        addRecords(index, *records, size);
        isWritten = append(*records);
    }
    file.close();  // when the pilot replaces it, its room is free
    // Who opens it will find out how much was written.
    if (!isWritten) return L"unable to write " + convertUtf8ToWString(path_);

    // A later recording may have taken the name. It would write over an index that it got now.
    if (getInode(path_) == inode) {
        std::cout << "Writing Logfile index..." << std::flush;
        appendLogIndex(path_, index);
        std::cout << "Complete\n";
    }
    return hasRoom ? L"" : L"its disk is nearly full";
}
