#include "sensors/uat/nexrad.h"

#include <algorithm>
#include <cstdio>
#include <string>

#include "sensors/uat/BitReader.h"

namespace {

constexpr std::uint16_t regionalPicture = 63, conusPicture = 64;
constexpr std::size_t blockHeaderSize = 3;

// Blocks lie in rows around the earth, counted from the equator and eastwards from the meridian of Greenwich.
// From 60 degrees on they are twice as wide, and have even numbers only.
constexpr unsigned blocksPerRow = 450;
constexpr unsigned firstWideBlock = 405000;

/// What all blocks of a product have in common.
struct Picture {
    const UATFISBHeader& header;
    bool isSouth;
    unsigned scale;

    /// With the place and the size of the block in minutes of arc.
    void printBlock(unsigned block, const std::string& intensities) const {
        constexpr int heights[] = {4, 20, 36, 4};
        constexpr int widths[] = {48, 240, 432, 48};
        const bool isWide = block >= firstWideBlock;
        if (isWide) block &= ~1U;
        const int row = static_cast<int>(block / blocksPerRow),
                  column = static_cast<int>(block % blocksPerRow);
        const int north = isSouth ? -row * heights[0] : (row + 1) * heights[0];
        std::printf("NEXRAD %s %02d:%02d %u %d %d %d %d %s\n",
                    header.product_id == regionalPicture ? "Regional" : "CONUS", header.hours, header.minutes,
                    scale, north, column * widths[0], heights[scale], widths[scale] * (isWide ? 2 : 1),
                    intensities.c_str());
    }
};

/// Runs of equal intensities.
std::string unpackRuns(std::span<const std::uint8_t> runs) {
    std::string intensities;
    for (const std::uint8_t run : runs)
        intensities.append((run >> 3) + 1, static_cast<char>('0' + (run & 7)));
    return intensities;
}

/// One empty block, and a bit for each block behind it in the row that tells whether it is empty too.
void printEmptyBlocks(const Picture& picture, unsigned block, std::span<const std::uint8_t> bitMap) {
    if (bitMap.empty()) return;
    const std::size_t size = std::min<std::size_t>(bitMap[0] & 15, bitMap.size());
    constexpr std::size_t firstBit = 3;  // under it lie bits of the size

    const std::string intensities(128, picture.header.product_id == regionalPicture ? '0' : '1');
    const bool isWide = block >= firstWideBlock;
    const unsigned rowLength = isWide ? blocksPerRow / 2 : blocksPerRow;
    const unsigned column = (isWide ? block - firstWideBlock : block) % rowLength;
    for (std::size_t bit = firstBit; bit < 8 * size; ++bit) {
        const bool isEmpty = bit == firstBit || (bitMap[bit / 8] >> bit % 8 & 1);
        const auto ahead = static_cast<unsigned>(bit - firstBit);
        if (isEmpty) picture.printBlock(block - column + (column + ahead) % rowLength, intensities);
    }
}

}  // namespace

void decode_nexrad(const UATFISBHeader& header) {
    const bool isPicture = header.product_id == regionalPicture || header.product_id == conusPicture;
    if (!isPicture || header.payload.size() < blockHeaderSize) return;
    BitReader bits(header.payload);
    const bool hasIntensities = bits.take(1);
    const bool isSouth = bits.take(1);
    const Picture picture{header, isSouth, bits.take(2)};
    const unsigned block = bits.take(20);
    const auto content = header.payload.subspan(blockHeaderSize);
    if (hasIntensities)
        picture.printBlock(block, unpackRuns(content));
    else
        printEmptyBlocks(picture, block, content);
}
