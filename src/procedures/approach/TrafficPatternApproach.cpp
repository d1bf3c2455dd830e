#include "procedures/approach/TrafficPatternApproach.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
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

/// Where an aircraft that flies the circuit, but inside of what is drawn, is abeam of it. The end when it
/// doesn't.
static CourseList::const_iterator findAbeam(const CourseList& lap, std::size_t finalBegin,
                                            const CourseElement& aircraft, bool isLeftTraffic) {
    constexpr double aboutAlongDeg = 30, besideMetres = 1500, aboveMetres = 100;
    auto nearest = lap.cend();
    double least = besideMetres;
    for (auto point = lap.cbegin(); point != lap.cbegin() + finalBegin; ++point) {
        const double metres = calcDistance2(aircraft.position, point->position);
        if (metres < least && std::abs(Angle180(aircraft.course - point->course)) < aboutAlongDeg &&
            std::abs(aircraft.altitude - point->altitude) <= aboveMetres) {
            nearest = point;
            least = metres;
        }
    }
    const auto isInside = [&] {
        const double bearing = calcBearing2(nearest->position, aircraft.position);
        return turnInwards(nearest->course, bearing, isLeftTraffic) > 0;
    };
    return nearest == lap.cend() || isInside() ? nearest : lap.cend();
}

TrafficPatternApproach::Join TrafficPatternApproach::chooseJoin(const CourseList& lap, std::size_t finalBegin,
                                                                std::size_t landing,
                                                                const CourseElement& aircraft) const {
    const auto measureEntry = [&](const CourseElement& point, double turnRate) {
        return calcEntryLength(aircraft.position, aircraft.course, point.position, point.course,
                               targetGroundSpeed, turnRate);
    };
    const Join nearest{std::ranges::min_element(
                           lap.cbegin(), lap.cbegin() + finalBegin, {},
                           [&](const CourseElement& point) { return measureEntry(point, targetTurnRate); }),
                       targetTurnRate};
    const auto abeam = findAbeam(lap, finalBegin, aircraft, isLeftTraffic_);
    if (abeam == lap.cend()) return nearest;

    // Who flies the circuit further in would be sent round again. He turns onto what lies ahead, if need be
    // tighter than usual, and then has some of the final left.
    constexpr struct {
        double tighter;
        int pointsLeft;
    } turns[] = {{1, 1}, {1.5, 1}, {2, 2}};
    constexpr double mostDetour = 1.6;  // half a circle
    const double halfCircle = std::numbers::pi * calcTurnRadius(targetGroundSpeed, targetTurnRate);
    const auto measureLanding = [&](const Join& join) {
        return measureEntry(*join.point, join.turnRate) +
               calcCourseLength({join.point, lap.cbegin() + landing});
    };
    for (const auto& [tighter, pointsLeft] : turns) {
        const double turnRate = tighter * targetTurnRate;
        const auto end = lap.cbegin() + landing - pointsLeft;
        const auto ahead = std::find_if(abeam, end, [&](const CourseElement& point) {
            return measureEntry(point, turnRate) <
                   mostDetour * calcDistance2(aircraft.position, point.position);
        });
        if (ahead == end) continue;
        const Join join{ahead, turnRate};
        return measureLanding(join) + halfCircle < measureLanding(nearest) ? join : nearest;
    }
    return nearest;
}

void TrafficPatternApproach::calculateCourseList(ChartPosition start, double startAltitude,
                                                 double startCourse) {
    if (!runway || !runway->findAirport(context.chart)) return;
    const TrafficCircuit circuit = makeCircuit();
    CourseList lap = circuit.calcDownwindAndBase();
    const auto finalBegin = lap.size();
    appendCourseList(lap, calcFinalSegment());
    const std::size_t landing = lap.size() - 1;
    appendCourseList(lap, circuit.calcUpwind());
    appendCourseList(lap, circuit.calcCrosswind());

    // An aircraft in the circuit goes on from where it is when the plan is calculated anew. Others join it
    // before the final.
    const CourseElement aircraft{start, startAltitude, startCourse, true};
    constexpr double besideMetres = 650, steeperByFactor = 1.5;
    CourseList list{aircraft};
    auto join = findNext(lap, aircraft, besideMetres, steeperByFactor);
    if (join == lap.cend()) {
        const auto [point, turnRate] = chooseJoin(lap, finalBegin, landing, aircraft);
        join = point;
        list = calcPerfectEntry(start, startAltitude, startCourse, join->position, join->altitude,
                                join->course, targetGroundSpeed, turnRate);
    }

    // The crosswind ends on the first point.
    if (std::next(join) == lap.cend()) join = lap.cbegin();
    const std::size_t begin = list.size();
    list.insert(list.end(), join, lap.cend());
    if (join != lap.cbegin()) list.insert(list.end(), lap.cbegin() + 1, join);
    list.push_back(*join);
    const std::size_t passed = join - lap.cbegin();
    const std::size_t toThreshold = landing - passed + (passed > landing ? lap.size() - 1 : 0);
    const std::size_t nextCircuit = begin + lap.size() - 1 - passed;
    setCourse(std::move(list), {.pattern = CourseOrder::Pattern{begin, begin + toThreshold, nextCircuit}});
}
