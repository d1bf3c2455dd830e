#pragma once

#include <string>
#include <string_view>

#include "foundation/irrlicht.h"

class FlexibleFont;

/// A text on an instrument. It is laid out when it changes, not each time it is drawn.
class DialText {
public:
    void set(std::wstring_view text);
    /// A number, see appendNumber(), and what follows it. May be set in every frame.
    void set(double value, int digits, std::wstring_view unit = {});

    const std::wstring& getText() const { return text_; }

    /// In the middle of the box, as large as fits.
    void draw(FlexibleFont& font, const irr::core::recti& box, irr::video::SColor color);

private:
    std::wstring text_;
    std::wstring number_;                 // kept for its storage
    const FlexibleFont* font_ = nullptr;  // that the text is laid out in; null when it isn't yet
    irr::video::SColor color_;
    irr::scene::SMeshBuffer letters_;
    irr::core::dimension2du size_;  // at scale 1
};
