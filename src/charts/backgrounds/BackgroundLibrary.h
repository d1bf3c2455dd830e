#pragma once

#include <map>
#include <string>
#include <vector>

#include "charts/backgrounds/VendorBackgrounds.h"

/// All installed sets of raster charts.
class BackgroundLibrary {
public:
    /// The sets of one vendor, in the order in which they were found. Never empty.
    using Group = std::vector<VendorBackgrounds>;

    /// Adds the sets whose index files lie in the folder, which ends with '/'.
    void load(const std::string& folder);
    void clear() { groups_.clear(); }

    /// By vendor.
    const std::map<std::string, Group>& getGroups() const { return groups_; }

    /// The picture of that vendor, else of the first other one that has it. Empty when nobody has.
    std::string getBackgroundTexturePath(const std::string& vendor, IArea::BgType type, int area) const;

private:
    std::map<std::string, Group> groups_;
};
