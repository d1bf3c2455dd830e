#pragma once

#include <optional>

#include "devices/flybox/ProcedureData.h"

class ISensor;

/// What a sensor with an autopilot needs of the flight plan and of the pilot.
class IAutopilotHost {
public:
    virtual ~IAutopilotHost() = default;

    /// Inactive unless there is a leg to steer along. Its altitude is what the altimeter reads there whose
    /// pressure `box` measures.
    virtual ProcedureData getRoute(ISensor* box) const = 0;

    /// Waits for whether the autopilot shall be enabled. Nothing when the question had to be closed.
    virtual std::optional<bool> askForAutopilot() = 0;
};
