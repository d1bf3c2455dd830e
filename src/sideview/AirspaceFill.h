#pragma once

#include <functional>
#include <set>
#include <string>

#include "charts/ElementInfo.h"
#include "terrain/PointCall.h"

class AirspaceElement;
class AreaLeaf;
class IChartElementSource;

/// Finds where the path of a height profile enters and leaves airspaces, in slices of time. All progress is
/// kept in the profile, so each slice can have an object of its own. Main thread only.
class AirspaceFill {
public:
    /// Takes the name of a class of airspaces.
    using IsIrrelevant = std::function<bool(const std::string&)>;

    AirspaceFill(IChartElementSource& chart, IsIrrelevant isIrrelevantAirspace, PointCall& call);

    void prepareAirspaceFill();
    /// Works for about that long, and always gets a step further. True when the fill is complete; it is then
    /// time for PointCall::finishAirspaceFill().
    bool continueAirspaceFill(double budgetSecs);

    /// All steps at once, unless the fill has been started.
    void fillAirspaceList();

    /// Indices of the leaf areas that hold a sample.
    std::set<int> findAreas() const;

private:
    void hlp_findAreas(int index, const ChartPosition& position, std::set<int>& areas) const;

    bool isWanted(const ElementInfo& info) const;
    bool isWanted(const AirspaceElement& airspace) const;

    // False when the time is up before the work is done.
    bool examineLeaf(const AreaLeaf& leaf);
    bool examine(const AirspaceElement& airspace, PointCall::Examination& examination);
    bool convertVertices(const AirspaceElement& airspace, PointCall::Examination& examination) const;
    bool isTimeUp() const;

    IChartElementSource& chart_;
    const IsIrrelevant isIrrelevantAirspace_;
    PointCall& call_;
    double endSecs_ = 0;  // of this slice
};
