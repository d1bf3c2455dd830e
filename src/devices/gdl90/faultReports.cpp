#include "devices/gdl90/faultReports.h"

#include "foundation/clock.h"

bool mayReportFault() {
    constexpr int linesPerSecond = 5;
    static auto second = static_cast<long>(getSecs());
    static int lines = 0;
    if (const auto now = static_cast<long>(getSecs()); now != second) {
        second = now;
        lines = 0;
    }
    return lines < linesPerSecond && ++lines;
}
