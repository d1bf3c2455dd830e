#pragma once

#include <cstdint>
#include <string>

#include "terrain/tiles/MMData.h"

// What installers and tools do to a folder of terrain, without a window. The folder must exist.

/// The number of the tile of one degree with that south-west corner: longitude -180 to 359, latitude -90
/// to 89. Throws std::out_of_range for other latitudes.
int getLeafId(int westDeg, int southDeg);

/// Writes that tile. The folder then needs finishTerrainFolder(), or the dirty marker.
[[nodiscard]] bool writeLeafTile(const std::string& folder, int westDeg, int southDeg,
                                 const HeightGrid& heights);

/// Computes all coarser levels from the leaves and clears the dirty marker. False when a file couldn't be
/// written; the marker is then set.
[[nodiscard]] bool finishTerrainFolder(const std::string& folder);

/// The marker says that the coarser levels don't match the leaves. TerrainManager::dirtyCheck() mends that.
bool isTerrainDirty(const std::string& folder);
[[nodiscard]] bool setTerrainDirty(const std::string& folder, bool dirty);
/// Versions of the program that computed no highest points have finished the folder, and it can be written.
bool lacksSummits(const std::string& folder);

/// About what is computed of leaves takes on the disk, in multiples of their own bytes.
inline constexpr double levelShare = 0.8, summitShare = 0.05;
/// About how many bytes finishing a folder that is dirty, or only lacks highest points, adds to it.
std::uint64_t countMissingBytes(const std::string& folder, bool isDirty);
