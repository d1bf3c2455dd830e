#pragma once

#include "graphics/fonts/IFontLoader.h"

class FlexibleFontManager;

/// Reads fonts described by a BMFont text (.fnt), with one page beside it that holds distances in its alpha.
class BMFontLoader : public IFontLoader {
public:
    explicit BMFontLoader(FlexibleFontManager& manager) : manager_(manager) {}

    bool isALoadableFileExtension(const irr::io::path& fileName) const override;
    Counted<FlexibleFont> loadFont(irr::io::IReadFile& file) const override;

private:
    FlexibleFontManager& manager_;
};
