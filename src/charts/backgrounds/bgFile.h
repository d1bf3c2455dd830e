#pragma once

#include <string>
#include <vector>

#include "charts/areas/IArea.h"

/// The index of a set of raster charts, a text file that ends with ".bg". Its lines are the members in their
/// order, with one line for each area.
struct BgFile {
    std::string name;  // of the vendor
    std::string secondLine;
    IArea::BgType type = IArea::NO_BACKGROUND;
    bool isCommon = true;  // the coarser levels, computed on the device
    std::vector<int> areas;
    std::string last;  // what follows the last line feed
};

/// What the file lacks keeps its default. Lines that are no plain numbers name no areas.
BgFile parseBgFile(const std::string& path);

[[nodiscard]] bool writeBgFile(const std::string& path, const std::string& name, IArea::BgType type,
                               bool isCommon, const std::vector<int>& areas);

/// The same, with the areas that the file has already.
[[nodiscard]] bool mergeBgFile(const std::string& path, const std::string& name, IArea::BgType type,
                               bool isCommon, std::vector<int> areas);

/// "vfr", "ifr", or "ifrh" for all else.
std::string getBgTypeWord(IArea::BgType type);
