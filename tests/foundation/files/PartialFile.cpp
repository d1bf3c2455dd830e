/*
 * Checks a window that moves through a file too large to hold at once. The caller looks at the
 * unread bytes, skips what it used and calls update() to have the window refilled. The tests
 * compare the pieces with the file and also shorten or withhold it.
 */
#include "foundation/files/PartialFile.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "support/TemporaryFolder.h"

static std::string numbered(std::size_t size) {
    std::string bytes(size, '\0');
    // The second term shifts the pattern by one every 256 bytes, so a piece read from the wrong
    // block is noticed.
    for (std::size_t i = 0; i < size; ++i) bytes[i] = static_cast<char>(i * 7 + i / 256);
    return bytes;
}

TEST(PartialFile, OffersAtLeastTheThresholdUntilTheFileEnds) {
    const TemporaryFolder folder;
    const std::string bytes = numbered(10000);
    writeBytes(folder.path("file"), bytes);
    PartialFile file(folder.path("file"), 1000, 300);
    std::string read;
    // The step runs from 1 to 301 and starts again, so refills happen at many different fill
    // levels.
    for (std::size_t step = 1; !file.finished(); step = step % 301 + 1) {
        EXPECT_EQ(file.getOffsetInFile(), read.size());
        const auto unread = file.getUnread();
        // More than the threshold of 300 must be on offer, or all that the file still has.
        ASSERT_GE(unread.size(), std::min<std::size_t>(301, bytes.size() - read.size()));
        const auto taken = unread.first(std::min(step, unread.size()));
        read.append(taken.begin(), taken.end());
        file.skip(taken.size());
        file.update();
    }
    EXPECT_EQ(read, bytes);
    EXPECT_TRUE(file.good());
}

TEST(PartialFile, HoldsASmallFileWhole) {
    const TemporaryFolder folder;
    writeBytes(folder.path("file"), "small");
    PartialFile file(folder.path("file"), 1000, 300);
    EXPECT_EQ(file.getUnread().size(), 5u);
    file.skip(3);
    file.update();
    EXPECT_EQ(file.getOffsetInFile(), 3u);
    // Skipping too far stops at the end of the data, so the offset is 5 and not 1003.
    file.skip(1000);
    EXPECT_TRUE(file.finished());
    EXPECT_EQ(file.getOffsetInFile(), 5u);
    EXPECT_TRUE(file.good());
}

TEST(PartialFile, OffersOnlyWhatArrived) {
    const TemporaryFolder folder;
    writeBytes(folder.path("file"), numbered(100000));
    PartialFile file(folder.path("file"), 50000, 100);
    // The first 50000 bytes are already in memory, and now only 10000 more can follow.
    std::filesystem::resize_file(folder.path("file"), 60000);
    file.skip(50000);
    file.update();
    EXPECT_FALSE(file.good());
    EXPECT_EQ(file.getOffsetInFile(), 50000u);
    EXPECT_EQ(file.getUnread().size(), 10000u);
    file.skip(10000);
    file.update();
    EXPECT_TRUE(file.finished());
    EXPECT_EQ(file.getOffsetInFile(), 60000u);
}

TEST(PartialFile, IsNotGoodWithoutAFile) {
    const TemporaryFolder folder;
    // Linux lets a folder be opened for reading but not read, so both paths must fail alike.
    for (const std::string& path : {folder.path("none"), folder.path()}) {
        const PartialFile file(path, 1000, 300);
        EXPECT_FALSE(file.good());
        EXPECT_TRUE(file.finished());
    }
}
