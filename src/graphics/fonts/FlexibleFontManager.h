#pragma once

#include <map>
#include <vector>

#include "graphics/fonts/FlexibleFont.h"
#include "graphics/fonts/SDFFCallback.h"

/// Owns all fonts and the shader that draws them.
class FlexibleFontManager {
public:
    explicit FlexibleFontManager(irr::IrrlichtDevice& device);

    /// Each file goes to the first loader that takes its extension.
    void addFontLoader(std::unique_ptr<IFontLoader> loader);

    /// The font of a file, which is read when first asked for; null when that fails.
    /// It lives as long as the manager, and must not be drawn with after it.
    FlexibleFont* getFont(const irr::io::path& fileName);

    /// Has the font's file read anew when asked for again. The font stays usable for those who still have it.
    void removeFont(const FlexibleFont* font);

    irr::IrrlichtDevice& getDevice() const { return device_; }

    /// For texts whose page holds distances.
    irr::video::E_MATERIAL_TYPE getSDFFMaterialType() const { return sdffMaterialType_; }

    /// How the next text is drawn. Fonts set it for each of theirs.
    void setParameters(const SDFFCallback::Parameters& parameters) { callback_->parameters = parameters; }

private:
    irr::IrrlichtDevice& device_;
    const Counted<SDFFCallback> callback_;  // shared with the driver
    const irr::video::E_MATERIAL_TYPE sdffMaterialType_;
    std::vector<std::unique_ptr<IFontLoader>> loaders_;
    std::map<irr::io::path, Counted<FlexibleFont>> fonts_;
    std::vector<Counted<FlexibleFont>> removedFonts_;
};
