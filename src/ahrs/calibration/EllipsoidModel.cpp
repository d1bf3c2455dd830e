/*
 * Fits an axis-aligned ellipsoid to samples by small steps of fixed length, starting from a
 * sphere. The constructor does the whole fit, after which the public centre and semi-axes serve to
 * map samples onto the unit sphere.
 */
#include "ahrs/calibration/EllipsoidModel.h"

EllipsoidModel::EllipsoidModel(const SphereModel& start, const std::vector<Vector3d>& samples,
                               unsigned iterations, double tolerance)
    : centre(start.centre), semiAxes(start.radius) {
    constexpr double centreStepPerRadius = 0.01;
    constexpr double axesStep = 0.01;

    std::vector<Vector3d> inliers;
    // Judged once, by the starting sphere: a tolerance of 0.1 keeps samples between 0.9 and 1.1
    // radii from its centre.
    for (const Vector3d& sample : samples)
        if (std::abs(deviationOf(sample)) <= tolerance) inliers.push_back(sample);

    for (unsigned i = 0; i < iterations; ++i) {
        // Added only after the step of the semi-axes has been found, so that both steps start from
        // the same centre.
        const Vector3d shift = findStep(&EllipsoidModel::centre, centreStepPerRadius * start.radius, inliers);
        semiAxes += findStep(&EllipsoidModel::semiAxes, axesStep, inliers);
        centre += shift;
    }
}

double EllipsoidModel::evaluateCosts(const std::vector<Vector3d>& samples) const {
    double sum = 0;
    for (const Vector3d& sample : samples) sum += deviationOf(sample);
    return sum;
}

double EllipsoidModel::sumSquaredDeviations(const std::vector<Vector3d>& samples) const {
    double sum = 0;
    for (const Vector3d& sample : samples) sum += std::pow(deviationOf(sample), 2);
    return sum;
}

Vector3d EllipsoidModel::findStep(Member<EllipsoidModel, Vector3d> parameter, double length,
                                  const std::vector<Vector3d>& samples) const {
    const auto sumAfter = [&](const Vector3d& change) {
        EllipsoidModel changed = *this;
        changed.*parameter += change;
        return changed.sumSquaredDeviations(samples);
    };
    // Positive when the change lowers the sum more than its opposite does: 5 against 3 gives 2, so
    // the step goes that way.
    const auto fall = [&](const Vector3d& change) { return sumAfter(-change) - sumAfter(change); };
    return directionOf({fall({length, 0, 0}), fall({0, length, 0}), fall({0, 0, length})}) * length;
}
