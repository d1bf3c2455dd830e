#pragma once

#include <memory>

#include "foundation/text/json/IRPCValue.h"

/// Gets what its calls through IRPC led to, on the main thread. `callerId` tells the calls apart.
class IRemoteProcedureCaller {
public:
    virtual ~IRemoteProcedureCaller() = default;
    virtual void OnRPCResult(int callerId, std::unique_ptr<IRPCValue> result) = 0;

    /// An object with a number `code` and a text `message`, as the server or this side made it. This side's
    /// also has "unanswered".
    virtual void OnRPCError(int callerId, std::unique_ptr<IRPCValue> error) = 0;
};
