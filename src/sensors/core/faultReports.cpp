#include "sensors/core/faultReports.h"

#include "foundation/RateLimit.h"
#include "foundation/clock.h"

bool mayReportFault() {
    constexpr int linesPerSecond = 5;
    thread_local RateLimit lines(linesPerSecond);
    return lines.take(getSecs());
}
