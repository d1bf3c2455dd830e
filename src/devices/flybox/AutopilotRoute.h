#pragma once

#include <limits>

#include "devices/flybox/ProcedureData.h"
#include "sensors/core/AltitudeDifference.h"

class Context;
class IProcedure;
class ISensor;

/// What the autopilot box is told of the flight plan. It holds altitudes by its own altimeter, and the plan
/// goes by the satellites.
class AutopilotRoute {
public:
    explicit AutopilotRoute(Context& context) : context_(context) {}

    /// Once a frame, also without a route: the satellites may be wrong just when that begins. Inactive unless
    /// there is a leg to steer along. Its altitude is what the altimeter in `pressureSource` reads there.
    ProcedureData update(ISensor& pressureSource);

private:
    /// Null while the flight plan is empty.
    const IProcedure* getCurrentProcedure() const;
    std::string getTargetName(const IProcedure& procedure) const;
    /// Compares the altimeter with the satellites. True with each fix.
    bool watchAltimeter(double pressure, double ownFt);
    /// With each fix.
    void watchPlan(double toldFt, double ownFt);
    /// What the altimeter reads at the told altitude.
    double findReading(double pressure, double toldFt) const;

    Context& context_;

    AltitudeDifference difference_;
    double fixAge_ = std::numeric_limits<double>::infinity();  // of the own altitude, in seconds
    double toldFt_ = 0;                                        // at the last fix
    bool hasRisen_ = false;                                    // the told altitude, with the aircraft
};
