#pragma once

#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"

/// Replaces the plan. The target is a position, or a chart and the id of its element. True when the
/// aircraft's position is known.
bool flyDirectTo(ProcedureManager& plan, auto... target) {
    return plan.edit([&](FlightPlan& legs) {
        legs.deleteAllProcedures();
        legs.addProcedure(std::make_unique<DirectProcedure>(
            target..., plan.findProcedureFactorybyType(IProcedure::TYPE_DIRECT)));
    });
}
