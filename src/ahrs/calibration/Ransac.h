#pragma once

#include <cstdint>
#include <list>
#include <map>
#include <optional>
#include <random>

#include "ahrs/calibration/IRansacModel.h"

/// Keeps a limited number of samples, spread out in space, and finds the shape that most of them lie on by
/// trying random ones.
class Ransac {
public:
    /// Samples nearer to each other than `gridStep` are the first to go.
    Ransac(double gridStep, unsigned maxSamples, std::uint32_t seed = std::random_device()());

    /// Replaces the sample of its cell. One too many takes the place of its nearest neighbour, or else of the
    /// oldest sample.
    void addSample(const Vector3d& sample);

    std::vector<Vector3d> getMeasurements() const;

    /// Leaves the best shape in the model and returns the samples that determine it. None when there is no
    /// shape.
    std::vector<Vector3d> detectModel(IRansacModel& model, double threshold, unsigned iterations);

private:
    using CellId = std::uint32_t;  // ten bits for each axis

    struct Cell {
        Vector3d sample;
        std::list<CellId>::iterator place;
    };

    CellId calcId(const Vector3d& sample) const;
    std::optional<CellId> findNearNeighbour(CellId id) const;
    void remove(CellId id);

    double gridStep_;
    unsigned maxSamples_;
    std::map<CellId, Cell> cells_;
    std::list<CellId> order_;  // oldest first
    std::minstd_rand random_;
};
