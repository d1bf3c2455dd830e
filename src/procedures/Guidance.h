#pragma once

#include <cmath>
#include <cstddef>
#include <limits>
#include <optional>
#include <vector>

#include "foundation/geo/units.h"
#include "procedures/LegEnd.h"
#include "procedures/course/CourseOrder.h"

/// A course, and what an aircraft is told along it: where to steer, how far it is, and the course's altitude.
/// Main thread only.
class Guidance {
public:
    /// The plan leaves the altitude open: a leg keeps the one at which it starts. As a limit: none.
    static constexpr double autoAltitude = std::numeric_limits<double>::max();
    static constexpr double lowestAltitude = std::numeric_limits<double>::lowest();

    virtual ~Guidance() = default;
    Guidance(const Guidance&) = delete;
    Guidance& operator=(const Guidance&) = delete;

    // The course list

    /// Valid until the next calculateCourseList() or leadFrom().
    const CourseList& getCourseList() const { return courseList; }
    /// Nautical miles.
    double calcTotalLength() const;
    // (0, 0) without a course list.
    virtual ChartPosition getStartPosition() const;
    virtual ChartPosition getFinalPosition() const;

    struct ClosestPoint {
        ChartPosition position;
        double course = 0;        // of its segment, -180 to 180
        double altitude = 0;      // metres
        double gradient = 0;      // metres of climb per metre over the ground
        double distance = 0;      // metres over the ground from the position asked for
        std::size_t segment = 0;  // it lies between this point of the list and the next
    };
    /// The point of the course list that is closest in space. None with fewer than two points.
    std::optional<ClosestPoint> findClosest(const ChartPosition& position, double altitudeMetres) const;
    /// The same of what hasn't been flown yet. None where that lies behind the aircraft.
    std::optional<ClosestPoint> findAhead(const ChartPosition& position, double altitudeMetres) const;

    // The list's altitudes, in metres. From some point on the plan sets them; up to there the list climbs or
    // descends evenly.

    /// The first that the plan sets, or the top of a climb that begins there; `autoAltitude` when it sets
    /// none.
    double getPlannedAltitude() const { return plannedAltitude; }
    /// Whether the aircraft has come in along the list, which ends there.
    bool isPastThreshold() const;
    /// The highest that the plan sets; `autoAltitude` when it sets none, and past a threshold.
    double getPlannedTop() const;
    /// Whether the aircraft is still on the way to that point, or to the end when there is none.
    bool isBeforePlanned() const { return closestSegment < plannedPoint; }
    /// Less than a nautical mile before it.
    bool isNearPlanned() const;
    /// Before it, and the plan climbs from there.
    bool joinsClimb() const;
    /// Before it: leads evenly on from this altitude at the aircraft.
    void leadFrom(double metres);

    // Along the list

    /// The leg begins, maybe once more; or right behind the one that has been flown.
    void restart() { legEnd.restart(); }
    void startBehind(const Guidance& flown) { legEnd.restart(&flown.legEnd); }
    void setChosenNow() { legEnd.setChosenNow(); }
    /// Where the next leg leads, if there is one.
    void setNextTarget(const std::optional<ChartPosition>& target) { legEnd.setNext(target); }
    void setAirports(const LegEnd::Airports& airports) { legEnd.setAirports(airports); }
    void setHighAboveGround(bool isHigh) { legEnd.setHighAboveGround(isHigh); }
    /// Works out all that follows. Once a frame for the current procedure; allocates nothing. A ground speed
    /// that isn't a number is unknown: the aircraft may be flying.
    virtual void updatePosRelated(ChartPosition position, double altitudeMetres, double groundSpeedKnots,
                                  double headingDegrees);
    /// Nobody knows where the aircraft is: takes back what the last update found.
    void OnPositionLost();
    /// The aircraft needs another course: it has missed the runway, or is farther off than this one ever
    /// leads.
    bool hasLeftCourse() const { return leftCourse; }
    /// True once for each update that found the leg finished.
    virtual bool shallSwitchToNextProc();

    double getBearing() const { return bearing; }
    double getLength() const { return length; }
    int getETE() const { return ete; }
    // What the pilot sees of these. Behind a threshold the line leads away, and nothing is left of it: then
    // it is the way back there.
    double getShownBearing() const { return wayBack ? wayBack->bearing : bearing; }
    double getShownLength() const { return wayBack ? wayBack->length : length; }
    /// He has left the altitude that he is told.
    bool getAltitudeWarning() const {
        return checkAltitude && std::abs(altitudeDeviation) * metresPerFoot > altitudeTolerance;
    }
    bool getCourseWarning() const { return courseWarning; }
    bool getGroundSpeedWarning() const { return groundSpeedWarning; }

    // How it is to be flown

    double targetTurnRate = 3;         // degrees per second
    double targetGroundSpeed = 115;    // knots
    double positionTolerance = 15.24;  // metres
    double altitudeTolerance = 15.24;  // metres
    double speedTolerance = 10;        // knots
    bool checkAltitude = false;
    bool checkCourse = false;
    bool checkGroundSpeed = false;

    // What the last update found. None of it counts while `length` is negative.

    double bearing = -1;  // degrees to the steering position; -1: none
    double length = -1;   // nautical miles through the steering position to the end, or a loop's goal
    int ete = -1;         // seconds for that way; -1 also while the aircraft stands, and past a line's target
    ChartPosition closestPosition;
    double closestCourse = 0;
    double closestAltitude = 0;
    double closestGradient = 0;
    bool fliesAway = false;          // against the course, or too high to land along it
    ChartPosition steeringPosition;  // the next real turn, else the end or the line beyond it
    double crossTrackDistance = 0;   // nautical miles, never negative
    bool steerRight = false;         // the course line lies to the right, or the aircraft is on it
    double commandedAltitude = 0;    // feet; the course's, until ToldAltitude raises it
    double altitudeDeviation = 0;    // feet above the commanded altitude

protected:
    Guidance() = default;
    /// Progress begins anew at the first point. `isAuto`: the plan sets no altitude on the list.
    void setCourse(CourseList list, const CourseOrder& order, bool isAuto);

private:
    /// Beyond the end of the list, on the line as which the course goes on.
    struct PlaceOnLine {
        ClosestPoint closest;
        ChartPosition ahead;  // where to steer
        double rest;          // metres to the target; 0 when that has been passed
    };

    struct WayBack {
        double bearing, length;
    };

    bool isPastEnd() const { return closestSegment + 1 == courseList.size(); }
    bool isLoop() const { return courseOrder.pattern && courseOrder.pattern->isLoop; }
    bool isHolding() const {
        return courseOrder.pattern && courseOrder.pattern->goal == courseOrder.pattern->begin;
    }
    std::size_t getNext(std::size_t point) const;
    const ChartPosition& getTarget() const {
        return courseOrder.pattern ? courseList[courseOrder.pattern->goal].position
                                   : courseList.back().position;
    }
    void measureCourse();
    void splitAtAircraft();
    void findPlannedAltitude(bool isAuto);
    ClosestPoint findInOrder(const ChartPosition& position, double altitudeMetres, double heading) const;
    std::optional<ClosestPoint> findFlown(const ClosestPoint& held, const ChartPosition& position,
                                          double altitudeMetres, double heading) const;
    bool isToJoin(std::size_t segment, const ChartPosition& position, double heading) const;
    ClosestPoint skipCutCorner(const ClosestPoint& closest, const ChartPosition& position,
                               double altitudeMetres, double heading);
    std::optional<std::size_t> findEndOfStraight(std::size_t segment) const;
    std::size_t findSteeringPoint(const ClosestPoint& closest, const ChartPosition& position) const;
    double measureAhead(std::size_t from, std::size_t to) const;
    double calcRestMetres(const ChartPosition& position, std::size_t segment,
                          std::size_t steeringPoint) const;
    std::optional<PlaceOnLine> findOnLine(const ClosestPoint& onList, const ChartPosition& position,
                                          double altitudeMetres, double heading) const;
    bool isOnFinal() const;
    bool isBesideRunway(const ClosestPoint& place, const ChartPosition& position, double altitudeMetres,
                        double heading) const;
    bool isFarOff(const ChartPosition& position) const;
    bool isTooHighToLand(const ClosestPoint& place, double altitudeMetres) const;
    void calculateCrossTrack(const ClosestPoint& closest, const ChartPosition& position, double heading);
    void calculateAltitudes(const ClosestPoint& closest, const ChartPosition& position, double altitude,
                            double heading);
    bool isAtEnd(const ClosestPoint& closest, const ChartPosition& position, double heading) const;

    CourseList courseList;
    CourseOrder courseOrder;
    std::vector<double> metresTo;  // each point of the list, from the first along the course
    double reachMetres = 0;        // from the target to the farthest point
    std::size_t plannedPoint = 0;  // the first whose altitude is set; the list's size when none is
    double plannedAltitude = autoAltitude;
    /// How far the aircraft has come, as in ClosestPoint. The last point stands for the line beyond it.
    std::size_t closestSegment = 0;
    std::optional<std::size_t> skippedTo;  // the segment to which a cut corner leads
    bool hasJoined = false;                // a circuit: he has flown along its downwind, or the way there
    LegEnd legEnd;
    std::optional<WayBack> wayBack;  // to the threshold behind the aircraft
    bool courseWarning = false;
    bool groundSpeedWarning = false;
    bool leftCourse = false;
    bool switchPending = false;
};
