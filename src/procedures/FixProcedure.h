#pragma once

#include "procedures/IProcedure.h"

/// A leg whose target, a chart element or a free position, gives it its name, and whose altitude the pilot
/// may set. The chart may be null. A subclass calls recalculateName() at the end of its constructors.
class FixProcedure : public IProcedure {
public:
    std::string getName() const final { return name_; }
    bool isLocationAltitudeMutable() const final { return true; }

protected:
    FixProcedure(IChart* chart, int chartIndex, IProcedureFactory* factory);
    FixProcedure(ChartPosition position, IProcedureFactory* factory);
    FixProcedure(IChart* chart, const IniFile* file, const std::string& section, unsigned index,
                 IProcedureFactory* factory);

    /// The name stays as it is when the chart hasn't got the target element.
    void recalculateName(IChart* chart) final;
    /// The target's altitude for a leg that starts at this one.
    double resolveAltitude(double startAltitude) const {
        return locationAltitude == autoAltitude ? startAltitude : locationAltitude;
    }

private:
    /// From the target element's short label. A free position has none.
    virtual std::string makeName(const std::optional<std::string>& label) const = 0;

    std::string name_;
};
