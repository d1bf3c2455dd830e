/*
 * Checks how a folder's items are listed, sorted, described and walked through, with real files in
 * a temporary folder. cd reads a folder and ls hands out what was read, in the order asked for, so
 * list and find first call cd(".") to see files made since. The fixture also watches that the
 * organizer leaves the process's own working directory alone.
 */
#include "gui/dialogs/FileSystemItemOrganizer.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <ctime>

#include "foundation/text/ConstantLanguagePhrases.h"
#include "support/TemporaryFolder.h"

namespace fs = std::filesystem;

class FileSystemItems : public testing::Test {
protected:
    FileSystemItems() { EXPECT_TRUE(organizer.cd(folder.path())); }
    ~FileSystemItems() override { EXPECT_EQ(fs::current_path(), workingDirectory); }

    void add(const std::string& name, std::uintmax_t size = 0) {
        writeBytes(folder.path(name), "");
        // Sets the length without writing data, so even the file of 5 GB is made quickly. A file
        // that is used again just changes its length.
        fs::resize_file(folder.path(name), size);
    }
    std::vector<std::string> list(unsigned field = 0, bool ascending = true) {
        EXPECT_TRUE(organizer.cd("."));
        std::vector<std::string> names;
        for (const auto* item : organizer.ls(field, ascending)) names.push_back(item->name);
        return names;
    }
    const IItemOrganizer::Item& find(const std::string& name) {
        EXPECT_TRUE(organizer.cd("."));
        for (const auto* item : organizer.ls(0, true))
            if (item->name == name) return *item;
        throw std::runtime_error("There is no " + name);
    }

    const fs::path workingDirectory = fs::current_path();
    const TemporaryFolder folder;
    FileSystemItemOrganizer organizer;
};

using Names = std::vector<std::string>;

TEST_F(FileSystemItems, AreSortedWithFoldersFirst) {
    EXPECT_EQ(list(), Names());
    for (const auto& [name, size] : {std::pair("b", 3), {"d", 1}, {"a", 2}, {"c", 2}}) add(name, size);
    add("._a");  // left by a Mac
    fs::create_directory(folder.path("z"));
    fs::create_directory(folder.path("y"));
    EXPECT_EQ(list(0, true), (Names{"y", "z", "a", "b", "c", "d"}));
    EXPECT_EQ(list(0, false), (Names{"z", "y", "d", "c", "b", "a"}));
    // By size, and equal sizes by name: d has 1 byte, a and c have 2, b has 3. In the falling
    // order below, a still comes before c, and the folders stay as they are.
    EXPECT_EQ(list(1, true), (Names{"y", "z", "d", "a", "c", "b"}));
    EXPECT_EQ(list(1, false), (Names{"y", "z", "b", "a", "c", "d"}));

    for (const auto& [name, secs] : {std::pair("a", 400000), {"b", 100000}, {"c", 300000}, {"d", 200000}}) {
        // The first entry is the access time, the second the modification time.
        const timespec times[] = {{secs, 0}, {secs, 0}};
        ASSERT_EQ(utimensat(AT_FDCWD, folder.path(name).c_str(), times, 0), 0);
    }
    EXPECT_EQ(list(2, false), (Names{"z", "y", "a", "c", "d", "b"}));
}

TEST_F(FileSystemItems, AreNothingThatWouldBlockItsReader) {
    add("file");
    fs::create_symlink(folder.path("file"), folder.path("link"));
    // Opening a pipe to read it would wait for a writer, so neither the pipe nor a link to it is
    // listed. A link to a plain file is: the target decides.
    ASSERT_EQ(mkfifo(folder.path("pipe").c_str(), 0600), 0);
    fs::create_symlink(folder.path("pipe"), folder.path("pipeLink"));
    EXPECT_EQ(list(), (Names{"file", "link"}));
}

TEST_F(FileSystemItems, TellSizeAndDate) {
    // The unit changes at 100 times a power of 1024, but the number is divided by a power of 1000.
    // So 102399 gives 102.40KB, while 102400, which is 100 * 1024, gives 102400 / 1000000 =
    // 0.10MB.
    for (const auto& [size, text] : {std::pair(500LL, L"0.50KB"),
                                     {99999LL, L"100.00KB"},
                                     {102399LL, L"102.40KB"},
                                     {102400LL, L"0.10MB"},
                                     {104857599LL, L"104.86MB"},
                                     {104857600LL, L"0.10GB"},
                                     {5368709120LL, L"5.37GB"}}) {
        add("file", size);
        EXPECT_EQ(find("file").fieldTexts[1], text) << size;
    }
    std::tm date{};
    date.tm_year = 2024 - 1900;
    // Months count from 0, so 2 is March.
    date.tm_mon = 2;
    date.tm_mday = 7;
    date.tm_hour = 9;
    date.tm_min = 5;
    // Leaves it to mktime whether summer time applies on that local date.
    date.tm_isdst = -1;
    const timespec times[] = {{std::mktime(&date), 0}, {std::mktime(&date), 0}};
    fs::create_directory(folder.path("folder"));
    ASSERT_EQ(utimensat(AT_FDCWD, folder.path("folder").c_str(), times, 0), 0);
    EXPECT_EQ(find("folder").fieldTexts, (std::vector<std::wstring>{L"folder", L"", L"2024-03-07 09:05"}));
}

TEST_F(FileSystemItems, MayHaveAnyName) {
    // The third isn't valid UTF-8. Its name keeps the bytes, by which the file is found, while the
    // text to show gets a question mark.
    const Names names{"\xD0\x9F\xD0\xBE\xD0\xBB\xD1\x91\xD1\x82", "\xE9\xA3\x9B\xE8\xA1\x8C", "M\xFCnchen"};
    for (const std::string& name : names) {
        add(name);
        EXPECT_EQ(find(name).name, name);
        EXPECT_TRUE(organizer.doesExist(name));
    }
    EXPECT_EQ(find(names[0]).fieldTexts[0], L"Полёт");
    EXPECT_EQ(find(names[1]).fieldTexts[0], L"飛行");
    EXPECT_EQ(find(names[2]).fieldTexts[0], L"M?nchen");

    // A link without a target is still listed, with a size of 0, and the failed stat is logged
    // just once.
    fs::create_symlink("nowhere", folder.path("link"));
    testing::internal::CaptureStderr();
    EXPECT_EQ(find("link").fieldTexts[1], L"0.00KB");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "stat64 error (2): No such file or directory\n");
}

TEST_F(FileSystemItems, AreInFoldersToWalkThrough) {
    // The temporary folder may itself be reached through a link, and pwd is expected with links
    // resolved.
    const std::string path = fs::canonical(folder.path());
    EXPECT_EQ(organizer.pwd(), path);
    EXPECT_EQ(organizer.getAbsolutePath("a.csv"), path + "/a.csv");
    EXPECT_FALSE(organizer.doesExist("Flights"));
    EXPECT_TRUE(organizer.mkdir("Flights"));
    EXPECT_FALSE(organizer.mkdir("Flights"));
    EXPECT_TRUE(organizer.doesExist("Flights"));
    EXPECT_TRUE(organizer.cd("Flights"));
    EXPECT_EQ(organizer.pwd(), path + "/Flights");
    EXPECT_EQ(list(), Names());
    EXPECT_TRUE(organizer.cd("/" + path));
    EXPECT_EQ(list(), Names{"Flights"});

    EXPECT_TRUE(organizer.cd("/"));
    // The root's own slash and the separator both stay.
    EXPECT_EQ(organizer.getAbsolutePath("a.csv"), "//a.csv");
    EXPECT_EQ(FileSystemItemOrganizer().pwd(), workingDirectory);
}

TEST_F(FileSystemItems, StayWhenAFolderCannotBeEntered) {
    add("file");
    for (const char* name : {"closed", "unlisted"}) fs::create_directory(folder.path(name));
    // Reading without searching, and on the next line searching without reading: a folder needs
    // both to be entered. The rights of others count when root runs the test and becomes another
    // user below.
    fs::permissions(folder.path("closed"), fs::perms::owner_read | fs::perms::others_read);
    fs::permissions(folder.path("unlisted"), fs::perms::owner_exec | fs::perms::others_exec);
    // That other user must also get into the folder around them.
    fs::permissions(folder.path(), fs::perms::others_read | fs::perms::others_exec, fs::perm_options::add);
    const Names names = list();

    const uid_t user = geteuid();
    ASSERT_EQ(seteuid(user == 0 ? 65534 : user), 0);  // permissions don't bind root
    for (const char* name : {"missing", "file", "closed", "unlisted"}) {
        EXPECT_FALSE(organizer.cd(name)) << name;
        EXPECT_EQ(organizer.pwd(), fs::canonical(folder.path()));
        EXPECT_EQ(organizer.ls(0, true).size(), names.size());
    }
    ASSERT_EQ(seteuid(user), 0);

    // Without these rights, remove_all couldn't look into the folders.
    for (const char* name : {"closed", "unlisted"}) fs::permissions(folder.path(name), fs::perms::owner_all);
    fs::remove_all(folder.path());
    EXPECT_FALSE(organizer.cd("."));
    EXPECT_FALSE(organizer.mkdir("new"));
    // A cd that fails keeps the earlier listing, even when its folder has gone.
    EXPECT_EQ(organizer.ls(0, true).size(), names.size());
    EXPECT_TRUE(organizer.cd("/"));
}

TEST_F(FileSystemItems, HaveTitlesAndPlacesInTheUsersLanguage) {
    const ConstantLanguagePhrases german{{L"File::SIZE", L"Größe"}, {L"Place::HOME", L"Eigene Dateien"}};
    organizer.setLanguage(german);
    // Labels that the language has no phrase for stay English.
    EXPECT_EQ(organizer.getItemFieldLabels(), (std::vector<std::wstring>{L"Name", L"Größe", L"Modified"}));
    const auto& places = organizer.getPlaces();
    ASSERT_EQ(places.size(), 2u);
    EXPECT_EQ(places[0].name, L"Eigene Dateien");
    EXPECT_EQ(places[0].path, getenv("HOME"));
    EXPECT_EQ(places[1].name, L"/");
    EXPECT_EQ(places[1].path, "/");
}
