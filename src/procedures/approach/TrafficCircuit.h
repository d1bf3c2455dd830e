#pragma once

#include "procedures/course/CourseElement.h"

/// The rectangle around a runway, from the climb over its far end to the final approach fix (FAF). Turns are
/// standard turns; climbs and descents are as steep as the final. Altitudes in metres, courses in degrees.
class TrafficCircuit {
public:
    struct Shape {
        ChartPosition threshold;
        ChartPosition farThreshold;
        double runwayDirection;
        double thresholdElevation;
        double upwindHeight;  // over the far threshold
        ChartPosition fafPos;
        double fafAlt;
        double tpAltitude;  // of the downwind
        bool isLeftTraffic;
        double groundSpeedKnots;
    };
    explicit TrafficCircuit(const Shape& shape);

    // In flight order. Each call calculates its piece anew.

    /// As long as the final, and up to the FAF's altitude. Entry points.
    CourseList calcUpwind() const;
    /// The turn off the upwind, and what is left of the climb. Entry points.
    CourseList calcCrosswind() const;
    /// From the turn onto the downwind to the end of the turn onto the final.
    CourseList calcDownwindAndBase() const;

private:
    double calcFinalCourse() const;
    double calcBaseExtensionMetres() const;
    /// On the crosswind course, from the turn altitude up to that of the downwind.
    void appendSlope(CourseList& list, bool isEntry) const;
    CourseList turn(const ChartPosition& from, double fromCourse, double toCourse, double fromAltitude,
                    double toAltitude, bool isEntry) const;

    const Shape shape_;
    const double crosswindCourse_;
    const double fafDistanceMetres_;
    const double gradient_;  // metres of height per metre
    const double quarterTurnMetres_;
    const double turnAltitude_;  // where the turn onto the crosswind ends and that onto the final begins
};
