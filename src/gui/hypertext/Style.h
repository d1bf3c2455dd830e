#pragma once

#include "graphics/fonts/FlexibleFont.h"

/// How texts and pictures of a page look. It is handed down the page, and elements change it for what they
/// hold.
struct Style {
    explicit Style(FlexibleFont* font = nullptr) : font(font) {}

    /// Whether a page would look the same in both.
    bool operator==(const Style& other) const;

    /// Makes texts larger, or smaller with a factor below 1, as far as that makes sense.
    void enlarge(double factor);

    /// Takes a colour that a page asks for. Pages don't know the skin, so it is made as much lighter or
    /// darker as the ground needs.
    void setTextColor(irr::video::SColor color);

    FlexibleFont* font;  // not owned; without one no text is shown
    irr::f32 size = 1;   // scale of the font
    irr::video::SColor textColor{255, 0, 0, 0};
    enum class Ground { Unknown, Dark, Light };
    Ground ground = Ground::Unknown;

    // Pages can't ask for boxes, only whoever shows them. A box lies behind each text and tints each picture.
    bool boxed = false;
    bool framed = false;
    irr::video::SColor boxColor{255, 0, 0, 0};
    irr::video::SColor hoverColor{255, 0, 0, 0};
    irr::video::SColor pressedColor{255, 0, 0, 0};

    bool centered = false;
};
