#pragma once

#include "foundation/math/angles.h"
#include "procedures/course/CourseElement.h"

// Turns at a set rate. Altitudes in metres, courses in degrees, speeds in knots, rates in degrees per second.
// Any speed and rate give a finite list of finite numbers: their signs are ignored, and 0 counts as 1.

inline constexpr double standardTurnRate = 3;

/// Degrees from one point of a procedure's turn to the next.
inline constexpr double turnStepDegrees = 15;

/// In metres.
double calcTurnRadius(double groundSpeed, double turnRate);

/// The shorter way round, at 1 °/s or more. A reversal, to within a degree, goes as `leftOnReversal` says.
CourseList calcTurn(const ChartPosition& start, double startCourse, double endCourse, double turnRate,
                    double groundSpeed, double altitudeStart, double altitudeEnd, bool isEntry,
                    double stepDegrees, bool leftOnReversal);

/// A few seconds straight on, a turn towards the target and a line to it. Only the line where the target is
/// too close to turn to.
CourseList calcDirectWithStartingTurn(const ChartPosition& from, double course, const ChartPosition& to,
                                      double stepDegrees, double groundSpeed, double turnRate,
                                      double altitudeFrom, double altitudeTo, bool isEntry);

/// Who flies inside of a circuit turns out by no more than this to come back to it.
inline constexpr double widestTurnOutDeg = 30;

/// Degrees from one course to another, positive to the inside of a circuit that turns to the left, or to the
/// right.
inline double turnInwards(double fromCourse, double toCourse, bool isLeftCircuit) {
    return Angle180(isLeftCircuit ? fromCourse - toCourse : toCourse - fromCourse);
}
