#include "shell/system/loadFont.h"

#include "foundation/files/assets.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "shell/damagedFile.h"
#include "shell/system/DataLocations.h"

FlexibleFont* LoadFFont(const DataLocations& locations, FlexibleFontManager& fonts, const std::string& name) {
    IniFile table;
    readIniWithAssetSupport(*fonts.getDevice().getFileSystem(),
                            locations.getAbsolutePath("media/sdff/fonts.ini"), table);
    const std::string file = locations.getAbsolutePath("media/sdff/" + table.get(name, "File"));
    FlexibleFont* font = fonts.getFont(file.c_str());
    if (!font) {
        const std::string& named = table.isAvailable(name, "File") ? table.get(name, "File") : "fonts.ini";
        tellOfDamagedFile(fonts.getDevice(), "media/sdff/" + named);
        return nullptr;
    }
    font->setDefaultMaterialType(fonts.getSDFFMaterialType());
    font->setDefaultFatness(convertStringTo<float>(table.get(name, "Regular")));
    return font;
}
