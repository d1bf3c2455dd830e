/*
 * Checks that a file found damaged is moved aside before a new one takes its name. Reading or
 * reporting marks the file, and the next replaceFile keeps it under a name with .old in it. What
 * happened is told through news, which takeFileNews hands out and empties, so each test sees only
 * what came since the last call.
 */
#include "foundation/files/keptFiles.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <csignal>

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/IniFile.h"
#include "support/ownMounts.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(KeptFiles, LieBesideTheNewOnesAndNeverOverEachOther) {
    const TemporaryFolder folder;
    const std::string path = folder.path("logbook.csv");
    std::filesystem::create_symlink("logbook.csv", folder.path("link"));
    // Drops news that earlier tests may have left.
    takeFileNews();
    for (const char* name : {"logbook.old.csv", "logbook.old2.csv", "logbook.old3.csv"}) {
        const std::string flights = std::string("flights before ") + name;
        writeBytes(path, flights);
        reportDamagedFile(path);
        // The link leads to the same file, so this second report adds no news.
        reportDamagedFile(folder.path("link"));
        EXPECT_THAT(takeFileNews(), ElementsAre(HasSubstr(path)));
        // The first call moves the damaged file aside. The second finds a good one and simply
        // replaces it, so nothing more is kept.
        ASSERT_TRUE(replaceFile(path, "new") && replaceFile(path, "newer"));
        EXPECT_EQ(readBytes(folder.path(name)), flights);
        EXPECT_EQ(readBytes(path), "newer");
        EXPECT_THAT(takeFileNews(), ElementsAre(HasSubstr(folder.path(name))));
    }
    // Marking a file that does not exist has no effect on the later write.
    keepFile(folder.path("not there"));
    EXPECT_TRUE(replaceFile(folder.path("not there"), "new"));
    EXPECT_THAT(takeFileNews(), IsEmpty());
}

TEST(KeptFiles, AreThoseThatCannotBeRead) {
    using namespace std::string_literals;
    const TemporaryFolder folder;
    const std::string zeros = "a = 1\nb = x\0y\n[B\0]\nc = 3\n[D]\nd = 4\n"s;
    writeBytes(folder.path("a.ini"), zeros);
    // Lines with a zero byte are dropped. The broken header [B] takes its entry c = 3 along, so
    // that does not end up in another section.
    EXPECT_EQ(IniFile(folder.path("a.ini")).toString(), "a = 1\n\n[D]\nd = 4\n\n");
    ASSERT_TRUE(IniFile().save(folder.path("a.ini")));
    EXPECT_EQ(readBytes(folder.path("a.old.ini")), zeros);
    writeBytes(folder.path("b.ini"), "\xEF\xBB\xBF[D]\nd = 4\ne = \0\n"s);
    EXPECT_EQ(IniFile(folder.path("b.ini")).toString(), "[D]\nd = 4\n\n") << "behind a byte order mark";

    writeBytes(folder.path("large"), "large");
    // A file over the limit counts as unreadable and is therefore kept too.
    EXPECT_FALSE(readFile(folder.path("large"), 4));
    ASSERT_TRUE(replaceFile(folder.path("large"), "new"));
    EXPECT_EQ(readBytes(folder.path("large.old")), "large");
}

TEST(KeptFiles, AreNotReplacedWhereTheyCannotBeMoved) {
    const TemporaryFolder folder;
    inOwnMounts([&folder] {
        const std::string path = folder.path("a.ini");
        writeBytes(path, "old");
        // A file that is a mount point cannot be renamed, so moving it aside fails.
        ASSERT_EQ(mount(path.c_str(), path.c_str(), nullptr, MS_BIND, nullptr), 0);  // its name is taken
        keepFile(path);
        EXPECT_FALSE(replaceFile(path, "new"));
        EXPECT_EQ(readBytes(path), "old");
    });
}
