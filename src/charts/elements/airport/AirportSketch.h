#pragma once

#include <vector>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class AirportElement;
struct Runway;

/// Where a runway lies in the local metre frame of its airport.
struct RunwaySketch {
    RunwaySketch(const AirportElement& airport, const Runway& sketched);

    const Runway* runway;  ///< The airport's.
    /// x east and z north in metres, but y is the threshold's elevation in feet.
    irr::core::vector3d<double> end0, end1;
};

/// The runways of an airport that are worth drawing, and their extent in metres from its position.
/// Valid while the airport's list of runways stays as it is.
class AirportSketch {
public:
    explicit AirportSketch(const AirportElement& airport);

    void addRunwaySketch(const RunwaySketch& sketch);

    int getRunwaySketchCount() const { return static_cast<int>(runways_.size()); }
    const RunwaySketch& getRunwaySketch(int index) const { return runways_[index]; }
    const std::vector<RunwaySketch>& getRunwaySketches() const { return runways_; }

    /// Pixels per metre, at most 1, at which it fills 70 % of the rectangle with the origin in the middle.
    float calculatePositionFactor(const irr::core::recti& rectangle) const;

    ChartPosition getOrigin() const { return origin_; }
    /// On the bounding circle.
    ChartPosition getEastPoint() const { return eastPoint_; }

    // The bounding box, whose minimum is above its maximum without a runway, and the bounding circle.
    float getBBMinX() const { return minX_; }
    float getBBMaxX() const { return maxX_; }
    float getBBMinZ() const { return minZ_; }
    float getBBMaxZ() const { return maxZ_; }
    float getBCRadius() const { return radius_; }

private:
    static constexpr float farAway = 1e8f;

    std::vector<RunwaySketch> runways_;
    float minX_ = farAway, maxX_ = -farAway, minZ_ = farAway, maxZ_ = -farAway;
    float radius_ = 0;
    ChartPosition origin_;
    ChartPosition eastPoint_;
};
