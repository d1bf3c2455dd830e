#pragma once

#include "graphics/fonts/FlexibleFont.h"

/// The font draws at this scale until the end of the object.
class FontScale {
public:
    FontScale(FlexibleFont& font, float scale) : font_(font), previous_(font.getDefaultScale()) {
        font.setDefaultScale({scale, scale});
    }
    ~FontScale() { font_.setDefaultScale(previous_); }
    FontScale(const FontScale&) = delete;
    FontScale& operator=(const FontScale&) = delete;

private:
    FlexibleFont& font_;
    const irr::core::vector2df previous_;
};
