/*
 * Finds the sphere through four samples. Two triangles that share an edge each have an axis of
 * points equally far from their corners, and the centre is where the axes meet. Samples nearly in
 * one line or one plane are refused before centre and radius are written.
 */
#include "ahrs/calibration/SphereModel.h"

#include <cstdio>

namespace {

constexpr double smallestSquaredLength = 1e-6;
constexpr double smallestAngle = 0.001;  // radians between the planes of the two triangles

struct Line {
    Vector3d point;
    Vector3d direction;
};

/// The point of `line` that is nearest to `other`.
Vector3d nearestPoint(const Line& line, const Line& other) {
    const Vector3d& e = line.direction;
    const Vector3d& f = other.direction;
    const Vector3d offset = line.point - other.point;
    // For a line from (3,0,0) along X and another from (5,1,0) along Y, along is 2 and the result
    // (5,0,0). Parallel lines make the divisor below 0, so the result is not finite.
    const double along = offset.dotProduct(f) * e.dotProduct(f) - offset.dotProduct(e) * f.getLengthSQ();
    return line.point + e * (along / e.crossProduct(f).getLengthSQ());
}

/// The points that are as far from one corner as from the others: the normal through the circumcentre.
struct TriangleAxis : Line {
    TriangleAxis(const Vector3d& a, const Vector3d& b, const Vector3d& c) {
        direction = (b - a).crossProduct(c - a);
        // An edge crossed with the normal lies in the triangle's plane at a right angle to that
        // edge, so both lines are bisectors and meet in the circumcentre.
        const Line first{(a + b) / 2, (b - a).crossProduct(direction)};
        const Line second{(b + c) / 2, (c - b).crossProduct(direction)};
        point = nearestPoint(second, first);
        for (const Vector3d& vector : {direction, first.direction, second.direction, point})
            if (vector.getLengthSQ() < smallestSquaredLength) isTooSmall = true;
    }

    bool isTooSmall = false;
};

}  // namespace

bool SphereModel::calculateParameters(const std::vector<Vector3d>& samples) {
    const TriangleAxis first(samples[0], samples[1], samples[2]);
    const TriangleAxis second(samples[1], samples[2], samples[3]);
    if (first.isTooSmall || second.isTooSmall) {
        std::printf("Too small values: m0: %f %f %f, m1: %f %f %f, n0: %f %f %f, n1: %f %f %f\n",
                    first.point.X, first.point.Y, first.point.Z, second.point.X, second.point.Y,
                    second.point.Z, first.direction.X, first.direction.Y, first.direction.Z,
                    second.direction.X, second.direction.Y, second.direction.Z);
        return false;
    }
    // Unit directions make this the sine of the angle alone, whatever the size of the triangles.
    const double sine = directionOf(first.direction).crossProduct(directionOf(second.direction)).getLength();
    const Vector3d crossing = nearestPoint(second, first);
    if (sine <= smallestAngle || !isFinite(crossing)) return false;
    centre = crossing;
    radius = centre.getDistanceFrom(samples[0]);
    return true;
}
