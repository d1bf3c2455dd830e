/*
 * Checks that a log writer keeps its callers free while the disk hangs. FileOnPausingCard gives
 * the writer a callback that blocks on a condition variable, as a card that pauses would; finish
 * lets it go on and destroys the writer. The tests write during the pause, call finish, and only
 * then read the file back.
 */
#include "devices/logs/LogFileWriter.h"

#include <gtest/gtest.h>

#include "devices/logs/LogFileReader.h"
#include "foundation/clock.h"
#include "support/TemporaryFolder.h"

namespace {

/// A log file on a card that answers nobody until it is told to go on.
class FileOnPausingCard {
public:
    explicit FileOnPausingCard(const std::string& path) {
        writer.emplace(path, SensorClock(), [this](std::uint64_t, const std::string&) {
            std::unique_lock lock(mutex_);
            // The predicate is tested before the first sleep, so a callback that comes after
            // finish does not wait.
            changed_.wait(lock, [this] { return !isPausing_; });
            return true;
        });
    }
    // Members die in reverse order, the condition and the mutex before the writer, whose callback
    // uses them. So the writer has to end here first.
    ~FileOnPausingCard() { finish(); }

    void finish() {
        {
            const std::lock_guard lock(mutex_);
            isPausing_ = false;
            changed_.notify_all();
        }
        // Outside the lock, since the callback needs the mutex again to return from its wait.
        writer.reset();
    }

    std::optional<LogFileWriter> writer;

private:
    std::mutex mutex_;
    std::condition_variable changed_;
    bool isPausing_ = true;
};

std::string makeRecord(std::uint32_t timeMs, std::size_t imageSize) {
    ByteWriter record;
    LogRecordHead{timeMs, ISensorData::HEADING, static_cast<std::uint32_t>(imageSize)}.write(record);
    record.text(std::string(imageSize, 'x'));
    return std::move(record).getBytes();
}

}  // namespace

TEST(LogFileWriter, KeepsNobodyWaitingWhileACardPauses) {
    const TemporaryFolder folder;
    const std::string path = folder.path("flight.dat");
    constexpr std::uint32_t recordCount = 1000;
    FileOnPausingCard file(path);
    const double start = getSecs();
    for (std::uint32_t i = 0; i < recordCount; ++i) file.writer->write(makeRecord(i, 20));
    file.writer->end();
    EXPECT_LT(getSecs() - start, 5);
    EXPECT_FALSE(file.writer->isDone());
    EXPECT_EQ(file.writer->getFailure(), L"");

    file.finish();
    std::ifstream bytes(path, std::ios::binary);
    EXPECT_EQ(LogHeader::read(bytes).value().indexOffset, 96 + recordCount * (LogRecordHead::size + 20));
    EXPECT_EQ(LogFileReader(path).getIndex().getDurationMs(), recordCount - 1);
}

TEST(LogFileWriter, GivesUpACardThatPausesForMinutesAndKeepsWhatItHas) {
    const TemporaryFolder folder;
    const std::string path = folder.path("flight.dat");
    FileOnPausingCard file(path);
    std::uint32_t megabytes = 0;
    while (file.writer->getFailure().empty()) {
        ASSERT_LT(megabytes, 100u);
        file.writer->write(makeRecord(megabytes++, 1 << 20));
    }
    EXPECT_EQ(file.writer->getFailure(), L"its disk does not respond");
    EXPECT_GT(megabytes, 10u);

    file.finish();
    // The write that brings the failure was counted too, but its record is not kept, hence one
    // less.
    EXPECT_EQ(LogFileReader(path).getIndex().entries.size(), megabytes - 1);
}
