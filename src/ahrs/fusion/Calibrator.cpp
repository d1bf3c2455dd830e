/*
 * Moves the calibration between its file, the main thread and the shared record, from which the
 * fusion thread hands it to the source. Loading and setting angles only mark values as pending
 * there. A measurement raises isInProgress, counts down, samples the source directly, then leaves
 * both bias and matrix pending again. load has to come first: without it save does nothing, and
 * saveAngles keeps the angles in memory only.
 */
#include "ahrs/fusion/Calibrator.h"

#include "ahrs/series/ticks.h"
#include "foundation/files/Logger.h"

namespace {

constexpr int countdownSecs = 5;
constexpr double measuringSecs = 10;

template <class Value>
class Mean {
public:
    void add(const Value& value) {
        sum_ += value;
        ++count_;
    }
    // Empty when nothing was added, so a missing sensor can't pass for a mean of zero, and nothing
    // is divided by zero.
    std::optional<Value> get() const {
        return count_ > 0 ? std::optional<Value>(sum_ / count_) : std::nullopt;
    }

private:
    Value sum_{};
    int count_ = 0;
};

void reportSave(const FusionPlatform& platform, bool isSaved) {
    if (isSaved) {
        platform.notifyConfigSaved();
    } else {
        writeLog("Can't write " + platform.calibrationPath + "\n");
    }
}

}  // namespace

Calibrator::Calibrator(const FusionPlatform& platform, Guarded<SharedCalibration>& shared,
                       double recoveryTime)
    : platform_(platform),
      shared_(shared),
      longAgo_(std::trunc(-recoveryTime)),
      file_(platform.calibrationPath, createRollMatrix(platform.screenOrientationRoll)) {}

void Calibrator::load() {
    if (!isLoaded_) {
        CalibrationFile::Contents stored = file_.load();
        angles_ = savedAngles_ = stored.angles;
        storedBias_ = stored.bias;
        magSamples = std::move(stored.magSamples);
        *shared_.lock() = {.matrix = {}, .bias = stored.bias, .manualTime = longAgo_, .restTime = longAgo_};
        isLoaded_ = true;
    }
    // setAngles takes the lock itself, so it must not be called with the lock held: std::mutex
    // can't be locked twice by one thread.
    setAngles(angles_);
    shared_.lock()->isBiasPending = true;
}

void Calibrator::save() {
    if (!isLoaded_) return;
    const SensorBias bias = shared_.copy().bias;
    // An engine may outlive its successor's calibration, and must not undo it with what it merely loaded.
    const bool isSaved = file_.save(bias == storedBias_ ? file_.load().bias : bias, magSamples);
    // After a failed write the old value stays, so the next save still sees the bias as new and
    // tries again.
    if (isSaved) storedBias_ = bias;
    reportSave(platform_, isSaved);
}

void Calibrator::setAngles(const InstallationAngles& angles) {
    const Matrix3x3 matrix = createInstallationMatrix(angles);
    // Angles without a finite matrix are dropped whole, so angles_ and the shared matrix keep
    // belonging together.
    if (!isFinite(matrix)) return;
    angles_ = angles;
    const auto shared = shared_.lock();
    shared->matrix = matrix;
    shared->isMatrixPending = true;
}

void Calibrator::saveAngles() {
    savedAngles_ = angles_;
    if (isLoaded_) reportSave(platform_, file_.save(angles_));
}

bool Calibrator::gyroCalibration(IRawSource* source) {
    // The lock ends with this statement. For the 15 s or so that follow, the flag alone keeps the
    // fusion thread from calibrating the source.
    shared_.lock()->isInProgress = true;
    waitSeconds(L"The gyro rate calibration is");
    const RestReadings readings = source ? measure(*source) : RestReadings();
    {
        const auto shared = shared_.lock();
        if (readings.gyro) {
            // Without accelerometer readings, the length is worked back from the bias in use.
            const double accLength = readings.accLength.value_or(oneG - shared->bias.accLength);
            shared->bias = SensorBias::fromRest(*readings.gyro, accLength);
            shared->manualTime = std::trunc(platform_.getSecs());
            shared->restTime = longAgo_;
        }
        // Measuring has taken both from the source.
        shared->isBiasPending = true;
        shared->isMatrixPending = true;
        shared->isInProgress = false;
    }
    // Stands outside the block because save locks the shared calibration again.
    if (readings.gyro) save();
    return readings.gyro.has_value();
}

void Calibrator::waitSeconds(const std::wstring& text) const {
    constexpr int stepMs = 40;
    for (int secs = countdownSecs; secs > 0; --secs) {
        platform_.printMessage(text + L" starting in " + std::to_wstring(secs) + L" seconds...");
        // 25 steps of 40 ms make up each second, and the window is served between them.
        for (int ms = 0; ms < 1000; ms += stepMs) {
            if (platform_.screens) platform_.screens->keepWindowAlive();
            platform_.delay(stepMs);
        }
    }
}

Calibrator::RestReadings Calibrator::measure(IRawSource& source) const {
    // With the old matrix and bias taken out, the means are raw, and the new bias can replace the
    // old one instead of adding to it.
    source.setCalibrationMatrix({});
    source.setCalibrationBias({}, 0);
    Mean<Vector3d> gyro;
    Mean<double> accLength;
    const double end = platform_.getSecs() + measuringSecs;
    for (double now; (now = platform_.getSecs()) < end;) {
        {
            // Held for one reading only, so the source is free during the delay and the printing.
            const RawSourceLock lock(source, tickOf(now));
            Vector3d reading;
            if (source.getAcc(reading) && isFinite(reading)) accLength.add(reading.getLength());
            if (source.getGyro(reading) && isFinite(reading)) gyro.add(reading);
        }
        platform_.delay(2);
        platform_.printMessage(
            L"Gyro rate calibration in progress...\nDo not touch, move or rotate the tablet.\n" +
            std::to_wstring(std::lround(end - now)) + L" seconds remaining...");
    }
    return {gyro.get(), accLength.get()};
}
