#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// A tile file is a buffer file of the little-endian heights, named after its node: "27860.terr". The highest
// points of an inner node lie beside it, in "27859.summits".

std::string getTilePath(const std::string& folder, int id);
std::string getSummitsPath(const std::string& folder, int id);

/// The ids of all tiles in the folder, ascending.
std::vector<int> listTiles(const std::string& folder);

enum class TileState { Loaded, Missing, Corrupted };
/// Logs a corrupted file. Unless the tile is loaded, `heights` may hold anything.
[[nodiscard]] TileState readTile(const std::string& path, std::span<std::int16_t> heights);

/// Logs a failure. Whoever reads the file meanwhile gets the old tile or the new one, whole.
[[nodiscard]] bool writeTile(const std::string& path, std::span<const std::int16_t> heights);

/// The index file, which lists the tiles that were computed from others.
[[nodiscard]] bool writeTIFile(const std::string& path, const std::vector<int>& ids);
/// Empty when the file is missing or of another format. A last line without its end is no id.
std::vector<int> parseTIFile(const std::string& path);
