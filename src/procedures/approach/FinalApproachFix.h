#pragma once

#include <variant>

#include "foundation/geo/ChartPosition.h"

/// Where the descent to the threshold begins.
struct FinalApproachFix {
    /// Before the threshold, on a final with that course.
    struct ByDistance {
        double distanceNm;
        double course;
    };
    struct ByElement {
        int elementId;
    };

    std::variant<ByDistance, ByElement, ChartPosition> place;
    double altitude = 0;  // metres
};
