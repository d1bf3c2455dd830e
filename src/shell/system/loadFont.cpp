#include "shell/system/loadFont.h"

#include <algorithm>

#include "foundation/files/assets.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "shell/damagedFile.h"
#include "shell/system/DataLocations.h"

FlexibleFont* LoadFFont(const DataLocations& locations, FlexibleFontManager& fonts, const std::string& name) {
    const std::string tablePath = "media/sdff/fonts.ini";
    IniFile table;
    readIniWithAssetSupport(*fonts.getDevice().getFileSystem(), locations.getAbsolutePath(tablePath), table);
    if (!table.isAvailable(name, "File")) {
        if (!name.empty()) tellOfDamagedFile(fonts.getDevice(), tablePath);
        return nullptr;
    }
    const std::string file = "media/sdff/" + table.get(name, "File");
    FlexibleFont* font = fonts.getFont(locations.getAbsolutePath(file).c_str());
    if (!font) {
        tellOfDamagedFile(fonts.getDevice(), file);
        return nullptr;
    }
    font->setDefaultMaterialType(fonts.getSDFFMaterialType());
    font->setDefaultFatness(convertStringTo<float>(table.get(name, "Regular")));
    return font;
}

int readFontOffset(const IniFile& settings) {
    return std::clamp(settings.getInt("", "fontOffset"), smallestFontOffset, largestFontOffset);
}

void setFontFor(const std::wstring& message, const DataLocations& locations, FlexibleFontManager& fonts) {
    FlexibleFont* const font = LoadFFont(locations, fonts, "Roboto");
    if (!font) return;
    irr::IrrlichtDevice& device = fonts.getDevice();
    const float widest =
        font->calculateOptimalScale(message.c_str(), device.getVideoDriver()->getScreenSize());
    const float scale = std::min(1.f, 0.9f * widest);
    font->setDefaultScale({scale, scale});
    device.getGUIEnvironment()->getSkin()->setFont(font);
}
