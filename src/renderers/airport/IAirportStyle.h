#pragma once

#include "foundation/irrlicht.h"

class AirportElement;
struct LabelLook;

/// How airports look on the map in one of the chart styles.
class IAirportStyle {
public:
    virtual ~IAirportStyle() = default;

    /// `side` is that of the symbol's square, in pixels.
    virtual void render2DIcon(const AirportElement& airport, irr::core::vector2di centre, int side) const = 0;
    /// Of the name beside it.
    virtual LabelLook getLabelLook(const AirportElement& airport) const = 0;

    // Of the designators at the ends of runways. With `raster` a raster chart may lie beneath.
    virtual irr::video::SColor getRunwayLabelColor(bool raster) const = 0;
    virtual irr::video::SColor getRunwayLabelBgColor(bool raster) const = 0;
};
