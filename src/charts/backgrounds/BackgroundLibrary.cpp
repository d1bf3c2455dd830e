/*
 * Groups the background sets of a folder by vendor and finds the picture for an area, first from
 * the wanted vendor, then from the others.
 */
#include "charts/backgrounds/BackgroundLibrary.h"

#include "charts/listFolder.h"
#include "charts/packages/packageFiles.h"

void BackgroundLibrary::load(const std::string& folder) {
    for (const std::string& path : listFolder(folder)) {
        if (!path.ends_with(".bg")) continue;
        VendorBackgrounds set(path, folder);
        // A copy, because set is moved into its group below.
        const std::string vendor = set.getVendor();
        // The name becomes part of paths at which files are written and removed.
        if (vendor.find_first_of(std::string_view("/\0", 2)) != vendor.npos)
            packageFiles::logDamage(path);
        else
            groups_[vendor].push_back(std::move(set));
    }
}

// The first set that can supply the picture wins, so the loading order matters. An empty path
// means none was found.
static std::string findPicture(const BackgroundLibrary::Group& group, IArea::BgType type, int area) {
    for (const VendorBackgrounds& set : group)
        if (set.isBackgroundTextureLoadable(type, area)) return set.getBackgroundTexturePath(type, area);
    return {};
}

std::string BackgroundLibrary::getBackgroundTexturePath(const std::string& vendor, IArea::BgType type,
                                                        int area) const {
    const auto preferred = groups_.find(vendor);
    // An unknown vendor starts with an empty path, which sends the search through all groups.
    std::string path = preferred == groups_.end() ? "" : findPicture(preferred->second, type, area);
    for (auto other = groups_.begin(); path.empty() && other != groups_.end(); ++other)
        if (other != preferred) path = findPicture(other->second, type, area);
    return path;
}
