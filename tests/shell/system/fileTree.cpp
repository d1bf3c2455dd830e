/*
 * Checks copying, counting and creating folders, including what happens when a disk fails or links
 * lead in circles. The fixture builds a small tree with a short file, a large one and an empty
 * folder, and copies go to "disk/target" beside it. copyFiles returns both the pairs of files it
 * copied and a failure text, which is empty on success. The source has to be unchanged in every
 * case.
 */
#include "shell/system/fileTree.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include "support/TemporaryFolder.h"
#include "support/TestWindow.h"

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

class FileTree : public testing::Test {
protected:
    FileTree() {
        fs::create_directories(source + "/a/b");
        fs::create_directories(source + "/empty");
        writeBytes(source + "/1.png", "one");
        writeBytes(source + "/a/b/2.png", large);
    }

    // Has to be declared before the constructor's body uses it, and be larger than the 500000
    // bytes to which a later test limits files.
    const std::string large = std::string(700000, 'x');
    const TemporaryFolder folder;
    const std::string source = folder.path("source"), target = folder.path("disk/target");
    TestWindow window;
};

}  // namespace

TEST_F(FileTree, IsCopied) {
    writeBytes(folder.path("elsewhere.png"), "three");
    fs::create_symlink(folder.path("elsewhere.png"), source + "/3.png");
    EXPECT_THAT(copyFiles(window.device, source, target).files,
                UnorderedElementsAre(Pair(source + "/1.png", target + "/1.png"),
                                     Pair(source + "/a/b/2.png", target + "/a/b/2.png"),
                                     Pair(source + "/3.png", target + "/3.png")));
    EXPECT_EQ(readBytes(target + "/1.png"), "one");
    EXPECT_EQ(readBytes(target + "/a/b/2.png"), large);
    // A link to a file becomes a file of its own, so the copy doesn't depend on a path outside the
    // tree.
    EXPECT_TRUE(fs::is_regular_file(fs::symlink_status(target + "/3.png")));
    EXPECT_TRUE(fs::is_directory(target + "/empty"));
    EXPECT_EQ(readBytes(source + "/a/b/2.png"), large);
}

TEST_F(FileTree, IsLeftWhenNotAllCanBeCopied) {
    const auto fail = [&](const std::string& from, const std::string& to) {
        return copyFiles(window.device, from, to).failure;
    };
    EXPECT_EQ(fail(source + "/empty", target), "");
    EXPECT_THAT(fail(source + "/missing", target), HasSubstr("can't be read"));
    // The source itself, a folder in it and a file in it are all refused as targets, since the
    // copy would become part of what is copied.
    for (const char* inside : {"", "/a", "/1.png"})
        EXPECT_THAT(fail(source, source + inside), HasSubstr("can't take them"));

    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // Stands in for a full disk: the 3 bytes of "1.png" fit, the 700000 of "2.png" don't. The hard
    // limit stays, so the soft one can be raised again afterwards.
    const rlimit smaller{500000, limit.rlim_max};
    // By default this signal ends the process when the limit is passed; ignored, the write fails
    // with an error that copyFiles can report.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &smaller);
    EXPECT_THAT(fail(source, target), HasSubstr("can't be written:\n" + target + "/a/b/2.png"));
    setrlimit(RLIMIT_FSIZE, &limit);
    // A file that was cut short must not remain, as it could be taken for a whole one.
    EXPECT_FALSE(fs::exists(target + "/a/b/2.png"));

    // Opening a pipe for reading would wait for a writer that never comes, so it has to be refused
    // before that.
    mkfifo((source + "/pipe").c_str(), 0600);
    EXPECT_THAT(fail(source, target), HasSubstr(source + "/pipe"));
    fs::remove(source + "/pipe");
    fs::create_symlink("nothing", source + "/broken");
    EXPECT_THAT(fail(source, target), HasSubstr(source + "/broken"));

    EXPECT_EQ(readBytes(source + "/1.png"), "one");
    EXPECT_EQ(readBytes(source + "/a/b/2.png"), large);
}

TEST_F(FileTree, MayHoldLinksToItself) {
    // The link leads from the depth of the tree back to its top, so following it without a check
    // would never end.
    fs::create_directory_symlink(source, source + "/a/b/loop");
    std::uint64_t bytes = 0;
    EXPECT_EQ(countFileSize(source, bytes), 6u);
    EXPECT_GE(bytes, large.size() + 3);

    // Here the copies lie below the source, too.
    fs::create_directory_symlink(folder.path(), source + "/a/all");
    // Only one pair is asked for, because the link to the parent folder brings further files into
    // the copy.
    EXPECT_THAT(copyFiles(window.device, source, target).files,
                testing::Contains(Pair(source + "/1.png", target + "/1.png")));
}

TEST_F(FileTree, IsKnownAsACopyWithoutBeingRead) {
    ASSERT_EQ(copyFiles(window.device, source, target).failure, "");
    const std::string file = source + "/1.png", copy = target + "/1.png";
    EXPECT_TRUE(isCopyOf(copy, file));
    EXPECT_FALSE(isCopyOf(target + "/a/b/2.png", file)) << "another size";
    // The size still matches, so three seconds between the times of change are enough to tell the
    // two files apart.
    fs::last_write_time(copy, fs::last_write_time(file) + std::chrono::seconds(3));
    EXPECT_FALSE(isCopyOf(copy, file));
    fs::remove(copy);
    EXPECT_FALSE(isCopyOf(copy, file));
}

TEST(MakePath, SaysWhetherTheFolderIsThere) {
    const TemporaryFolder folder;
    EXPECT_TRUE(makePath(folder.path("a/b/c")));
    // A double slash or one at the end is no obstacle, and a folder that exists counts as success.
    EXPECT_TRUE(makePath(folder.path("a/b//d/")));
    EXPECT_TRUE(makePath(folder.path("a")));
    writeBytes(folder.path("file"), "");
    EXPECT_FALSE(makePath(folder.path("file")));
    EXPECT_FALSE(makePath(folder.path("file/a")));
    EXPECT_FALSE(makePath(""));
    EXPECT_FALSE(makePath("/proc/a/b"));
    // Folders up to and including ".Aurilon/Terrain" are not created here, or terrain would land
    // in an empty mount point while its disk is away. Below them, as the last line shows, new
    // folders may be made.
    EXPECT_FALSE(makePath(folder.path("stick/.Aurilon/Terrain"))) << "its disk is missing";
    fs::create_directory(folder.path("stick/.Aurilon"));
    EXPECT_FALSE(makePath(folder.path("stick/.Aurilon/Terrain/packages"))) << "nobody chose it for terrain";
    fs::create_directory(folder.path("stick/.Aurilon/Terrain"));
    EXPECT_TRUE(makePath(folder.path("stick/.Aurilon/Terrain/packages")));
}
