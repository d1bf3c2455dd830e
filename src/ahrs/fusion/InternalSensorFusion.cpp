#include "ahrs/fusion/InternalSensorFusion.h"

#include <utility>

#include "ahrs/fusion/FusionLoop.h"
#include "ahrs/series/ticks.h"
#include "foundation/files/Logger.h"
#include "foundation/text/IniFile.h"

constexpr int threadStackSize = 16 * 1024 * 1024;

InternalSensorFusion::InternalSensorFusion(const FusionSettings& settings, RotationEstimations estimators,
                                           FusionPlatform platform)
    : settings_(settings),
      platform_(std::move(platform)),
      estimators_(std::move(estimators)),
      calibrator_(platform_, exchange_.calibration, settings.autoCalibRecoveryTime) {
    if (!settings.externalGnss) return;
    const IniFile config(platform_.extSensorConfigPath);
    receiver_.emplace(config.get("", "btDevice"), config.get("", "btAddress"));
}

InternalSensorFusion::~InternalSensorFusion() {
    if (loop_) joinSensorThread();
    calibrator_.save();
}

bool InternalSensorFusion::Update(std::string& message, int& durationMs, bool& isWarning) {
    if (!loop_) {
        if (chooseGnssSource()) startSensorThread();
        return false;
    }
    if (FusionMessage news = takeMessage(); !news.text.empty()) {
        message = std::move(news.text);
        durationMs = news.durationMs;
        isWarning = news.isUrgent;
    }
    front_ = *exchange_.results.lock();
    return true;
}

bool InternalSensorFusion::chooseGnssSource() {
    if (!settings_.askForGnssSource || !platform_.screens) return true;
    const auto source = platform_.screens->askForGnssSource(platform_.extSensorConfigPath);
    if (!source) return false;
    receiver_ = source->receiver;
    platform_.notifyConfigSaved();
    return true;
}

void InternalSensorFusion::startSensorThread() {
    calibrator_.load();
    Logger::logStringConsole("Creating Fusion Thread...");
    // Made here, so that a thread that starts is ready at once and nobody has to wait for it.
    loop_ = std::make_unique<FusionLoop>(settings_, platform_.openSources(settings_, receiver_), estimators_,
                                         exchange_, calibrator_.magSamples, platform_.getSecs());
    const auto work = [this] { SocketMain(); };
    if (platform_.createThread(thread_, work, true, threadStackSize)) return;
    loop_.reset();
    if (platform_.screens) platform_.screens->showError(L"Error: Sensor thread init failed.");
}

void InternalSensorFusion::SocketMain() {
    Logger::logStringConsole("SocketMain start");
    while (!shallExit_) {
        platform_.delay(1);
        loop_->runPass(platform_.getSecs());
    }
    Logger::logStringConsole("SocketMain mExit true");
}

void InternalSensorFusion::joinSensorThread() {
    Logger::logStringConsole("joinSensorThread called");
    shallExit_ = true;
    pthread_join(thread_, nullptr);
    calibrator_.magSamples = loop_->getMagSamples();
    loop_.reset();
}

void InternalSensorFusion::issueMsg(const std::string& text, bool isUrgent, int durationMs) {
    issued_ = {text, isUrgent, durationMs};
    isIssuedPending_ = true;
}

FusionMessage InternalSensorFusion::takeMessage() {
    FusionMessage message;
    {
        const auto posted = exchange_.message.lock();
        message = *posted;
        posted->text.clear();
    }
    if (std::exchange(isIssuedPending_, false)) {
        issuedUntil_ = platform_.getSecs() + issued_.durationMs / 1000.0;
        if (message.text.empty()) return issued_;
    }
    if (!message.text.empty() && platform_.getSecs() < issuedUntil_) {
        message.text = issued_.text + "\n" + message.text;
        message.isUrgent |= issued_.isUrgent;
    }
    return message;
}

std::vector<ISensorData::Type> InternalSensorFusion::getSupportedDataTypes() const {
    using enum ISensorData::Type;
    return {GPS,          ATTITUDE,       HEADING,   ACCELERATION, POSITION,           ALTITUDE,
            GROUND_SPEED, VERTICAL_SPEED, TURN_RATE, RAW,          INSIDE_TEMPERATURE, INSIDE_PRESSURE};
}

ISensor::WarningLevel InternalSensorFusion::getWarning(ISensorData::Type type) const {
    return type >= 0 && type < ISensorData::typeCount ? front_.warnings[type] : ISensor::WRONG;
}

std::string InternalSensorFusion::getSensorDetails() const {
    const std::optional<SensorStatus> status = exchange_.status.copy();
    if (!status) return "-";
    const auto line = [](const std::string& name, bool isAvailable) {
        return name + (isAvailable ? "available\n" : "not available\n");
    };
    std::string text;
    if (receiver_) text += "external Bluetooth Sensor: " + receiver_->name + "\n";
    if (!status->areAllConnected) text += "CONNECTION FAILURE\n";
    text += line("Raw Accelerometer: ", status->accelerometer) + line("Raw Gyroscope: ", status->gyroscope);
    text += line("Raw Magnetometer: ", status->magnetometer) + line("Pressure Sensor: ", status->pressure);
    if (!status->gnss) return text + line("GPS: ", false);
    return text +
           (status->isGnssReliable ? "GPS: available and reliable\n" : "GPS: available but not reliable\n");
}

void InternalSensorFusion::OnCalibrationEvent(CALIBRATION_EVENT event, std::span<const double> values) {
    if (!loop_) calibrator_.load();
    switch (event) {
        case GYRO_RATE_CALIBRATION:
            calibrateGyro();
            break;
        case SET_INSTALLATION_ANGLES:
            if (values.size() >= 3) calibrator_.setAngles({values[0], values[1], values[2]});
            break;
        case REVERT_INSTALLATION_ANGLES:
            calibrator_.revertAngles();
            break;
        case SAVE_INSTALLATION_ANGLES:
            calibrator_.saveAngles();
            break;
    }
}

void InternalSensorFusion::calibrateGyro() {
    constexpr int failureMessageMs = 10000;
    isManualCalibrationDone_ = true;
    if (!calibrator_.gyroCalibration(loop_ ? &loop_->getInternalSource() : nullptr))
        issueMsg("Gyro rate calibration failed: the gyroscope delivers no data.", true, failureMessageMs);
}

void InternalSensorFusion::checkAvailable(bool& gyroscope, bool& accelerometer, bool& magnetometer,
                                          bool& gnss) {
    gyroscope = accelerometer = magnetometer = gnss = false;
    if (!loop_) return Logger::logStringConsole("source n/A");
    IRawSource& source = loop_->getInternalSource();
    const RawSourceLock lock(source, tickOf(platform_.getSecs()));
    Vector3d reading;
    GPS_Data fix;
    accelerometer = source.getAcc(reading);
    gyroscope = source.getGyro(reading);
    magnetometer = source.getMag(reading);
    gnss = source.hasReceiver() && source.getGPS(fix);
}
