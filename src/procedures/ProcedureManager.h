#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "procedures/ownAircraft.h"
#include "procedures/plan/DestinationWatch.h"
#include "procedures/plan/FlightPlan.h"
#include "procedures/plan/SavedFlightPlans.h"
#include "procedures/plan/Track.h"
#include "procedures/profile/SideProfile.h"
#include "procedures/search/RecentList.h"
#include "terrain/ITerrainPointCallback.h"

class AirportElement;
class Context;
class ProcedureBoxes;
class ProcedureDialog;
class SearchBoxHandler;

/// The flight plan as it is flown: guides along it, and keeps the screen, the boxes of the 3D view and the
/// terrain profile up to date with it. Main thread only.
class ProcedureManager final : private FlightPlan, public ITerrainPointCallback {
public:
    explicit ProcedureManager(Context& context);
    ~ProcedureManager() override;

    // The plan. Only edit() lets others change it.

    using FlightPlan::contains;
    using FlightPlan::getCurrentProcedure;
    using FlightPlan::getNullProcedure;
    using FlightPlan::getProcedureCount;
    using FlightPlan::getProcedureIterator;
    using FlightPlan::getProcedures;
    using FlightPlan::isProcedureTarget;

    // Factories, in the order of IProcedure::Type

    void addProcedureFactory(std::unique_ptr<IProcedureFactory> factory);
    int getProcedureFactoryCount() const { return static_cast<int>(factories_.size()); }
    IProcedureFactory* getProcedureFactory(int index) const { return factories_[index].get(); }
    /// Null when there is none.
    IProcedureFactory* findProcedureFactorybyType(IProcedure::Type type) const;
    bool areProceduresPossible(IChartElement* element) const;

    // Editing

    /// All that depends on the plan follows the change. Flag and answer are those of calculateCourseList().
    bool edit(const std::function<void(FlightPlan&)>& change, bool keepAirspaces = false);
    /// After the current leg, or where the route stays shortest.
    void insert(std::unique_ptr<IProcedure> procedure, bool whereShortest);

    // Flying

    /// Guides along the current leg, and goes on to the next when it is finished. Once a frame, with false.
    /// A plan that was made without a fix, or from a chosen place, is calculated anew when there is one.
    void Update(bool newCourseList);
    /// Builds the course lists from the aircraft on. False without a plan or a position.
    /// With `notify` panels, boxes and profile follow. `keepAirspaces` says that only altitudes have changed.
    bool calculateCourseList(bool notify, bool keepAirspaces);
    /// False only for who certainly stands, taxies or plans a flight.
    bool mayBeFlying() const;

    /// Spares the current leg.
    void removeProceduresWithShortCourseLists(double minimumLengthNM, bool recalculate);
    /// Ids of the airports within half the width of the remaining route, in the order in which it passes
    /// them.
    std::vector<int> findAirportsInCorridor(double widthMetres, bool includeHeliports,
                                            bool includeWithoutIdent, bool includeClosed, bool includePrivate,
                                            bool includeGliderSites) const;
    /// The chart's ids mean something else from now on: empties plan and recent list.
    void OnChartIdsEnded();
    /// The user's element `id` is gone, and the one that had `lastId` has taken over its id. Legs to the
    /// deleted one lead on to its place. Before IScreen::OnChartChanged().
    void OnCustomElementDeleted(int id, int lastId);
    /// Legs lead to where their elements are now.
    void OnChartChanged();

    // Choosing a destination

    /// Shows the procedure dialog until the user is done with it. The element may be null; the flag is that
    /// of SearchBoxHandler::init().
    void newProcedure(IChartElement* element, int chartIndex, bool keepProcedureRow);
    bool isProcedureWindowVisible() const;
    /// The procedure dialog binds it too: call init() again after newProcedure().
    SearchBoxHandler& getSearchBoxHandler() { return *searchBox_; }
    RecentList& getRecentList() { return recent_; }
    void OnScreenChanged();

    // Saved plans. Only saveFlightPlans() and importData() write the file; they are false when that failed.

    /// One section for each plan.
    IniFile* getSavedFlightPlans() { return &savedPlans_.get(); }
    void insertFlightPlan(const std::string& name);
    /// Replaces the plan. Answers as calculateCourseList() does.
    bool retrieveFlightPlan(const std::string& name);
    bool saveFlightPlans() { return savedPlans_.save(); }
    std::string exportData() const { return savedPlans_.exportData(); }
    /// Merging adds the plans with new names; otherwise the text replaces all.
    bool importData(const std::string& text, bool merge) { return savedPlans_.importData(text, merge); }

    // The boxes along the current leg, in the metre frame of a position with y above mean sea level. Buffer 0
    // lies ahead of the aircraft, buffer 1 behind. The screen is told before and after each exchange.

    irr::scene::SMesh* getActiveMesh() const;
    ChartPosition getActiveMeshPosition() const;
    /// The aircraft's when the mesh was built.
    float getActiveMeshAltitude() const;

    // The terrain under the remaining route

    /// Null with fewer than two points to fly.
    std::unique_ptr<PointCall> createPointCallFromProcedures();
    void OnPointCallResult(std::unique_ptr<PointCall> call) override;
    /// Null from each change of the plan until the terrain has answered. Not to be kept.
    PointCall* getLastPointCall() const { return profile_.getLastPointCall(); }
    /// Of the ground at the current leg's target, in metres: the airport's, or else what the terrain has.
    /// Nothing where that has the height of the sea, as without terrain.
    std::optional<double> findTargetElevation() const;
    /// The terrain may be another, or the airspaces that the user wants to see.
    void renewProfile() { requestProfile(false); }
    irr::video::ITexture* getSideTexture() const { return profile_.getTexture(); }

private:
    std::optional<CourseElement> findStart() const override;
    void OnPlanChanged() override;
    void OnProcedureRemoved() override { profile_.forgetLastPointCall(); }

    bool noticeTakeOff();
    std::optional<double> findRunwayElevation() const;
    std::optional<double> findAirportElevation() const;
    bool needsOtherCourse(const IProcedure& current) const;
    const AirportElement* findAirport(const IProcedure& leg) const;
    LegEnd::Airports findAirportsAhead() const;
    std::optional<double> findElevation(const IProcedure& leg) const;
    void updateTrack();
    void guide(IProcedure& procedure);
    void showClimb(const IProcedure& procedure, bool hasEnded);
    void updateBoxes(const IProcedure& procedure, bool newCourseList);
    void requestProfile(bool keepAirspaces);
    void renewProfileAltitudes();

    Context& context_;
    std::vector<std::unique_ptr<IProcedureFactory>> factories_;
    SavedFlightPlans savedPlans_;
    RecentList recent_;
    DestinationWatch destinationWatch_;
    SideProfile profile_;
    const std::unique_ptr<SearchBoxHandler> searchBox_;
    const std::unique_ptr<ProcedureDialog> dialog_;
    const std::unique_ptr<ProcedureBoxes> boxes_;
    double shownAltitude_ = 0;           // in metres, to which boxes and profile have followed
    std::uint32_t lastPublishTime_ = 0;  // of the last hand-over to the boxes, in milliseconds
    StartQuality plannedWith_ = StartQuality::Complete;
    Track track_;
    bool isOnGround_ = false;                 // until he takes off
    std::optional<CourseElement> lastStart_;  // where the aircraft was when the course was laid last
};
