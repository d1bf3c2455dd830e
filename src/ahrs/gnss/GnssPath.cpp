/*
 * Leads the latest fix through smoothing, screening, judgement and filing in every pass, and keeps
 * a published copy moving between fixes. update() does all of this in a fixed order, as each step
 * uses the results of the one before; feed() and the getters then report on that pass.
 * fixesInARow_ links the steps: it must reach three before the velocity counts as known and the
 * published position is extrapolated.
 */
#include "ahrs/gnss/GnssPath.h"

#include "ahrs/series/ticks.h"
#include "foundation/files/Logger.h"

constexpr double staleSecs = 2;
constexpr double longestExtrapolationSecs = 2.5;
constexpr double worstPdop = 5;
constexpr int fewestSatellites = 4;
constexpr int negligibleAgeMs = 10;

GnssPath::GnssPath(const FusionSettings& settings, double now)
    : useGPSFilter_(settings.useGPSFilter),
      timeoutMs_(settings.timeoutMs),
      history_(now),
      lastAcceptedTime_(now) {
    auto subfilter = std::make_unique<Extended_Acceleration_Subfilter>(settings.maxAccG * oneG);
    // The filter owns the subfilter and offers no way to remove one, so this pointer stays valid
    // as long as the filter does.
    accSubfilter_ = subfilter.get();
    filter_.addSubFilter(std::move(subfilter));
}

void GnssPath::update(const GPS_Data& rawFix, bool hasSourceChanged, const std::optional<Vector3d>& acc,
                      double time) {
    const std::uint32_t previousTimeStamp = fix_.timeStamp;
    fix_ = lowPass_.filter(rawFix);
    if (hasSourceChanged) writeLog("Change of gps source\n");
    // The step between a marker and a real position is no motion either.
    if (hasSourceChanged || !hasSameCoordinates(fix_, history_.newestFix())) {
        // The history now holds this very fix, so the comparison of places below keeps it from
        // being filed a second time.
        history_.restart(fix_, time);
        fixesInARow_ = 0;
        filter_.reset();
    }

    if (useGPSFilter_) screen(acc, time);
    // This age grows only while fixes are rejected. Without the filter the result stays NEW_DATA
    // and the age 0.
    if (filterResult_ != GPS_Filter::REJECTED) lastAcceptedTime_ = time;
    acceptedAgeSecs_ = time - lastAcceptedTime_;

    // Compared only after screening, which may have put an older fix back in place of a rejected
    // one.
    isFixNew_ = fix_.timeStamp != previousTimeStamp;
    if (isFixNew_) lastNewTick_ = tickOf(time);
    sampleAgeMs_ = TimeDiff(tickOf(time), lastNewTick_);
    quality_ = judge();
    if (fix_.speedAvailable || quality_ == Quality::Good) lastKnownSpeedKnots_ = fix_.groundSpeed;

    // The filter also reports NEW_DATA for a repeated fix, so the time stamp and the place have to
    // differ too.
    isFixFiled_ =
        filterResult_ == GPS_Filter::NEW_DATA && isFixNew_ && !isSamePlace(fix_, history_.newestFix());
    if (isFixFiled_) {
        history_.add(fix_, time);
        fixesInARow_ = std::min(fixesInARow_ + 1, fixesForVelocity);
    }
    publish();
}

void GnssPath::screen(const std::optional<Vector3d>& acc, double time) {
    // Comes before the filter, so that its comparison includes the acceleration of this pass.
    if (acc) accSubfilter_->setRelativeAcceleration(*acc, time);
    const bool wasRejected = filterResult_ == GPS_Filter::REJECTED;
    filterResult_ = filter_.filter(fix_, time);
    // Not null here, because filter() takes the first fix it gets without asking.
    fix_ = *filter_.getCurrentData();
    if (filterResult_ == GPS_Filter::REJECTED) {
        // With no other fix in its window, the low pass still holds the values of the rejected one.
        const GPS_Data& others = lowPass_.popLast();
        if (others.timeStamp != 0) fix_ = others;
    } else if (wasRejected) {
        // Velocity must be built up again from three filed fixes, since the path may have jumped.
        fixesInARow_ = 0;
    }
}

GnssPath::Quality GnssPath::judge() const {
    // Too few satellites are bad even at a standstill, unlike the failings below.
    if (fix_.satellites < fewestSatellites) return Quality::Bad;
    // With a timeout of 500 ms a fix is stale after 1.5 s, and with 1000 ms after 2 s, not 3 s.
    const bool isStale = acceptedAgeSecs_ > staleSecs ||
                         sampleAgeMs_ > std::min(staleSecs * 1000, 3 * timeoutMs_) ||
                         fix_.pdop >= worstPdop || fix_.fixQuality == 0;
    // A missing track is accepted below 5 knots.
    const bool isComplete = fix_.status != 0 && fix_.altitudeAvailable && fix_.positionAvailable &&
                            (fix_.trackAvailable || fix_.groundSpeed < slowKnots);
    if (!isStale && isComplete) return Quality::Good;
    return fix_.groundSpeed > slowKnots ? Quality::Bad : Quality::Tolerated;
}

ISensor::WarningLevel GnssPath::warningLevel() const {
    return quality_ == Quality::Good ? ISensor::GOOD : ISensor::MAYBE_WRONG;
}

void GnssPath::publish() {
    // A new fix replaces the published one, and so does an old fix of poor quality, which isn't
    // worth extrapolating.
    if (isFixNew_ || (filterResult_ != GPS_Filter::REJECTED && quality_ != Quality::Good)) {
        published_ = fix_;
        writeDebugLine(debugStream_, "GPS Sample: new: ", isFixNew_, " timestamp: ", fix_.timeStamp);
        if (sampleAgeMs_ <= negligibleAgeMs) return;
    } else if (acceptedAgeSecs_ < longestExtrapolationSecs && isVelocityKnown()) {
        // When the prediction is incredible, the published fix stays as it was, time included, and
        // the velocity counts as unknown until three more fixes are filed.
        if (!history_.extrapolate(published_, sampleAgeMs_ / 1000.0)) {
            fixesInARow_ = 0;
            return;
        }
        // extrapolate() leaves the track alone, so it is taken from the current fix.
        published_.groundTrack = fix_.groundTrack;
        writeDebugLine(debugStream_, "GPS Sample: extrapolated dt:", acceptedAgeSecs_);
    } else {
        writeDebugLine(debugStream_, "GPS Sample: old; extrapolationState: ", fixesInARow_);
    }
    // Brings the time of day in line with the age of the sample, even where the position couldn't
    // be carried on.
    extrapolateTime(published_, fix_, sampleAgeMs_);
}

void GnssPath::feed(IRotationEstimation& estimator) const {
    estimator.setGPSFilterResult(filterResult_);
    estimator.setGPSFilterRating(filter_.getGPSQualityRating());
    // The verdict goes out in every call, but the averages only once per filed fix, or the
    // estimator would get the same ones again.
    if (!isFixFiled_) return;
    const double newer = history_.fixTime(0);
    const double older = history_.fixTime(1);
    // The acceleration is the change between the last two velocities, hence their times and not
    // those of the fixes.
    estimator.setAverageAcc_abs(history_.absoluteAcceleration(), history_.velocity(1).time, velocity().time);
    estimator.setAverageVel_abs(velocity().value, older, newer);
    estimator.setAverageGroundtrack(fix_.groundTrack, newer, older);
    estimator.setAverageGroundspeed(fix_.groundSpeed * metresPerSecondPerKnot, newer, older);
}
