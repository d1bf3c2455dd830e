#pragma once

#include <sched.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string>

#include "support/TemporaryFolder.h"

// Disks that are full, read-only or missing. A name space of its own lets any user's process mount them.

inline bool enterOwnMounts() {
    const std::string user = std::to_string(getuid()), group = std::to_string(getgid());
    if (unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0) return false;
    writeBytes("/proc/self/setgroups", "deny");
    writeBytes("/proc/self/uid_map", user + " " + user + " 1");
    writeBytes("/proc/self/gid_map", group + " " + group + " 1");
    return true;
}

/// Runs the rest of a test in a new process, which may mount what it likes. The test up to here runs there
/// again. Skips the test where the machine doesn't allow it.
inline void inOwnMounts(const std::function<void()>& rest) {
    int status = 0;
    const pid_t probe = fork();
    if (probe == 0) _exit(!enterOwnMounts());
    waitpid(probe, &status, 0);
    if (status != 0) GTEST_SKIP() << "This machine lets no user mount a file system";

    GTEST_FLAG_SET(death_test_style, "threadsafe");  // the name space needs a process without threads
    const auto run = [&rest] {
        enterOwnMounts();
        rest();
        const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        for (int i = 0; i < result.total_part_count(); ++i) {  // which Google Test keeps to itself here
            const testing::TestPartResult& part = result.GetTestPartResult(i);
            if (part.failed()) std::fprintf(stderr, "Line %i: %s", part.line_number(), part.message());
        }
        std::fflush(nullptr);
        std::_Exit(result.Failed());
    };
    const TemporaryFolder leftovers;  // the new process ends without tidying up
    setenv("TEST_TMPDIR", leftovers.path("").c_str(), 1);
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
    unsetenv("TEST_TMPDIR");
}
