#include "panels/instruments/DialText.h"

#include <algorithm>

#include "graphics/fonts/FlexibleFont.h"
#include "graphics/fonts/FontScope.h"
#include "panels/numberText.h"

using namespace irr;

void DialText::set(std::wstring_view text) {
    if (text == text_) return;
    text_ = text;
    font_ = nullptr;
}

void DialText::set(double value, int digits, std::wstring_view unit) {
    number_.clear();
    appendNumber(number_, value, digits);
    number_ += unit;
    set(number_);
}

void DialText::draw(FlexibleFont& font, const core::recti& box, video::SColor color) {
    if (font_ != &font || color_ != color) {
        font_ = &font;
        color_ = color;
        letters_.Vertices.set_used(0);
        letters_.Indices.set_used(0);
        font.fillMeshBuffer(letters_, text_.c_str(), font.getDefaultTabSize(), true, color);
        size_ = font.getDimensionWithTabs(text_.c_str(), font.getDefaultTabSize(), {1, 1});
    }
    const f32 scale =
        std::min(f32(box.getWidth()) / f32(size_.Width + 1), f32(box.getHeight()) / f32(size_.Height + 1));
    const FontScope scope(font, scale);
    font.drawFontMeshBuffer(letters_, size_, box, true, true, nullptr);
}
