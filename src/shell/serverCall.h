#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/text/json/IRPCValue.h"

class Context;

struct ServerAnswer {
    std::unique_ptr<IRPCValue> result;  // null after a failure
    std::string error = {};             // for the user; empty also when he has cancelled
    bool isRefusal = false;             // the error is the server's own answer

    /// Null when the result is no text.
    const std::string* getText() const;
};

/// Calls a procedure of the server and shows that the program waits until the answer is there.
[[nodiscard]] ServerAnswer callServer(Context& context, const std::string& method,
                                      const std::vector<std::string>& params, int callerId);
