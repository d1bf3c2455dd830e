#pragma once

#include <optional>

#include "devices/flybox/ProcedureData.h"

class ISensor;

/// What a sensor with an autopilot needs of the flight plan and of the pilot.
class IAutopilotHost {
public:
    virtual ~IAutopilotHost() = default;

    /// What the box is told now. Once a frame; see AutopilotRoute.
    virtual ProcedureData updateRoute(ISensor& box) = 0;

    /// Waits for whether the autopilot shall be enabled. Nothing when he leaves that as it is.
    virtual std::optional<bool> askForAutopilot() = 0;
};
