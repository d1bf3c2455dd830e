#pragma once

#include <limits>

#include "devices/NoSetupGUISensorFactory.h"
#include "devices/flybox/IAutopilotHost.h"

class Context;
class IProcedure;
class ISensorHost;

/// Also links its sensors with the flight plan.
class FlyBoxSensorFactory final : public NoSetupGUISensorFactory, public IAutopilotHost {
public:
    FlyBoxSensorFactory(Context& context, ISensorHost& host);

    std::unique_ptr<ISensor> Create() override;

    ProcedureData getRoute(ISensor* box) const override;
    /// As the default source of the pressure is told.
    ProcedureData getRoute() const;
    std::optional<bool> askForAutopilot() override;

private:
    /// Null while the flight plan is empty.
    const IProcedure* getCurrentProcedure() const;
    std::string getTargetName(const IProcedure& procedure) const;
    /// What the box's altimeter, by which it holds altitudes, reads at the told one.
    double findReading(ISensor* box, double toldFt, double ownFt) const;
    /// In feet. None unless the box has told it, and the QNH that it is set to.
    std::optional<double> readAltimeter(ISensor* box) const;

    Context& context_;
    ISensorHost& host_;

    // As the box was told last
    mutable double toldFt_ = 0;
    mutable double fixAge_ = std::numeric_limits<double>::infinity();  // of the own altitude, in seconds
    mutable double excessFt_ = 0;                                      // of what its altimeter reads there
};
