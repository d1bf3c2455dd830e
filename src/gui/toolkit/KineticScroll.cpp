/*
 * Computes where dragged content lies and how it coasts. While the finger is down, drag sets the
 * offset and update measures the speed from it; after lift, update moves the content itself. So
 * update has to run during the drag too, or there is no speed to coast with.
 */
#include "gui/toolkit/KineticScroll.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

/// Shorter ones would measure the speed in too few pixels.
constexpr double SamplePeriod = 0.033;

bool KineticScroll::setOverflow(int overflow) {
    if (overflow == overflow_) return false;
    overflow_ = overflow;
    // A shorter overflow may leave the offset beyond the new end; moveTo brings it back.
    moveTo(offset_);
    return true;
}

float KineticScroll::getPosition() const {
    return overflow_ > 0 ? static_cast<float>(offset_) / static_cast<float>(-overflow_) : 0;
}

void KineticScroll::setPosition(float position) {
    offset_ = -static_cast<int>(std::lround(static_cast<float>(overflow_) * position));
    speed_ = 0;
    state_ = Still;
}

void KineticScroll::moveTo(double offset) {
    offset_ = static_cast<int>(std::lround(std::clamp<double>(offset, -overflow_, 0)));
}

void KineticScroll::press(int place, double now) {
    state_ = Dragged;
    pressPlace_ = place;
    offsetAtPress_ = sampleOffset_ = offset_;
    sampleTime_ = now;
    speed_ = 0;
}

void KineticScroll::drag(int place) { moveTo(offsetAtPress_ + place - pressPlace_); }

void KineticScroll::lift(double now) {
    state_ = std::abs(speed_) < minimumSpeed_ ? Still : Coasting;
    releaseTime_ = now;
    sampleTime_ = now;  // the finger has moved the content up to here
}

int KineticScroll::getFingerWay(int place) const { return std::abs(place - pressPlace_); }

int KineticScroll::getContentWay() const { return std::abs(offset_ - offsetAtPress_); }

bool KineticScroll::update(double now) {
    const double period = now - sampleTime_;
    // The sample time stays as it is here, so short frames add up to one long enough period.
    if (state_ == Still || period <= SamplePeriod) return false;
    const bool coasting = isCoasting();
    if (coasting) {
        const double left = std::max(0.0, 1 - (now - releaseTime_));
        // Half a second after the lift, 800 pixels per second have become 800 * 0.125 = 100.
        const double speed = speed_ * left * left * left;
        moveTo(offset_ + period * speed);
        if (std::abs(speed) < minimumSpeed_ || offset_ == 0 || offset_ == -overflow_) state_ = Still;
    } else {
        // A finger that rests for a whole period brings this to 0, and the content stays put when
        // lifted.
        speed_ = (offset_ - sampleOffset_) / period;
    }
    sampleTime_ = now;
    sampleOffset_ = offset_;
    return coasting;
}
