#pragma once

#include <functional>
#include <utility>

#include "net/web/IRemoteProcedureCaller.h"

/// Passes results on to a function and drops errors.
class ProcedureCallAdapter final : public IRemoteProcedureCaller {
public:
    using Function = std::function<void(std::unique_ptr<IRPCValue> result)>;

    explicit ProcedureCallAdapter(Function function) : function_(std::move(function)) {}

    void OnRPCResult(int, std::unique_ptr<IRPCValue> result) override { function_(std::move(result)); }
    void OnRPCError(int, std::unique_ptr<IRPCValue>) override {}

private:
    const Function function_;
};
