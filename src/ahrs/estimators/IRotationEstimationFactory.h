#pragma once

#include <array>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "ahrs/estimators/IRotationEstimation.h"

class IRotationEstimationFactory {
public:
    /// The settings count with these numbers.
    enum Type {
        ACC_AND_MAG_AT_REST,
        GPS_AND_ACC,
        GYRO_ACC_MAG_AT_VNO,
        GPS_AND_ACC_UNBLURED,
        DELTA_ROTATIONS,
        GPS_AND_ACC_LOW_DEVIATION,
        GPS_AND_ACC_DELTA_ROTATIONS,
        FIXED_VELOCITY_DELTA_ROTATIONS,
        PARTICLE_DELTA_ROTATIONS,
        NO_DELTA_ROTATIONS,
        UNIT_MATRIX
    };
    static constexpr int typeCount = 11;

    virtual ~IRotationEstimationFactory() = default;

    /// `now` is the time on the clock of the fusion engine that will feed it.
    virtual std::unique_ptr<IRotationEstimation> create(double now) const = 0;
    virtual std::string getName() const = 0;
    virtual Type getType() const = 0;
};

/// The factory of an estimator that tells its `type` and `name`.
template <class Estimation>
class RotationEstimationFactory final : public IRotationEstimationFactory {
public:
    std::unique_ptr<IRotationEstimation> create([[maybe_unused]] double now) const override {
        if constexpr (std::is_constructible_v<Estimation, double>) {
            return std::make_unique<Estimation>(now);
        } else {
            return std::make_unique<Estimation>();
        }
    }
    std::string getName() const override { return Estimation::name; }
    Type getType() const override { return Estimation::type; }
};

// Both by type.
using RotationEstimationFactories = std::vector<std::unique_ptr<IRotationEstimationFactory>>;
using RotationEstimations =
    std::array<std::unique_ptr<IRotationEstimation>, IRotationEstimationFactory::typeCount>;

RotationEstimationFactories createRotationEstimationFactories();
RotationEstimations createRotationEstimations(const RotationEstimationFactories& factories, double now);
