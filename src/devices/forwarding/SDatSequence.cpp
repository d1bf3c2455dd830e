#include "devices/forwarding/SDatSequence.h"

#include <string>

#include "foundation/files/Logger.h"
#include "sensors/core/faultReports.h"

constexpr int mostStepsAcrossWrap = 10;
constexpr int mostStepsBack = 2;
constexpr int rejectionLimit = 26;
constexpr std::uint64_t longestWayMs = 300;

/// The steps forward from b to a.
static int SeqNrDiff(std::uint8_t a, std::uint8_t b) { return static_cast<std::uint8_t>(a - b); }

bool SDatSequence::accept(std::uint8_t number, std::uint64_t nowMs) {
    const int steps = SeqNrDiff(number, last_);
    if (steps <= mostStepsAcrossWrap || number >= last_ - mostStepsBack || rejections_ > rejectionLimit ||
        nowMs - lastMs_ > longestWayMs) {
        last_ = number;
        lastMs_ = nowMs;
        rejections_ = 0;
        return true;
    }
    ++rejections_;
    if (mayReportFault())
        writeLog("outOfOrder: seqNr=" + std::to_string(number) + " oldSeqNr=" + std::to_string(last_) +
                 " Diff=" + std::to_string(steps) + " Counter=" + std::to_string(rejections_) + "\n");
    return false;
}
