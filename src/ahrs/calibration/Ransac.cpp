/*
 * Samples live in a map of grid cells, one per cell, beside a list of the same cell ids in order
 * of arrival. addSample keeps the two in step, and detectModel draws random sets from the samples,
 * lets the model build a shape from each and keeps the set that most samples agree with.
 */
#include "ahrs/calibration/Ransac.h"

#include <algorithm>
#include <cstdio>

namespace {

constexpr int cellsPerAxis = 1024;  // the grid repeats after so many

std::uint32_t makeId(int x, int y, int z) {
    // The unsigned cast makes negative indices wrap round: -1 becomes 4294967295, and its
    // remainder is 1023.
    const auto fold = [](int index) { return static_cast<std::uint32_t>(index) % cellsPerAxis; };
    return fold(x) << 20 | fold(y) << 10 | fold(z);
}

}  // namespace

Ransac::Ransac(double gridStep, unsigned maxSamples, std::uint32_t seed)
    : gridStep_(gridStep), maxSamples_(maxSamples), random_(seed) {}

Ransac::CellId Ransac::calcId(const Vector3d& sample) const {
    // A cube with this edge has gridStep_ as its diagonal: a step of 10 gives about 5.77.
    const double edge = gridStep_ / std::sqrt(3.0);
    const auto index = [edge](double value) {
        return static_cast<int>(std::fmod(value / edge, cellsPerAxis)) - 1;
    };
    return makeId(index(sample.X), index(sample.Y), index(sample.Z));
}

void Ransac::addSample(const Vector3d& sample) {
    const CellId id = calcId(sample);
    // Without this, a cell filled again would stand twice in order_, and its old place would still
    // count for its age.
    remove(id);
    cells_[id] = {sample, order_.insert(order_.end(), id)};
    if (cells_.size() > maxSamples_) remove(findNearNeighbour(id).value_or(order_.front()));
}

void Ransac::remove(CellId id) {
    const auto cell = cells_.find(id);
    if (cell == cells_.end()) return;
    order_.erase(cell->second.place);
    cells_.erase(cell);
}

std::optional<Ransac::CellId> Ransac::findNearNeighbour(CellId id) const {
    // gridStep_ is 1.73 edges long, so a sample within it is at most two cells away on an axis.
    constexpr int reach = 2;
    const Vector3d& sample = cells_.at(id).sample;
    const int cell = static_cast<int>(id);
    std::optional<CellId> nearest;
    double least = gridStep_;
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y)
            for (int z = -reach; z <= reach; ++z) {
                // The shifted ids still carry the bits of the axes above, which makeId folds away.
                const auto other = cells_.find(makeId((cell >> 20) + x, (cell >> 10) + y, cell + z));
                if (other == cells_.end() || other->first == id) continue;
                const double distance = other->second.sample.getDistanceFrom(sample);
                if (nearest ? distance >= least : distance > least) continue;
                nearest = other->first;
                least = distance;
            }
    return nearest;
}

std::vector<Vector3d> Ransac::getMeasurements() const {
    std::vector<Vector3d> samples;
    samples.reserve(cells_.size());
    for (const auto& [id, cell] : cells_) samples.push_back(cell.sample);
    return samples;
}

std::vector<Vector3d> Ransac::detectModel(IRansacModel& model, double threshold, unsigned iterations) {
    const unsigned required = model.getRequiredSamples();
    if (cells_.size() < required) return {};

    std::vector<Vector3d> samples = getMeasurements();
    std::vector<Vector3d> candidate(required);
    std::vector<Vector3d> best;
    std::ptrdiff_t bestCount = 0;
    for (unsigned iteration = 0; iteration < iterations; ++iteration) {
        for (unsigned i = 0; i < required; ++i) {
            // Swapping the pick to the front keeps a set from taking one entry twice; the size
            // check above keeps the divisor at 1 or more.
            std::swap(samples[i], samples[i + random_() % (samples.size() - i)]);
            candidate[i] = samples[i];
        }
        if (!model.calculateParameters(candidate)) continue;
        const auto count = std::ranges::count_if(
            samples, [&](const Vector3d& sample) { return model.isInsideConsensusSet(sample, threshold); });
        if (count <= bestCount) continue;
        bestCount = count;
        best = candidate;
    }
    std::printf("consensusCount: %td total samples: %zu\n", bestCount, samples.size());
    // The model may hold a later, worse set by now, so the best one is calculated again.
    if (!best.empty()) model.calculateParameters(best);
    return best;
}
