#pragma once

#include <algorithm>

#include "foundation/irrlicht.h"

inline constexpr irr::u32 black = 0xff000000;
inline constexpr irr::u32 white = 0xffffffff;

enum class CanvasBox {
    Bar,      // of values, which messages leave readable
    Pointed,  // square on the right, where a pointer joins it
    Round,
    Label,
};

enum class CanvasPicture {
    RoundLine,  // its stroke is a fifth of the width
    SoftLine,
    Band,
    Pointer,  // to the right
    BankScale,
    BankPointer,
    SlipBall,
    CentreMark,
    Traffic,
    AngleOfAttackPointer,
    AngleOfAttack,  // the first of its steps
};
inline constexpr int angleOfAttackSteps = 7;

struct TextLook {
    irr::video::SColor color = white;
    float scale = 1;                         // of the font's own
    bool shadowed = false;                   // for what stands directly on sky and ground
    const irr::core::recti* clip = nullptr;  // besides the panel
};

/// What the flat parts of the view are drawn on: pixels of the panel, which cuts everything.
class ICanvas {
public:
    virtual ~ICanvas() = default;

    virtual void drawBox(CanvasBox kind, const irr::core::recti& box, irr::video::SColor color) = 0;
    /// For angle and pivot see Drawer2D::draw().
    virtual void drawPicture(CanvasPicture picture, irr::core::vector2di position,
                             irr::core::dimension2di size, irr::video::SColor color, float angle = 0,
                             irr::core::vector2df pivot = {}) = 0;
    virtual void drawLine(CanvasPicture stroke, irr::core::vector2df from, irr::core::vector2df to, int width,
                          irr::video::SColor color) = 0;
    /// In the middle of the box, which doesn't cut it.
    virtual void drawText(const wchar_t* text, const irr::core::recti& box, const TextLook& look) = 0;

    virtual irr::core::dimension2di measure(const wchar_t* text, float scale = 1) const = 0;
    /// The scale at which the text just fits.
    virtual float fit(const wchar_t* text, irr::core::dimension2di size) const = 0;
    /// Width / height.
    virtual float getRatio(CanvasPicture picture) const = 0;
};

/// The box of a text that stands centred on a point, with a margin that grows with it.
inline irr::core::recti getBoxAbove(irr::core::vector2di foot, irr::core::dimension2di text) {
    const irr::core::recti box(foot.X - text.Width / 2 - 2, foot.Y - text.Height - 2,
                               foot.X + text.Width / 2 + 2, foot.Y + 2);
    const irr::core::vector2di margin(irr::core::round32(std::min(box.getWidth(), box.getHeight()) * 0.175f));
    return {box.UpperLeftCorner - margin, box.LowerRightCorner + margin};
}
