#pragma once

#include "graphics/fonts/FlexibleFont.h"

/// Restores a font's scale, fatness and border when it goes out of scope.
class FontScope {
public:
    explicit FontScope(FlexibleFont& font) : font_(font) {}
    /// The font draws at this scale meanwhile.
    FontScope(FlexibleFont& font, float scale) : font_(font) { font.setDefaultScale({scale, scale}); }
    ~FontScope() {
        font_.setDefaultScale(scale_);
        font_.setDefaultFatness(fatness_);
        font_.setDefaultBorderSize(borderSize_);
        font_.setDefaultBorderColor(borderColor_);
    }
    FontScope(const FontScope&) = delete;
    FontScope& operator=(const FontScope&) = delete;

    /// In multiples of the scale at the beginning.
    void setScale(float factor) { font_.setDefaultScale(scale_ * factor); }

private:
    FlexibleFont& font_;
    const irr::core::vector2df scale_ = font_.getDefaultScale();
    const float fatness_ = font_.getDefaultFatness();
    const float borderSize_ = font_.getDefaultBorderSize();
    const irr::video::SColor borderColor_ = font_.getDefaultBorderColor();
};
