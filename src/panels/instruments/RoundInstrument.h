#pragma once

#include <optional>
#include <string>

#include "panels/IPanel.h"
#include "panels/instruments/DialText.h"
#include "sensors/core/Trust.h"

class Context;
class Drawer2D;

/// Base of the instruments with a round dial, in the middle of their panel. Derived classes draw what is on
/// the dial; the case around it and the marks of bad data are the same for all.
class RoundInstrument : public IPanel {
public:
    void render(const irr::core::recti& area) final;
    bool processEvent(const irr::SEvent&) override { return true; }
    void OnPageChange() override {}

protected:
    explicit RoundInstrument(Context& context);

    /// Draws the dial and the needles, and says how far they can be relied on. Where there is no value,
    /// nothing may look like one.
    virtual Trust drawDial() = 0;

    /// One of the pictures below media/.
    irr::video::ITexture* loadPicture(const std::string& name) const;

    // For drawDial()

    /// A picture as large as the dial, turned clockwise about its middle, in the colour that the drawer has.
    void draw(irr::video::ITexture* picture, double degrees = 0) const;
    /// A picture as large as the whole instrument.
    void drawOverAll(irr::video::ITexture* picture) const;
    /// `x` and `y` are the text's middle, `width` and `height` its room: all in radii of the dial, from its
    /// middle to the right and down.
    void draw(DialText& text, double x, double y, double width, double height,
              irr::video::SColor color = 0xFFFFFFFF) const;

    static constexpr double DialPart = 512.0 / 610;  // of the square; the case takes the rest

    Context& context_;
    irr::video::IVideoDriver& driver_;
    Drawer2D& drawer_;

    // Where the panel was drawn last, and the instrument in it, in pixels of the window.
    irr::core::recti area_;
    irr::core::recti square_;
    irr::core::vector2di origin_;  // of the square, in the viewport of drawDial()

    /// Of what lies around the case; the panel's ground when there is none.
    std::optional<irr::video::SColor> cornerColor_;
    std::optional<irr::video::SColor> outlineColor_;

private:
    irr::video::ITexture* const ring_;
    irr::video::ITexture* const corners_;
    irr::video::ITexture* const doubtful_;
    irr::video::ITexture* const old_;
    irr::video::ITexture* const none_;
};
