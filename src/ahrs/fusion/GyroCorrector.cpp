/*
 * Pulls the integrated attitude of the gyroscope towards the references and keeps its bias up to
 * date. calibrateAtRest leaves what it learns as pending in the shared calibration. correct then
 * hands pending values to the source, or fuses the attitude and writes it back, and may adjust the
 * bias in flight. Both work under the lock of the shared calibration, which the main thread uses
 * too.
 */
#include "ahrs/fusion/GyroCorrector.h"

#include <utility>

#include "foundation/files/Logger.h"
#include "foundation/geo/aviation.h"
#include "foundation/text/strings.h"

namespace {

constexpr int logToConsole = 2;

std::string toText(const Vector3d& vector) {
    return convertToString(vector.X) + ", " + convertToString(vector.Y) + ", " + convertToString(vector.Z);
}

bool isInBankedTurn(const RawSample& sample, const GnssPath& gnss) {
    constexpr double cosineOf12Degrees = 0.9781476007281199;
    // The upward component is the cosine of the tilt, so pitch counts as well as bank: level gives
    // 1, a tilt of 30° about 0.87.
    return sample.integrated.getUpVector().Y < cosineOf12Degrees &&
           gnss.fix().groundSpeed >= slowestFlightKnots && gnss.quality() == GnssPath::Quality::Good;
}

}  // namespace

GyroCorrector::GyroCorrector(const FusionSettings& settings, IRawSource& source,
                             Guarded<SharedCalibration>& calibration, double now)
    : recoveryTime_(settings.autoCalibRecoveryTime),
      source_(source),
      calibration_(calibration),
      fusion_(settings.autoCalibFactor, settings.restAccThreshold, settings.restGyrThreshold, recoveryTime_,
              now),
      convergenceFactor_(now) {}

void GyroCorrector::calibrateAtRest(const RawSample& sample, const GnssPath& gnss, double time) {
    if (!sample.acc || !sample.gyro) return;
    // The last known speed is passed on in any case; this tells whether it is a current one.
    const bool isSpeedSure = gnss.quality() == GnssPath::Quality::Good && gnss.fix().speedAvailable;
    if (fusion_.detectRest(*sample.acc, *sample.gyro, gnss.lastKnownSpeedKnots(), isSpeedSure, time) !=
        RestDetector::NewMeans)
        return;

    const auto calibration = calibration_.lock();
    // Until a pending bias reaches the source, the readings still carry the old one, and adding
    // their offset would correct the same error twice.
    if (calibration->isBiasPending || calibration->isInProgress) return;
    const SensorBias offset = fusion_.getRestParams();
    writeLog("Rest calib offset: " + toText(offset.gyro) + "\n", logToConsole);
    // Added, not assigned, because the readings were already corrected by the bias in use.
    calibration->bias.gyro += offset.gyro;
    calibration->bias.accLength += offset.accLength;
    // Only the latest kind of calibration keeps its time; gyroCalibration does the reverse with
    // restTime.
    calibration->manualTime = std::trunc(-recoveryTime_);
    calibration->restTime = std::trunc(time);
    calibration->isBiasPending = true;
}

void GyroCorrector::correct(const RawSample& sample, const GnssPath& gnss, const References& references,
                            const Vector3d& accChange, double time) {
    // Stands before the returns below, so that its mean and holding times go on in passes that
    // correct nothing.
    const double convergence =
        convergenceFactor_.apply(references.convergence, accChange, isInBankedTurn(sample, gnss), time);

    // Held to the end: a calibration is applied as a whole, and none once the main thread has begun to
    // measure.
    const auto calibration = calibration_.lock();
    // Has to look at the flags before they are cleared below. While a calibration waits, for lack
    // of sensor data or because the main thread measures, the pause starts again in each pass.
    if (calibration->isMatrixPending || calibration->isBiasPending) convergenceFactor_.OnCalibrated(time);
    if (calibration->isInProgress || !sample.acc || !sample.gyro) return;

    if (std::exchange(calibration->isMatrixPending, false)) {
        source_.setCalibrationMatrix(calibration->matrix);
        fusion_.setCalibrationMatrix(calibration->matrix);
    }
    if (std::exchange(calibration->isBiasPending, false)) {
        source_.setCalibrationBias(calibration->bias.gyro, calibration->bias.accLength);
        fusion_.resetAutoCalib(time);
        fusion_.OnManuallyCalibrated(calibration->manualTime, calibration->restTime);
        // This sample was taken with the old bias, so fusing waits for the next pass.
        return;
    }

    Matrix3x3 fused;
    if (fusion_.fuseN(time, sample.integrated, references.attitudes, convergence, references.estimator,
                      references.reliability, fused))
        source_.setInterpolatedMatrix(fused);
    if (references.allowGyroCalibration) calibrateInFlight(calibration->bias, time);
}

// The bias passed in is the shared one, changed under the lock that correct holds, so a later save
// finds it. It goes straight to the source: marking it as pending would reset the automatic
// calibration and pause the convergence factor.
void GyroCorrector::calibrateInFlight(SensorBias& bias, double time) {
    constexpr double shortestWindowSecs = 60;
    constexpr double steadyRateChange = 0.1;
    Vector3d offset;
    if (!fusion_.checkGyroOffset(time, offset, shortestWindowSecs, steadyRateChange)) return;
    bias.gyro += offset;
    // Kept in radians but logged in degrees: 0.01 appears as about 0.57.
    writeLog("autocalib: offset: " + toText(offset * degreesPerRadian) +
             " new calib: " + toText(bias.gyro * degreesPerRadian) + "\n");
    source_.setCalibrationBias(bias.gyro, bias.accLength);
}
