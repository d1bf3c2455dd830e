#pragma once

#include <list>
#include <memory>
#include <optional>

#include "procedures/NullProcedure.h"
#include "procedures/plan/ToldAltitude.h"

/// The legs in flight order, one of them current. No edit calculates the course lists for good: whoever edits
/// has that done afterwards.
class FlightPlan {
public:
    using Procedures = std::list<std::unique_ptr<IProcedure>>;

    FlightPlan() = default;
    virtual ~FlightPlan() = default;
    FlightPlan(const FlightPlan&) = delete;
    FlightPlan& operator=(const FlightPlan&) = delete;

    const Procedures& getProcedures() const { return procedures_; }
    int getProcedureCount() const { return static_cast<int>(procedures_.size()); }
    /// The current procedure's place; the end only while the plan is empty.
    Procedures::const_iterator getProcedureIterator() const { return current_; }
    /// The null procedure while the plan is empty.
    IProcedure* getCurrentProcedure() const {
        return procedures_.empty() ? getNullProcedure() : current_->get();
    }
    IProcedure* getNullProcedure() const { return nullProcedure_.get(); }
    /// Only compares addresses.
    bool contains(const IProcedure* procedure) const;
    /// Whether the current procedure leads to that element of the chart.
    bool isProcedureTarget(int chartIndex) const;

    // The new procedure becomes the current one.
    void addProcedure(std::unique_ptr<IProcedure> procedure);
    void addProcedureAfterCurrent(std::unique_ptr<IProcedure> procedure);
    void addProcedureBeforeCurrent(std::unique_ptr<IProcedure> procedure);
    void replaceCurrentProcedure(std::unique_ptr<IProcedure> procedure);

    // It doesn't where the current one comes before it.
    /// At the end when `other` isn't in the plan.
    void addProcedureBeforeOther(std::unique_ptr<IProcedure> procedure, const IProcedure* other);
    /// At the first place from the current leg on where the plan becomes shortest.
    void insertShortest(std::unique_ptr<IProcedure> procedure);

    // The next leg takes over from a deleted current one, else the last.
    void deleteCurrentProcedure();
    void deleteProcedure(const IProcedure* procedure);
    void deleteAllProcedures();

    // All these stop at the ends. The last three tell nobody.
    void nextProcedure();
    void previousProcedure();
    void setCurrentProcedure(int index);
    void moveCurrentProcedureBackwards();
    void moveCurrentProcedureForwards();

protected:
    /// Calculates the course lists from the current leg on, each from the end of the one before. False
    /// without a start: then they begin at the first target.
    bool chainCourseLists();
    /// Once a frame, after the guidance. True when the plan leads on at another altitude, since the aircraft
    /// has left the one that it is told.
    bool followAltitude(const Track& track);
    ToldAltitude& getToldAltitude() { return toldAltitude_; }
    /// Spares the current leg, and those without a course list. True when any was deleted.
    bool deleteShortProcedures(double minimumLengthNm);
    // These tell nobody. The first procedure of a plan becomes the current one.
    void append(std::unique_ptr<IProcedure> procedure);
    void clear();

private:
    using Place = Procedures::iterator;

    /// Where the aircraft is and heads. None while nobody knows.
    virtual std::optional<CourseElement> findStart() const = 0;
    /// After an edit.
    virtual void OnPlanChanged() = 0;
    /// Right before a procedure is destroyed.
    virtual void OnProcedureRemoved() = 0;

    Place find(const IProcedure* procedure);
    void begin(Place place);
    void insertAsCurrent(Place place, std::unique_ptr<IProcedure> procedure);
    Place erase(Place place);
    double findClimbOut(Place leg, const ChartPosition& start, const IProcedure::Begin& begin) const;
    double recalculateLength();
    double calcProcInsertionFPLLen(Procedures& candidate, Place place);

    NullProcedureFactory nullprocfac_;
    const std::unique_ptr<IProcedure> nullProcedure_ = nullprocfac_.Create();
    Procedures procedures_;
    Place current_ = procedures_.end();
    ToldAltitude toldAltitude_;
};
