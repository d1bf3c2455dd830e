/*
 * Declares the airport style for any 2D style other than dark. render2DIcon picks among pictures
 * loaded once in the constructor, while getLabelLook ignores the airport and gives the same look
 * to each.
 */
#pragma once

#include "renderers/airport/IAirportStyle.h"
#include "renderers/base/ElementPainter.h"

/// The symbols of printed ICAO charts, with a bar along the main runway.
class AirportLightICAOStyle final : public IAirportStyle {
public:
    explicit AirportLightICAOStyle(const ElementPainter& painter);

    void render2DIcon(const AirportElement& airport, irr::core::vector2di centre, int side) const override;
    LabelLook getLabelLook(const AirportElement& airport) const override;

    irr::video::SColor getRunwayLabelColor(bool raster) const override {
        return raster ? 0xffffffff : 0xff5d87ff;
    }
    irr::video::SColor getRunwayLabelBgColor(bool raster) const override {
        return raster ? 0xff404040 : 0xffc8c8c8;
    }

private:
    using Picture = ElementPainter::Picture;

    // Kept as a reference, so the painter must outlive the style.
    const ElementPainter& painter_;
    const Picture closed_, glider_, heliport_, water_;  // complete in themselves
    // Layers that combine with a bar; light_ is drawn last, on top of the others.
    const Picture ifr_, vfr_, military_, light_;
    const Picture hardBar_, softBarInRing_, gliderBar_;
};
