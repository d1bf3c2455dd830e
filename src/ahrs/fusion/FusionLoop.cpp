/*
 * Carries one sample per pass from the sensors to the exchange. GNSS and the inertial series are
 * updated first, then the estimators are fed from them, the references are chosen by flight
 * regime, the gyroscope's attitude is corrected and the results are written. The order matters,
 * since each step reads what earlier ones left in the members. Data for the main thread goes out
 * through short locks, one at a time.
 */
#include "ahrs/fusion/FusionLoop.h"

#include <utility>

constexpr int lastingMessageMs = 30000;
constexpr int repeatedMessageMs = 2000;  // comes again in every pass for as long as it is true

// gyroCorrector_ gets a reference to the internal source, so sources_ has to be declared before it
// in the class: members are initialised in that order.
FusionLoop::FusionLoop(const FusionSettings& settings, RawSources sources,
                       const RotationEstimations& estimators, FusionExchange& exchange,
                       const std::vector<Vector3d>& magSamples, double now)
    : isAttitudeEnabled_(settings.attitudeEnabled),
      isEstimatorOnly_(settings.estimationMode == EstimationMode::EstimatorOnly),
      sources_(std::move(sources)),
      estimators_(estimators),
      exchange_(exchange),
      magnetometerFit_(magSamples),
      gnss_(settings, now),
      inertialLists_(settings),
      regime_(now),
      referenceChooser_(settings, estimators),
      gyroCorrector_(settings, sources_.internal(), exchange.calibration, now),
      resultWriter_(settings, now) {
    for (const auto& estimator : estimators_) {
        // Places in the list may be empty, so each loop over the estimators tests for null.
        if (!estimator) continue;
        estimator->setFallbackSpeed(settings.fallbackSpeedKnots * metresPerSecondPerKnot);
        estimator->setUserConvergenceParameter(settings.slerpPerSecond);
        estimator->setGPSSigmaOverT(settings.gpsK);
    }
    // Puts the offset fitted to the stored samples in force before the first read.
    sources_.internal().setMagCalibration(magnetometerFit_.getOffset());
}

void FusionLoop::setDebugStream(std::ostream* stream) {
    debugStream_ = stream;
    gnss_.setDebugStream(stream);
    referenceChooser_.setDebugStream(stream);
    gyroCorrector_.setDebugStream(stream);
    for (const auto& estimator : estimators_)
        if (estimator) estimator->setDebugStream(stream);
}

void FusionLoop::runPass(double time) {
    const RawSample& sample = sources_.read(time);
    if (sample.samplePeriod) writeDebugLine(debugStream_, "samplePeriod: ", *sample.samplePeriod);
    gnss_.update(sample.fix, sample.hasGnssSourceChanged, sample.acc, time);
    // Only leaves a new bias pending; correct hands it to the source, at the earliest later in
    // this pass.
    gyroCorrector_.calibrateAtRest(sample, gnss_, time);
    if (sample.unCalibratedMag && magnetometerFit_.add(*sample.unCalibratedMag))
        sources_.internal().setMagCalibration(magnetometerFit_.getOffset());

    // Comes before the estimators are fed and the change of acceleration is calculated, so both
    // include this sample.
    inertialLists_.add(sample, gnss_.fix(), time);
    for (const auto& estimator : estimators_) {
        if (!estimator) continue;
        gnss_.feed(*estimator);
        inertialLists_.feed(*estimator, sample, time);
    }

    const auto regime = regime_.update(gnss_.quality() == GnssPath::Quality::Good, gnss_.isSlow(), time);
    const References& references = referenceChooser_.choose(regime, gnss_.warningLevel());
    gyroCorrector_.correct(sample, gnss_, references, inertialLists_.calcAccChange(), time);
    // Comes after the references are chosen, so a new speed affects the estimators and the choice
    // from the next pass on.
    takeFallbackSpeed();

    if (isEstimatorOnly_) writeDebugLine(debugStream_, "Mode: only refRot");
    const FusionResults& results = resultWriter_.write(sample, gnss_, inertialLists_, references, time);
    // The exchange stands on the left of the "or" so that it runs in every pass and clears the
    // flag even when the source has changed as well.
    if (std::exchange(isFirstPass_, false) || sample.hasGnssSourceChanged) handOverStatus(sample);
    handOverMessage(sample);
    *exchange_.results.lock() = results;
}

void FusionLoop::takeFallbackSpeed() {
    // Reads and clears under one lock, so a speed set at the same moment is either taken now or
    // kept for the next pass. Of several set between two passes, the last counts. 40 knots are
    // passed on as about 20.6 m/s.
    const std::optional<double> knots = std::exchange(*exchange_.newFallbackSpeedKnots.lock(), std::nullopt);
    if (!knots) return;
    referenceChooser_.setParticleTopSpeed(*knots * metresPerSecondPerKnot);
    for (const auto& estimator : estimators_)
        if (estimator) estimator->setFallbackSpeed(*knots * metresPerSecondPerKnot);
}

void FusionLoop::handOverMessage(const RawSample& sample) {
    const bool isGnssBad = gnss_.quality() == GnssPath::Quality::Bad;
    const bool lacksSensors = isAttitudeEnabled_ && !sample.acc && !sample.gyro;
    messageText_ = sample.connectionNews;
    if (isGnssBad) messageText_ += "Warning: Bad gps / Low pose accuracy.\n";
    if (lacksSensors) messageText_ += "No attitude: no motion sensor delivers data.\n";
    // Leaves the last message in place until it is taken, instead of overwriting it with nothing.
    if (messageText_.empty()) return;
    // Drops the final line break. connectionNews has to end in one too, or it would lose its last
    // character when it stands alone.
    messageText_.pop_back();

    // News alone stays for 30 s. With a warning in the text it is 2 s, and the message is urgent
    // even if no connection was lost.
    const bool isRepeated = isGnssBad || lacksSensors;
    const auto message = exchange_.message.lock();
    message->text = messageText_;
    message->isUrgent = isRepeated || sample.isConnectionLost;
    message->durationMs = isRepeated ? repeatedMessageMs : lastingMessageMs;
}

// A missing gnssSource counts as no receiver, and reliable means any quality but Bad.
void FusionLoop::handOverStatus(const RawSample& sample) {
    *exchange_.status.lock() = {.gnss = sample.gnssSource && sample.gnssSource->hasReceiver(),
                                .isGnssReliable = gnss_.quality() != GnssPath::Quality::Bad,
                                .accelerometer = sample.acc.has_value(),
                                .gyroscope = sample.gyro.has_value(),
                                .magnetometer = sample.mag.has_value(),
                                .pressure = sample.pressure.has_value(),
                                .areAllConnected = sample.areAllConnected};
}
