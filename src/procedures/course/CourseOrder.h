#pragma once

#include <cstddef>
#include <optional>

#include "procedures/course/CourseElement.h"

/// What the points of a course list don't tell: how it goes on after the last one.
struct CourseOrder {
    /// Round and round: the last point is this one again. What lies before is flown once.
    struct Loop {
        std::size_t begin = 0;
        std::size_t goal = 0;  // the fix or threshold in it, to which distance and time count in each lap
        std::size_t end = 0;   // where the leg is finished, unless it never is
    };
    /// Straight on, through the last point and this place.
    struct Line {
        ChartPosition through;
        bool isRunway = false;  // only who comes in along it flies on there; others have missed the end
    };

    std::optional<Loop> loop = {};
    std::optional<Line> line = {};
};
