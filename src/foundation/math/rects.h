#pragma once

#include "foundation/irrlicht.h"

/// The square in the middle of a rectangle; one side may be a pixel off when width or height is odd.
irr::core::rect<irr::s32> makeQuadratic(irr::core::rect<irr::s32> rect);

/// The largest rectangle in the middle of another whose width is `ratio` times its height.
irr::core::rect<irr::s32> makeXic(irr::core::rect<irr::s32> rect, float ratio);

/// The rectangle with each edge moved inwards by `margin`.
irr::core::rectf shrink(const irr::core::recti& rect, float margin);

/// The rectangle moved, and if need be made smaller around its centre, to lie inside `bounds`.
irr::core::rect<irr::s32> limitRect(irr::core::rect<irr::s32> rect, const irr::core::rect<irr::s32>& bounds);
