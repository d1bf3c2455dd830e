/*
 * Checks reading numbers, text and raw bytes in either byte order, and that the reader undoes what
 * the writer does. The static assertions run while compiling, so they also prove that the reader
 * works in constant expressions. A read beyond the end puts the reader into a failed state that
 * lasts, so one check of ok() after many reads is enough.
 */
#include "foundation/files/ByteReader.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>

#include "foundation/files/ByteWriter.h"

static constexpr std::array<std::uint8_t, 8> bytes{0xfe, 0xff, 0xff, 0x01, 0x02, 0x03, 0x04, 0x85};

static_assert(ByteReader(bytes).little<std::int16_t>() == -2);
static_assert(ByteReader(bytes).big<std::uint16_t>() == 0xfeff);
// The three bytes make 0xfffffe, and the sign is extended from bit 23, which gives -2.
static_assert(ByteReader(bytes).little<std::int32_t, 3>() == -2);
// 0xfeffff less 0x1000000 is -0x10001.
static_assert(ByteReader(bytes).big<std::int32_t, 3>() == -0x10001);
static_assert(ByteReader(bytes).little<std::uint32_t, 3>() == 0xfffffe);
static_assert(ByteReader(bytes).little<std::uint64_t>() == 0x8504030201fffffe);
static_assert(ByteReader(bytes).big<std::int64_t>() == std::int64_t(0xfeffff0102030485));
static_assert(ByteReader(bytes).big<std::uint64_t, 5>() == 0xfeffff0102);

TEST(ByteReader, FailsAsAWhole) {
    // The length is given because the text contains zero bytes.
    ByteReader reader{std::string_view("\1\0\0\0abc", 7)};
    EXPECT_EQ(reader.little<std::int32_t>(), 1);
    EXPECT_EQ(reader.text(1), "a");
    EXPECT_TRUE(reader.ok());
    // Four bytes are wanted and two are left, so the result is 0 and the rest is given up.
    EXPECT_EQ(reader.big<std::int32_t>(), 0);
    EXPECT_FALSE(reader.ok());
    EXPECT_EQ(reader.left(), 0u);
    EXPECT_EQ(reader.big<std::uint8_t>(), 0);  // though two bytes were left
    EXPECT_EQ(reader.text(1), "");
}

TEST(ByteReader, ReadsToTheLastByteAndNotBeyond) {
    ByteReader reader(bytes);
    EXPECT_EQ(reader.bytes(8).size(), 8u);
    EXPECT_TRUE(reader.bytes(0).empty());
    EXPECT_TRUE(reader.ok());
    // Added to the position, this size would wrap around and seem to fit.
    EXPECT_TRUE(reader.bytes(std::numeric_limits<std::size_t>::max()).empty());
    EXPECT_FALSE(reader.ok());
}

TEST(ByteReader, TakesApartWhatTheWriterPutTogether) {
    ByteWriter writer;
    writer.big<std::uint16_t>(0x1234);
    writer.little<std::int32_t, 3>(-5);
    // The value needs 55 bits with its sign, so seven bytes hold it and reading must extend the
    // sign.
    writer.big<std::int64_t, 7>(std::int64_t{-1} << 54);
    writer.little<float>(-0.0f);
    writer.big<double>(0.1);
    writer.little<double>(INFINITY);
    writer.text("text");
    writer.bytes(bytes);
    EXPECT_EQ(writer.getBytes().substr(0, 5), "\x12\x34\xfb\xff\xff");

    ByteReader reader(writer.getBytes());
    EXPECT_EQ(reader.big<std::uint16_t>(), 0x1234);
    EXPECT_EQ((reader.little<std::int32_t, 3>()), -5);
    EXPECT_EQ((reader.big<std::int64_t, 7>()), std::int64_t{-1} << 54);
    // -0.0 equals 0.0, so only the sign bit tells whether it survived.
    EXPECT_TRUE(std::signbit(reader.little<float>()));
    EXPECT_EQ(reader.big<double>(), 0.1);
    EXPECT_EQ(reader.little<double>(), INFINITY);
    EXPECT_EQ(reader.text(4), "text");
    EXPECT_EQ(reader.bytes(8).back(), 0x85);
    EXPECT_TRUE(reader.ok());
    EXPECT_EQ(reader.left(), 0u);
}
