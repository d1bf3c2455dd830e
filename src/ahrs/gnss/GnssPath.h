#pragma once

#include <optional>

#include "ahrs/FusionSettings.h"
#include "ahrs/gnss/Extended_Acceleration_Subfilter.h"
#include "ahrs/gnss/GPSLowPassFilter.h"
#include "ahrs/gnss/GnssHistory.h"

/// The path of a fix through the fusion thread: smoothed, screened, judged, filed, and carried on until the
/// next one comes.
class GnssPath {
public:
    enum class Quality {
        Good,
        Tolerated,  // bad, but the aircraft stands still
        Bad         // the pilot is warned
    };

    GnssPath(const FusionSettings& settings, double now);

    void setDebugStream(std::ostream* stream) { debugStream_ = stream; }

    /// In every pass, with the latest fix of the source whether it is new or not.
    void update(const GPS_Data& rawFix, bool hasSourceChanged, const std::optional<Vector3d>& acc,
                double time);

    // Of this pass.

    const GPS_Data& fix() const { return fix_; }
    bool isFixNew() const { return isFixNew_; }
    /// That of the last fix that had one: an aircraft that has lost its receiver hasn't landed.
    double lastKnownSpeedKnots() const { return lastKnownSpeedKnots_; }
    bool isSlow() const { return lastKnownSpeedKnots_ < slowKnots; }
    Quality quality() const { return quality_; }
    ISensor::WarningLevel warningLevel() const;

    /// Gives an estimator the verdict of the filter, and what follows from a fix that was filed in this pass.
    void feed(IRotationEstimation& estimator) const;

    /// The fix as it should be by now.
    const GPS_Data& publishedFix() const { return published_; }

    const GnssHistory::Velocity& velocity() const { return history_.velocity(0); }
    bool isVelocityKnown() const { return fixesInARow_ == fixesForVelocity; }

private:
    static constexpr double slowKnots = 5;
    static constexpr int fixesForVelocity = 3;

    void screen(const std::optional<Vector3d>& acc, double time);
    Quality judge() const;
    void publish();

    const bool useGPSFilter_;
    const double timeoutMs_;

    GPSLowPassFilter lowPass_{1.0 / 3};
    GPS_Filter filter_;
    Extended_Acceleration_Subfilter* accSubfilter_;  // the filter's
    GnssHistory history_;
    int fixesInARow_ = 0;  // filed since the last rejection

    GPS_Data fix_;
    GPS_Filter::FilterResult filterResult_ = GPS_Filter::NEW_DATA;
    bool isFixNew_ = false;
    bool isFixFiled_ = false;
    Quality quality_ = Quality::Bad;
    double lastKnownSpeedKnots_ = 0;
    GPS_Data published_;

    double lastAcceptedTime_;
    double acceptedAgeSecs_ = 0;
    std::uint32_t lastNewTick_ = 0;
    std::int32_t sampleAgeMs_ = 0;  // since the last new fix

    std::ostream* debugStream_ = nullptr;
};
