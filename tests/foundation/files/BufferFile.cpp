/*
 * Checks the packing of a buffer into a stream and both ways of unpacking it: into a given buffer,
 * and into a new vector with an upper limit. The format is a 32-bit little-endian length followed
 * by a zlib stream. Most tests pack generated data, alter the length or the bytes, and look at
 * what comes out. The length in the file is only a claim, so the tests also let it disagree with
 * the data.
 */
#include "foundation/files/BufferFile.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <random>
#include <sstream>

#include "foundation/files/ByteWriter.h"
#include "support/corruption.h"

using Bytes = std::vector<std::uint8_t>;

// The fixed seed gives the same bytes on each run, and they hardly compress.
static Bytes noise(std::size_t size) {
    std::mt19937 random(1);
    Bytes bytes(size);
    for (auto& byte : bytes) byte = static_cast<std::uint8_t>(random());
    return bytes;
}

/// Slopes and a lake: compresses well, but not to nothing.
static Bytes terrain(std::size_t size) {
    Bytes bytes(size);
    for (std::size_t i = 0; i < size; ++i)
        bytes[i] = static_cast<std::uint8_t>(i % 5000 < 2000 ? 7 : i * i / 3000);
    return bytes;
}

static std::string pack(const Bytes& data) {
    std::ostringstream out;
    EXPECT_EQ(compressBufferToFile(out, data), 0);
    return out.str();
}

// Swaps the four length bytes for another claim and leaves the zlib stream as it is.
static std::string withSize(std::int32_t size, const std::string& file) {
    ByteWriter writer;
    writer.little<std::int32_t>(size);
    writer.text(std::string_view(file).substr(4));
    return writer.getBytes();
}

/// Unpacks into a buffer of `room` bytes, each 0xee before.
struct Unpacked {
    // The filler 0xee shows afterwards which bytes were left untouched.
    Unpacked(const std::string& file, std::size_t room) : buffer(room, 0xee) {
        std::istringstream in(file);
        produced = compressedFileToBuffer(in, size, buffer);
    }
    int size = -1;
    Bytes buffer;
    std::optional<std::size_t> produced;
};

TEST(BufferFile, GivesBackWhatWasPacked) {
    for (const Bytes& data : {noise(1), noise(262144), terrain(262145), terrain(2884802), noise(3000000)}) {
        const std::string file = pack(data);
        const Unpacked unpacked(file, data.size());
        EXPECT_EQ(unpacked.size, static_cast<int>(data.size()));
        EXPECT_EQ(unpacked.produced, data.size());
        EXPECT_TRUE(unpacked.buffer == data);

        // Here the last argument is a limit, and the vector is made by the function.
        std::istringstream in(file);
        int size = 0;
        EXPECT_TRUE(compressedFileToBuffer(in, size, data.size()) == data);
    }
}

TEST(BufferFile, IsTheLengthAndAZlibStream) {
    const Bytes data = terrain(5000);
    const std::string file = pack(data);
    // 5000 is 0x1388, stored as 88 13 00 00. The bytes 78 da open a zlib stream of the highest
    // compression level.
    EXPECT_EQ(file.substr(0, 6), std::string("\x88\x13\0\0\x78\xda", 6));
    Bytes unpacked(5000);
    // Goes in as the room available and comes back as the length unpacked.
    uLongf size = unpacked.size();
    const auto* stream = reinterpret_cast<const Bytef*>(file.data()) + 4;
    EXPECT_EQ(uncompress(unpacked.data(), &size, stream, file.size() - 4), Z_OK);
    EXPECT_TRUE(unpacked == data);

    const std::string empty = pack({});
    // Length 0, the zlib header, an empty deflate block (03 00) and the Adler-32 of no data, which
    // is 1.
    EXPECT_EQ(empty, std::string("\0\0\0\0\x78\xda\x03\0\0\0\0\1", 12));
    const Unpacked nothing(empty, 10);
    EXPECT_EQ(nothing.size, 0);
    // An empty file is intact and sets the size to 0, yet it counts as nothing produced.
    EXPECT_FALSE(nothing.produced);
}

TEST(BufferFile, TellsHowMuchOfACutFileCameOut) {
    const Bytes data = terrain(1000000);
    const std::string file = pack(data);
    const Unpacked unpacked(file.substr(0, file.size() / 2), data.size());
    EXPECT_EQ(unpacked.size, 1000000);
    ASSERT_TRUE(unpacked.produced);
    const std::size_t produced = *unpacked.produced;
    EXPECT_GT(produced, 100000u);
    ASSERT_LT(produced, data.size());
    EXPECT_TRUE(std::equal(data.begin(), data.begin() + static_cast<std::ptrdiff_t>(produced),
                           unpacked.buffer.begin()));
    // The count is exact: the byte right behind the produced ones still has its filler.
    EXPECT_EQ(unpacked.buffer[produced], 0xee);

    std::istringstream in(withSize(2000000, file));  // promises more than it has
    int size = 0;
    // The vector has the million bytes that came out, not the two million claimed.
    EXPECT_TRUE(compressedFileToBuffer(in, size, 2000000) == data);
}

TEST(BufferFile, RefusesDamage) {
    const Bytes data = terrain(1000);
    const std::string file = pack(data);
    std::string header = file;
    // This is the first byte of the zlib stream. 0x78 becomes 0x79, which no longer names deflate
    // as the method.
    header[4] ^= 1;
    std::string checksum = file;
    // The stream ends with its checksum, so all the data unpacks before this damage shows, and it
    // must still be refused.
    checksum.back() ^= 1;
    for (const std::string& damaged :
         {header, checksum, withSize(-1000, file), file.substr(0, 3), std::string()}) {
        EXPECT_FALSE(Unpacked(damaged, 1000).produced);
    }
}

TEST(BufferFile, NeverWritesBeyondTheBuffer) {
    const std::string bomb = pack(Bytes(50000000));  // 50 MB in 50 kB
    EXPECT_FALSE(Unpacked(bomb, 1000).produced);
    // The claim now fits the room, so unpacking starts and must stop after 1000 bytes although the
    // stream goes on.
    EXPECT_EQ(Unpacked(withSize(1000, bomb), 1000).produced, 1000u);
    std::istringstream in(withSize(0x7fffffff, bomb));
    int size = 0;
    EXPECT_FALSE(compressedFileToBuffer(in, size, 1000000));
    // The claimed size is reported even when it is over the limit and nothing is unpacked.
    EXPECT_EQ(size, 0x7fffffff);
}

TEST(BufferFile, SurvivesRandomDamage) {
    std::mt19937 random(2);
    const std::string files[] = {pack(terrain(3000)), pack(noise(500)), pack(Bytes(100000))};
    int refused = 0;
    for (int round = 0; round < 3000; ++round) {
        const std::string file = corrupt(files[random() % 3], random);
        const Unpacked unpacked(file, 3000);
        if (!unpacked.produced) ++refused;
        EXPECT_LE(unpacked.produced.value_or(0), 3000u);
        std::istringstream in(file);
        int size = 0;
        const auto buffer = compressedFileToBuffer(in, size, 100000);
        EXPECT_LE(buffer.value_or(Bytes()).size(), 100000u);
    }
    // A third of the rounds pick the file of 100000 bytes, too large for the room of 3000 unless
    // its length is damaged. That gives about 1000 refusals, and damage to the other two files
    // must add to them.
    EXPECT_GT(refused, 1000);
}
