#pragma once

#include "foundation/irrlicht.h"
#include "map2d/view/GeoBox.h"

/// Spreads a box of degrees evenly over a rectangle of pixels, north up: the panel, or one tile of its grid.
class Projection {
public:
    Projection() = default;
    /// What lies up to `margin` pixels outside still counts as inside, since its symbol may reach in.
    Projection(const GeoBox& bounds, irr::core::dimension2di size, int margin);

    const GeoBox& getBounds() const { return bounds_; }
    const GeoBox& getExtendedBounds() const { return extended_; }
    irr::core::dimension2di getSize() const { return size_; }
    double getLonPerPixel() const { return bounds_.width / size_.Width; }
    double getLatPerPixel() const { return bounds_.height / size_.Height; }

    /// Not clipped. Of the two ways round the world the one counts that is shorter from the middle.
    irr::core::vector2df project(ChartPosition position) const;
    /// Keeps a box in one piece, however wide it is.
    irr::core::rectf project(const GeoBox& box) const;
    ChartPosition unproject(irr::core::vector2df point) const;

    /// The target's point. For a target outside, one in its direction that is far enough from `from` for a
    /// line to leave the rectangle.
    irr::core::vector2df projectTowards(ChartPosition target, ChartPosition from) const;

private:
    double toX(double longitude) const;
    double toY(double latitude) const { return (bounds_.north - latitude) / getLatPerPixel(); }

    GeoBox bounds_;
    GeoBox extended_;
    irr::core::dimension2di size_{1, 1};
};
