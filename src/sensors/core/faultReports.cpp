#include "sensors/core/faultReports.h"

#include "foundation/clock.h"

bool mayReportFault() {
    constexpr int linesPerSecond = 5;
    thread_local auto second = static_cast<long>(getSecs());
    thread_local int lines = 0;
    if (const auto now = static_cast<long>(getSecs()); now != second) {
        second = now;
        lines = 0;
    }
    return lines < linesPerSecond && ++lines;
}
