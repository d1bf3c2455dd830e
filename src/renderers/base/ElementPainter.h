#pragma once

#include <string>

#include "foundation/irrlicht.h"

class Context;
class Drawer2D;

/// The drawing that all renderers share, in pixels of the current viewport. It leaves the drawer as it found
/// it, and draws nothing where a picture is missing.
class ElementPainter {
public:
    using Picture = irr::video::ITexture*;
    static constexpr irr::u32 white = 0xffffffff, black = 0xff000000;

    explicit ElementPainter(Context& context);

    /// "flag" is media/flag.png. Null when it can't be read.
    Picture load(const std::string& name) const;
    /// Always an IChartElementRenderer::Style2D.
    int getStyle2D() const;

    /// `anchor` is the place of the picture that lies on the point. The angle runs counter-clockwise.
    void draw(Picture picture, irr::core::vector2di point, irr::core::dimension2di size,
              irr::core::vector2df anchor, irr::video::SColor tint = white, float angleDeg = 0) const;
    void drawCentred(Picture picture, irr::core::vector2di centre, int side, float angleDeg = 0) const;
    /// What lies behind a selected symbol.
    void drawHighlight(irr::core::vector2di point, double side,
                       irr::core::vector2df anchor = {0.5f, 0.5f}) const;
    void drawLine(Picture picture, irr::core::vector2di from, irr::core::vector2di to, int width,
                  irr::video::SColor colour) const;

    /// Of a symbol in a list: it fits the area, and a tenth of the screen.
    int getSketchSide(irr::core::dimension2di area) const;
    /// In the middle of the area, that wide and `heightShare` of it high.
    void drawSketchSymbol(Picture picture, const irr::core::recti& area, irr::video::SColor tint = white,
                          double heightShare = 1) const;

    Context& context;
    irr::video::IVideoDriver& driver;
    Drawer2D& drawer;
    // As it was at the start of the program
    const irr::core::dimension2di screen;
    const double screenMeasure;  // √(width × height)

private:
    const Picture highlight_;
};
