#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "charts/backgrounds/BackgroundLibrary.h"

class AreaTree;
namespace irr::video {
class IVideoDriver;
}

// Raster charts come with pictures for leaves only. Those of the areas above are computed here. The picture
// of an area is the file prefix + index + ".png".

/// Shows how far it has come, from 0 to 1. True cancels.
using MipMapProgress = std::function<bool(const std::wstring& text, double progress)>;

/// Makes the picture of an inner area, `size` pixels each way, from those of its children. It is transparent
/// where they are, or are missing. False, and there is none, when the disk has no room for it.
[[nodiscard]] bool calculateMipMapLevel(AreaTree& tree, int area, int size, const std::string& prefix,
                                        irr::video::IVideoDriver& driver);

/// Makes the pictures of all areas above the leaves, and returns these areas. Nothing when it was cancelled,
/// or when the disk has no room for all: then it has none of them.
std::optional<std::vector<int>> calculateMipMaps(const std::vector<int>& leaves, int size,
                                                 const std::string& prefix, irr::video::IVideoDriver& driver,
                                                 const MipMapProgress& progress);

/// Replaces a vendor's common set by one for the sets that are installed now. All are taken to be of the
/// first one's type. False when it was cancelled or the disk doesn't take the new one.
[[nodiscard]] bool bgSync(const BackgroundLibrary::Group& group, irr::video::IVideoDriver& driver,
                          const MipMapProgress& progress);
