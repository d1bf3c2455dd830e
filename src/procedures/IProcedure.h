#pragma once

#include <cstddef>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "procedures/course/CourseOrder.h"

class IChart;
class IniFile;
class IProcedureFactory;

/// One leg of the flight plan: a target, the course list that leads there, and the guidance along that list.
/// Main thread only.
class IProcedure {
public:
    enum Type { TYPE_NULL, TYPE_DIRECT, TYPE_HOLDING, TYPE_APPROACH, TYPE_INTERCEPT };
    /// The numbers are those of saved plans.
    enum LocationType : int { LOCATION_NONE, LOCATION_POSITION, LOCATION_CHART_ELEMENT };

    /// As target altitude: the leg keeps the altitude with which it starts.
    static constexpr double autoAltitude = std::numeric_limits<double>::max();
    static constexpr double lowestAltitude = std::numeric_limits<double>::lowest();

    virtual ~IProcedure() = default;
    IProcedure(const IProcedure&) = delete;
    IProcedure& operator=(const IProcedure&) = delete;

    virtual std::string getName() const = 0;
    virtual Type getType() const = 0;

    // The target. After a change the plan's course lists have to be calculated anew.

    LocationType getLocationType() const { return locationType; }
    int getLocationChartIndex() const { return locationChartIndex; }
    ChartPosition getLocationPosition() const { return locationPosition; }

    virtual bool isDraggable() const { return locationType != LOCATION_NONE; }
    virtual void dragTo(const ChartPosition& position);
    /// Does nothing without a chart or without that element.
    virtual void dragTo(IChart* chart, int chartIndex);
    /// The target element has got another id. With `noChartElement` it is gone, and its place stays the
    /// target.
    virtual void renumberTarget(int chartIndex);
    /// The chart has changed: takes over the target element as it is now. True when it lies elsewhere.
    virtual bool renewTarget(IChart& chart);

    /// Whether the user may set the target's altitude, which is in metres or `autoAltitude`.
    virtual bool isLocationAltitudeMutable() const { return false; }
    virtual void setLocationAltitude(double metres) { locationAltitude = metres; }
    virtual double getLocationAltitude() const { return locationAltitude; }
    /// The altitude with which a leg begins at least, in metres, and whether the plan sets it.
    struct Begin {
        double altitude = lowestAltitude;
        bool isPlanned = false;
    };
    /// That of the leg behind this one. `before` is this one's.
    virtual Begin getNextBegin(const Begin& before) const {
        return locationAltitude == autoAltitude ? Begin{before.altitude} : Begin{locationAltitude, true};
    }

    // The course list

    /// Builds it for an aircraft at `start`, with an altitude in metres and a course in degrees.
    virtual void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) = 0;
    /// Valid until the next calculateCourseList().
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

    // The list's altitudes, in metres. The plan sets them from a point on; what lies before leads there.

    /// The first that it sets, or the top of a climb that begins there; `autoAltitude` when it sets none.
    double getPlannedAltitude() const { return plannedAltitude; }
    /// Whether the aircraft has come in to the list's end, a threshold, and passed it.
    bool isBehindRunway() const;
    /// The highest that it sets; no limit behind a runway.
    double getPlannedTop() const;
    /// Whether the aircraft is still on the way to that point, or to the end when there is none.
    bool isBeforePlanned() const { return closestSegment < plannedPoint; }
    /// Less than a mile before it.
    bool isAlmostPlanned() const;
    /// Before it, and the plan climbs from there.
    bool joinsClimb() const;
    /// Before it: leads evenly on from this altitude at the aircraft.
    void leadFrom(double metres);

    // Guidance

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
    bool getAltitudeWarning() const { return altitudeWarning; }
    bool getCourseWarning() const { return courseWarning; }
    bool getGroundSpeedWarning() const { return groundSpeedWarning; }

    /// Writes the procedure as number `index` of a saved plan. The chart may be null.
    virtual void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const;

    // Settings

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
    ChartPosition steeringPosition;  // the next real turn, else the end or the line behind it
    double crossTrackDistance = 0;   // nautical miles, never negative
    bool steerRight = false;         // the course line lies to the right, or the aircraft is on it
    double commandedAltitude = 0;    // feet; the course's, until ToldAltitude raises it
    double altitudeDeviation = 0;    // feet above the commanded altitude

protected:
    /// With the factory's general values. The factory outlives its procedures.
    explicit IProcedure(IProcedureFactory* factory);
    /// As insertInIni() wrote it. A target that the chart no longer has becomes a free position.
    IProcedure(IChart* chart, IProcedureFactory* factory, const IniFile* file, const std::string& section,
               unsigned index);

    /// For constructors: makes an element the target, at (0, 0) when the chart hasn't got it.
    void setTarget(IChart* chart, int chartIndex);
    /// The target has changed.
    virtual void recalculateName(IChart* /*chart*/) {}

    /// The aircraft is where the list begins.
    void setCourse(CourseList list, const CourseOrder& order = {});

    LocationType locationType = LOCATION_NONE;
    int locationChartIndex = 0;
    ChartPosition locationPosition;
    double locationAltitude = autoAltitude;
    IProcedureFactory* const factory;

private:
    /// Behind the end of the list, on the line as which the course goes on.
    struct PlaceOnLine {
        ClosestPoint closest;
        ChartPosition ahead;  // where to steer
        double rest;          // metres to the target; 0 when that has been passed
    };

    bool isLoop() const { return courseOrder.pattern && courseOrder.pattern->isLoop; }
    std::size_t getNext(std::size_t point) const;
    const ChartPosition& getTarget() const {
        return courseOrder.pattern ? courseList[courseOrder.pattern->goal].position
                                   : courseList.back().position;
    }
    void measureCourse();
    void splitAtAircraft();
    void findPlannedAltitude();
    ClosestPoint findInOrder(const ChartPosition& position, double altitudeMetres, double heading) const;
    ClosestPoint skipCutCorner(const ClosestPoint& closest, const ChartPosition& position,
                               double altitudeMetres, double heading);
    std::size_t findSteeringPoint(const ClosestPoint& closest, const ChartPosition& position) const;
    double calcRestMetres(const ChartPosition& position, std::size_t segment,
                          std::size_t steeringPoint) const;
    std::optional<PlaceOnLine> findOnLine(const ClosestPoint& onList, const ChartPosition& position,
                                          double altitudeMetres, double heading) const;
    bool isBesideRunway(const ChartPosition& position) const;
    bool isFarOff(const ChartPosition& position) const;
    bool isTooHighToLand(const ClosestPoint& place, double altitudeMetres) const;
    void calculateCrossTrack(const ClosestPoint& closest, const ChartPosition& position, double heading);
    void calculateAltitudes(const ClosestPoint& closest, const ChartPosition& position, double altitude,
                            double heading);
    bool isFinished(const ClosestPoint& closest, const ChartPosition& position, double heading) const;

    CourseList courseList;
    CourseOrder courseOrder;
    std::vector<double> metresTo;  // each point of the list, from the first along the course
    double reachMetres = 0;        // from the target to the farthest point
    std::size_t plannedPoint = 0;  // the first whose altitude is set; the list's size when none is
    double plannedAltitude = autoAltitude;
    /// How far the aircraft has come, as in ClosestPoint. The last point stands for the line behind it.
    std::size_t closestSegment = 0;
    std::optional<std::size_t> skippedTo;  // the segment to which a cut corner leads
    bool altitudeWarning = false;
    bool courseWarning = false;
    bool groundSpeedWarning = false;
    bool leftCourse = false;
    bool switchPending = false;
};
