#pragma once

#include <cstddef>
#include <cstdint>
#include <fstream>
#include <span>
#include <string>
#include <vector>

/// Reads a large file from start to end through a window in memory.
class PartialFile {
public:
    /// Opens the file and fills the window.
    PartialFile(const std::string& path, std::uint32_t windowSize, std::uint64_t refillThreshold);

    /// False when the file couldn't be opened or read. What had arrived before can still be used.
    bool good() const { return file_.good(); }

    /// Refills the window when no more than the threshold is left in it. Afterwards more than that can be
    /// read, unless the file ends sooner.
    void update();

    /// The bytes that come next. Valid until update().
    std::span<const std::uint8_t> getUnread() const;

    /// Goes on by `count` bytes, at most to the end of getUnread().
    void skip(std::size_t count);

    /// Whether everything in the window has been read.
    bool finished() const { return readPosition_ == bufferedBytes_; }

    /// Of the next unread byte.
    std::uint64_t getOffsetInFile() const { return filePosition_ - (bufferedBytes_ - readPosition_); }

private:
    std::ifstream file_;
    std::uint64_t fileSize_ = 0;
    std::uint64_t filePosition_ = 0;  // just behind the window's last byte
    std::uint64_t refillThreshold_;
    std::vector<std::uint8_t> window_;
    std::size_t bufferedBytes_ = 0;
    std::size_t readPosition_ = 0;
};
