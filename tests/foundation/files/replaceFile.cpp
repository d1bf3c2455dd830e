/*
 * Checks that replaceFile leaves either the old content or the new, whole, whatever goes wrong.
 * The tests cover links, permissions, targets that are no files, a full disk and a process killed
 * while writing. Some run in a forked child, because system call filters and kills would hit the
 * test program itself. Several count the files in the folder, to see that no temporary file is
 * left.
 */
#include "foundation/files/replaceFile.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <random>

#include "foundation/clock.h"
#include "support/ownMounts.h"

namespace fs = std::filesystem;

namespace {

/// With EPERM, in this process.
void refuseCalls(std::initializer_list<unsigned> numbers) {
    // Loads the number of the system call, which the comparisons below use.
    std::vector<sock_filter> program{BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr))};
    for (const unsigned number : numbers) {
        // On a match the next instruction runs and returns the error; otherwise it is skipped.
        program.push_back(BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, number, 0, 1));
        program.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | EPERM));
    }
    program.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW));
    const sock_fprog filter{static_cast<unsigned short>(program.size()), program.data()};
    // Without this the kernel accepts a filter only from a privileged process.
    prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
    // Exits with 2, so a filter that could not be set does not pass for success.
    if (prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &filter) != 0) _exit(2);
}

int countFiles(const std::string& folder) {
    return static_cast<int>(std::distance(fs::directory_iterator(folder), fs::directory_iterator()));
}

}  // namespace

TEST(ReplaceFile, WritesNewAndOldFiles) {
    const TemporaryFolder folder;
    const std::string path = folder.path("a.ini");
    const std::string large(3 << 20, 'x');
    // The zero byte shows that the length is respected, and the empty string after 3 MiB that
    // nothing old remains.
    for (const std::string& bytes : {std::string("new\0file\r\n", 10), large, std::string()}) {
        EXPECT_TRUE(replaceFile(path, bytes));
        EXPECT_EQ(readBytes(path), bytes);
    }
    EXPECT_EQ(countFiles(folder.path()), 1);
}

TEST(ReplaceFile, KeepsPermissionsAndLinks) {
    const TemporaryFolder folder;
    fs::create_directory(folder.path("data"));
    const std::string path = folder.path("data/a.ini");
    writeBytes(path, "old");
    chmod(path.c_str(), 0640);
    // A relative target counts from the folder of the link, so the chain runs from second over
    // first to data/a.ini.
    fs::create_symlink("data/a.ini", folder.path("first"));
    fs::create_symlink("first", folder.path("second"));

    EXPECT_TRUE(replaceFile(folder.path("second"), "new"));
    EXPECT_EQ(readBytes(path), "new");
    EXPECT_EQ(static_cast<int>(fs::status(path).permissions()), 0640);
    EXPECT_TRUE(fs::is_symlink(folder.path("first")) && fs::is_symlink(folder.path("second")));

    // Both links now lead nowhere, and the file has to be made at the end of the chain.
    fs::remove(path);
    EXPECT_TRUE(replaceFile(folder.path("second"), "made"));
    EXPECT_EQ(readBytes(path), "made");
}

TEST(ReplaceFile, NeedsNoRightOverPermissions) {
    const TemporaryFolder folder;
    const std::string path = folder.path("a.ini");
    // A disk that gives all files to root refuses these to everybody else.
    const pid_t child = fork();
    if (child == 0) {
        refuseCalls({__NR_fchmod, __NR_fchown});
        // The first call makes the file and the second replaces it. _exit leaves without running
        // the test program's own cleanup in the child.
        _exit(replaceFile(path, "old") && replaceFile(path, "new") ? 0 : 1);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(readBytes(path), "new");
}

TEST(ReplaceFile, RefusesWhatIsNoFile) {
    const TemporaryFolder folder;
    const std::string target = folder.path("target");
    fs::create_directory(target);
    mkfifo(folder.path("pipe").c_str(), 0600);
    // This link points to itself, so it can never be resolved.
    fs::create_symlink("loop", folder.path("loop"));
    for (const std::string& path :
         {target, target + "/", folder.path("pipe"), folder.path("loop"), folder.path("missing/file"),
          std::string(), folder.path(std::string("a\0b", 3))})
        EXPECT_FALSE(replaceFile(path, "x")) << path;
    // Just the folder, the pipe and the link, so no refused call left anything behind.
    EXPECT_EQ(countFiles(folder.path()), 3);
}

TEST(ReplaceFile, KeepsTheOldFileWhenTheDiskIsFull) {
    const TemporaryFolder folder;
    inOwnMounts([&folder] {
        // Old and new file have to fit together: 20000 and 50000 bytes exceed the 65536, while
        // 20000 and 30000 do not.
        ASSERT_EQ(mount("none", folder.path().c_str(), "tmpfs", 0, "size=64k"), 0);
        const std::string path = folder.path("a.ini");
        const std::string old(20000, 'a');
        EXPECT_TRUE(replaceFile(path, old));
        EXPECT_FALSE(replaceFile(path, std::string(50000, 'b')));
        EXPECT_EQ(readBytes(path), old);
        // The unfinished copy must be gone, or the last replacement would lack the space.
        EXPECT_EQ(countFiles(folder.path()), 1);
        EXPECT_TRUE(replaceFile(path, std::string(30000, 'c')));
    });
}

TEST(ReplaceFile, LeavesOneWholeVersionWhenKilled) {
    const TemporaryFolder folder;
    const std::string path = folder.path("a.ini");
    const std::string versions[] = {std::string(200000, 'a'), std::string(100000, 'b')};
    const double start = getSecs();
    ASSERT_TRUE(replaceFile(path, versions[0]));
    // The time of one save in microseconds, at most 20000, plus 1000 so that it is not zero.
    const auto saveUs = 1000 + static_cast<unsigned>(std::min(getSecs() - start, 0.02) * 1e6);

    std::mt19937 random(1);
    for (int i = 0; i < 100; ++i) {
        const pid_t child = fork();
        if (child == 0) {
            // Alternates between the two versions until the kill, beginning with the second.
            for (int next = 1;; next = !next) std::ignore = replaceFile(path, versions[next]);
        }
        // Waits up to about two saves, so that the kill hits different stages of the writing.
        usleep(random() % (2 * saveUs));
        kill(child, SIGKILL);
        // Only after this is the child surely gone and the file at rest.
        waitpid(child, nullptr, 0);

        const std::string left = readBytes(path);
        ASSERT_TRUE(left == versions[0] || left == versions[1]) << left.size() << " bytes after kill " << i;
    }
}
