// What ground stations send, from the whole package to the text in it.

#include <gmock/gmock.h>

#include "sensors/uat/UATFISBHeader.h"
#include "sensors/uat/UATUplinkHeader.h"
#include "sensors/uat/dlac.h"
#include "sensors/uat/fisbProducts.h"
#include "sensors/uat/informationFrames.h"
#include "sensors/uat/nexrad.h"
#include "support/corruption.h"

namespace {

/// Puts numbers of any width one behind the other.
class BitWriter {
public:
    BitWriter& add(unsigned value, int width) {
        // Adding 5 with 9 bits gives 0x02 0x80, and 5 with 7 bits behind it makes that 0x02 0x85.
        // Bits of the value above the width are dropped.
        for (int bit = width - 1; bit >= 0; --bit) {
            if (size_++ % 8 == 0) bytes.push_back(0);
            // size_ already counts this bit, so its position is size_ - 1. Position 0 within a
            // byte is shifted by 7, position 7 by 0.
            bytes.back() |= (value >> bit & 1) << (7 - (size_ - 1) % 8);
        }
        return *this;
    }
    BitWriter& add(const UATUplinkPackage& more) {
        for (const std::uint8_t byte : more) add(byte, 8);
        return *this;
    }
    UATUplinkPackage bytes;

private:
    std::size_t size_ = 0;
};

/// A frame with a FIS-B product.
UATUplinkPackage makeProduct(unsigned id, const UATUplinkPackage& payload) {
    // The fields take 3 + 11 + 3 + 5 + 6 = 28 bits, so the header fills 4 bytes with 4 bits to
    // spare. The second group of zeros leaves out date and seconds; the time is 9:41.
    const UATUplinkPackage header = BitWriter().add(0, 3).add(id, 11).add(0, 3).add(9, 5).add(41, 6).bytes;
    return BitWriter()
        .add(static_cast<unsigned>(header.size() + payload.size()), 9)
        .add(fisbFrameType, 7)
        .add(header)
        .add(payload)
        .bytes;
}

// Leaves the bytes before the first frame zero and fills up with zeros to 432 bytes. These read as
// a frame of length 0, which ends the chain.
UATUplinkPackage makeUplink(const std::vector<UATUplinkPackage>& frames) {
    UATUplinkPackage uplink(firstUATIFrameOffset);
    for (const UATUplinkPackage& frame : frames) uplink.insert(uplink.end(), frame.begin(), frame.end());
    uplink.resize(432);
    return uplink;
}

// Works for whatever has a print method. Only one capture of stdout can be open at a time, so it
// must not be called within another.
std::string print(const auto& header) {
    testing::internal::CaptureStdout();
    header.print();
    return testing::internal::GetCapturedStdout();
}

}  // namespace

TEST(UATUplink, TellsItsStation) {
    struct {
        unsigned latitude, longitude;  // units of 360 / 2^24 degrees
        // 4660338 units are 100 degrees, which is beyond the pole and wraps by 180 to -80, while
        // exactly 90 stays as it is. Longitudes aren't wrapped: 11184811 units remain 240.
        double degreesNorth, degreesEast;
    } cases[] = {{1 << 21, 1 << 23, 45, 180}, {4660338, 11184811, -80, 240}, {1 << 22, 0, 90, 0}};
    for (const auto& c : cases) {
        const UATUplinkPackage uplink = BitWriter()
                                            .add(c.latitude, 23)
                                            .add(c.longitude, 24)
                                            .add(0b1001, 4)
                                            .add(19, 5)
                                            .add(11, 4)
                                            .add(15, 4)
                                            .bytes;
        const UATUplinkHeader header = readUATUplinkHeader(uplink);
        EXPECT_NEAR(header.latitude, c.degreesNorth, 1e-4);
        EXPECT_NEAR(header.longitude, c.degreesEast, 1e-4);
        EXPECT_TRUE(header.positionValid && !header.utcCoupled && header.appDataValid);
        EXPECT_EQ(header.slotId, 19);
        EXPECT_EQ(header.tisbSiteId, 11);
    }
    // The longitude is printed first. 0x20 in the first byte stands for 2^20 units, 22.5 degrees
    // north, and 0x40 in the fourth for 2^21 units, 45 degrees east. The position is decoded
    // although it isn't marked as valid.
    const UATUplinkHeader header = readUATUplinkHeader({0x20, 0, 0, 0x40, 0, 0, 0x33, 0x10});
    EXPECT_EQ(print(header),
              "UATUplinkHeader: \npositionValid: 0\nutcCoupled: 0\nappDataValid: 1\n"
              "sitePos: 45.000000, 22.500000\nslotId: 19\ntisbSiteId: 1\n");
}

TEST(UATUplink, IsAChainOfFrames) {
    // Two bytes of length and type precede the content. The first frame has length 5, so the next
    // begins at 8 + 2 + 5 = 15; that one has length 1 and ends at 18.
    UATUplinkPackage uplink = makeUplink({{0x02, 0x85, 1, 2, 3, 4, 5}, {0x00, 0x80, 6}});
    EXPECT_EQ(getUATIFrameLength(8, uplink), 5U);
    EXPECT_EQ(getUATIFrameType(8, uplink), 5U);
    EXPECT_EQ(getNextUATIFrameOffset(8, uplink), 15U);
    EXPECT_EQ(getUATIFrameType(15, uplink), 0U);
    EXPECT_EQ(getNextUATIFrameOffset(15, uplink), 432U) << "an empty frame ends the chain";

    // Offset 18 would need more than the two bytes left for another frame, so the answer is 0.
    // With three bytes the empty frame there can be read, and the answer is the size of the
    // package. Both values end a walk along the chain.
    uplink.resize(20);
    EXPECT_EQ(getNextUATIFrameOffset(15, uplink), 0U) << "two bytes are left";
    uplink.resize(21);
    EXPECT_EQ(getNextUATIFrameOffset(15, uplink), 21U);
    uplink.resize(9);
    EXPECT_EQ(getUATIFrameLength(8, uplink), 0U);
    EXPECT_EQ(getNextUATIFrameOffset(8, uplink), 0U);
}

TEST(UATFISBHeader, HasOneOfFourTimes) {
    // The higher bit of the option announces month and day, the lower one the seconds. The fixed
    // fields take 28 bits, the date 9 and the seconds 6, so the sizes are 28, 34, 37 and 43 bits
    // rounded up to bytes.
    struct {
        unsigned option, size;
        bool hasDate, hasSeconds;
    } cases[] = {{0, 4, false, false}, {1, 5, false, true}, {2, 5, true, false}, {3, 6, true, true}};
    for (const auto& c : cases) {
        BitWriter content;
        content.add(0b101, 3).add(413, 11).add(1, 1).add(c.option, 2);
        if (c.hasDate) content.add(12, 4).add(31, 5);
        content.add(23, 5).add(59, 6);
        if (c.hasSeconds) content.add(58, 6);
        // One byte of payload behind the header. It goes past the writer's own bit count, so no
        // add may follow.
        content.bytes.push_back(0x77);
        // The content is complete each time and only the stated length varies. Anything shorter
        // than the header is refused, the exact size gives an empty payload, and one more gives
        // the single byte.
        for (unsigned length = 0; length <= c.size + 1; ++length) {
            const UATUplinkPackage uplink =
                makeUplink({BitWriter().add(length, 9).add(0, 7).add(content.bytes).bytes});
            UATFISBHeader header;
            // Values that no message holds, to tell a field that was left alone from one that was
            // set to 0.
            header.month = header.seconds = 99;
            ASSERT_EQ(readUATFISBHeader(header, 8, uplink), length >= c.size) << c.option << " " << length;
            if (length < c.size) continue;
            EXPECT_TRUE(header.a_flag && !header.g_flag && header.p_flag && header.s_flag);
            EXPECT_EQ(header.product_id, 413);
            EXPECT_EQ(header.monthday_valid, c.hasDate);
            EXPECT_EQ(header.seconds_valid, c.hasSeconds);
            EXPECT_EQ(header.month, c.hasDate ? 12 : 99) << "keeps its value";
            EXPECT_EQ(header.day, c.hasDate ? 31 : 0);
            EXPECT_EQ(header.hours * 100 + header.minutes, 2359);
            EXPECT_EQ(header.seconds, c.hasSeconds ? 58 : 99);
            EXPECT_THAT(header.payload, testing::ElementsAreArray(&content.bytes[c.size], length - c.size));
        }
    }
}

TEST(UATFISBHeader, LiesWithinItsPackage) {
    UATUplinkPackage uplink = makeUplink({makeProduct(413, {1, 2, 3})});
    UATFISBHeader header;
    ASSERT_TRUE(readUATFISBHeader(header, 8, uplink));
    EXPECT_EQ(print(header),
              "UATFISBHeader:\na_flag: 0 g_flag: 0 p_flag: 0 s_flag: 0monthday_valid: 0 seconds_valid: 0\n"
              "product_id: 413 product name: Generic Textual Data Product APDU Payload Format Type 2 "
              "format: FISB_TEXT_DLAC\n"
              "month: 0 day: 0 hours: 9 minutes: 41 seconds: 0\nlength: 3\n");

    testing::internal::CaptureStderr();
    // The frame needs 8 + 2 + 4 + 3 = 17 bytes. With 16 its content is cut off, which gives the
    // first message; with 9 or fewer not even its two leading bytes fit, which gives the other.
    for (const std::size_t size : {16, 9, 1, 0}) {
        uplink.resize(size);
        EXPECT_FALSE(readUATFISBHeader(header, 8, uplink)) << size;
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "IFrame length > remaining uat uplink package length.\n"
              "currentIFrameOffset at end of package.\n"
              "currentIFrameOffset at end of package.\n"
              "currentIFrameOffset at end of package.\n");
}

TEST(FISBProducts, AreKnownByTheirId) {
    // Ids from the gaps and the very last one have to give a printable name too, not a null
    // pointer.
    struct {
        std::uint16_t id;
        FISBFormat format;
        const char* name;
    } cases[] = {
        {0, FISB_TEXT, "METAR and SPECI"},
        {9, FISB_TEXT_GRAPHIC, "Aerodrome and Airspace – D-ATIS"},
        {14, FISB_UNKNOWN, "unknown"},
        {21, FISB_TEXT_DLAC, "TAF and Amended TAF"},
        {64, FISB_GRAPHIC, "Global Block Representation - CONUS NEXRAD, Type 4 - 8 level"},
        {412, FISB_GRAPHIC_DLAC, "Generic Symbolic Product APDU Payload Format Type 1"},
        {413, FISB_TEXT_DLAC, "Generic Textual Data Product APDU Payload Format Type 2"},
        {2004, FISB_PROPRIETARY, "WSI Products - Proprietary Encoding"},
        {2005, FISB_DEVELOPMENTAL, "WSI Developmental Products"},
        {65535, FISB_UNKNOWN, "unknown"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(getFISBProductFormat(c.id), c.format) << c.id;
        EXPECT_STREQ(getFISBProductName(c.id), c.name);
    }
}

TEST(Dlac, IsUnpackedToText) {
    // Code 28 is a tab, and the code after it is the number of spaces: 28, 5 gives five. The
    // number may itself be 28, may be 0, and may be missing at the end, where nothing is added.
    // From 32 on the codes equal ASCII.
    struct {
        std::vector<unsigned> codes;
        std::string text;
    } cases[] = {
        {{8, 28, 5, 9}, "H     I"}, {{28, 0}, ""},     {{1, 28, 28, 2}, "A" + std::string(28, ' ') + "B"},
        {{26, 0, 27, 29}, "Z   "},  {{30, 31}, "\n|"}, {{32, 33, 48, 63}, " !0?"},
        {{1, 2, 3, 28}, "ABC"},     {{}, ""},          {{5}, "E"},
    };
    for (const auto& c : cases) {
        BitWriter data;
        for (const unsigned code : c.codes) data.add(code, 6);
        EXPECT_EQ(decodeDlac(data.bytes), c.text);
    }
    // The same text as in the first case, packed by hand, so that the result doesn't hang on
    // BitWriter alone.
    EXPECT_EQ(decodeDlac(UATUplinkPackage{0x21, 0xC1, 0x49}), "H     I");
}

TEST(Nexrad, TellsTheIntensitiesOfABlock) {
    const auto decode = [](unsigned product, unsigned flags, unsigned block,
                           const UATUplinkPackage& content) {
        const UATUplinkPackage payload = BitWriter().add(flags, 4).add(block, 20).add(content).bytes;
        UATFISBHeader header;
        header.product_id = static_cast<std::uint16_t>(product);
        header.hours = 9;
        header.minutes = 41;
        header.payload = payload;
        testing::internal::CaptureStdout();
        decode_nexrad(header);
        return testing::internal::GetCapturedStdout();
    };
    constexpr unsigned runs = 8, south = 4;
    // There are 450 blocks in a row, each 4 high and 48 wide. Row 600 gives 600 * 4 + 4 = 2404 and
    // column 300 gives 14400. In a run the low three bits are the intensity and the high five the
    // length less one: 0x17 is three times 7.
    EXPECT_EQ(decode(64, runs, 450 * 600 + 300, {0x03, 0x17, 0x00}),
              "NEXRAD CONUS 09:41 0 2404 14400 4 48 37770\n");
    // South of the equator row 3 gives -12. Scale 2 multiplies the block's size by 9, to 36 and
    // 432.
    EXPECT_EQ(decode(63, runs | south | 2, 450 * 3 + 1, {}), "NEXRAD Regional 09:41 2 -12 48 36 432 \n");
    // From block 405000 on, blocks are twice as wide. Column 3 thus begins at 96 like column 2,
    // and scale 1 makes the width 96 * 5 = 480.
    EXPECT_EQ(decode(63, runs | 1, 405000 + 3, {0x0A}), "NEXRAD Regional 09:41 1 3604 96 20 480 22\n");
    EXPECT_EQ(decode(20, runs, 0, {0x03}), "") << "is text";

    const std::string regional = std::string(128, '0') + "\n", conus = std::string(128, '1') + "\n";
    // Without runs the content marks more empty blocks. The low half of 0x22 says that the map has
    // two bytes; the high half marks block 448 + 2, and 0x01 marks 448 + 5. Both lie past column
    // 449, so they wrap to columns 0 and 3 of the same row.
    EXPECT_EQ(decode(63, 0, 448, {0x22, 0x01}), "NEXRAD Regional 09:41 0 4 21504 4 48 " + regional +
                                                    "NEXRAD Regional 09:41 0 4 0 4 48 " + regional +
                                                    "NEXRAD Regional 09:41 0 4 144 4 48 " + regional);
    EXPECT_EQ(decode(64, 0, 1, {0x0F}), "NEXRAD CONUS 09:41 0 4 48 4 48 " + conus) << "the rest is missing";
    EXPECT_EQ(decode(64, 0, 1, {0xF0}), "");
    EXPECT_EQ(decode(64, 0, 1, {}), "");
}

TEST(UATUplink, SurvivesEveryDamage) {
    BitWriter text;
    for (const char c : std::string("METAR KSEA")) text.add(c == ' ' ? 32 : c - 'A' + 1, 6);
    const UATUplinkPackage good =
        makeUplink({makeProduct(413, text.bytes), makeProduct(63, {0, 0, 9, 0xF2, 3}),
                    makeProduct(64, {0x80, 0, 9, 0xFF}), makeProduct(20, {1, 2})});
    // A fixed seed makes a failing round come again.
    std::mt19937 random(3);
    int texts = 0, products = 0;
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    for (int round = 0; round < 6000; ++round) {
        // One package in ten is shorter than 32 bytes, so the first offset may lie behind its end.
        // Half of all are then replaced by damaged copies of the good one, since pure noise rarely
        // gets far into the decoders.
        UATUplinkPackage uplink(random() % 10 ? 432 : random() % 32);
        for (std::uint8_t& byte : uplink) byte = static_cast<std::uint8_t>(random());
        if (random() % 2) {
            const std::string damaged = corrupt({good.begin(), good.end()}, random);
            uplink.assign(damaged.begin(), damaged.end());
        }
        readUATUplinkHeader(uplink).print();
        std::size_t offset = firstUATIFrameOffset, frames = 0;
        do {
            UATFISBHeader header;
            if (getUATIFrameType(offset, uplink) == fisbFrameType &&
                readUATFISBHeader(header, offset, uplink)) {
                ++products;
                header.print();
                decode_nexrad(header);
                texts += decodeDlac(header.payload).starts_with("METAR KSEA");
                // Sends payloads of whatever product through the block decoder, which would
                // otherwise leave most of them alone.
                header.product_id = random() % 2 ? 63 : 64;
                decode_nexrad(header);
            }
            offset = getNextUATIFrameOffset(offset, uplink);
            // A step that isn't the last covers at least three bytes, so 432 bytes hold about 141
            // frames.
            ASSERT_LT(++frames, 250U) << "an endless chain";
        } while (offset != 0 && offset < uplink.size());
    }
    testing::internal::GetCapturedStderr();
    testing::internal::GetCapturedStdout();
    // Makes sure that the damage was mild enough for some texts to come through and that the loop
    // has reached the decoders.
    EXPECT_GT(texts, 10);
    EXPECT_GT(products, texts);
}
