#pragma once

#include "foundation/irrlicht.h"

class Context;

/// Draws texts in the font of the user interface, without allocating once it has seen the longest. Boxes are
/// pixels of the window; nothing is drawn outside of them or of the viewport.
class PanelText {
public:
    enum class Place { Top, Middle };

    explicit PanelText(Context& context) : context_(context) {}

    irr::core::dimension2di measure(const wchar_t* text) const;

    /// Centred from left to right. A text that doesn't fit is made smaller rather than cut.
    void draw(const wchar_t* text, const irr::core::recti& box, irr::video::SColor color,
              Place place = Place::Middle);
    /// Centred, and as large as fits.
    void fill(const wchar_t* text, const irr::core::recti& box, irr::video::SColor color) {
        drawScaled(text, box, color, Place::Middle, true);
    }

private:
    void drawScaled(const wchar_t* text, const irr::core::recti& box, irr::video::SColor color, Place place,
                    bool toFit);

    Context& context_;
    irr::core::stringw text_;  // kept for its storage
};
