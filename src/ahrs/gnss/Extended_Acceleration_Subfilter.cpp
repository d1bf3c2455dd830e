/*
 * Checks each GNSS fix against the accelerometer. Three successive places give two mean
 * velocities, and their change gives an acceleration whose length must match what was felt over
 * the same span. A fix that passes moves the places on and updates the direction rating; a
 * rejected one leaves them, so the next fix is compared with the last accepted pair. Accelerations
 * must be handed in before accept() is called for the fix they belong to.
 */
#include "ahrs/gnss/Extended_Acceleration_Subfilter.h"

#include <cstdio>
#include <utility>

#include "foundation/geo/geodesy.h"

constexpr double weakestAccWithDirection = oneG / 4;
constexpr double doubtfulAngleDeg = 60;

bool Extended_Acceleration_Subfilter::accept(double time, const GPS_Data& fix) {
    // Counts from the last call even if that fix was rejected, unlike previous_, which moves on
    // only with an accepted one.
    const double period = time - std::exchange(lastCallTime_, time);
    const Place place{{fix.longitude, fix.latitude}, fix.altitude, time};
    // The first two fixes after a reset pass unchecked, as an acceleration needs three places.
    if (beforePrevious_) {
        // The times are tested first because the plausibility check divides by their differences.
        if (!areTimesApart(time) || !isAccelerationPlausible(place, period)) {
            rating_ = GPS_Filter::RATING_BAD;
            return false;
        }
        rateDirection(gnssAcc_.calcLastValueBlured());
    }
    beforePrevious_ = std::exchange(previous_, place);
    return true;
}

void Extended_Acceleration_Subfilter::reset() {
    previous_.reset();
    beforePrevious_.reset();
    referenceDirection_.reset();
}

bool Extended_Acceleration_Subfilter::areTimesApart(double time) const {
    const double t0 = previous_->time;
    const double t1 = beforePrevious_->time;
    const double betweenMiddles = (time - t1) / 2;
    // All three are divisors in impliedAcceleration(). The last can vanish alone, when time has
    // gone back to t1.
    if (std::min({std::abs(time - t0), std::abs(t0 - t1), std::abs(betweenMiddles)}) > 1e-8) return true;
    std::printf("Time invalid: tmt0: %f, t0mt1: %f, tmt: %f, t-t1: %f, t: %f, t0: %f, t1: %f\n", time - t0,
                t0 - t1, betweenMiddles, time - t1, time, t0, t1);
    return false;
}

bool Extended_Acceleration_Subfilter::isAccelerationPlausible(const Place& place, double period) {
    gnssAcc_.addSample(accAtRest - impliedAcceleration(place), place.time);
    // Only lengths are compared, so the attitude of the accelerometer doesn't matter.
    const double difference =
        std::abs(gnssAcc_.calcLastValueBlured().getLength() - feltAcceleration(place.time));
    // An error in position enters the acceleration divided by the period squared. A limit of 5
    // m/s² at one second becomes 20 m/s² at half a second.
    const double allowed = allowedDifference_ / (period * period);
    if (difference <= allowed) return true;
    std::printf("Acceleration difference too high: %g m/s^2, allowed:%g m/s^2 gpsPeriod:%g\n", difference,
                allowed, period);
    // The sample had to be added to be smoothed, but mustn't influence later fixes once its own is
    // rejected.
    gnssAcc_.popLastSample();
    return false;
}

Vector3d Extended_Acceleration_Subfilter::impliedAcceleration(const Place& place) const {
    const auto velocity = [&](const Place& from, const Place& to) {
        return (ChartPosition2Vector3df64(place.position, to.position, to.altitude) -
                ChartPosition2Vector3df64(place.position, from.position, from.altitude)) /
               (to.time - from.time);
    };
    const Vector3d change = velocity(*previous_, place) - velocity(*beforePrevious_, *previous_);
    // Each velocity holds for the middle of its leg. At times 0, 1 and 2 s the middles are 0.5 and
    // 1.5 s, so a change of 3 m/s makes 3 m/s².
    return change / ((place.time - beforePrevious_->time) / 2);
}

double Extended_Acceleration_Subfilter::feltAcceleration(double time) {
    const double start = std::midpoint(beforePrevious_->time, previous_->time);
    const double end = std::midpoint(previous_->time, time);
    const Vector3d mean = accHistory_.takeMean(start, end).value_or(accAtRest);
    // After an accepted fix the next span starts at this end, so older samples have served their
    // purpose.
    accHistory_.forgetBefore(end);
    return mean.getLength();
}

void Extended_Acceleration_Subfilter::rateDirection(const Vector3d& acc) {
    if (acc.getLength() < weakestAccWithDirection) return;
    const Vector3d direction = directionOf(acc);
    if (referenceDirection_) {
        // Opposite directions count as equal, so 170° apart is rated like 10°. The upper bound
        // keeps a rounding error from making acos return NaN.
        const double cosine = std::min(std::abs(direction.dotProduct(*referenceDirection_)), 1.0);
        const bool isSteady = std::acos(cosine) * degreesPerRadian < doubtfulAngleDeg;
        rating_ = isSteady ? GPS_Filter::RATING_GOOD : GPS_Filter::RATING_DOUBTFUL;
    }
    referenceDirection_ = direction;
}
