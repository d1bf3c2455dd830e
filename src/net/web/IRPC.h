#pragma once

#include <string>

#include "foundation/text/json/IRPCValue.h"

class IRemoteProcedureCaller;

/// Calls procedures on a server without waiting for them.
class IRPC {
public:
    virtual ~IRPC() = default;

    /// Every call gets one answer, in a later update(); a null caller wants none. The caller has to live
    /// until then.
    virtual void callRemoteProcedure(const std::string& method, const ArrayValue& params,
                                     IRemoteProcedureCaller* caller, int callerId) = 0;

    /// Hands over the answers that have come. A caller may call again, and even wait for the next answer,
    /// inside its callback. Main thread, once a frame.
    virtual void update() = 0;
};
