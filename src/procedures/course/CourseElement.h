#pragma once

#include <vector>

#include "foundation/geo/ChartPosition.h"

/// One point of the way to fly. Its longitude may be off by 360, such as 350 for 10° west.
struct CourseElement {
    ChartPosition position;
    double altitude = 0;   // metres
    double course = 0;     // degrees true; inside a turn it may leave 0 to 360
    bool isEntry = false;  // leads into a procedure's own pattern, and is drawn in another colour
};

/// In flight order, joined by great circles. Curves are many points.
using CourseList = std::vector<CourseElement>;
