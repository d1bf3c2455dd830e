#pragma once

#include <cmath>

#include "foundation/irrlicht.h"

/// Where the ray from `origin` leaves the box, to about seven digits. The origin when it never does.
template <class T>
irr::core::vector2d<T> boxIntersection(irr::core::rect<T> box, irr::core::vector2d<T> origin,
                                       irr::core::vector2d<T> direction) {
    using Point = irr::core::vector2d<T>;
    const Point first = box.UpperLeftCorner, last = box.LowerRightCorner;
    const irr::core::line2d<T> ray(origin,
                                   origin + direction.normalize() * (2 * first.getDistanceFrom(last)));
    const Point corners[] = {first, {first.X, last.Y}, last, {last.X, first.Y}, first};
    for (int i = 0; i < 4; ++i) {
        Point crossing;
        if (ray.intersectWith({corners[i], corners[i + 1]}, crossing, true)) return crossing;
    }
    return origin;
}
