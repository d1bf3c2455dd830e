/*
 * A sphere set by four samples; others agree with it when they lie less than the threshold inside
 * or outside its surface.
 */
#pragma once

#include "ahrs/calibration/IRansacModel.h"

class SphereModel final : public IRansacModel {
public:
    unsigned getRequiredSamples() const override { return 4; }
    bool calculateParameters(const std::vector<Vector3d>& samples) override;
    bool isInsideConsensusSet(const Vector3d& sample, double threshold) const override {
        return std::abs(sample.getDistanceFrom(centre) - radius) < threshold;
    }

    double radius = 0;
    Vector3d centre;
};
