#pragma once

#include <cstddef>
#include <optional>

#include "procedures/course/CourseElement.h"

/// What the points of a course list don't tell: in which order they are flown, and how it goes on after the
/// last one.
struct CourseOrder {
    /// Flown in its order from `begin` on. What lies before leads there, and is flown once.
    struct Pattern {
        std::size_t begin = 0;
        std::size_t goal = 0;  // the fix or threshold in it, to which distance and time count
        std::size_t end = 0;   // where the leg is finished, unless it never is
        bool isLoop = true;    // round and round: the last point is the one at `begin` again
    };
    /// Straight on, through the last point and this place.
    struct Line {
        ChartPosition through;
        /// Past a threshold it's a go-around: level over the runway, and then at this altitude. Only who
        /// comes in along it flies on there; others have missed the end.
        struct GoAround {
            double runwayMetres = 0;
            double altitude = 0;  // metres
        };
        std::optional<GoAround> goAround = {};
    };

    std::optional<Pattern> pattern = {};
    std::optional<Line> line = {};
};
