#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "devices/SensorClock.h"
#include "foundation/files/disk.h"

/// Writes a log file on a thread of its own: cheap cards pause for seconds. The index follows behind all of
/// the records.
class LogFileWriter {
public:
    /// Whether the disk of the path has room for so many bytes. May take as long as writing.
    using RoomCheck = std::function<bool(std::uint64_t bytes, const std::string& path)>;

    /// Replaces a file of that path.
    explicit LogFileWriter(std::string path, SensorClock clock = {}, RoomCheck hasRoom = hasRoomFor);
    /// Waits until the file is whole, however long its disk takes.
    ~LogFileWriter();
    LogFileWriter(const LogFileWriter&) = delete;

    /// Takes whole records. They are in the file when it returns, unless the disk is slow.
    void write(std::string records);
    /// No more records come. Doesn't wait.
    void end();

    const std::string& getPath() const { return path_; }
    /// Why it takes no more records, for the pilot. Empty while all is well.
    std::wstring getFailure() const;
    /// Whether it doesn't touch the file any more.
    bool isDone() const;

private:
    void run();
    std::wstring writeFile();
    std::optional<std::string> takeNext();
    void waitBriefly(std::unique_lock<std::mutex>& lock);

    const std::string path_;
    const SensorClock clock_;
    const RoomCheck hasRoom_;

    mutable std::mutex mutex_;  // guards what follows, up to the thread
    std::condition_variable changed_;
    std::deque<std::string> waiting_;
    std::size_t waitingBytes_ = 0;
    bool isIdle_ = false;  // all that has come is in the file
    bool isEnding_ = false;
    bool isDone_ = false;
    std::wstring failure_;

    std::jthread thread_;
};
