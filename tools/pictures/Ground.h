#pragma once

#include "Air.h"

/// The land with all that grows and shines on it.
class Ground {
public:
    /// Keeps both.
    Ground(const Scene& scene, const Air& air);

    float heightAt(float x, float z) const;

    /// The light that leaves a spot of the land or water towards the eye.
    Light lightFrom(const Spot& spot) const;

private:
    Tile castShadows() const;
    Vector slopeAt(const Vector& place) const;
    Vector withFolds(const Vector& slope, const Spot& spot) const;
    float grainAt(const Vector& place, float metres) const;
    Light plants(const Spot& spot, float steepness) const;
    Light fields(const Spot& spot) const;
    Light lamps(const Spot& spot, float steepness) const;
    Light lake(const Spot& spot) const;

    const Scene& scene_;
    const Air& air_;
    const Tile land_;    // heights
    const Tile sunlit_;  // 0 in the shadows of mountains
};
