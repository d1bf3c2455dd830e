/*
 * Checks where messages go, how numbers are written and how long the global logger is set. Flag 1
 * means the file, 2 the console, and both is the default. A new logger first writes its folder, to
 * the console too, so most tests create it before they capture the output.
 */
#include "foundation/files/Logger.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "support/TemporaryFolder.h"

static std::string logOf(const TemporaryFolder& folder) { return readBytes(folder.path("log.txt")); }

TEST(Logger, WritesWhereTheFlagsSay) {
    const TemporaryFolder folder;
    Logger log(folder.path());
    const std::string start = folder.path("");
    EXPECT_EQ(logOf(folder), start);

    testing::internal::CaptureStdout();
    log.log("file", 1);
    log.log("console", 2);
    log.log("nowhere", 0);
    // The console adds a line break only where the message has none, while the file takes the text
    // as it is.
    log.log("both\n");
    log.log(std::string());
    // No additional file was created, so index 1 leads nowhere and the message is dropped.
    log.log("no such file", 1, 1);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "console\nboth\n");
    EXPECT_EQ(logOf(folder), start + "fileboth\n");
}

TEST(Logger, WritesNumbersAsAStreamDoes) {
    const TemporaryFolder folder;
    Logger log(folder.path(""));
    const int further = log.createAdditionalLogFile(folder.path("further.txt"));
    testing::internal::CaptureStdout();
    for (int index : {0, further}) {
        log.log(0.1, 3, index);
        log.log(-12345, 3, index);
    }
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "0.1\n-12345\n0.1\n-12345\n");
    EXPECT_EQ(logOf(folder), folder.path("") + "0.1-12345");
    // Additional files get fractions with six decimals, unlike the main log at index 0.
    EXPECT_EQ(readBytes(folder.path("further.txt")), "0.100000-12345");
}

TEST(Logger, IsAvailableWhileItLives) {
    const TemporaryFolder folder;
    writeLog("before");
    EXPECT_EQ(logger, nullptr);
    {
        Logger log(folder.path());
        EXPECT_EQ(logger, &log);
        writeLog("\nduring", 1);
    }
    EXPECT_EQ(logger, nullptr);
    writeLog("after");
    EXPECT_EQ(logOf(folder), folder.path("") + "\nduring");
}

TEST(Logger, TakesADirectoryWithABackslashAsItIs) {
    const TemporaryFolder folder;
    Logger log(folder.path("Logs\\"));
    // No slash is added after the backslash, which on Linux is an ordinary character of the file
    // name.
    EXPECT_TRUE(std::filesystem::exists(folder.path("Logs\\log.txt")));
}

TEST(Logger, ShowsMessagesOnTheConsoleWithoutAFolder) {
    testing::internal::CaptureStdout();
    Logger log("/no/such/folder");
    log.log("message");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "/no/such/folder/\nmessage\n");
}
