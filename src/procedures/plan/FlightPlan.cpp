#include "procedures/plan/FlightPlan.h"

#include <algorithm>
#include <limits>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "sensors/records/Altitude_Data.h"

FlightPlan::Place FlightPlan::find(const IProcedure* procedure) {
    return std::ranges::find(procedures_, procedure, &std::unique_ptr<IProcedure>::get);
}

bool FlightPlan::contains(const IProcedure* procedure) const {
    return std::ranges::any_of(procedures_, [=](const auto& leg) { return leg.get() == procedure; });
}

bool FlightPlan::isProcedureTarget(int chartIndex) const {
    const IProcedure& current = *getCurrentProcedure();
    return current.getLocationType() == IProcedure::LOCATION_CHART_ELEMENT &&
           current.getLocationChartIndex() == chartIndex;
}

/// Makes a leg of the plan the current one.
void FlightPlan::begin(Place place) {
    current_ = place;
    getCurrentProcedure()->restart();
}

void FlightPlan::insertAsCurrent(Place place, std::unique_ptr<IProcedure> procedure) {
    current_ = procedures_.insert(place, std::move(procedure));
    getCurrentProcedure()->setChosenNow();
    OnPlanChanged();
}

void FlightPlan::append(std::unique_ptr<IProcedure> procedure) {
    procedures_.push_back(std::move(procedure));
    if (procedures_.size() == 1) current_ = procedures_.begin();
}

void FlightPlan::addProcedure(std::unique_ptr<IProcedure> procedure) {
    insertAsCurrent(procedures_.end(), std::move(procedure));
}

void FlightPlan::addProcedureAfterCurrent(std::unique_ptr<IProcedure> procedure) {
    insertAsCurrent(procedures_.empty() ? current_ : std::next(current_), std::move(procedure));
}

void FlightPlan::addProcedureBeforeCurrent(std::unique_ptr<IProcedure> procedure) {
    insertAsCurrent(current_, std::move(procedure));
}

void FlightPlan::replaceCurrentProcedure(std::unique_ptr<IProcedure> procedure) {
    insertAsCurrent(procedures_.empty() ? current_ : erase(current_), std::move(procedure));
}

void FlightPlan::addProcedureBeforeOther(std::unique_ptr<IProcedure> procedure, const IProcedure* other) {
    const Place place = find(other);
    const bool isAfterCurrent =
        std::distance(procedures_.begin(), current_) < std::distance(procedures_.begin(), place);
    const Place inserted = procedures_.insert(place, std::move(procedure));
    if (!isAfterCurrent) current_ = inserted;
    OnPlanChanged();
}

/// Nautical miles. While nobody knows how the first leg is reached, the straight ways between the targets
/// count.
double FlightPlan::recalculateLength() {
    double length = 0;
    if (chainCourseLists()) {
        for (const auto& procedure : procedures_) length += procedure->calcTotalLength();
        return length;
    }
    for (Place place = current_; std::next(place) != procedures_.end(); ++place)
        length += calcDistance2((*place)->getLocationPosition(), (*std::next(place))->getLocationPosition());
    return length / metresPerNauticalMile;
}

/// Nautical miles of the whole plan with the candidate, a list of one, before `place`.
double FlightPlan::calcProcInsertionFPLLen(Procedures& candidate, Place place) {
    const Place current = current_, tried = candidate.begin();
    procedures_.splice(place, candidate);
    if (place == current) current_ = tried;
    const double length = recalculateLength();
    candidate.splice(candidate.end(), procedures_, tried);
    current_ = current;
    return length;
}

void FlightPlan::insertShortest(std::unique_ptr<IProcedure> procedure) {
    Procedures candidate;
    candidate.push_back(std::move(procedure));
    constexpr double roundingNm = 0.01;
    double shortest = std::numeric_limits<double>::max();
    Place best = procedures_.end();
    for (Place place = current_;; ++place) {
        if (const double length = calcProcInsertionFPLLen(candidate, place); length < shortest - roundingNm) {
            shortest = length;
            best = place;
        }
        if (place == procedures_.end()) break;
    }
    addProcedureBeforeOther(std::move(candidate.front()), best == procedures_.end() ? nullptr : best->get());
}

/// Returns the place that followed.
FlightPlan::Place FlightPlan::erase(Place place) {
    OnProcedureRemoved();
    const bool isCurrent = place == current_;
    const Place next = procedures_.erase(place);
    if (isCurrent) begin(next != procedures_.end() || procedures_.empty() ? next : std::prev(next));
    return next;
}

void FlightPlan::deleteCurrentProcedure() { deleteProcedure(getCurrentProcedure()); }

void FlightPlan::deleteProcedure(const IProcedure* procedure) {
    const Place place = find(procedure);
    if (place == procedures_.end()) return;
    erase(place);
    OnPlanChanged();
}

void FlightPlan::clear() {
    while (!procedures_.empty()) erase(procedures_.begin());
}

void FlightPlan::deleteAllProcedures() {
    clear();
    OnPlanChanged();
}

bool FlightPlan::deleteShortProcedures(double minimumLengthNm) {
    const std::size_t before = procedures_.size();
    for (Place place = procedures_.begin(); place != procedures_.end();) {
        const bool isShort =
            !(*place)->getCourseList().empty() && (*place)->calcTotalLength() < minimumLengthNm;
        place = isShort && place != current_ ? erase(place) : std::next(place);
    }
    if (procedures_.size() == before) return false;
    OnPlanChanged();
    return true;
}

void FlightPlan::nextProcedure() {
    if (procedures_.empty() || std::next(current_) == procedures_.end()) return;
    const IProcedure& flown = **current_++;
    toldAltitude_.keep(flown);
    getCurrentProcedure()->startBehind(flown);
    OnPlanChanged();
}

void FlightPlan::previousProcedure() {
    if (current_ == procedures_.begin()) return;
    begin(std::prev(current_));
    getCurrentProcedure()->setChosenNow();
    OnPlanChanged();
}

void FlightPlan::setCurrentProcedure(int index) {
    if (index >= getProcedureCount()) return;
    const bool isBack = index < std::distance(procedures_.begin(), current_);
    begin(std::next(procedures_.begin(), std::max(index, 0)));
    if (isBack) getCurrentProcedure()->setChosenNow();
}

void FlightPlan::moveCurrentProcedureBackwards() {
    if (current_ != procedures_.begin()) procedures_.splice(std::prev(current_), procedures_, current_);
}

void FlightPlan::moveCurrentProcedureForwards() {
    if (procedures_.empty() || std::next(current_) == procedures_.end()) return;
    procedures_.splice(current_, procedures_, std::next(current_));
}

/// How high he climbs from a runway near `start`: no higher than the next altitude that the pilot has set, or
/// than the circuit of the same field. Where he has set that of the runway, or a lower one, it comes later.
double FlightPlan::findClimbOut(Place leg, const ChartPosition& start, const IProcedure::Begin& begin) const {
    constexpr double sameFieldMetres = 3 * metresPerNauticalMile;
    constexpr double lowestMetres = 300 * metresPerFoot;  // a lower one is meant for a lower field
    const double runway = begin.climbOut - IProcedure::climbOutMetres;
    const auto isAbove = [&](double metres) { return metres >= runway + lowestMetres; };
    if (begin.isPlanned && isAbove(begin.altitude)) return std::min(begin.climbOut, begin.altitude);
    for (; leg != procedures_.end(); ++leg) {
        const IProcedure& next = **leg;
        if (next.getType() == IProcedure::TYPE_APPROACH) {
            const double top = next.getPlannedTop();
            const bool isHere =
                isAbove(top) && calcDistance2(next.getLocationPosition(), start) <= sameFieldMetres;
            return isHere ? std::min(begin.climbOut, top) : begin.climbOut;
        }
        const double set = next.getLocationAltitude();
        if (set != IProcedure::autoAltitude && isAbove(set)) return std::min(begin.climbOut, set);
    }
    return begin.climbOut;
}

bool FlightPlan::chainCourseLists() {
    const std::optional<CourseElement> known = findStart();
    // Before the first fix the pilot looks at the plan from its first target on.
    CourseElement start =
        known.value_or(CourseElement{getCurrentProcedure()->getLocationPosition(), Altitude_Data().altitude});
    bool hasCourse = known.has_value();
    IProcedure::Begin begin = toldAltitude_.getBegin();
    for (Place place = current_; place != procedures_.end(); ++place) {
        IProcedure& procedure = **place;
        if (!hasCourse) start.course = calcBearing2(start.position, procedure.getLocationPosition());
        procedure.calculateCourseList(start.position, start.altitude, start.course);
        begin.climbOut = findClimbOut(place, start.position, begin);
        const double floor = ToldAltitude::beginLeg(procedure, start.altitude, begin);
        if (place == current_) toldAltitude_.restart(floor);
        begin = procedure.getNextBegin(begin);
        const Place next = std::next(place);
        procedure.setNextTarget(next == procedures_.end() ? std::nullopt
                                                          : std::optional((*next)->getLocationPosition()));
        if (!procedure.getCourseList().empty()) start = procedure.getCourseList().back();
        hasCourse = hasCourse || procedure.calcTotalLength() * metresPerNauticalMile >= samePlaceMetres;
    }
    return known.has_value();
}

bool FlightPlan::followAltitude(const Track& track) {
    IProcedure& current = *getCurrentProcedure();
    if (!toldAltitude_.follow(current, track)) return false;
    const double metres = current.getCourseList().back().altitude;
    for (Place leg = current_;
         (*leg)->getPlannedAltitude() == IProcedure::autoAltitude && ++leg != procedures_.end();)
        ToldAltitude::beginLeg(**leg, metres, {});
    return true;
}
