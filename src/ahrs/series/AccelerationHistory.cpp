/*
 * Collects timed acceleration samples and averages them by area, so that unevenly spaced samples
 * count by the time they cover.
 */
#include "ahrs/series/AccelerationHistory.h"

void AccelerationHistory::add(const Vector3d& acc, double time) {
    // A skipped sample still moves the window on in the next line.
    if (entries_.empty() || time - entries_.back().time >= rawResolutionSecs) entries_.push_back({acc, time});
    forgetBefore(time - spanSecs_);
}

std::optional<Vector3d> AccelerationHistory::takeMean(double t0, double t1) {
    // Keeps the division at the end away from zero.
    if (t0 + 1e-8 >= t1) return {};
    forgetBefore(t0);
    if (entries_.empty()) return {};

    Entry last = entries_.front();
    // Samples of 2 at 1 s and 4 at 2 s, averaged from 0 to 3 s, give areas of 2, 3 and 4, so the
    // mean is 9 / 3 = 3.
    Vector3d area = last.acc * (last.time - t0);
    for (const Entry& entry : entries_) {
        if (entry.time > t1) break;
        area += (last.acc + entry.acc) * (0.5 * (entry.time - last.time));
        last = entry;
    }
    area += last.acc * (t1 - last.time);
    return area / (t1 - t0);
}

void AccelerationHistory::forgetBefore(double time) {
    while (!entries_.empty() && entries_.front().time < time) entries_.pop_front();
}
