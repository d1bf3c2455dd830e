#include "charts/backgrounds/VendorBackgrounds.h"

#include <cstdio>

#include "charts/backgrounds/bgFile.h"
#include "foundation/text/strings.h"

VendorBackgrounds::VendorBackgrounds(std::string indexFile, const std::string& baseFolder)
    : indexPath_(std::move(indexFile)) {
    std::printf("Load VendorBackgrounds: %s\n", indexPath_.c_str());
    const BgFile file = parseBgFile(indexPath_);
    vendor_ = file.name;
    folderPath_ = baseFolder + vendor_ + "_Backgrounds/";
    type_ = file.type;
    isCommon_ = file.isCommon;
    for (const int area : file.areas) areas_.insert(std::to_string(area), 1);
}

bool VendorBackgrounds::isBackgroundTextureLoadable(IArea::BgType type, int area) const {
    return type == type_ && areas_.isElement(std::to_string(area));
}

std::string VendorBackgrounds::getBackgroundTexturePath(IArea::BgType type, int area) const {
    const bool hasPrefix = type >= IArea::VFR && type <= IArea::IFR_HIGH;
    return folderPath_ + (hasPrefix ? getBgTypeWord(type) + "_" : "") + std::to_string(area) + ".png";
}

std::string VendorBackgrounds::getTexturePrefix() const { return folderPath_ + getBgTypeWord(type_) + "_"; }

std::vector<int> VendorBackgrounds::calculateLeafList() const {
    std::vector<int> areas;
    for (const std::string& number : areas_.createIdentifierList(""))
        areas.push_back(convertStringTo<int>(number));
    return areas;
}

void VendorBackgrounds::deleteFromStorage() const {
    std::remove(indexPath_.c_str());
    for (const std::string& name : areas_.createIdentifierList(getTexturePrefix()))
        std::remove((name + ".png").c_str());
}
