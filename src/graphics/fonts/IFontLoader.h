#pragma once

#include <map>
#include <unordered_map>
#include <utility>

#include "foundation/Counted.h"

class FlexibleFont;

/// Reads one kind of font files. All numbers are pixels of the font's page, which are those of the screen at
/// scale 1.
class IFontLoader {
public:
    struct FontCharacter {
        irr::u32 x = 0, y = 0, width = 0, height = 0;  // on the page
        irr::core::rectf texCoords;                    // the same in texture coordinates
        irr::s32 xOffset = 0, yOffset = 0;             // from the pen and the top of the line
        irr::u32 xAdvance = 0;                         // of the pen
    };

    struct Font {
        irr::u32 lineHeight = 0;  // of the last line
        irr::u32 base = 0;        // from the top of a line to that of the next one
        irr::u32 size = 0;
        std::unordered_map<wchar_t, FontCharacter> characters;
        std::map<std::pair<wchar_t, wchar_t>, irr::s32>
            kernings;                             // moves the pen before the second character
        irr::video::ITexture* texture = nullptr;  // the page; belongs to the driver
    };

    virtual ~IFontLoader() = default;

    virtual bool isALoadableFileExtension(const irr::io::path& fileName) const = 0;

    /// Null when there is nothing to draw texts with.
    virtual Counted<FlexibleFont> loadFont(irr::io::IReadFile& file) const = 0;
};
