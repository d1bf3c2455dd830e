/*
 * Starts real programs and checks that arguments arrive unchanged, that no zombie is left and that
 * a failed start returns its errno value.
 */
#include "foundation/threads/processes.h"

#include <errno.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <filesystem>

#include "foundation/clock.h"
#include "support/TemporaryFolder.h"
#include "support/waitUntil.h"

/// Whether this process has a child, dead or alive.
static bool hasChildren() {
    siginfo_t about;
    // WNOWAIT leaves a dead child in place, so asking does not itself remove the zombie being
    // looked for. Without children waitid() fails.
    return waitid(P_ALL, 0, &about, WEXITED | WNOHANG | WNOWAIT) == 0;
}

TEST(StartProgram, PassesItsArgumentsAsTheyAre) {
    const TemporaryFolder folder;
    const std::string result = folder.path("result");
    // The shell takes the first argument after the script as $0, here the result path. Renaming
    // the finished file means that it never exists half written.
    const std::string script = "printf '<%s>' \"$@\" > \"$0.part\"; mv \"$0.part\" \"$0\"";
    ASSERT_EQ(startProgram("sh", {"-c", script, result, "a b", "", "$(id)", "\"`id`\"", "'"}), 0);
    waitUntil([&] { return std::filesystem::exists(result) && !hasChildren(); });
    EXPECT_EQ(readBytes(result), "<a b><><$(id)><\"`id`\"><'>");
    EXPECT_FALSE(hasChildren()) << "left a zombie";
}

TEST(StartProgram, TellsWhyItFailed) { EXPECT_EQ(startProgram("no such program", {}), ENOENT); }
