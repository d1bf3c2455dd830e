/*
 * Picks the coordinate or side length that belongs to a direction, so that callers need not branch
 * on it.
 */
#pragma once

#include "foundation/irrlicht.h"

enum class Axis { Horizontal, Vertical };

inline irr::s32 along(Axis axis, const irr::core::vector2di& point) {
    return axis == Axis::Horizontal ? point.X : point.Y;
}

inline irr::s32 lengthAlong(Axis axis, const irr::core::recti& rectangle) {
    return axis == Axis::Horizontal ? rectangle.getWidth() : rectangle.getHeight();
}
