/*
 * Stores each new magnetometer reading and searches for the sphere again only when that reading
 * misses the present one.
 */
#include "ahrs/calibration/MagnetometerFit.h"

#include <cstdio>

constexpr double consensusDistance = 1;
constexpr unsigned iterations = 100;

MagnetometerFit::MagnetometerFit(const std::vector<Vector3d>& storedSamples) {
    for (const Vector3d& sample : storedSamples) ransac_.addSample(sample);
    detect();
}

bool MagnetometerFit::add(const Vector3d& sample) {
    if (lastSample_ == sample) return false;  // the sensor is read more often than it measures
    lastSample_ = sample;
    ransac_.addSample(sample);
    // A reading that fits costs one distance check; the hundred random tries are spent only on one
    // that lies 1 or more off the surface.
    if (sphere_.isInsideConsensusSet(sample, consensusDistance) || !detect()) return false;
    const Vector3d& centre = sphere_.centre;
    std::printf("Detected Model r,cx,cy,cz: %g %g %g %g\n", sphere_.radius, centre.X, centre.Y, centre.Z);
    return true;
}

bool MagnetometerFit::detect() {
    return !ransac_.detectModel(sphere_, consensusDistance, iterations).empty();
}
