/*
 * Tests points and rectangles against an area's edges. Latitudes are compared first, then
 * longitudes, which need care where they wrap at 0.
 */
#include "charts/areas/IArea.h"

#include <cstdio>

#include "foundation/math/angles.h"

bool IArea::isInside(ChartPosition position) const {
    constexpr double toleranceDeg = 0.0001;
    // Written as a negated condition so that a NaN latitude is rejected.
    if (!(position.latitude >= southEast_.latitude - toleranceDeg &&
          position.latitude <= northWest_.latitude + toleranceDeg)) {
        return false;
    }
    // The first test serves the root too, whose width wraps to 0.
    if (position.longitude >= northWest_.longitude && position.longitude < southEast_.longitude) return true;
    const double east = transformLongitude(position.longitude, northWest_.longitude);
    const double width = transformLongitude(southEast_.longitude, northWest_.longitude);
    return east >= -toleranceDeg && east <= width + toleranceDeg;
}

bool IArea::Overlap(ChartPosition northWest, ChartPosition southEast) const {
    if (!(Latitudinize(southEast.latitude) <= northWest_.latitude &&
          Latitudinize(northWest.latitude) >= southEast_.latitude)) {
        return false;
    }
    // Has to come before the wrapping below, which loses whole turns: -180 to 180 would shrink to
    // a single meridian.
    if (southEast.longitude - northWest.longitude >= 360) return true;
    const double west = Angle0to360(northWest.longitude);
    const double east = Angle0to360(southEast.longitude);
    const bool reachesWestEdge = southEast_.longitude >= west;
    const bool reachesEastEdge = northWest_.longitude <= east;
    // From 350 to 10 either test is enough: an area from 0 to 72 passes the second, while one from
    // 144 to 216 fails both.
    return west > east ? reachesWestEdge || reachesEastEdge : reachesWestEdge && reachesEastEdge;
}

void IArea::print() const {
    std::printf("NWEdge Long: %f, Lat: %f\n", northWest_.longitude, northWest_.latitude);
    std::printf("SEEdge Long: %f, Lat: %f\n", southEast_.longitude, southEast_.latitude);
}
