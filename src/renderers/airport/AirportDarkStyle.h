/*
 * Declares the dark look of airport symbols and their labels, which builds the icon from
 * AirportPainter's pieces and adds the runways and the anchor itself.
 */
#pragma once

#include "renderers/airport/AirportPainter.h"
#include "renderers/airport/IAirportStyle.h"

/// A coloured disc with the layout of the runways in it.
class AirportDarkStyle final : public IAirportStyle {
public:
    explicit AirportDarkStyle(const ElementPainter& painter);

    void render2DIcon(const AirportElement& airport, irr::core::vector2di centre, int side) const override;
    LabelLook getLabelLook(const AirportElement& airport) const override;

    irr::video::SColor getRunwayLabelColor(bool) const override { return 0xffffffff; }
    irr::video::SColor getRunwayLabelBgColor(bool raster) const override {
        return raster ? 0xff404040 : 0xffffffff;
    }

private:
    void drawRunways(const AirportElement& airport, irr::core::vector2di centre, int side) const;

    // Kept as a reference, so the painter must outlive the style.
    const ElementPainter& painter_;
    const AirportPainter pieces_;
    const ElementPainter::Picture anchor_;
};
