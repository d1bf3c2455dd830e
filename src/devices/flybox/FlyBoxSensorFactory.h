#pragma once

#include "devices/NoSetupGUISensorFactory.h"
#include "devices/flybox/AutopilotRoute.h"
#include "devices/flybox/IAutopilotHost.h"

class ISensorHost;

/// Also links its sensors with the flight plan and the pilot.
class FlyBoxSensorFactory final : public NoSetupGUISensorFactory, public IAutopilotHost {
public:
    FlyBoxSensorFactory(Context& context, ISensorHost& host);

    std::unique_ptr<ISensor> Create() override;

    ProcedureData updateRoute(ISensor& box) override { return route_.update(box); }
    std::optional<bool> askForAutopilot() override;

private:
    Context& context_;
    ISensorHost& host_;
    AutopilotRoute route_;
};
