#pragma once

#include <optional>

#include "ahrs/gnss/GPS_Filter.h"
#include "ahrs/series/AccelerationHistory.h"
#include "foundation/geo/ChartPosition.h"

/// Rejects a fix that implies, with the two before it, an acceleration that the accelerometer hasn't felt.
/// Rates how steady the direction of that acceleration is.
class Extended_Acceleration_Subfilter final : public IGPS_Subfilter {
public:
    /// In m/s², for fixes that are a second apart.
    explicit Extended_Acceleration_Subfilter(double allowedDifference)
        : allowedDifference_(allowedDifference) {}

    void setRelativeAcceleration(const Vector3d& acc, double time) { accHistory_.add(acc, time); }

    bool accept(double time, const GPS_Data& fix) override;
    GPS_Filter::QualityRating getGPSQualityRating() const override { return rating_; }
    void reset() override;

private:
    struct Place {
        ChartPosition position;
        double altitude;
        double time;
    };

    // With the two earlier places.
    bool areTimesApart(double time) const;
    bool isAccelerationPlausible(const Place& place, double period);
    Vector3d impliedAcceleration(const Place& place) const;
    double feltAcceleration(double time);

    void rateDirection(const Vector3d& acc);

    double allowedDifference_;
    GPS_Filter::QualityRating rating_ = GPS_Filter::RATING_GOOD;
    std::optional<Place> previous_;
    std::optional<Place> beforePrevious_;
    double lastCallTime_ = 0;
    AccelerationHistory accHistory_{60};
    // As an accelerometer would feel it.
    SampleList<Vector3d> gnssAcc_{{.resolution = 0.05, .sigma = 1}, {}, 0};
    std::optional<Vector3d> referenceDirection_;
};
