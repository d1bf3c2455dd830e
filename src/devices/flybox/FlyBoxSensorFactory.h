#pragma once

#include <limits>

#include "devices/NoSetupGUISensorFactory.h"
#include "devices/flybox/IAutopilotHost.h"
#include "sensors/core/AltitudeDifference.h"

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
    /// Compares the box's altimeter, by which it holds altitudes, with the satellites, also without a route:
    /// they may be wrong just when that begins. True with each fix.
    bool watchAltimeter(double pressure, double ownFt) const;
    /// With each fix.
    void watchPlan(double toldFt, double ownFt) const;
    /// What the box's altimeter reads at the told altitude.
    double findReading(double pressure, double toldFt) const;

    Context& context_;
    ISensorHost& host_;

    mutable AltitudeDifference difference_;
    mutable double fixAge_ = std::numeric_limits<double>::infinity();  // of the own altitude, in seconds
    mutable double toldFt_ = 0;                                        // at the last fix
    mutable bool hasRisen_ = false;                                    // the told altitude, with the aircraft
};
