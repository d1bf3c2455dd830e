#include "app/system/loadFont.h"

#include "app/system/DataLocations.h"
#include "foundation/IniFile.h"
#include "foundation/assets.h"
#include "foundation/strings.h"
#include "graphics/FlexibleFontManager.h"

FlexibleFont* LoadFFont(const DataLocations& locations, FlexibleFontManager& fonts, const std::string& name) {
    IniFile table;
    readIniWithAssetSupport(*fonts.getDevice().getFileSystem(),
                            locations.getAbsolutePath("media/sdff/fonts.ini"), table);
    const std::string file = locations.getAbsolutePath("media/sdff/" + table.get(name, "File"));
    FlexibleFont* font = fonts.getFont(file.c_str());
    if (!font) return nullptr;
    font->setDefaultMaterialType(fonts.getSDFFMaterialType());
    font->setDefaultFatness(convertStringTo<float>(table.get(name, "Regular")));
    return font;
}
