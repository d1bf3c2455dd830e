#include "procedures/approach/TrafficPatternApproach.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "foundation/geo/units.h"
#include "procedures/approach/TrafficCircuit.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"
#include "procedures/course/flatMap.h"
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

/// The point that is nearest when the turn onto its course counts double.
static CourseList::const_iterator findJoin(CourseList::const_iterator begin, CourseList::const_iterator end,
                                           const ChartPosition& start, double groundSpeedKnots) {
    constexpr double turnWeight = 2;
    const double speed = std::abs(groundSpeedKnots) * metresPerSecondPerKnot;
    return std::ranges::min_element(begin, end, {}, [&](const CourseElement& point) {
        return calcDistanceMetric(start, point.position, point.course, speed, turnWeight);
    });
}

/// The next point for an aircraft that flies the circuit already; the end when it doesn't. It may be as much
/// too high as a descent of `steepest`, in metres per metre, makes good. In the climb of a go-around it is
/// never too high, else it only passes over the field.
static CourseList::const_iterator findNext(const CourseList& circuit, const CourseElement& aircraft,
                                           double steepest, double farthestMetres) {
    constexpr double widestDeg = 30, besideMetres = 200;
    auto next = circuit.end();
    double nearest = farthestMetres;
    for (auto point = circuit.begin(); point != circuit.end(); ++point) {
        const double metres = calcDistance2(aircraft.position, point->position);
        const double aside = Angle180(calcBearing2(aircraft.position, point->position) - point->course);
        const double descent = point->isEntry ? 0 : steepest * metres;
        if (metres < nearest && std::abs(aside) < widestDeg &&
            metres * std::abs(std::sin(aside / degreesPerRadian)) < besideMetres &&
            std::abs(Angle180(aircraft.course - point->course)) < widestDeg &&
            aircraft.altitude - point->altitude <= descent) {
            next = point;
            nearest = metres;
        }
    }
    return next;
}

void TrafficPatternApproach::calculateCourseList(ChartPosition start, double startAltitude,
                                                 double startCourse) {
    if (!runway || !runway->findAirport(context.chart)) return;
    const TrafficCircuit circuit = makeCircuit();
    CourseList lap = circuit.calcDownwindAndBase();
    const auto finalBegin = lap.size();
    appendCourseList(lap, calcFinalSegment());
    const auto goAroundBegin = lap.size();
    appendCourseList(lap, circuit.calcUpwind());
    appendCourseList(lap, circuit.calcCrosswind());
    const auto goAround = lap.cbegin() + goAroundBegin;

    // An aircraft in the circuit goes on from where it is when the plan is calculated anew. Others join it
    // before the final.
    constexpr double usualSlope = 0.08, steeperByFactor = 1.5;
    const double finalSlope =
        (fafAlt - thresholdElevation) / std::max(calcDistance2(fafPos, threshold), samePlaceMetres);
    const double steepest = steeperByFactor * std::max(finalSlope, usualSlope);
    const CourseElement aircraft{start, startAltitude, startCourse, true};
    const double halfTurnMetres = std::numbers::pi * calcTurnRadius(targetGroundSpeed, standardTurnRate);
    CourseList list{aircraft};
    auto join = findNext(lap, aircraft, steepest, halfTurnMetres);
    if (join == lap.cend()) {
        join = findJoin(lap.cbegin(), lap.cbegin() + finalBegin, start, targetGroundSpeed);
        list = calcPerfectEntry(start, startAltitude, startCourse, join->position, join->altitude,
                                join->course, targetGroundSpeed, targetTurnRate);
    } else if (join >= goAround) {
        list.insert(list.end(), join, lap.cend());
        join = lap.cbegin();
    }

    const std::size_t begin = list.size();
    list.insert(list.end(), join, goAround);
    const std::size_t goal = list.size() - 1;
    list.insert(list.end(), goAround, lap.cend());
    // The crosswind ends on the first point.
    if (join != lap.cbegin()) list.insert(list.end(), lap.cbegin() + 1, join);
    list.push_back(*join);
    setCourse(std::move(list), {.loop = CourseOrder::Loop{begin, goal}});
}
