#include "foundation/geo/geodesy.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/angles.h"

using Vector = irr::core::vector3d<double>;

namespace {

constexpr double earthRadius = 6371000.785;

// On the unit sphere, about 6371 m. Positions closer than this are compared in the metre frame, which keeps
// its precision down to nothing.
constexpr double shortChord = 0.001;

/// Half the side of the area around a reference whose longitudes never jump by 360.
constexpr double frameHalfSize = 10000;

double toRadians(double degrees) { return degrees / degreesPerRadian; }

/// The angle whose cosine this is, also when rounding carried it out of range.
double arcCosine(double cosine) { return degreesPerRadian * std::acos(std::clamp(cosine, -1.0, 1.0)); }

/// A bearing that rounding may have carried to 360.
double bearing(double degrees) { return degrees >= 360 ? 0 : degrees; }

double metresPerDegreeOfLongitude(double latitude) {
    constexpr double nearPole = 89.9;
    constexpr double cosineNearPole = 0.0017453281610231236;
    const bool polar = latitude < -nearPole || latitude > nearPole;
    return metresPerDegree * (polar ? cosineNearPole : std::cos(toRadians(latitude)));
}

/// The direction in which `goal` is seen from `place`, along the ground. Both are unit vectors.
/// Zero when they are equal.
Vector directionAt(const Vector& place, const Vector& goal) {
    const Vector way = goal - place;
    return (way - place * way.dotProduct(place)).normalize();
}

}  // namespace

double calcDistance2(const ChartPosition& from, const ChartPosition& to) {
    const Vector a = calcVectorFromChartPositionf64(from.longitude, from.latitude);
    const Vector b = calcVectorFromChartPositionf64(to.longitude, to.latitude);
    if (a.getDistanceFrom(b) < shortChord) return ChartPosition2Vector3df64(from, to).getLength();
    return calcDistance(a, b);
}

double calcBearing2(const ChartPosition& from, const ChartPosition& to) {
    const Vector a = calcVectorFromChartPositionf64(from.longitude, from.latitude);
    const Vector b = calcVectorFromChartPositionf64(to.longitude, to.latitude);
    if (a.getDistanceFrom(b) >= shortChord) return calcBearing(a, b);
    const Vector way = ChartPosition2Vector3df64(from, to).normalize();
    const double fromNorth = arcCosine(way.Z);
    return bearing(way.X < 0 ? 360 - fromNorth : fromNorth);
}

Vector ChartPosition2Vector3df64(const ChartPosition& reference, const ChartPosition& position,
                                 double height) {
    return {transformLongitude(position.longitude, reference.longitude) *
                metresPerDegreeOfLongitude(reference.latitude),
            height, (position.latitude - reference.latitude) * metresPerDegree};
}

irr::core::vector3df ChartPosition2Vector3df(const ChartPosition& reference, const ChartPosition& position,
                                             float height) {
    const Vector vector = ChartPosition2Vector3df64(reference, position);
    return {static_cast<float>(vector.X), height, static_cast<float>(vector.Z)};
}

ChartPosition Vector3df642ChartPosition(const ChartPosition& reference, const Vector& vector) {
    const double metres = metresPerDegreeOfLongitude(reference.latitude);
    const double westEdge = Angle0to360(reference.longitude - frameHalfSize / metres);
    return {westEdge + (frameHalfSize + vector.X) / metres, reference.latitude + vector.Z / metresPerDegree};
}

ChartPosition Vector3df2ChartPosition(const ChartPosition& reference, const irr::core::vector3df& vector) {
    return Vector3df642ChartPosition(reference, Vector(vector.X, vector.Y, vector.Z));
}

Vector calcVectorFromChartPositionf64(double longitude, double latitude) {
    const double east = toRadians(longitude);
    const double north = toRadians(latitude);
    return {std::cos(east) * std::cos(north), std::sin(north), std::sin(east) * std::cos(north)};
}

void calcChartPositionFromVector(const Vector& vector, double& longitude, double& latitude) {
    constexpr double nothing = 1e-8;
    longitude = 0;
    latitude = 0;
    const double length = vector.getLength();
    if (length < nothing) return;
    const double sine = vector.Y / length;
    latitude = std::abs(sine) >= 1 ? std::copysign(90, sine) : degreesPerRadian * std::asin(sine);
    if (std::hypot(vector.X, vector.Z) < nothing) return;
    longitude = Angle0to360(degreesPerRadian * std::atan2(vector.Z, vector.X));
}

double calcDistance(Vector from, Vector to) {
    return earthRadius * std::acos(std::clamp(from.normalize().dotProduct(to.normalize()), -1.0, 1.0));
}

double calcBearing(Vector from, Vector to) {
    from.normalize();
    to.normalize();
    const Vector north = directionAt(from, Vector(0, 1, 0));
    const Vector course = directionAt(from, to);
    const double fromNorth = arcCosine(course.dotProduct(north));
    const bool eastward = course.dotProduct(from.crossProduct(north)) >= 0;
    return bearing(eastward ? fromNorth : 360 - fromNorth);
}

double calcPolyLineArea(const std::vector<ChartPosition>& positions) {
    if (positions.empty()) return 0;
    double doubleArea = 0;
    Vector previous = ChartPosition2Vector3df64(positions.front(), positions.back());
    for (const ChartPosition& position : positions) {
        const Vector corner = ChartPosition2Vector3df64(positions.front(), position);
        doubleArea += (corner.X + previous.X) * (previous.Z - corner.Z);
        previous = corner;
    }
    return std::abs(doubleArea / 2);
}

bool calculateBoundingBox(ChartPosition& northWest, ChartPosition& southEast, double& area,
                          const std::vector<ChartPosition>& positions) {
    area = 0;
    if (positions.empty()) return false;
    northWest = southEast = positions.front();
    double west = 0, east = 0, north = 0, south = 0;
    for (const ChartPosition& position : positions) {
        const Vector place = ChartPosition2Vector3df64(positions.front(), position);
        if (place.X < west) {
            west = place.X;
            northWest.longitude = position.longitude;
        }
        if (place.X > east) {
            east = place.X;
            southEast.longitude = position.longitude;
        }
        if (place.Z > north) {
            north = place.Z;
            northWest.latitude = position.latitude;
        }
        if (place.Z < south) {
            south = place.Z;
            southEast.latitude = position.latitude;
        }
    }
    area = (east - west) * (north - south);
    return positions.size() > 1;
}

void calcRectangleAround(ChartPosition& northWest, ChartPosition& southEast, const ChartPosition& center,
                         double side) {
    const ChartPosition middle = center;  // may be one of the corners
    northWest = Vector3df642ChartPosition(middle, Vector(-side / 2, 0, side / 2));
    southEast = Vector3df642ChartPosition(middle, Vector(side / 2, 0, -side / 2));
}

double calcConstrainedArea(const ChartPosition& west, const ChartPosition& east) {
    constexpr double earthRadiusSquaredKm = 40589651.00247062;
    const double from = std::fmod(west.longitude, 360);
    double to = std::fmod(east.longitude, 360);
    while (to < from) to += 360;
    const double height = std::abs(std::sin(toRadians(west.latitude)) - std::sin(toRadians(east.latitude)));
    return height * earthRadiusSquaredKm * toRadians(to - from);
}
