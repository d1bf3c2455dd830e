/*
 * Follows chart backgrounds from the text of a .bg file to the pictures on disk. Parsed files are
 * grouped by vendor in a library, which answers with the path of a texture for a vendor, type and
 * area. The picture tests share a fixture that owns the video driver's window and a temporary
 * folder, and build the picture of an area out of those of its children. In the last test the
 * parts meet: files list the areas, loading makes a group of them, and synchronising it writes the
 * missing pictures and a common set file.
 */
#include <gmock/gmock.h>

#include "charts/areas/AreaNode.h"
#include "charts/areas/AreaTree.h"
#include "charts/backgrounds/bgFile.h"
#include "charts/backgrounds/mipMaps.h"
#include "charts/pictures.h"
#include "support/TestWindow.h"

using namespace irr;
using testing::ElementsAre;
namespace fs = std::filesystem;

// The second line is skipped over, and the final one goes to last instead of becoming an area. A
// type that isn't recognised reads as IFR_HIGH, which is what "vfr\r" gets for its carriage
// return. A common flag of -2 counts as set like any number but 0, and a file that ends after the
// name leaves the defaults NO_BACKGROUND and common.
TEST(BgFile, IsReadLineByLine) {
    const struct {
        const char *text, *name;
        IArea::BgType type;
        bool isCommon;
        std::vector<int> areas;
        const char* last;
    } cases[] = {{"V\nx\nvfr\n0\n7\n3\n7\nend", "V", IArea::VFR, false, {7, 3, 7}, "end"},
                 {"\nV\n\nx\nifr\n -2\n-7\n\n 8\n9", "V", IArea::IFR_LOW, true, {0}, "9"},
                 {"V\r\nx\r\nvfr\r\n0\r\n7\r\n", "V\r", IArea::IFR_HIGH, false, {}, ""},
                 {"V\n", "V", IArea::NO_BACKGROUND, true, {}, ""}};
    const TemporaryFolder folder;
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.text);
        writeBytes(folder.path("a.bg"), expected.text);
        const BgFile file = parseBgFile(folder.path("a.bg"));
        EXPECT_EQ(file.name, expected.name);
        EXPECT_EQ(file.type, expected.type);
        EXPECT_EQ(file.isCommon, expected.isCommon);
        EXPECT_EQ(file.areas, expected.areas);
        EXPECT_EQ(file.last, expected.last);
    }
}

TEST(BgFile, IsSortedWhenItIsMerged) {
    const TemporaryFolder folder;
    const std::string path = folder.path("a.bg");
    // Without an existing file the areas are written as given, in their order and with the double
    // 3.
    ASSERT_TRUE(mergeBgFile(path, "V", IArea::VFR, false, {5, 3, 3}));
    EXPECT_EQ(readBytes(path), "V\nPlaceholder\nvfr\n0\n5\n3\n3\nPlaceholder");
    // Now 5, 3, 3 and 5, 1 become the set 1, 3, 5, while name, type and flag come from the newer
    // call.
    ASSERT_TRUE(mergeBgFile(path, "W", IArea::NO_BACKGROUND, true, {5, 1}));
    EXPECT_EQ(readBytes(path), "W\nPlaceholder\nifrh\n1\n1\n3\n5\nPlaceholder");
}

TEST(BackgroundLibrary, PrefersOneVendorAndFallsBackOnTheOthers) {
    const TemporaryFolder folder;
    for (const auto& [file, vendor, area] : {std::tuple("1.bg", "C", 7),
                                             {"2.bg", "B", 7},
                                             {"3.bg", "B", 8},
                                             {"4.BG", "A", 7},
                                             {"5.bg", "../A", 7}})
        ASSERT_TRUE(writeBgFile(folder.path(file), vendor, IArea::IFR_LOW, false, {area}));
    BackgroundLibrary library;
    library.load(folder.path(""));

    // No picture exists here, so the path follows from vendor, type and area alone.
    EXPECT_EQ(library.getBackgroundTexturePath("C", IArea::IFR_LOW, 7),
              folder.path("C_Backgrounds/ifr_7.png"));
    EXPECT_EQ(library.getBackgroundTexturePath("C", IArea::IFR_LOW, 8),
              folder.path("B_Backgrounds/ifr_8.png"));
    // Neither the file ending in .BG nor the vendor with a path in its name supplies area 7. B
    // steps in ahead of C, which has that area too.
    EXPECT_EQ(library.getBackgroundTexturePath("A", IArea::IFR_LOW, 7),
              folder.path("B_Backgrounds/ifr_7.png"));
    // The fallback crosses vendors but not types.
    EXPECT_EQ(library.getBackgroundTexturePath("C", IArea::VFR, 7), "");
    EXPECT_EQ(library.getBackgroundTexturePath("C", IArea::IFR_LOW, 78), "");
}

class MipMaps : public testing::Test {
protected:
    // Reads the folder anew, so a second call sees what a synchronisation has changed. The group
    // is returned by value because the library ends with the call.
    BackgroundLibrary::Group loadGroup() {
        BackgroundLibrary library;
        library.load(folder.path(""));
        return library.getGroups().at("V");
    }

    TestWindow window;
    const TemporaryFolder folder;
    // Has to stay below folder, which its initialiser uses.
    const std::string prefix = folder.path("V_Backgrounds/vfr_");
};

TEST_F(MipMaps, AreTheMeanOfWhatIsNotTransparent) {
    // Area 5 has the children 6 and 9 in the west, 12 and 15 in the east.
    writePicture(window.driver, prefix + "6.png", 0x01FF0000, 512);
    writePicture(window.driver, prefix + "12.png", 0xFF0000FF, 512);
    writePicture(window.driver, prefix + "9.png", 0x00FFFFFF, 512);
    // A picture that can't be read leaves its quarter empty and doesn't make the calculation fail.
    writeBytes(prefix + "15.png", "damaged");
    AreaTree tree;
    ASSERT_TRUE(calculateMipMapLevel(tree, 5, 512, prefix, window.driver));

    const Counted<video::IImage> image(window.driver.createImageFromFile((prefix + "5.png").c_str()));
    ASSERT_TRUE(image);
    // Column 256 is shared by red and blue: (255 + 0) / 2 is 127, or 7F, in both channels. Row 256
    // is shared with the transparent area 9 and stays pure red. An alpha of 1 already counts in
    // full and comes out as FF.
    const struct {
        u32 x, y, color;
    } pixels[] = {{0, 0, 0xFFFF0000},     {255, 100, 0xFFFF0000}, {256, 100, 0xFF7F007F},
                  {257, 100, 0xFF0000FF}, {511, 256, 0xFF0000FF}, {100, 256, 0xFFFF0000},
                  {100, 257, 0},          {400, 400, 0}};
    for (const auto& pixel : pixels)
        EXPECT_EQ(image->getPixel(pixel.x, pixel.y).color, pixel.color) << pixel.x << " " << pixel.y;
}

TEST_F(MipMaps, HaveNoGapsWherePicturesAreSmall) {
    AreaTree tree;
    // Halves side by side, and ninths.
    for (const auto& [area, cellsOfFirst] : {std::pair(6, 256 * 512), {2, 171 * 171}})
        for (const core::dimension2du size :
             {core::dimension2du(256, 256), {300, 300}, {170, 600}, {1, 511}}) {
            SCOPED_TRACE(std::to_string(area) + ": " + std::to_string(size.Width));
            video::SColor colour = 0;  // the first is no picture
            for (const int child : getChildren(*tree.getArea(area))) {
                writePicture(window.driver, prefix + std::to_string(child) + ".png", colour, size);
                colour = 0xFFFF0000;
            }
            ASSERT_TRUE(calculateMipMapLevel(tree, area, 512, prefix, window.driver));
            const Counted<video::IImage> image(
                window.driver.createImageFromFile((prefix + std::to_string(area) + ".png").c_str()));
            // Taking the picture for one run of u32 needs 32-bit pixels and rows without padding.
            const std::span pixels(static_cast<const u32*>(image->lock()), 512 * 512);
            // A third of 512 is 170.67, so the first ninth ends at 171 and has 29241 pixels. A gap
            // elsewhere would raise this count, and a blended edge would lower one of the two.
            EXPECT_EQ(std::ranges::count(pixels, 0u), cellsOfFirst);
            EXPECT_EQ(std::ranges::count(pixels, 0xFFFF0000), std::ssize(pixels) - cellsOfFirst);
            image->unlock();
        }
}

TEST_F(MipMaps, ReplaceTheCommonSetUnlessCancelled) {
    ASSERT_TRUE(writeBgFile(folder.path("a.bg"), "V", IArea::VFR, false, {7, 0, 999999999}));
    ASSERT_TRUE(writeBgFile(folder.path("b.bg"), "V", IArea::VFR, false, {10, 6}));
    ASSERT_TRUE(writeBgFile(folder.path("VCommon.bg"), "V", IArea::VFR, true, {12}));
    for (const char* name : {"7.png", "12.png"}) writePicture(window.driver, prefix + name, 0xFFFF0000);

    // Returning true cancels. The old common set, picture 12 and its file, is gone even so.
    EXPECT_FALSE(bgSync(loadGroup(), window.driver, [](auto&&...) { return true; }));
    EXPECT_FALSE(fs::exists(prefix + "12.png"));
    EXPECT_FALSE(fs::exists(folder.path("VCommon.bg")));

    std::vector<double> sevenths;
    std::wstring lastText;
    EXPECT_TRUE(bgSync(loadGroup(), window.driver, [&](const std::wstring& text, double progress) {
        // Progress in sevenths, to one decimal. The first of seven levels has two areas, 6 and 9,
        // hence the step of 0.5.
        sevenths.push_back(std::round(progress * 70) / 10);
        lastText = text;
        return false;
    }));
    EXPECT_THAT(sevenths, ElementsAre(0, 0.5, 1, 2, 3, 4, 5, 6));
    EXPECT_TRUE(lastText.ends_with(L"long time.\nProcessing level 7 of 7."));
    // Children come before parents, as a picture is made from those below it: 7 leads to 6, 10 to
    // 9, and both to 5. The number 999999999 adds nothing.
    EXPECT_EQ(readBytes(folder.path("VCommon.bg")),
              "V\nPlaceholder\nvfr\n1\n6\n9\n5\n4\n3\n2\n1\n0\nPlaceholder");
    const Counted<video::IImage> world(window.driver.createImageFromFile((prefix + "0.png").c_str()));
    EXPECT_EQ(world->getPixel(0, 0).color, 0xFFFF0000);
}
