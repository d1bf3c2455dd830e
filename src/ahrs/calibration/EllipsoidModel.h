#pragma once

#include "ahrs/calibration/SphereModel.h"
#include "foundation/Member.h"

/// An ellipsoid along the coordinate axes: what a magnetometer draws whose axes differ in gain.
class EllipsoidModel {
public:
    /// Begins as the sphere and is refined on the samples that are off it by at most `tolerance` of its
    /// radius. Each iteration moves the centre by a hundredth of that radius and the semi-axes by 0.01, which
    /// is also how near to the best fit it gets.
    EllipsoidModel(const SphereModel& start, const std::vector<Vector3d>& samples, unsigned iterations,
                   double tolerance);

    Vector3d transformToUnitSphere(const Vector3d& sample) const { return (sample - centre) / semiAxes; }

    /// The sum of how far the transformed samples lie outside the unit sphere; inside counts negative.
    double evaluateCosts(const std::vector<Vector3d>& samples) const;

    Vector3d centre;
    Vector3d semiAxes;

private:
    double deviationOf(const Vector3d& sample) const { return transformToUnitSphere(sample).getLength() - 1; }

    /// What the refinement lowers. In the signed costs, errors to both sides would cancel out.
    double sumSquaredDeviations(const std::vector<Vector3d>& samples) const;

    /// The change of that length to the centre or the semi-axes which lowers the sum most.
    Vector3d findStep(Member<EllipsoidModel, Vector3d> parameter, double length,
                      const std::vector<Vector3d>& samples) const;
};
