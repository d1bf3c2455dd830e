/*
 * Levels with the accelerometer, rolls by a bank computed from the yaw rate, and turns to the
 * magnetic heading if there is one.
 */
#include "ahrs/estimators/Gyro_acc_mag_at_Vno_RotationEstimation.h"

void Gyro_acc_mag_at_Vno_RotationEstimation::setWarningLevels(WarningLevels& levels, ISensor::WarningLevel) {
    setLevels(levels, ISensor::WRONG, ISensor::WRONG, bluredAcc_.has_value());
}

bool Gyro_acc_mag_at_Vno_RotationEstimation::calculateRotationMatrix(Matrix3x3& result) {
    // A yaw rate of 0.1 rad/s at 60 m/s gives 6 / 9.8, a bank of about 31°.
    const double bank = bluredGyro_ ? -std::atan2(bluredGyro_->Y * fallbackSpeed_, oneG) : 0;
    const Matrix3x3 levelled = Acceleration2RotationMatrix(directionOf(bluredAcc_.value_or(accAtRest)));
    result = levelled * createRollMatrix(bank);
    // The heading is taken from the attitude before the roll.
    if (bluredMag_) result = headingRotation(RotationAndMag2Heading(levelled, *bluredMag_)) * result;
    return bluredAcc_ && bluredAcc_->getLength() > weightlessAcc && bluredGyro_;
}
