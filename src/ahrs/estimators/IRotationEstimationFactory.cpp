/*
 * Lists one factory for each kind of estimator and creates an estimator from each. The list comes
 * first; the array of estimators is then filled from it by type.
 */
#include "ahrs/estimators/IRotationEstimationFactory.h"

#include "ahrs/estimators/Acc_And_Mag_At_0_Velocity_RotationEstimation.h"
#include "ahrs/estimators/DeltaRotationEstimation.h"
#include "ahrs/estimators/DeltaRotationParticleEstimation.h"
#include "ahrs/estimators/FixedVelocityDeltaRotationEstimation.h"
#include "ahrs/estimators/GPSAccDelta_RotationEstimation.h"
#include "ahrs/estimators/GPSAccHighVelLowSD_RotationEstimation.h"
#include "ahrs/estimators/GPSAccHighVelNoBlur_RotationEstimation.h"
#include "ahrs/estimators/Gps_and_Acc_at_high_velocities_RotationEstimation.h"
#include "ahrs/estimators/Gyro_acc_mag_at_Vno_RotationEstimation.h"
#include "ahrs/estimators/NoDeltaRotationEstimation.h"
#include "ahrs/estimators/UnitMatrix_RotationEstimation.h"

// The order is that of the enum, so that a position in the list is also the number of the type. A
// new estimator needs its place here, its enum value and a higher type count.
RotationEstimationFactories createRotationEstimationFactories() {
    RotationEstimationFactories factories;
    factories.push_back(std::make_unique<Acc_And_Mag_At_0_Velocity_RotationEstimationFactory>());
    factories.push_back(std::make_unique<Gps_and_Acc_at_high_velocities_RotationEstimationFactory>());
    factories.push_back(std::make_unique<Gyro_acc_mag_at_Vno_RotationEstimationFactory>());
    factories.push_back(std::make_unique<GPSAccHighVelNoBlur_RotationEstimationFactory>());
    factories.push_back(std::make_unique<DeltaRotationEstimationFactory>());
    factories.push_back(std::make_unique<GPSAccHighVelLowSD_RotationEstimationFactory>());
    factories.push_back(std::make_unique<GPSAccDelta_RotationEstimationFactory>());
    factories.push_back(std::make_unique<FixedVelocityDeltaRotationEstimationFactory>());
    factories.push_back(std::make_unique<DeltaRotationParticleEstimationFactory>());
    factories.push_back(std::make_unique<NoDeltaRotationEstimationFactory>());
    factories.push_back(std::make_unique<UnitMatrix_RotationEstimationFactory>());
    return factories;
}

RotationEstimations createRotationEstimations(const RotationEstimationFactories& factories, double now) {
    RotationEstimations estimations;
    // Placed by the factory's own type, not by its position in the list. A type without a factory
    // stays null, and of two factories with the same type the later one would win. The type must
    // be below the type count, as the array is not checked.
    for (const auto& factory : factories) estimations[factory->getType()] = factory->create(now);
    return estimations;
}
