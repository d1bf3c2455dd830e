/*
 * Lets four threads log while the logger is destroyed, then checks that no message in the file was
 * torn or mixed.
 */
#include <gtest/gtest.h>

#include <optional>
#include <sstream>
#include <thread>
#include <vector>

#include "foundation/files/Logger.h"
#include "support/TemporaryFolder.h"

TEST(LoggerThreads, KeepsMessagesWholeAndSurvivesItsOwnEnd) {
    const TemporaryFolder folder;
    const std::string message(100, 'x');
    std::optional<Logger> log(folder.path());
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 4; ++i) {
            threads.emplace_back([&] {
                for (int n = 0; n < 500; ++n) writeLog("\n" + message, 1);
            });
        }
        while (readBytes(folder.path("log.txt")).size() < 10000) std::this_thread::yield();
        // The threads are joined only at the end of this block, so they may still be logging here.
        log.reset();
    }
    std::istringstream text(readBytes(folder.path("log.txt")));
    std::string line;
    // The first line is the folder, written by the logger itself.
    std::getline(text, line);
    while (std::getline(text, line)) EXPECT_EQ(line, message);
}
