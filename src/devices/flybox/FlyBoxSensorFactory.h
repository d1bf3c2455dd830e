#pragma once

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

    ProcedureData getRoute() const override;
    std::optional<bool> askForAutopilot() override;

private:
    /// Null while the flight plan is empty.
    const IProcedure* getCurrentProcedure() const;
    std::string getTargetName(const IProcedure& procedure) const;

    Context& context_;
    ISensorHost& host_;
};
