#pragma once

#include <string>

#include "procedures/Guidance.h"

class IChart;
class IniFile;
class IProcedureFactory;

/// One leg of the flight plan: a target, and the guidance that leads there. Main thread only.
class IProcedure : public Guidance {
public:
    enum Type { TYPE_NULL, TYPE_DIRECT, TYPE_HOLDING, TYPE_APPROACH, TYPE_INTERCEPT };
    /// The numbers are those of saved plans.
    enum LocationType : int { LOCATION_NONE, LOCATION_POSITION, LOCATION_CHART_ELEMENT };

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
    /// From a runway everybody climbs so many metres first, wherever the leg leads.
    static constexpr double climbOutMetres = 1000 * metresPerFoot;
    /// The least altitudes at which a leg begins, in metres.
    struct Begin {
        double altitude = lowestAltitude;  // unless the leg leads lower
        bool isPlanned = false;            // the plan sets that
        double climbOut = lowestAltitude;  // behind a runway
    };
    /// Those of the next leg. `own` are this one's.
    virtual Begin getNextBegin(const Begin& own) const {
        return locationAltitude == autoAltitude ? Begin{own.altitude} : Begin{locationAltitude, true};
    }

    /// Builds the course list for an aircraft at `start`, with an altitude in metres and a course in degrees.
    virtual void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) = 0;

    /// Writes the procedure as number `index` of a saved plan. The chart may be null.
    virtual void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const;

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

    /// For calculateCourseList(). Progress begins anew at the first point.
    void setCourse(CourseList list, const CourseOrder& order = {});

    LocationType locationType = LOCATION_NONE;
    int locationChartIndex = 0;
    ChartPosition locationPosition;
    double locationAltitude = autoAltitude;
    IProcedureFactory* const factory;
};
