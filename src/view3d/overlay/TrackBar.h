#pragma once

#include "foundation/irrlicht.h"

class ViewSheet;

/// The ground track on a sliding scale, with slip, turn rate and the way to the target.
class TrackBar {
public:
    /// Returns the columns of the bar and the rows that messages should leave free.
    irr::core::recti draw(const ViewSheet& sheet, double nowSecs);
    /// What it has drawn over last, with the boxes above and below it. Empty before that.
    const irr::core::recti& getCovered() const { return covered_; }

private:
    double averageTurnRate(double turnRate, double nowSecs);

    irr::core::recti covered_;

    // The figure of the turn rate is the mean of the last whole period.
    double average_ = 0;
    double periodStart_ = 0;
    double sum_ = 0;
    unsigned samples_ = 1;
};
