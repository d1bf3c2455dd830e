#include "ahrs/sensor/fusionSources.h"

#include "ahrs/fusion/InternalSensorFusion.h"
#include "ahrs/screens/fusionScreens.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/system/builtInSensors.h"

namespace {

void showGyroCountdown(Context& context, const SensorClock& clock) {
    constexpr int durationSecs = 15, frameMs = 500;
    const double start = clock.getSecs();
    for (double elapsed = 0; elapsed < durationSecs; elapsed = clock.getSecs() - start) {
        context.yieldAndUpdate();
        drawState(*context.device,
                  L"Gyro rate calibration in progress...\nDo not touch, move or rotate the Nodrix.\n" +
                      std::to_wstring(durationSecs - static_cast<int>(elapsed + 0.5)) +
                      L" seconds remaining...");
        clock.delay(frameMs);
    }
}

SensorFusionClient::Surroundings getClientSurroundings(Context& context, const SensorClock& clock) {
    return {.setMessage =
                [&context](const void* owner, const std::wstring& text, IScreen::MESSAGECOLOR level, int ms) {
                    if (text.empty()) return context.screen->removeMessage(owner);
                    context.screen->setMessage(owner, text, level, ms);
                },
            .createSensorData =
                [&context](ISensorData::Type type) { return context.sensorManager->createSensorData(type); },
            .waitForGyroCalibration = [&context, clock] { showGyroCountdown(context, clock); },
            .getSecs = clock.getSecs};
}

bool updateQuietly(ISensorFusion& source) {
    std::string message;
    int durationMs = 0;
    bool isWarning = false;
    return source.Update(message, durationMs, isWarning);
}

bool waitForRecord(Context& context, SensorFusionClient& client) {
    constexpr double timeoutSecs = 4;
    constexpr int pollIntervalMs = 10;
    const double start = getSecs();
    while (!updateQuietly(client)) {
        if (getSecs() - start >= timeoutSecs || !context.device->run()) return false;
        delay(pollIntervalMs);
    }
    return true;
}

InternalSensors probeInternalSensors(Context& context, const RotationEstimationFactories& estimators) {
    const FusionSettings settings{.receiveBufferSize = 1024,
                                  .slerpPerSecond = 0.3,
                                  .accSigma = 1,
                                  .magSigma = 1,
                                  .angularSigma = 1,
                                  .maxAccG = 20,
                                  .gpsK = 0.1,
                                  .estimatorType = IRotationEstimationFactory::ACC_AND_MAG_AT_REST};
    InternalSensorFusion engine(settings, createRotationEstimations(estimators, getSecs()),
                                createFusionPlatform(context));
    updateQuietly(engine);  // starts its thread
    InternalSensors found;
    engine.checkAvailable(found.gyroscope, found.accelerometer, found.magnetometer, found.gnss);
    return found;
}

}  // namespace

std::unique_ptr<SensorFusionClient> tryConnectToNodrix(Context& context, double fallbackSpeedKnots,
                                                       const NodrixAddress& address,
                                                       const SensorClock& clock) {
    showState(*context.device, L"Please wait...");
    auto client = std::make_unique<SensorFusionClient>(getClientSurroundings(context, clock), address);
    if (waitForRecord(context, *client)) {
        client->setFallbackSpeed(fallbackSpeedKnots);
        return client;
    }
    client.reset();
    new CMBox(*context.device,
              L"Error: Nodrix not connected.\nPlease check your wifi settings and\n"
              L"make sure the Nodrix is turned on.",
              0.5f, 0.5f, L"OK");
    return nullptr;
}

bool isNodrixInReach(Context& context, const NodrixAddress& address) {
    const auto client = tryConnectToNodrix(context, FusionSettings().fallbackSpeedKnots, address);
    if (client) client->removeHint();
    return client != nullptr;
}

std::unique_ptr<ISensorFusion> createInternalSensorFusion(Context& context, const FusionSettings& settings,
                                                          const RotationEstimationFactories& estimators) {
    if (settings.attitudeEnabled && !isRawGyro())
        showMessageBox(
            *context.device,
            L"Warning: Your device does not allow access to RAW gyroscope data.\nTherefore the "
            L"precalibrated gyroscope data is going to be used.\nThis may decrease the attitude accuracy.");
    return std::make_unique<InternalSensorFusion>(settings, createRotationEstimations(estimators, getSecs()),
                                                  createFusionPlatform(context));
}

InternalSensors checkInternalSensorAvailability(Context& context,
                                                const RotationEstimationFactories& estimators) {
    static const InternalSensors found = probeInternalSensors(context, estimators);
    return found;
}
