/*
 * Checks loading through the Irrlicht file system, which reaches plain files and mounted archives
 * alike. An empty file gives an empty string and a failure gives no value, so the two can be told
 * apart. The INI reader adds to the object it is given.
 */
#include "foundation/files/assets.h"

#include <gtest/gtest.h>

#include "foundation/Counted.h"
#include "foundation/irrlicht.h"
#include "foundation/text/IniFile.h"
#include "support/TemporaryFolder.h"

using namespace irr;

class Assets : public testing::Test {
protected:
    // The null driver needs no window. The device is declared first because the file system is
    // taken from it.
    const Counted<IrrlichtDevice> device{createDevice(video::EDT_NULL)};
    io::IFileSystem& files = *device->getFileSystem();
    const TemporaryFolder folder;
};

TEST_F(Assets, AreLoadedWhole) {
    const std::string bytes("a\0b\r\n\xff", 6);
    writeBytes(folder.path("some"), bytes);
    writeBytes(folder.path("empty"), "");
    EXPECT_EQ(loadFileWithAssetSupport(files, folder.path("some")), bytes);
    EXPECT_EQ(loadFileWithAssetSupport(files, folder.path("empty")), "");
    EXPECT_EQ(loadFileWithAssetSupport(files, folder.path("missing")), std::nullopt);
    EXPECT_EQ(loadFileWithAssetSupport(files, folder.path()), std::nullopt) << "a folder";

    const auto load = createLoadFileFunction(files, folder.path("later"));
    // The function looks for the file on each call, so one written later is found.
    EXPECT_EQ(load(), std::nullopt);
    writeBytes(folder.path("later"), "now");
    EXPECT_EQ(load(), "now");
}

TEST_F(Assets, AreFoundInArchives) {
    // A folder mounted as an archive stands for any kind of it.
    writeBytes(folder.path("page.ini"), "key = value\n");
    // Makes the bare name page.ini resolvable, as the folder is not the working directory.
    ASSERT_TRUE(files.addFileArchive(folder.path().c_str(), true, false, io::EFAT_FOLDER));
    IniFile ini;
    ini.set("", "older", "stays");
    readIniWithAssetSupport(files, "page.ini", ini);
    readIniWithAssetSupport(files, "missing.ini", ini);
    // Reading keeps entries that were there before, and a missing file changes nothing.
    EXPECT_EQ(ini.getSection(""), (IniFile::Section{{"key", "value"}, {"older", "stays"}}));
}
