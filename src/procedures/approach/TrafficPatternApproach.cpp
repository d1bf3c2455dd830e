#include "procedures/approach/TrafficPatternApproach.h"

#include <algorithm>

#include "foundation/geo/units.h"
#include "procedures/approach/TrafficCircuit.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"
#include "procedures/course/turns.h"
#include "procedures/procedureRecord.h"
#include "shell/Context.h"

TrafficPatternApproach::TrafficPatternApproach(Context& context, const AppRunway& runway,
                                               const FinalApproachFix& fix, bool isLeftTraffic,
                                               double tpAltitude, IProcedureFactory* factory)
    : IApproach(context, runway, fix, factory), isLeftTraffic_(isLeftTraffic), tpAltitude_(tpAltitude) {}

TrafficPatternApproach::TrafficPatternApproach(Context& context, const IniFile* file,
                                               const std::string& section, unsigned index,
                                               IProcedureFactory* factory)
    : IApproach(context, file, section, index, factory) {
    const ProcedureReader record(*file, section, index);
    isLeftTraffic_ = record.getFlag("isLeftTraffic");
    tpAltitude_ = record.getNumber("tpAltitude") + getRiseSince(record);
}

void TrafficPatternApproach::insertInIni(IChart* chart, IniFile* file, const std::string& section,
                                         unsigned index) const {
    IApproach::insertInIni(chart, file, section, index);
    ProcedureWriter record(*file, section, index);
    record.setFlag("isLeftTraffic", isLeftTraffic_);
    record.setNumber("tpAltitude", tpAltitude_);
}

void TrafficPatternApproach::raise(double metres) {
    IApproach::raise(metres);
    tpAltitude_ += metres;
}

TrafficCircuit TrafficPatternApproach::makeCircuit() const {
    constexpr double tolerances = 2, uncheckedMetres = 33;
    return TrafficCircuit({.threshold = threshold,
                           .farThreshold = farThreshold,
                           .runwayDirection = runway->direction,
                           .thresholdElevation = thresholdElevation,
                           .upwindHeight = checkAltitude ? tolerances * altitudeTolerance : uncheckedMetres,
                           .fafPos = fafPos,
                           .fafAlt = fafAlt,
                           .tpAltitude = tpAltitude_,
                           .isLeftTraffic = isLeftTraffic_,
                           .groundSpeedKnots = targetGroundSpeed});
}

/// The first of the points that are nearest when the turn onto their course counts double.
static CourseList::const_iterator findJoin(const CourseList& circuit, const ChartPosition& start,
                                           double groundSpeedKnots) {
    constexpr double turnWeight = 2;
    const double speed = std::abs(groundSpeedKnots) * metresPerSecondPerKnot;
    return std::ranges::min_element(circuit, {}, [&](const CourseElement& point) {
        return calcDistanceMetric(start, point.position, point.course, speed, turnWeight);
    });
}

void TrafficPatternApproach::calculateCourseList(ChartPosition start, double startAltitude,
                                                 double startCourse) {
    if (!runway || !runway->findAirport(context.chart)) return;
    const TrafficCircuit circuit = makeCircuit();
    CourseList toThreshold = circuit.calcDownwindAndBase();
    appendCourseList(toThreshold, calcFinalSegment());
    const auto join = findJoin(toThreshold, start, targetGroundSpeed);

    courseList = calcPerfectEntry(start, startAltitude, startCourse, join->position, join->altitude,
                                  join->course, targetGroundSpeed, targetTurnRate);
    courseList.insert(courseList.end(), join, toThreshold.cend());

    upwindBegin_ = courseList.size();
    appendCourseList(courseList, circuit.calcUpwind());
    upwindEnd_ = courseList.size() - 1;
    hasBeenOnUpwind_ = false;

    appendCourseList(courseList, circuit.calcCrosswind());
    // The crosswind ends on the first point.
    if (join != toThreshold.cbegin()) courseList.insert(courseList.end(), toThreshold.cbegin() + 1, join);
    courseList.push_back(*join);
}

void TrafficPatternApproach::updatePosRelated(ChartPosition position, double altitudeMetres,
                                              double groundSpeedKnots, double headingDegrees) {
    IApproach::updatePosRelated(position, altitudeMetres, groundSpeedKnots, headingDegrees);
    if (closestSegment >= upwindBegin_ && closestSegment < upwindEnd_) hasBeenOnUpwind_ = true;
}
