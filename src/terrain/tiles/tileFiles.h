#pragma once

#include <string>
#include <vector>

#include "terrain/tiles/MMData.h"

// A tile file is a buffer file of the little-endian heights, named after its node: "27860.terr".

std::string getTilePath(const std::string& folder, int id);

/// The ids of all tiles in the folder, ascending.
std::vector<int> listTiles(const std::string& folder);

enum class TileState { Loaded, Missing, Corrupted };
/// Logs a corrupted file. Unless the tile is loaded, `heights` may hold anything.
[[nodiscard]] TileState readTile(const std::string& path, HeightGrid& heights);

/// Logs a failure. Whoever reads the file meanwhile gets the old tile or the new one, whole.
[[nodiscard]] bool writeTile(const std::string& path, const HeightGrid& heights);

/// The index file, which lists the tiles that were computed from others.
[[nodiscard]] bool writeTIFile(const std::string& path, const std::vector<int>& ids);
/// Empty when the file is missing or of another format. A last line without its end is no id.
std::vector<int> parseTIFile(const std::string& path);
