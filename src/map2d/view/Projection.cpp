/*
 * Converts between degrees and pixels with one constant scale per axis, taken from the bounds and
 * the size. Longitudes are measured from the middle of the bounds, which keeps places beyond the
 * date line on their nearer side. Latitudes count down from the north edge, as Y does on the
 * screen.
 */
#include "map2d/view/Projection.h"

#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"

using namespace irr;

Projection::Projection(const GeoBox& bounds, core::dimension2di size, int margin)
    : bounds_(bounds), size_(size) {
    // Not in the initializer list: extended_ is declared before size_, so the scales would be
    // computed too early there.
    extended_ = bounds.grown(margin * getLonPerPixel(), margin * getLatPerPixel());
}

double Projection::toX(double longitude) const {
    const double half = bounds_.width / 2;
    return (transformLongitude(longitude, bounds_.west + half) + half) / getLonPerPixel();
}

core::vector2df Projection::project(ChartPosition position) const {
    return {static_cast<float>(toX(position.longitude)), static_cast<float>(toY(position.latitude))};
}

core::rectf Projection::project(const GeoBox& box) const {
    // Only the middle may wrap. Edges projected one by one could end up on opposite sides.
    const double middle = toX(box.west + box.width / 2);
    const double half = box.width / 2 / getLonPerPixel();
    return {static_cast<float>(middle - half), static_cast<float>(toY(box.north)),
            static_cast<float>(middle + half), static_cast<float>(toY(box.getSouth()))};
}

ChartPosition Projection::unproject(core::vector2df point) const {
    return {Angle180(bounds_.west + point.X * getLonPerPixel()), bounds_.north - point.Y * getLatPerPixel()};
}

core::vector2df Projection::projectTowards(ChartPosition target, ChartPosition from) const {
    if (extended_.contains(target)) return project(target);
    const double bearing = calcBearing2(from, target) / degreesPerRadian;
    // No point of the rectangle is farther than this from another.
    const double diagonal = std::hypot(size_.Width, size_.Height);
    return project(from) + core::vector2df(static_cast<float>(std::sin(bearing) * diagonal),
                                           static_cast<float>(-std::cos(bearing) * diagonal));
}
