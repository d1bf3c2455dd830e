/*
 * Checks opening, reading, listing and dumping files. Reading takes a limit and gives either the
 * whole content or no value. Listing hands each path to a callback, which filesIn collects.
 * Dumping writes to a stream whose formatting must be the same afterwards.
 */
#include "foundation/files/files.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <iomanip>
#include <sstream>
#include <vector>

#include "support/TemporaryFolder.h"

using testing::IsEmpty;
using testing::UnorderedElementsAre;

TEST(Files, FileExistsWhenItCanBeOpened) {
    const TemporaryFolder folder;
    writeBytes(folder.path("file"), "");
    EXPECT_TRUE(fileExist(folder.path("file")));
    EXPECT_FALSE(fileExist(folder.path("other")));
    EXPECT_FALSE(fileExist(""));
}

TEST(Files, ReadsWholeFilesUpToTheLimit) {
    const TemporaryFolder folder;
    std::string bytes(200000, 'x');
    bytes[70000] = '\0';
    writeBytes(folder.path("file"), bytes);
    EXPECT_EQ(readFile(folder.path("file"), bytes.size()), bytes);
    // One byte over the limit refuses the file instead of cutting it.
    EXPECT_FALSE(readFile(folder.path("file"), bytes.size() - 1));
    EXPECT_FALSE(readFile(folder.path("other"), 100));
    EXPECT_FALSE(readFile(folder.path(), 1u << 30));
    writeBytes(folder.path("empty"), "");
    EXPECT_EQ(readFile(folder.path("empty"), 0), "");
    // Files in /proc report a size of 0, so the content has to be read to its end whatever the
    // size says.
    EXPECT_TRUE(readFile("/proc/self/status", 100000).value_or("").starts_with("Name:"));
}

static std::vector<std::string> filesIn(const std::string& directory, bool recursive) {
    std::vector<std::string> files;
    const auto add = [&](const std::string& path) { files.push_back(path); };
    runForAllFiles(directory, add, recursive);
    return files;
}

TEST(Files, ListsEachFileOnce) {
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.path("sub/deeper"));
    for (const char* name : {"a", "sub/b", "sub/deeper/.c"}) writeBytes(folder.path(name), "");
    // The link leads back to the top, so following it would list the files again and again. It is
    // listed as an entry instead.
    std::filesystem::create_directory_symlink(folder.path(), folder.path("sub/loop"));

    EXPECT_THAT(filesIn(folder.path(), false), UnorderedElementsAre(folder.path("a")));
    const auto all = UnorderedElementsAre(folder.path("a"), folder.path("sub/b"),
                                          folder.path("sub/deeper/.c"), folder.path("sub/loop"));
    EXPECT_THAT(filesIn(folder.path(), true), all);
    // This path ends with a slash, which must not be doubled in the results.
    EXPECT_THAT(filesIn(folder.path(""), true), all);
    EXPECT_THAT(filesIn(folder.path("none"), true), IsEmpty());
    EXPECT_THAT(filesIn("", true), IsEmpty());
}

static std::string dump(std::string_view bytes, bool withText) {
    std::ostringstream out;
    hex_dump(out, bytes.data(), bytes.size(), withText);
    return out.str();
}

TEST(Files, DumpsBytesInLinesOfEight) {
    const std::string_view bytes("\0\1\2\3\4\5\6\7\x08\x09", 10);
    // The second line lacks six bytes of three characters each, so 18 spaces keep the text column
    // in place.
    EXPECT_EQ(dump(bytes, true),
              "00 01 02 03 04 05 06 07  | ........\n"
              "08 09 " +
                  std::string(18, ' ') + " | ..\n");
    EXPECT_EQ(dump(bytes, false), "00 01 02 03 04 05 06 07 \n08 09 \n");
    // 7e is the last printable ASCII character; 7f and ff become dots, just like the real dot 2e.
    EXPECT_EQ(dump("A ~\x7f\xff.zZ", true), "41 20 7e 7f ff 2e 7a 5a  | A ~...zZ\n");
    EXPECT_EQ(dump("", true), "");

    std::ostringstream out;
    out << std::setfill('_');
    // A null pointer prints nothing, whatever the length.
    hex_dump(out, nullptr, 5, true);
    // The dump needs hexadecimal digits and zeros as fill. 17 comes out as __17 only if both
    // settings were put back.
    hex_dump(out, "a", 1, false) << std::setw(4) << 17;
    EXPECT_EQ(out.str(), "61 \n__17");
}
