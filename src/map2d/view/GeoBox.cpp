/*
 * Calculates with boxes of longitude and latitude that may cross the date line. A box is its north
 * west corner plus a size, so longitudes are compared as a distance eastwards from the western
 * edge, wrapped to one turn, and never directly with each other.
 */
#include "map2d/view/GeoBox.h"

#include <algorithm>

#include "foundation/math/angles.h"

GeoBox GeoBox::between(ChartPosition northWest, ChartPosition southEast) {
    return {northWest.longitude, northWest.latitude, Angle360(southEast.longitude - northWest.longitude),
            northWest.latitude - southEast.latitude};
}

GeoBox GeoBox::around(ChartPosition centre, double halfSide) {
    return {centre.longitude - halfSide, centre.latitude + halfSide, 2 * halfSide, 2 * halfSide};
}

// West 170 and width 40 give 190, which is returned as -170.
ChartPosition GeoBox::getCentre() const { return {Angle180(west + width / 2), north - height / 2}; }

ChartPosition GeoBox::getNorthWest() const { return {Angle0to360(west), std::clamp(north, -90.0, 90.0)}; }

ChartPosition GeoBox::getSouthEast() const {
    return {Angle0to360(west + width), std::clamp(getSouth(), -90.0, 90.0)};
}

GeoBox GeoBox::grown(double marginLon, double marginLat) const {
    constexpr double widest = 359.9;  // corners that meet or pass each other would mean a narrow box
    // Half of the actual growth goes to each side, so the middle stays even at the limit: a width
    // of 350 with margins of 10 becomes 359.9, and west moves by 4.95.
    const double newWidth = std::min(width + 2 * marginLon, widest);
    const double newNorth = std::clamp(north + marginLat, -highestLatitude, highestLatitude);
    const double newSouth = std::clamp(getSouth() - marginLat, -highestLatitude, highestLatitude);
    return {Angle180(west - (newWidth - width) / 2), newNorth, newWidth, newNorth - newSouth};
}

// Adding the margin before wrapping makes one comparison enough. With west 170, width 20 and
// margin 2, longitude 169 gives 1, which is within 24, while 167 gives -1, wrapped to 359, and is
// outside.
bool GeoBox::contains(ChartPosition position, double marginLon, double marginLat) const {
    return position.latitude <= north + marginLat && position.latitude >= getSouth() - marginLat &&
           Angle0to360(position.longitude - west + marginLon) <= width + 2 * marginLon;
}

// Two arcs meet if either one begins within the other, hence both directions: from 10 to 40 and
// from 30 to 70, only one of the two distances is small.
bool GeoBox::overlaps(const GeoBox& other) const {
    return other.getSouth() <= north && other.north >= getSouth() &&
           (Angle0to360(other.west - west) <= width || Angle0to360(west - other.west) <= other.width);
}

bool GeoBox::encloses(const GeoBox& other) const {
    const double inset = Angle0to360(other.west - west);
    return inset > 0 && inset + other.width < width && north > other.north && getSouth() < other.getSouth();
}
