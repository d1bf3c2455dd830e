#pragma once

#include <string>
#include <vector>

#include "charts/Trie.h"
#include "charts/areas/IArea.h"

/// A set of raster charts: an index file, and in the vendor's folder a picture for each area that it lists.
class VendorBackgrounds {
public:
    /// The vendor's folder lies in `baseFolder`, which ends with '/'.
    VendorBackgrounds(std::string indexFile, const std::string& baseFolder);

    const std::string& getVendor() const { return vendor_; }
    const std::string& getBgFilePath() const { return indexPath_; }
    /// Ends with '/'.
    const std::string& getFolderPath() const { return folderPath_; }
    IArea::BgType getBgType() const { return type_; }
    /// Whether these are the coarser levels, computed from the vendor's other sets.
    bool isCommon() const { return isCommon_; }

    bool isBackgroundTextureLoadable(IArea::BgType type, int area) const;
    /// Whether the set has that area or not.
    std::string getBackgroundTexturePath(IArea::BgType type, int area) const;
    /// What the paths of the set's pictures have before the area's number.
    std::string getTexturePrefix() const;

    /// Each area once, ordered as texts: 10 comes before 9.
    std::vector<int> calculateLeafList() const;

    /// Removes the index and the pictures.
    void deleteFromStorage() const;

private:
    std::string indexPath_;
    std::string vendor_;
    std::string folderPath_;
    IArea::BgType type_;
    bool isCommon_;
    Trie areas_;  // as decimal numbers
};
