#pragma once

#include "graphics/fonts/FontScope.h"

/// Has its children drawn with larger or smaller letters: Irrlicht's lists can't be given a font.
class ScaledTextArea : public irr::gui::IGUIElement {
public:
    /// The font is the skin's.
    ScaledTextArea(irr::gui::IGUIEnvironment& environment, IGUIElement& parent, const irr::core::recti& place,
                   FlexibleFont& font, float factor)
        : IGUIElement(irr::gui::EGUIET_ELEMENT, &environment, &parent, -1, place),
          font_(font),
          factor_(factor) {
        drop();  // the parent has a reference
    }

    void draw() override {
        FontScope scope(font_);
        scope.setScale(factor_);
        IGUIElement::draw();
    }

private:
    FlexibleFont& font_;
    const float factor_;
};
