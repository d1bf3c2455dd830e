#include "procedures/ProcedureManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "charts/IChart.h"
#include "charts/chartElementId.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/WaypointElement.h"
#include "foundation/clock.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "graphics/meshes.h"
#include "procedures/boxes/ProcedureBoxes.h"
#include "procedures/dialogs/ProcedureDialog.h"
#include "procedures/ownAircraft.h"
#include "procedures/plan/corridor.h"
#include "procedures/profile/sampleRoute.h"
#include "procedures/search/SearchBoxHandler.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "terrain/PointCall.h"
#include "terrain/TerrainManager.h"

static std::unique_ptr<ProcedureBoxes> makeBoxes(const Context& context) {
    const std::string model = context.getPath("media/rect.b3d");
    return std::make_unique<ProcedureBoxes>(
        *context.device->getVideoDriver(),
        getMeshHWMapped(*context.device->getSceneManager(), model.c_str()));
}

ProcedureManager::ProcedureManager(Context& context)
    : context_(context),
      savedPlans_(context.getPath("data/fpl.ini")),
      recent_(context.getPath("data/recent")),
      profile_(*context.device->getVideoDriver()),
      searchBox_(std::make_unique<SearchBoxHandler>(context)),
      dialog_(std::make_unique<ProcedureDialog>(context, *searchBox_)),
      boxes_(makeBoxes(context)) {}

ProcedureManager::~ProcedureManager() {
    if (context_.screen) context_.screen->OnProcedureNodesDelete();
    clear();  // before their factories
}

// Factories

void ProcedureManager::addProcedureFactory(std::unique_ptr<IProcedureFactory> factory) {
    factories_.push_back(std::move(factory));
}

IProcedureFactory* ProcedureManager::findProcedureFactorybyType(IProcedure::Type type) const {
    const auto factory = std::ranges::find(factories_, type, &IProcedureFactory::getType);
    return factory == factories_.end() ? nullptr : factory->get();
}

bool ProcedureManager::areProceduresPossible(IChartElement* element) const {
    if (const auto* waypoint = elementCast<WaypointElement>(element); waypoint && !waypoint->isPublic)
        return false;
    return std::ranges::any_of(factories_,
                               [=](const auto& factory) { return factory->areProceduresPossible(element); });
}

// Editing

bool ProcedureManager::edit(const std::function<void(FlightPlan&)>& change, bool keepAirspaces) {
    const ToldAltitude next =
        mayBeFlying() ? getToldAltitude().forNextPlan(findAirportElevation()) : ToldAltitude{};
    change(*this);
    getToldAltitude() = next;
    return calculateCourseList(true, keepAirspaces);
}

void ProcedureManager::insert(std::unique_ptr<IProcedure> procedure, bool whereShortest) {
    const auto place = whereShortest ? &FlightPlan::insertShortest : &FlightPlan::addProcedureAfterCurrent;
    edit([&](FlightPlan& plan) { (plan.*place)(std::move(procedure)); });
}

// Flying

void ProcedureManager::Update(bool newCourseList) {
    if (plannedWith_ != StartQuality::Complete && rateCourseStart(*context_.sensorManager) > plannedWith_) {
        if (plannedWith_ == StartQuality::Chosen) getToldAltitude() = {};
        calculateCourseList(true, false);
    }
    IProcedure& current = *getCurrentProcedure();
    updateTrack();
    if (&current == getNullProcedure())
        followAltitude(track_);
    else
        guide(current);
    updateBoxes(current, newCourseList);
    if (current.shallSwitchToNextProc() && track_.isSure()) nextProcedure();
    if (getCurrentProcedure() == &current) {
        if (newCourseList) return;
        const bool hasTakenOff = noticeTakeOff();
        if (getToldAltitude().getFlown().hasBegunToRise() || hasTakenOff)
            if (const auto runway = findRunwayElevation()) getToldAltitude().leaveRunway(*runway);
        if (needsOtherCourse(current))
            getToldAltitude().goAround(current);
        else if (!hasTakenOff)
            return;
    } else if (const AirportElement* const airport = findAirport(current)) {
        destinationWatch_.OnPassed(*airport);
    }
    calculateCourseList(true, false);
}

/// Metres.
static std::optional<double> getElevation(const AirportElement& airport, int id) {
    const bool isOwn = id < 0;  // the form for those begins with 0
    const bool isKnown =
        airport.elevationFt != AirportElement::unknownElevation && !(isOwn && airport.elevationFt == 0);
    return isKnown ? std::optional(airport.elevationFt * metresPerFoot) : std::nullopt;
}

/// Once a frame, also without a plan. True when he takes off: he gets fast, or climbs against a strong wind.
/// Who taxies fast doesn't. Nor does who circles in a wind, though he gets nearly as slow, or who only sinks
/// from a hill.
bool ProcedureManager::noticeTakeOff() {
    constexpr double slowTaxiKnots = 10;
    const SensorManager& sensors = *context_.sensorManager;
    if (!findOwnPosition(sensors) || !track_.isSure()) return false;
    const std::optional<double> knots = findOwnGroundSpeed(sensors);
    const bool isSlow = !knots || *knots <= slowTaxiKnots;
    const bool climbs = !isSlow && getToldAltitude().getFlown().isRising();
    if (!mayBeFlying() && !climbs) {
        isOnGround_ |= isSlow;
        return false;
    }
    if (!isOnGround_) return false;
    const bool hasTakenOff = climbs || !knots || *knots > slowestFlightKnots;
    isOnGround_ = !hasTakenOff && !isHighAboveGround(findHeightAboveGround(sensors, context_.terrainManager));
    return hasTakenOff;
}

/// Of the runway from which he climbs: that of an airport nearby, or else the ground right below him. None
/// where nobody knows them.
std::optional<double> ProcedureManager::findRunwayElevation() const {
    if (const std::optional<double> airport = findAirportElevation()) return airport;
    const TerrainManager* const terrain = context_.terrainManager;
    if (!terrain || isHighAboveGround(findHeightAboveGround(*context_.sensorManager, terrain))) return {};
    return terrain->getCurrentElevation();
}

/// None for who is higher than one goes around.
std::optional<double> ProcedureManager::findAirportElevation() const {
    const std::optional<ChartPosition> position = findOwnPosition(*context_.sensorManager);
    const std::optional<double> altitude = findOwnAltitude(*context_.sensorManager);
    if (!context_.chart || !position || !altitude) return {};
    constexpr double sameFieldNm = 1.5, lowestMetres = -100, highestMetres = 160;
    for (const int id : context_.chart->findChartElementsInVicinity(*position, sameFieldNm, true, true)) {
        const auto* const airport = elementCast<AirportElement>(context_.chart->getChartElement(id));
        const std::optional<double> elevation = airport ? getElevation(*airport, id) : std::nullopt;
        if (elevation && *altitude > *elevation + lowestMetres && *altitude < *elevation + highestMetres)
            return elevation;
    }
    return {};
}

bool ProcedureManager::needsOtherCourse(const IProcedure& current) const {
    constexpr double elsewhereMetres = 500;
    if (!current.hasLeftCourse() || !track_.isSure() || !lastStart_ || !mayBeFlying()) return false;
    const std::optional<ChartPosition> position = findOwnPosition(*context_.sensorManager);
    return position && calcDistance2(lastStart_->position, *position) > elsewhereMetres;
}

bool ProcedureManager::mayBeFlying() const {
    const SensorManager& sensors = *context_.sensorManager;
    return !isPlanning(sensors) &&
           !isTaxiing(findOwnGroundSpeed(sensors), findHeightAboveGround(sensors, context_.terrainManager));
}

/// Null when the leg leads elsewhere.
const AirportElement* ProcedureManager::findAirport(const IProcedure& leg) const {
    if (!context_.chart || leg.getLocationType() != IProcedure::LOCATION_CHART_ELEMENT) return nullptr;
    return elementCast<AirportElement>(context_.chart->getChartElement(leg.getLocationChartIndex()));
}

LegEnd::Airports ProcedureManager::findAirportsAhead() const {
    LegEnd::Airports airports;
    auto leg = getProcedureIterator();
    for (std::optional<LegEnd::Airport>& ahead : airports) {
        if (leg == getProcedures().end()) break;
        const IProcedure& procedure = **leg++;
        const AirportElement* const airport = findAirport(procedure);
        if (!airport) continue;
        ahead = {airport->position, findElevation(procedure)};
        for (const Runway& runway : airport->runways)
            ahead->longestRunwayMetres =
                std::max(ahead->longestRunwayMetres, runway.lengthFt * metresPerFoot);
    }
    return airports;
}

/// Of the airport, in metres.
std::optional<double> ProcedureManager::findElevation(const IProcedure& leg) const {
    const AirportElement* const airport = findAirport(leg);
    return airport ? getElevation(*airport, leg.getLocationChartIndex()) : std::nullopt;
}

std::optional<double> ProcedureManager::findTargetElevation() const {
    const IProcedure* const current = getCurrentProcedure();
    if (const std::optional<double> elevation = findElevation(*current)) return elevation;
    const PointCall* const profile = getLastPointCall();
    if (!profile) return {};
    const float height = profile->heights[profile->findNearestSample(current->getLocationPosition())];
    return height != 0 ? std::optional(height) : std::nullopt;  // 0 is where no terrain is installed, too
}

/// Also without a plan: the next one depends on how he flies.
void ProcedureManager::updateTrack() {
    const SensorManager& sensors = *context_.sensorManager;
    const std::optional<ChartPosition> position = findOwnPosition(sensors);
    // Who plans has flown to none of the altitudes that he tries.
    if (position)
        track_.update(*position, isPlanning(sensors) ? std::nullopt : findOwnAltitude(sensors),
                      findOwnGroundSpeed(sensors).value_or(std::nan("")));
    else
        track_ = {};
}

void ProcedureManager::guide(IProcedure& procedure) {
    const SensorManager& sensors = *context_.sensorManager;
    const std::optional<ChartPosition> position = findOwnPosition(sensors);
    if (!position) return procedure.OnPositionLost();
    const std::optional<double> altitude = findOwnAltitude(sensors);
    const double groundSpeed = findOwnGroundSpeed(sensors).value_or(std::nan(""));
    procedure.setAirports(findAirportsAhead());
    const std::optional<double> aboveGround = findHeightAboveGround(sensors, context_.terrainManager);
    procedure.setHighAboveGround(altitude && isHighAboveGround(aboveGround));
    // Without an altitude or a heading the aircraft is taken to fly as the leg leads.
    const auto update = [&] {
        procedure.updatePosRelated(*position, altitude.value_or(procedure.closestAltitude), groundSpeed,
                                   findOwnHeading(sensors).value_or(procedure.closestCourse));
        getToldAltitude().applyTo(procedure);
    };
    update();
    if (!altitude) {
        procedure.altitudeDeviation = 0;
        return;
    }
    const bool wasFollowed = getToldAltitude().isClimbingAway(), hasChanged = followAltitude(track_);
    if (hasChanged) update();
    const bool hasEnded = wasFollowed && !getToldAltitude().isClimbingAway();
    if (hasChanged || hasEnded) showClimb(procedure, hasEnded);

    destinationWatch_.update(*context_.screen, {*position, *altitude, aboveGround, groundSpeed},
                             findAirport(procedure), context_.getPreLandingReminder());
}

/// Boxes and side view take more time than the guidance, and follow a climb in steps.
void ProcedureManager::showClimb(const IProcedure& procedure, bool hasEnded) {
    constexpr double stepMetres = 200 * metresPerFoot;
    if (!hasEnded && std::abs(procedure.closestAltitude - shownAltitude_) < stepMetres) return;
    shownAltitude_ = procedure.closestAltitude;
    updateBoxes(procedure, true);
    renewProfileAltitudes();
}

void ProcedureManager::updateBoxes(const IProcedure& procedure, bool newCourseList) {
    constexpr int intervalMs = 500;
    const auto now = static_cast<std::uint32_t>(getMilliSecs());
    if (!newCourseList && TimeDiff(now, lastPublishTime_) < intervalMs) return;
    lastPublishTime_ = now;

    BoxRequest request;
    const std::optional<ChartPosition> position = findOwnPosition(*context_.sensorManager);
    const std::optional<double> altitude = findOwnAltitude(*context_.sensorManager);
    request.position = position.value_or(ChartPosition{});
    request.altitude = altitude.value_or(0);
    if (procedure.checkCourse) request.width = static_cast<float>(2 * procedure.positionTolerance);
    if (procedure.checkAltitude) request.height = static_cast<float>(2 * procedure.altitudeTolerance);

    const bool isUsable = position && altitude && &procedure != getNullProcedure();
    const bool isMeshReady = boxes_->handOver(isUsable ? std::optional(request) : std::nullopt,
                                              newCourseList ? &procedure.getCourseList() : nullptr);
    if (!isMeshReady) return;
    context_.screen->OnProcedureNodesDelete();
    boxes_->activateMesh();
    context_.screen->OnProcedureMeshExchanged();
}

bool ProcedureManager::calculateCourseList(bool notify, bool keepAirspaces) {
    if (notify) plannedWith_ = rateCourseStart(*context_.sensorManager);
    if (getProcedures().empty()) return false;
    if (notify) context_.screen->OnProcedureNodesDelete();
    const std::optional<CourseElement> start = findCourseStart(*context_.sensorManager);
    if (start) {
        lastStart_ = start;
        isOnGround_ |= !mayBeFlying();
    }
    chainCourseLists();
    if (!notify) return start.has_value();
    OnPlanChanged();
    Update(true);
    requestProfile(keepAirspaces);
    return start.has_value();
}

/// Without a position the course stays where it was.
std::optional<CourseElement> ProcedureManager::findStart() const {
    const std::optional<CourseElement> start = findCourseStart(*context_.sensorManager);
    return start ? start : lastStart_;
}

void ProcedureManager::OnPlanChanged() { context_.screen->OnProcedureChanged(); }

void ProcedureManager::removeProceduresWithShortCourseLists(double minimumLengthNM, bool recalculate) {
    if (deleteShortProcedures(minimumLengthNM) && recalculate) calculateCourseList(true, false);
}

std::vector<int> ProcedureManager::findAirportsInCorridor(double widthMetres, bool includeHeliports,
                                                          bool includeWithoutIdent, bool includeClosed,
                                                          bool includePrivate,
                                                          bool includeGliderSites) const {
    if (!context_.chart) return {};
    return findAirportsAlong(
        *this, *context_.chart, widthMetres,
        {includeHeliports, includeWithoutIdent, includeClosed, includePrivate, includeGliderSites});
}

void ProcedureManager::OnChartIdsEnded() {
    edit(&FlightPlan::deleteAllProcedures);
    recent_.clear();
}

void ProcedureManager::OnCustomElementDeleted(int id, int lastId) {
    recent_.OnCustomElementDeleted(id, lastId);
    for (const auto& leg : getProcedures()) {
        if (leg->getLocationType() != IProcedure::LOCATION_CHART_ELEMENT) continue;
        const int target = leg->getLocationChartIndex();
        if (target == id || target == lastId) leg->renumberTarget(target == id ? noChartElement : id);
    }
}

/// A course that is being flown is left alone unless it leads elsewhere now.
void ProcedureManager::OnChartChanged() {
    bool isPlanAffected = false;
    if (context_.chart)
        for (const auto& leg : getProcedures()) isPlanAffected |= leg->renewTarget(*context_.chart);
    if (isPlanAffected) {
        calculateCourseList(true, false);
    } else {
        OnPlanChanged();  // names may have changed
        renewProfile();
    }
}

// Choosing a destination

void ProcedureManager::newProcedure(IChartElement* element, int chartIndex, bool keepProcedureRow) {
    dialog_->run(element ? std::optional(chartIndex) : std::nullopt, keepProcedureRow);
}

bool ProcedureManager::isProcedureWindowVisible() const { return dialog_->isVisible(); }

void ProcedureManager::OnScreenChanged() {
    dialog_->OnScreenChanged();
    for (const auto& factory : factories_) factory->OnScreenChanged();
}

// Saved plans

void ProcedureManager::insertFlightPlan(const std::string& name) {
    savedPlans_.insert(name, *this, context_.chart);
}

bool ProcedureManager::retrieveFlightPlan(const std::string& name) {
    return edit([&](FlightPlan&) {
        deleteAllProcedures();
        for (std::unique_ptr<IProcedure>& procedure : savedPlans_.retrieve(name, factories_, context_.chart))
            append(std::move(procedure));
    });
}

// Boxes

irr::scene::SMesh* ProcedureManager::getActiveMesh() const { return boxes_->getActive().mesh.get(); }

ChartPosition ProcedureManager::getActiveMeshPosition() const { return boxes_->getActive().position; }

float ProcedureManager::getActiveMeshAltitude() const { return boxes_->getActive().altitude; }

// The terrain profile

std::unique_ptr<PointCall> ProcedureManager::createPointCallFromProcedures() {
    return sampleRoute(*this, profile_.getSampleCount(), this);
}

/// Airspaces are kept by the numbers of their samples, and a route begins wherever the aircraft is by now.
static bool hasSameSamples(const PointCall& call, const PointCall& other) {
    const double spacing = call.pathLength / call.count;
    return call.count == other.count && std::abs(call.pathLength - other.pathLength) <= spacing &&
           calcDistance2(call.positions[0], other.positions[0]) <= spacing;
}

void ProcedureManager::requestProfile(bool keepAirspaces) {
    std::unique_ptr<PointCall> call = createPointCallFromProcedures();
    const std::unique_ptr<PointCall> last = profile_.takeLastPointCall();
    if (!call || !context_.terrainManager) return;
    if (keepAirspaces && last && hasSameSamples(*call, *last)) call->spliceFilledAirspaces(*last);
    context_.terrainManager->requestHeightPoints(std::move(call));
}

/// The course may have followed the aircraft upwards since the profile was asked for.
void ProcedureManager::renewProfileAltitudes() {
    const std::unique_ptr<PointCall> call = createPointCallFromProcedures();
    PointCall* const shown = getLastPointCall();
    if (call && shown && hasSameSamples(*call, *shown)) shown->altitudes = call->altitudes;
}

void ProcedureManager::OnPointCallResult(std::unique_ptr<PointCall> call) {
    // Legs may have been deleted while the terrain was at work.
    if (getProcedures().empty()) return;
    std::erase_if(call->altitudeMarkers, [this](const auto& marker) { return !contains(marker.procedure); });
    profile_.show(std::move(call));
    renewProfileAltitudes();
}
