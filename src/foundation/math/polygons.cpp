#include "foundation/math/polygons.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

using irr::u32;
using Point = irr::core::vector2df;

namespace {

struct Triangle {
    Point a, b, c;

    /// Twice the area of a triangle. Positive when p lies to the inner side of the edge.
    static double side(const Point& from, const Point& to, const Point& p) {
        return (double{to.X} - from.X) * (double{p.Y} - from.Y) -
               (double{to.Y} - from.Y) * (double{p.X} - from.X);
    }

    double doubleArea() const { return side(a, b, c); }

    bool contains(const Point& p) const {  // edges included
        return side(a, b, p) >= 0 && side(b, c, p) >= 0 && side(c, a, p) >= 0;
    }

    /// Whether the way from p, which the triangle contains, towards q starts inside.
    bool isEntered(const Point& p, const Point& q) const {
        const auto passes = [&](const Point& from, const Point& to) {
            return side(from, to, p) > 0 || side(from, to, q) > 0;
        };
        return passes(a, b) && passes(b, c) && passes(c, a);
    }
};

/// What is left of a polygon while its corners are cut off. It always runs in the positive sense.
class Outline {
public:
    void assign(const Triangulate::Points& contour) {
        size_ = contour.size();
        const bool positive = Triangulate::Area(contour) > 0;
        corners_.clear();
        for (u32 i = 0; i < size_; ++i)
            corners_.push_back(
                {contour[positive ? i : size_ - 1 - i], (i + size_ - 1) % size_, (i + 1) % size_});
        obstacles_.clear();
        for (u32 i = 0; i < size_; ++i)
            if (!isConvex(i)) obstacles_.push_back({corners_[i].point, i});
    }

    u32 size() const { return size_; }
    u32 next(u32 corner) const { return corners_[corner].next; }

    /// The corner between its neighbours.
    Triangle triangle(u32 corner) const {
        const Corner& c = corners_[corner];
        return {corners_[c.previous].point, c.point, corners_[c.next].point};
    }

    /// On a straight line, at the end of a spike, or there twice.
    bool isFlat(u32 corner) const { return std::abs(triangle(corner).doubleArea()) < flat; }

    /// Whether the corner can be cut off. With `mayTouch`, others may lie on the edge of its triangle as long
    /// as the outline does not go inside from there.
    bool isEar(u32 corner, bool mayTouch) {
        bool& mayBeEar = corners_[corner].mayBeEar;
        if (mayBeEar) mayBeEar = isConvex(corner) && isClear(corner, mayTouch);
        return mayBeEar;
    }

    /// To be called before isEar() is asked with another `mayTouch`.
    void forgetAnswers() {
        for (Corner& corner : corners_) corner.mayBeEar = true;
    }

    void remove(u32 corner) {
        const u32 previous = corners_[corner].previous;
        const u32 next = corners_[corner].next;
        corners_[previous].next = next;
        corners_[next].previous = previous;
        corners_[previous].mayBeEar = corners_[next].mayBeEar = true;
        --size_;
        std::erase_if(obstacles_, [&](const Obstacle& obstacle) {
            const bool isNeighbour = obstacle.corner == previous || obstacle.corner == next;
            return obstacle.corner == corner || (isNeighbour && isConvex(obstacle.corner));
        });
    }

private:
    struct Corner {
        Point point;
        u32 previous, next;
        bool mayBeEar = true;  // once it is none, only a change of its neighbours can make it one
    };
    struct Obstacle {
        Point point;
        u32 corner;
    };
    static constexpr double flat = 1e-10;

    bool isConvex(u32 corner) const { return triangle(corner).doubleArea() >= flat; }

    bool isClear(u32 corner, bool mayTouch) const {
        const Triangle ear = triangle(corner);
        const u32 previous = corners_[corner].previous;
        const u32 next = corners_[corner].next;
        return std::none_of(obstacles_.begin(), obstacles_.end(), [&](const Obstacle& obstacle) {
            if (!ear.contains(obstacle.point)) return false;
            if (obstacle.corner == previous || obstacle.corner == next) return false;
            const Triangle around = triangle(obstacle.corner);
            return !mayTouch || ear.isEntered(around.b, around.a) || ear.isEntered(around.b, around.c);
        });
    }

    std::vector<Corner> corners_;
    std::vector<Obstacle> obstacles_;  // corners that are not convex: if any is in the way, one of them is
    u32 size_ = 0;
};

}  // namespace

float Triangulate::Area(const Points& contour) {
    double doubleArea = 0;
    for (u32 i = 0, before = contour.size() - 1; i < contour.size(); before = i++)
        doubleArea += double{contour[before].X} * contour[i].Y - double{contour[i].X} * contour[before].Y;
    return static_cast<float>(doubleArea / 2);
}

bool Triangulate::Process(const Points& contour, Points& result) {
    if (contour.size() < 3) return false;
    thread_local Outline outline;  // keeps its memory: maps fill polygons in every frame
    outline.assign(contour);

    const u32 sizeBefore = result.size();
    bool mayTouch = false;  // the last resort: corners on the edge of a triangle can show as fine gaps
    u32 corner = 0;
    u32 failures = 0;
    while (outline.size() > 2) {
        const u32 next = outline.next(corner);
        if (outline.isEar(corner, mayTouch)) {
            if (result.allocated_size() < result.size() + 3) return false;
            const Triangle ear = outline.triangle(corner);
            result.push_back(ear.a);
            result.push_back(ear.b);
            result.push_back(ear.c);
            outline.remove(corner);
            corner = outline.next(next);  // leaving one out gives less slender triangles
            failures = 0;
        } else if (mayTouch && outline.isFlat(corner)) {
            outline.remove(corner);
            corner = next;
            failures = 0;
        } else if (++failures < outline.size()) {
            corner = next;
        } else if (!mayTouch) {
            mayTouch = true;
            outline.forgetAnswers();
            failures = 0;
        } else {
            return false;
        }
    }
    return result.size() > sizeBefore;
}

namespace {

enum OutCode { Left = 1, Right = 2, Bottom = 4, Top = 8 };

int ComputeOutCode(int x, int y, int xmin, int xmax, int ymin, int ymax) {
    return (x < xmin ? Left : 0) | (x > xmax ? Right : 0) | (y < ymin ? Bottom : 0) | (y > ymax ? Top : 0);
}

}  // namespace

bool clipline(int& x0, int& y0, int& x1, int& y1, int xmin, int xmax, int ymin, int ymax) {
    for (;;) {
        const int code0 = ComputeOutCode(x0, y0, xmin, xmax, ymin, ymax);
        const int code1 = ComputeOutCode(x1, y1, xmin, xmax, ymin, ymax);
        if ((code0 | code1) == 0) return true;
        if ((code0 & code1) != 0) return false;

        const int code = code0 != 0 ? code0 : code1;
        const std::int64_t width = x1 - x0;
        const std::int64_t height = y1 - y0;
        int x, y;
        if (code & (Top | Bottom)) {
            y = code & Top ? ymax : ymin;
            x = x0 + static_cast<int>(width * (y - y0) / height);
        } else {
            x = code & Right ? xmax : xmin;
            y = y0 + static_cast<int>(height * (x - x0) / width);
        }
        (code0 != 0 ? x0 : x1) = x;
        (code0 != 0 ? y0 : y1) = y;
    }
}
