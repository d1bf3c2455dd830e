#pragma once

#include <string>

class Context;
class DataLocations;
namespace irr {
class IrrlichtDevice;
}

struct FolderMoveResult {
    explicit operator bool() const { return isDone; }

    bool isDone = false;
    std::string fileInTheWay{};  // its path, when that is why nothing was copied
    std::string failure{};       // any other reason, for the user
};

/// Copies one of the data folders, such as "Terrain/", to another place, which counts from the next start;
/// then the old files go. False, with all as it was, when that fails, or when a different file at that place
/// would be overwritten. After a move that was cut off, the next start leaves one whole set of the files. A
/// folder whose disk is missing begins anew, with what the place has.
[[nodiscard]] FolderMoveResult moveDataFolder(irr::IrrlichtDevice& device, DataLocations& locations,
                                              const std::string& folder, const std::string& place);

/// Lets the user choose a folder and a place with room for it, and moves it. False when nothing has moved; of
/// a failure he has been told.
bool runDataFolderMove(Context& context);
