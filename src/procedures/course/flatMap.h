#pragma once

#include <algorithm>
#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"

/// Metres on the flat map around a reference position: X east, Y north.
using FlatVector = irr::core::vector2d<double>;

inline FlatVector toFlat(const ChartPosition& reference, const ChartPosition& position) {
    const irr::core::vector3d<double> vector = ChartPosition2Vector3df64(reference, position);
    return {vector.X, vector.Z};
}

inline ChartPosition fromFlat(const ChartPosition& reference, FlatVector vector) {
    return Vector3df642ChartPosition(reference, {vector.X, 0, vector.Y});
}

/// Of length 1.
inline FlatVector directionOf(double courseDeg) {
    return {std::sin(courseDeg / degreesPerRadian), std::cos(courseDeg / degreesPerRadian)};
}

/// Degrees, -180 to 180.
inline double courseOf(FlatVector vector) { return std::atan2(vector.X, vector.Y) * degreesPerRadian; }

/// Where a turn on this course has its centre. `side` is 1 for a right turn, -1 for a left one.
inline FlatVector toTurnCentre(double courseDeg, double side, double radius) {
    const FlatVector ahead = directionOf(courseDeg);
    return FlatVector(ahead.Y, -ahead.X) * (side * radius);
}

inline ChartPosition moveAlong(const ChartPosition& from, double courseDeg, double metres) {
    return fromFlat(from, directionOf(courseDeg) * metres);
}

inline double calcDistanceToSegment(FlatVector point, FlatVector from, FlatVector to) {
    const FlatVector way = to - from;
    const double square = way.getLengthSQ();
    const double part = square > 0 ? std::clamp((point - from).dotProduct(way) / square, 0.0, 1.0) : 0;
    return point.getDistanceFrom(from + way * part);
}
