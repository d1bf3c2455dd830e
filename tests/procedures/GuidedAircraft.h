#pragma once

#include <algorithm>
#include <functional>

#include "foundation/geo/units.h"
#include "procedures/IProcedure.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/turns.h"

/// An aircraft whose pilot knows nothing of the route but a procedure's guidance: the course, how far off it
/// he is and to which side, and the commanded altitude. He flies standard turns and allows for the wind that
/// he sees.
struct GuidedAircraft {
    ChartPosition position;
    double altitude = 1000;  // metres
    double heading = 0;
    double airspeedKnots = 100;
    FlatVector windKnots = {0, 0};  // where it blows to

    static constexpr double stepSecs = 0.5;

    FlatVector getGroundKnots() const { return directionOf(heading) * airspeedKnots + windKnots; }
    double getGroundSpeed() const { return getGroundKnots().getLength(); }
    double getTrack() const { return Angle0to360(courseOf(getGroundKnots())); }
    CourseElement asStart() const { return {position, altitude, heading}; }

    /// The track to the procedure's course line and along it, by what its last update has found.
    double findTrack(const IProcedure& guidance) const {
        constexpr double lookAheadMetres = 350;
        // The side is told as seen from the nose, which may point against the course.
        const bool isAgainst = std::abs(Angle180(heading - guidance.closestCourse)) > 90;
        const double offset = guidance.crossTrackDistance * metresPerNauticalMile;
        const double toLine = guidance.steerRight != isAgainst ? offset : -offset;
        return guidance.closestCourse + std::atan(toLine / lookAheadMetres) * degreesPerRadian * 0.7;
    }

    /// One step.
    void steer(double track, double altitudeFt) {
        constexpr double steepestClimb = 5;
        const double turn = standardTurnRate * stepSecs, climb = steepestClimb * stepSecs;
        heading = Angle0to360(heading + std::clamp(Angle180(track - getTrack()), -turn, turn));
        altitude += std::clamp(altitudeFt * metresPerFoot - altitude, -climb, climb);
        position = fromFlat(position, getGroundKnots() * (metresPerSecondPerKnot * stepSecs));
        position.longitude = Angle180(position.longitude);
    }
    void follow(const IProcedure& guidance) { steer(findTrack(guidance), guidance.commandedAltitude); }

    /// Follows the procedure's course list until `isDone`, which is asked after each update. False when that
    /// takes longer than `seconds`.
    bool fly(IProcedure& procedure, double seconds, const std::function<bool()>& isDone) {
        for (; seconds > 0; seconds -= stepSecs) {
            procedure.updatePosRelated(position, altitude, getGroundSpeed(), heading);
            if (isDone()) return true;
            follow(procedure);
        }
        return false;
    }

    /// Plans the procedure from here, and flies until that says it is finished.
    bool flyToEnd(IProcedure& procedure, double seconds) {
        procedure.calculateCourseList(position, altitude, heading);
        return fly(procedure, seconds, [&] { return procedure.shallSwitchToNextProc(); });
    }
};
