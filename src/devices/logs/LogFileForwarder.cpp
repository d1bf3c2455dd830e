#include "devices/logs/LogFileForwarder.h"

#include <sys/stat.h>
#include <unistd.h>

#include <iostream>
#include <utility>

#include "devices/SensorRecords.h"
#include "devices/logs/logFormat.h"
#include "foundation/files/disk.h"
#include "foundation/text/utf8.h"
#include "sensors/core/ISensorHost.h"
#include "sensors/records/allDataTypes.h"

constexpr int recordingPeriodMs = 20;
constexpr int failureMessageMs = 60000;
/// More than is written until the next look at the disk, so that the index finds the room kept for it.
constexpr std::uint64_t roomForRecords = 256 << 10;

/// 0 when there is no such file.
static std::uint64_t getInode(const std::string& path) {
    struct stat status = {};
    return stat(path.c_str(), &status) == 0 ? status.st_ino : 0;
}

LogFileForwarder::LogFileForwarder(ISensorHost& host, std::string path, const DataSources& sources,
                                   SensorClock clock)
    : PeriodicForwarder(sources, recordingPeriodMs, std::move(clock)), host_(host), path_(std::move(path)) {
    unlink(path_.c_str());  // whoever plays the old file keeps it
    file_.open(path_, std::ios::binary);
    inode_ = getInode(path_);
    LogHeader{.types = getAllDataTypes()}.write(pending_);
    writePending();
    for (const auto& [type, sensor] : sources) forward(*sensor);
}

LogFileForwarder::~LogFileForwarder() {
    if (!hasStopped_) writeIndex();
}

void LogFileForwarder::writeIndex() {
    // A later recording may have taken the name. It would write over an index that it got now.
    if (getInode(path_) != inode_) return;
    file_.close();
    std::cout << "Writing Logfile index..." << std::flush;
    appendLogIndex(path_, index_);
    std::cout << "Complete\n";
}

bool LogFileForwarder::isWriting(const std::string& path) const {
    return !hasStopped_ && getInode(path) == inode_;
}

void LogFileForwarder::forward(ISensor& sensor) {
    if (hasStopped_) return;
    const std::vector<ISensorData::Type>& dueTypes = takeDueTypes(sensor);
    if (dueTypes.empty()) return;
    if (!hasRoomFor(index_.getSizeInFile() + roomForRecords, path_)) {
        writeIndex();
        return stop(L"its disk is nearly full");
    }
    const std::uint32_t now = clock_.getTicks();  // one for all: playback takes records of one time together
    for (const ISensorData::Type type : dueTypes) {
        const std::string_view image = sensor.getData(type)->serialize();
        const LogRecordHead head{now, static_cast<std::uint32_t>(type),
                                 static_cast<std::uint32_t>(image.size())};
        index_.add(head, image, size_ + pending_.getBytes().size());
        head.write(pending_);
        pending_.text(image);
    }
    writePending();
}

/// Hands the bytes to the system at once, so that the end of the program can't take them along.
void LogFileForwarder::writePending() {
    size_ += pending_.getBytes().size();
    const bool isWritten = size_ <= greatestLogOffset && (file_ << pending_.getBytes()).flush();
    pending_.clear();
    // Who opens it will find out how much was written.
    if (!isWritten) stop(L"unable to write " + convertUtf8ToWString(path_));
}

void LogFileForwarder::stop(const std::wstring& reason) {
    hasStopped_ = true;
    file_.close();  // when the pilot replaces it, its room is free
    host_.setMessage(this, L"Recording stopped: " + reason, ISensorHost::RED, failureMessageMs);
}
