/*
 * Finds the number of a leaf, writes leaves, has the coarser levels computed from them, and keeps
 * the marker in dirty.ini that tells whether the two match. Leaves are written first, then
 * finishTerrainFolder() holds the marker at dirty while the update runs. The tree and its cache
 * are built anew in each function that needs them, so nothing is shared between calls but the
 * files.
 */
#include "terrain/terrainFolder.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "foundation/math/angles.h"
#include "foundation/text/IniFile.h"
#include "shell/system/SystemManager.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/TileCache.h"
#include "terrain/tiles/tileFiles.h"
#include "terrain/update/TerrainUpdate.h"

int getLeafId(int westDeg, int southDeg) {
    if (southDeg < -90 || southDeg >= 90) throw std::out_of_range("No terrain tile at that latitude");
    // The shape of the tree alone gives the number and no tile is read, so the cache needs no
    // folder. A west of -1 becomes 359, and the box from 359 to 360 is looked up.
    TileCache unused("", 1);
    MMTerrainNode root(unused);
    const double west = Angle0to360(westDeg), south = southDeg;
    return root.findFittingNode({west, south + 1}, {west + 1, south})->getId();
}

bool writeLeafTile(const std::string& folder, int westDeg, int southDeg, const HeightGrid& heights) {
    return writeTile(getTilePath(folder, getLeafId(westDeg, southDeg)), heights);
}

bool finishTerrainFolder(const std::string& folder) {
    TileCache unused(folder, 1);
    MMTerrainNode root(unused);
    // Each step runs only if the one before succeeded, so a failed or interrupted update leaves
    // the folder marked dirty.
    return setTerrainDirty(folder, true) &&
           TerrainUpdate(root, folder)
               .OnUpdate(SystemManager::getSystemMemory(), SystemManager::getCPUCoreCount()) &&
           setTerrainDirty(folder, false);
}

static std::string getMarkerPath(const std::string& folder) {
    return std::filesystem::path(folder) / "dirty.ini";
}

bool isTerrainDirty(const std::string& folder) { return IniFile(getMarkerPath(folder)).getFlag("", "dirty"); }

/// Follows the number in the marker. Earlier versions write it without, and so undo it with each change.
constexpr char withSummits[] = " with summits";

bool setTerrainDirty(const std::string& folder, bool dirty) {
    IniFile marker(getMarkerPath(folder));
    marker.set("", "dirty", dirty ? "1" : std::string("0") + withSummits);
    return marker.save(getMarkerPath(folder));
}

bool lacksSummits(const std::string& folder) {
    return !IniFile(getMarkerPath(folder)).get("", "dirty").ends_with(withSummits) &&
           access(folder.c_str(), W_OK) == 0 && !listTiles(folder).empty();
}

std::uint64_t countMissingBytes(const std::string& folder, bool isDirty) {
    const std::vector<int> levels = parseTIFile(std::filesystem::path(folder) / "common.ti");
    double leafBytes = 0, levelBytes = 0;
    for (const int id : listTiles(folder)) {
        std::error_code error;
        // On an error file_size() returns the largest number there is, which must not enter the
        // sum.
        const std::uint64_t bytes = std::filesystem::file_size(getTilePath(folder, id), error);
        (std::ranges::count(levels, id) > 0 ? levelBytes : leafBytes) +=
            error ? 0 : static_cast<double>(bytes);
    }
    // Levels already on the disk are taken off. With 1000 MB of leaves and 300 MB of levels, a
    // dirty folder needs 800 - 300 + 50 = 550 MB, a clean one 50 MB.
    const double newLevels = isDirty ? std::max(levelShare * leafBytes - levelBytes, 0.) : 0;
    return static_cast<std::uint64_t>(newLevels + summitShare * leafBytes);
}
