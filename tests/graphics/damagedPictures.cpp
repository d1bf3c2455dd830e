/*
 * Hands the driver pictures that are cut off, overwritten or wrong about their size, and checks
 * what comes back. load() reads them from memory under a given file name. What can still be
 * decoded is kept; where nothing can be, the tests expect a picture of one pixel instead of null.
 */
#include <zlib.h>

#include <random>

#include "foundation/Counted.h"
#include "foundation/files/ByteWriter.h"
#include "support/TemporaryFolder.h"
#include "support/TestWindow.h"
#include "support/corruption.h"

using namespace irr;

#if defined(__SANITIZE_ADDRESS__)
// Irrlicht forgets the picture in which it finds a damage.
extern "C" const char* __lsan_default_suppressions() { return "leak:CImageLoaderJPG::loadImage\n"; }
#endif

namespace {

class DamagedPictures : public testing::Test {
protected:
    // The memory file reads straight from bytes, which is taken by value and so outlives it.
    Counted<video::IImage> load(std::string bytes, const char* name) {
        const Counted<io::IReadFile> file(window.device.getFileSystem()->createMemoryReadFile(
            bytes.data(), static_cast<s32>(bytes.size()), name));
        return Counted<video::IImage>(window.driver.createImageFromFile(file.get()));
    }

    TestWindow window;
    const std::string photo = readBytes(AURILON_HOME "/media/photos/0.jpg");
    const std::string icon = readBytes(AURILON_HOME "/media/gear.png");
};

}  // namespace

TEST_F(DamagedPictures, KeepWhatIsLeftOfAPhotoCutOff) {
    const auto whole = load(photo, "whole.jpg");
    const auto part = load(photo.substr(0, photo.size() / 2), "part.jpg");
    ASSERT_TRUE(whole);
    ASSERT_TRUE(part);
    // The size comes from the header, so half a file still has all of it. Pixel (5, 5) lies near
    // the top, in the part that was kept.
    EXPECT_EQ(part->getDimension(), whole->getDimension());
    EXPECT_EQ(part->getPixel(5, 5), whole->getPixel(5, 5));
}

TEST_F(DamagedPictures, AreAPointWhenNothingIsLeft) {
    for (const std::string& nothing : {std::string(), std::string(1000, '\0'), photo.substr(0, 100)}) {
        const auto point = load(nothing, "nothing.jpg");
        ASSERT_TRUE(point);
        EXPECT_EQ(point->getDimension(), core::dimension2du(1, 1));
        EXPECT_EQ(point->getPixel(0, 0).getAlpha(), 0u);
    }
}

/// Small files that claim so many pixels that the number of their bytes has more than 32 bits.
TEST_F(DamagedPictures, AreAPointWhenTheyClaimToBeImmense) {
    ByteWriter size, checksum;
    // 1,000,000 × 1074 pixels of four bytes are 4,296,000,000 bytes. Cut to 32 bits, that would be
    // only 1,032,704, a buffer far too small.
    size.big<u32>(1'000'000);
    size.big<u32>(1074);
    std::string png = icon;
    png.replace(16, 8, size.getBytes());
    // The checksum covers the chunk's type and its 13 bytes of data. With the old one the decoder
    // could refuse the file before it looks at the size.
    checksum.big<u32>(static_cast<u32>(crc32(0, reinterpret_cast<const Bytef*>(&png[12]), 17)));
    png.replace(29, 4, checksum.getBytes());

    std::string jpeg = photo;
    // The frame header starts with one of two markers, baseline or progressive. A marker not found
    // gives npos, the largest value, so min() picks the one that is there. Height and width follow
    // five bytes later, here 65,500 each.
    const std::size_t frame = std::min(photo.find("\xFF\xC0"), photo.find("\xFF\xC2"));
    ASSERT_NE(frame, photo.npos);
    jpeg.replace(frame + 5, 4, "\xFF\xDC\xFF\xDC");

    for (const auto& immense : {load(png, "immense.png"), load(jpeg, "immense.jpg")}) {
        ASSERT_TRUE(immense);
        EXPECT_EQ(immense->getDimension(), core::dimension2du(1, 1));
    }
}

/// Irrlicht would make room for all that these headers claim, and read on behind their ends.
TEST_F(DamagedPictures, AreAPointInFormatsThatNobodyNeeds) {
    ByteWriter bitmap;
    bitmap.text("BM");
    // With "BM" these 13 fields make 54 bytes, and the file ends there although it claims 30,000 ×
    // 30,000 pixels. The seventh field packs two 16-bit values, 1 and 24.
    for (const u32 field : {54, 0, 54, 40, 30'000, 30'000, 1 | 24 << 16, 0, 16, 0, 0, 0, 0})
        bitmap.little<u32>(field);
    // The length is needed because the text begins with a zero byte.
    const std::string targa("\0\0\2\0\0\0\0\0\0\0\0\0\xFF\x7F\xFF\x7F\x20\0", 18);
    for (const auto& [bytes, name] :
         {std::pair(bitmap.getBytes(), "a.bmp"), {bitmap.getBytes(), "a.png"}, {targa, "a.tga"}}) {
        const auto point = load(bytes, name);
        ASSERT_TRUE(point) << name;
        EXPECT_EQ(point->getDimension(), core::dimension2du(1, 1)) << name;
    }
}

TEST_F(DamagedPictures, HarmNobody) {
    // The fixed seed repeats the same damage in every run. Nothing is expected of the results; the
    // test is that loading comes back.
    std::mt19937 random(1);
    // Lengths of 0, 1, 2, 3, 5, 7, 10 and so on: dense in the headers, sparse in the long rest.
    for (std::size_t length = 0; length < photo.size(); length += 1 + length / 3)
        load(photo.substr(0, length), "cut.jpg");
    for (int i = 0; i < 60; ++i) {
        load(corrupt(photo, random), "damaged.jpg");
        load(corrupt(icon, random), "damaged.png");
    }
}
