/*
 * Decides whether a fix is taken, repeated or rejected, and remembers the last one taken.
 * Subfilters are asked only about a fix with a new time stamp and a new place. When they have held
 * out for too long, they are reset and the fix is taken anyway.
 */
#include "ahrs/gnss/GPS_Filter.h"

#include <algorithm>

#include "ahrs/series/ticks.h"
#include "foundation/math/angles.h"

constexpr int longestRejectionMs = 3500;

bool isSamePlace(const GPS_Data& a, const GPS_Data& b) {
    return a.longitude == b.longitude && a.latitude == b.latitude && a.altitude == b.altitude;
}

GPS_Filter::FilterResult GPS_Filter::filter(const GPS_Data& fix, double time) {
    // An unchanged fix passed in again also ends here, so NEW_DATA alone doesn't prove that a fix
    // is new.
    if (!current_ || isSamePlace(fix, *current_)) {
        current_ = fix;
        return NEW_DATA;
    }
    if (fix.timeStamp == current_->timeStamp) return NO_NEW_DATA;
    // Repeats the verdict without asking the subfilters, whose state would change with a second
    // call for the same fix.
    if (fix.timeStamp == rejectedTimeStamp_) return REJECTED;

    if (!std::ranges::all_of(subfilters_,
                             [&](const auto& subfilter) { return subfilter->accept(time, fix); })) {
        // With the last acceptance at 0 s, fixes at 1, 2 and 3 s can be rejected, but one at 4 s
        // gets through.
        if (TimeDiff(tickOf(time), lastAcceptedTick_) < longestRejectionMs) {
            rejectedTimeStamp_ = fix.timeStamp;
            return REJECTED;
        }
        resetSubfilters();
    }
    lastAcceptedTick_ = tickOf(time);
    current_ = fix;
    return NEW_DATA;
}

GPS_Filter::QualityRating GPS_Filter::getGPSQualityRating() const {
    QualityRating worst = RATING_GOOD;
    // The minimum is the worst because the enum runs from bad to good.
    for (const auto& subfilter : subfilters_) worst = std::min(worst, subfilter->getGPSQualityRating());
    return worst;
}

void GPS_Filter::reset() {
    current_.reset();
    lastAcceptedTick_ = 0;
    rejectedTimeStamp_ = 0;
    resetSubfilters();
}

void GPS_Filter::resetSubfilters() {
    for (const auto& subfilter : subfilters_) subfilter->reset();
}
