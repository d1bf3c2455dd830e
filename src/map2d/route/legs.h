#pragma once

#include <ranges>

#include "procedures/ProcedureManager.h"

/// The current procedure and those after it.
inline auto getRemainingLegs(const ProcedureManager& plan) {
    return std::ranges::subrange(plan.getProcedureIterator(), plan.getProcedures().end());
}
