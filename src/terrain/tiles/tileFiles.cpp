/*
 * Reads and writes the files of a terrain folder: compressed height grids, and a text index of
 * node ids. Both writers build the full content in memory before writeFile gets it, so a failed
 * compression touches no file. A tile counts as loaded only when its stream fills the whole grid
 * and the checksum at the end of the file fits.
 */
#include "terrain/tiles/tileFiles.h"

#include <zlib.h>

#include <algorithm>
#include <bit>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <span>
#include <sstream>

#include "foundation/files/BufferFile.h"
#include "foundation/files/ByteReader.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"

namespace fs = std::filesystem;

static_assert(std::endian::native == std::endian::little, "tiles are inflated straight into their grids");

static std::string getTileName(int id) { return std::to_string(id) + ".terr"; }

std::string getTilePath(const std::string& folder, int id) { return fs::path(folder) / getTileName(id); }

std::string getSummitsPath(const std::string& folder, int id) {
    return fs::path(folder) / (std::to_string(id) + ".summits");
}

std::vector<int> listTiles(const std::string& folder) {
    std::vector<int> ids;
    const auto addTile = [&ids](const std::string& path) {
        const std::string name = fs::path(path).filename();
        // The name is built again from the number and compared, so only exact tile names count:
        // "27859.summits" is left out, and so is "007.terr", since 7 would give "7.terr".
        if (const int id = convertStringTo<int>(name); name == getTileName(id)) ids.push_back(id);
    };
    runForAllFiles(folder, addTile, false);
    // TileStore::hasTilesBelow does a binary search in this list, so it must be ascending.
    std::ranges::sort(ids);
    return ids;
}

/// Inflating stops at a full buffer, so a damaged stream that runs on never gets to its own check.
static bool endsWithChecksum(std::istream& file, std::span<const std::uint8_t> inflated) {
    char checksum[4];
    // Inflating may have run into the end of the file, and seekg does nothing on a stream that has
    // failed.
    file.clear();
    if (!file.seekg(-std::ssize(checksum), std::ios::end).read(checksum, sizeof checksum)) return false;
    // A zlib stream closes with the Adler-32 of its uncompressed bytes, highest byte first. That
    // sum starts from 1.
    return ByteReader(std::string_view(checksum, sizeof checksum)).big<std::uint32_t>() ==
           adler32_z(1, inflated.data(), inflated.size());
}

TileState readTile(const std::string& path, std::span<std::int16_t> heights) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return TileState::Missing;
    const std::span bytes(reinterpret_cast<std::uint8_t*>(heights.data()), heights.size_bytes());
    int announced = 0;
    if (compressedFileToBuffer(file, announced, bytes) == bytes.size() && endsWithChecksum(file, bytes))
        return TileState::Loaded;
    writeLog("Corrupted file: " + path + '\n');
    return TileState::Corrupted;
}

static bool writeFile(const std::string& path, std::string_view bytes) {
    if (replaceFile(path, bytes)) return true;
    writeLog("Error writing file: " + path + '\n');
    return false;
}

bool writeTile(const std::string& path, std::span<const std::int16_t> heights) {
    std::ostringstream file;
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(heights.data()), heights.size_bytes());
    if (compressBufferToFile(file, bytes) == 0 && file) return writeFile(path, file.view());
    writeLog("Error compressing: " + path + '\n');
    return false;
}

constexpr char indexFormat[] = "0";  // the first line

bool writeTIFile(const std::string& path, const std::vector<int>& ids) {
    std::string text = std::string(indexFormat) + '\n';
    for (const int id : ids) text += std::to_string(id) + '\n';
    return writeFile(path, text);
}

std::vector<int> parseTIFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string line;
    // getline sets the end-of-file bit when no line break follows, so good() refuses a last line
    // that was cut off, although its text was read.
    const auto readWholeLine = [&] { return std::getline(file, line).good(); };
    if (!readWholeLine()) return {};
    if (line != indexFormat) {
        std::cout << "Error: Wrong format." << std::endl;
        return {};
    }
    std::vector<int> ids;
    while (readWholeLine()) ids.push_back(convertStringTo<int>(line));
    return ids;
}
