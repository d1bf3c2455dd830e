#pragma once

#include <string>

class Context;
class DataLocations;
namespace irr {
class IrrlichtDevice;
}

struct FolderMoveResult {
    explicit operator bool() const { return failure.empty(); }

    std::string failure{};  // for the user; all is as it was then
};

struct FolderMoveOptions {
    bool usesWhatIsThere = false;  // copies nothing and deletes nothing
    bool removesOriginals = true;  // at the next start
};

/// Has one kind of data, such as "Terrain/", lie in another place, and copies them there. They replace what
/// is there; only recorded flights join those that are. Data whose disk is missing begin anew, with what the
/// place has.
[[nodiscard]] FolderMoveResult moveDataFolder(irr::IrrlichtDevice& device, DataLocations& locations,
                                              const std::string& kind, const std::string& place,
                                              FolderMoveOptions options = {});

/// Lets the user choose all that. False when nothing has moved; of a failure he has been told.
bool runDataFolderMove(Context& context);
