#pragma once

#include "foundation/clock.h"
#include "sensors/core/faultReports.h"

/// Tests that expect a report wait for the next ration of them: earlier tests in the same process may have
/// used up this one.
inline void awaitFaultReports() {
    while (mayReportFault()) continue;
    while (!mayReportFault()) delay(1);
}
