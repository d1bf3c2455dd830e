#pragma once

#include <gtest/gtest.h>

#include <cmath>

#include "procedures/course/CourseElement.h"
#include "procedures/course/flatMap.h"

inline constexpr ChartPosition origin{10, 50};

/// Metres from the origin.
inline ChartPosition at(double east, double north) { return fromFlat(origin, {east, north}); }

inline testing::AssertionResult isAt(const ChartPosition& position, double east, double north,
                                     double metres = 5) {
    const FlatVector actual = toFlat(origin, position);
    if (actual.getDistanceFrom({east, north}) <= metres) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is at " << actual.X << ", " << actual.Y;
}

inline testing::AssertionResult isCourse(double actual, double expected, double degrees = 0.3) {
    if (std::abs(Angle180(actual - expected)) <= degrees) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is " << actual;
}

/// Of two points or more, but not endless, and all its numbers are numbers.
inline testing::AssertionResult isSound(const CourseList& list) {
    if (list.size() < 2 || list.size() > 2000) return testing::AssertionFailure() << list.size() << " points";
    for (const CourseElement& point : list)
        if (!std::isfinite(point.position.longitude + point.position.latitude + point.altitude +
                           point.course))
            return testing::AssertionFailure() << "point " << &point - list.data() << " isn't finite";
    return testing::AssertionSuccess();
}
