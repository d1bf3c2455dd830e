#include "foundation/math/isInsidePolygon.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

using ExactPoint = irr::core::vector2d<double>;

struct Segment {
    ExactPoint start, end;
};

double cross(const ExactPoint& a, const ExactPoint& b) { return a.X * b.Y - a.Y * b.X; }

/// The middle of what two segments on one line have in common.
std::optional<ExactPoint> findOverlap(const Segment& ray, const Segment& edge) {
    const ExactPoint way = ray.end - ray.start;
    if (way.getLengthSQ() == 0) return {};
    const auto project = [&](const ExactPoint& end) {
        return way.dotProduct(end - ray.start) / way.getLengthSQ();
    };
    const auto [first, last] = std::minmax({project(edge.start), project(edge.end)});
    if (first > 1 || last < 0) return {};
    return ray.start + way * ((std::max(first, 0.0) + std::min(last, 1.0)) / 2);
}

/// Irrlicht's own computes in single precision.
std::optional<ExactPoint> intersect(const Segment& ray, const Segment& edge) {
    const ExactPoint rayWay = ray.end - ray.start, edgeWay = edge.end - edge.start,
                     gap = edge.start - ray.start;
    const double divisor = cross(rayWay, edgeWay);
    if (divisor == 0) return cross(gap, rayWay) == 0 ? findOverlap(ray, edge) : std::nullopt;
    const double onRay = cross(gap, edgeWay) / divisor, onEdge = cross(gap, rayWay) / divisor;
    if (onRay < 0 || onRay > 1 || onEdge < 0 || onEdge > 1) return {};
    return ray.start + rayWay * onRay;
}

bool isSameCrossing(const std::optional<ExactPoint>& a, const std::optional<ExactPoint>& b) {
    constexpr double tolerance = 2;
    return a && b && a->getDistanceFrom(*b) <= tolerance;
}

int countCrossings(std::span<const ExactPoint> polygon, const Segment& ray) {
    int count = 0;
    std::optional<ExactPoint> previous = intersect(ray, {polygon.back(), polygon.front()});
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const std::optional<ExactPoint> hit = intersect(ray, {polygon[i], polygon[(i + 1) % polygon.size()]});
        if (hit && !isSameCrossing(hit, previous)) ++count;
        previous = hit;
    }
    return count;
}

}  // namespace

bool isInsidePolygon(std::span<const ExactPoint> polygon, ExactPoint point, ExactPoint boxMin,
                     ExactPoint boxMax, int rays) {
    const std::size_t size = polygon.size();
    if (size < 3) return false;
    const double diagonal = boxMin.getDistanceFrom(boxMax);
    int votes = 0;
    for (int i = 0; i < rays && votes <= rays / 2; ++i) {
        // Towards a point that lies square to an edge, too far away to be in the box.
        const std::size_t vertex = i * size / rays;
        const ExactPoint from = polygon[(size + vertex - 1) % size];
        const ExactPoint along = (polygon[vertex] - from).normalize();
        const ExactPoint far = from + ExactPoint(-along.Y, along.X) * diagonal;
        votes += countCrossings(polygon, {point, far * 2 - point}) % 2;
    }
    return votes > rays / 2;
}
