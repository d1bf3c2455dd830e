/*
 * Answers each call with the default matrix, needing no samples, and marks both attitude and
 * heading as wrong, so the result is never shown as a measured one.
 */
#pragma once

#include "ahrs/estimators/IRotationEstimationFactory.h"

/// Always level and heading north.
class UnitMatrix_RotationEstimation final : public IRotationEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::UNIT_MATRIX;
    static constexpr const char* name = "unit matrix";

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel) override {
        levels[ISensorData::ATTITUDE] = ISensor::WRONG;
        levels[ISensorData::HEADING] = ISensor::WRONG;
    }

    // Succeeds from the first pass on, as it waits for no sensor.
    bool calculateRotationMatrix(Matrix3x3& result) override {
        result = {};
        return true;
    }
};

using UnitMatrix_RotationEstimationFactory = RotationEstimationFactory<UnitMatrix_RotationEstimation>;
