#pragma once

#include <vector>

#include "ahrs/series/motion.h"

/// A shape that a few samples determine.
class IRansacModel {
public:
    virtual ~IRansacModel() = default;

    virtual unsigned getRequiredSamples() const = 0;

    /// False, and the shape stays, when these samples determine none.
    virtual bool calculateParameters(const std::vector<Vector3d>& samples) = 0;

    virtual bool isInsideConsensusSet(const Vector3d& sample, double threshold) const = 0;
};
