#pragma once

#include "foundation/irrlicht.h"

/// Cuts polygons without holes into triangles.
class Triangulate {
public:
    using Points = irr::core::array<irr::core::vector2df>;

    /// Positive when the polygon runs from the x axis to the y axis, negative the other way round.
    static float Area(const Points& contour);

    /// Appends the corners of the triangles, three by three, within the capacity of `result`; it never grows.
    /// The outline may touch itself. False when it crosses itself or the capacity is used up: the result then
    /// holds a part of the triangles.
    static bool Process(const Points& contour, Points& result);
};

/// Cuts a line to the part in a rectangle, edges included. False when there is none; the ends then mean
/// nothing. Coordinates up to a thousand million.
bool clipline(int& x0, int& y0, int& x1, int& y1, int xmin, int xmax, int ymin, int ymax);
