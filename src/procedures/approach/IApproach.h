#pragma once

#include "foundation/geo/units.h"
#include "procedures/IProcedure.h"
#include "procedures/approach/AppRunway.h"
#include "procedures/approach/FinalApproachFix.h"

class Context;
class ProcedureReader;

/// Leads over a final approach fix (FAF) down to the threshold of a runway, and warns of doubtful runway
/// data. One whose runway can't be found says so, and never gets a course list.
class IApproach : public IProcedure {
public:
    /// Takes its messages back.
    ~IApproach() override;

    std::string getName() const override { return name_; }
    Type getType() const override { return TYPE_APPROACH; }
    /// Saved plans name the class by it.
    virtual std::string getAppId() const = 0;

    bool isDraggable() const override { return false; }
    void renumberTarget(int chartIndex) override;
    /// The FAF moves, turns and rises with the runway.
    bool renewTarget(IChart& chart) override;
    /// The FAF, whatever the course list.
    ChartPosition getFinalPosition() const override { return fafPos; }
    Begin getNextBegin(const Begin& own) const override {
        return runway ? Begin{.climbOut = getGoAroundAltitude()} : own;
    }
    void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const override;

protected:
    IApproach(Context& context, const AppRunway& runway, const FinalApproachFix& fix,
              IProcedureFactory* factory);
    IApproach(Context& context, const IniFile* file, const std::string& section, unsigned index,
              IProcedureFactory* factory);

    /// From the FAF to a safe height over the threshold. Warns of what has become doubtful since.
    CourseList calcFinalSegment();
    /// The next of these points for an aircraft that flies along them already; the end when it doesn't. It
    /// may be as much too high as a descent makes good that is so much steeper than the final. In the climb
    /// of a go-around it is never too high, else it only passes over the field.
    CourseList::const_iterator findNext(const CourseList& list, const CourseElement& aircraft,
                                        double besideMetres, double steeperByFactor) const;
    /// How far the runway's elevation was corrected, in metres, after the approach was saved. 0 for older
    /// files, which don't tell it.
    double getRiseSince(const ProcedureReader& saved) const;
    /// In metres.
    double getGoAroundAltitude() const { return thresholdElevation + climbOutMetres; }
    /// The runway's elevation has changed, and with it all altitudes of the approach.
    virtual void raise(double metres) { fafAlt += metres; }

    Context& context;
    std::optional<AppRunway> runway;  // none when it wasn't found; the threshold means nothing then
    ChartPosition threshold, farThreshold;
    double thresholdElevation = 0;  // metres
    ChartPosition fafPos;
    double fafAlt = 0;  // metres

private:
    void init(const std::optional<AppRunway>& end);
    void setFix(const FinalApproachFix& fix);
    void placeFix(double courseToThreshold, double metres);
    void restoreFix(const ChartPosition& savedThreshold);
    void warnOfDoubtfulData();
    void warn(std::wstring& told, const std::wstring& text);
    bool isReplaced(const AppRunway& end, const AirportElement& airport) const;

    std::string name_ = "Invalid Approach";
    std::string endName_;          // of the runway's end, by which it is found again; empty when it has none
    std::size_t runwayCount_ = 0;  // of the airport
    std::optional<ChartPosition> savedFafPos_;  // saved again as it was: it would wander if rounded anew
    bool thresholdKnown_ = false;
    bool runwayLengthKnown_ = false;
    int accuracy_ = 0;  // the worse of the airport's and the runway's

    // The three messages are told apart by these addresses.
    std::wstring thresholdWarning_, accuracyWarning_;  // as told last
    const char invalidOwner_ = 0;
};
