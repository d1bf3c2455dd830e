/*
 * Finds or builds the source behind an attitude sensor. For the box it makes a client and keeps
 * updating it in a modal loop until a record arrives, the user gives up or time runs out. For the
 * computer's own sensors it builds a fusion engine, or a short-lived one that finds out which
 * sensors exist. The client reaches the program through callbacks that refer to the context, so
 * the context has to outlive it.
 */
#include "ahrs/sensor/fusionSources.h"

#include <limits>

#include "ahrs/fusion/InternalSensorFusion.h"
#include "ahrs/screens/fusionScreens.h"
#include "ahrs/sensor/FlightStateIMU.h"
#include "foundation/Counted.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"
#include "shell/system/builtInSensors.h"

namespace {

void showGyroCountdown(Context& context, const SensorClock& clock) {
    constexpr int durationSecs = 15, frameMs = 500;
    irr::gui::IGUIEnvironment& gui = *context.device->getGUIEnvironment();
    // Takes touches and keys: nobody sees what they would do.
    const auto cover = hold(gui.addModalScreen(nullptr));
    // Keys go to the element with the focus, so the cover needs it as well as its place on top.
    gui.setFocus(cover.get());
    const double start = clock.getSecs();
    // Ends early when the window closes, as run() is false then. The time comes from the given
    // clock and not from a count of frames, so slow drawing doesn't lengthen the wait.
    for (double elapsed = 0; context.device->run() && elapsed < durationSecs;
         elapsed = clock.getSecs() - start) {
        context.yieldAndUpdate();
        context.eventReceiver->prepareFrame();
        // Adding 0.5 before the cut rounds to whole seconds: 0 s elapsed shows 15, 0.5 s shows 14,
        // and 14.5 s shows 0.
        drawState(*context.device,
                  L"Gyro rate calibration in progress...\nDo not touch, move or rotate the Nodrix.\n" +
                      std::to_wstring(durationSecs - static_cast<int>(elapsed + 0.5)) +
                      L" seconds remaining...");
        // Pauses on the same clock that measures `elapsed`, so that both agree if it doesn't run
        // in real time.
        clock.delay(frameMs);
    }
    while (context.eventReceiver->isEventAvailable()) context.eventReceiver->popEvent();
    // The waiting events were thrown away just before, so that touches made during the countdown
    // don't act on what the cover hid.
    removeWithFocus(gui, *cover);
}

SensorFusionClient::Surroundings getClientSurroundings(Context& context, const SensorClock& clock) {
    // These callbacks live on in the client. They hold the context by reference, but the countdown
    // copies the clock, since the parameter may be gone when it is called.
    return {.setMessage =
                [&context](const void* owner, const std::wstring& text, IScreen::MESSAGECOLOR level, int ms) {
                    // The client clears its message by sending an empty text.
                    if (text.empty()) return context.screen->removeMessage(owner);
                    context.screen->setMessage(owner, text, level, ms);
                },
            .createSensorData =
                [&context](ISensorData::Type type) { return context.sensorManager->createSensorData(type); },
            .waitForGyroCalibration = [&context, clock] { showGyroCountdown(context, clock); },
            .getSecs = clock.getSecs};
}

// Drives a source whose messages the caller doesn't want, because it shows its own or none.
bool updateQuietly(ISensorFusion& source) {
    std::string message;
    int durationMs = 0;
    bool isWarning = false;
    return source.Update(message, durationMs, isWarning);
}

/// True as soon as the box is connected and has sent a record. The message goes then, when the user closes
/// it, or in the end.
bool waitForRecord(Context& context, SensorFusionClient& client, CMBox& message, double timeoutSecs) {
    // Closing the box takes it out of the GUI. This reference keeps the object alive, so that
    // getParent() can still be asked and gives null then.
    const auto held = hold(&message);
    // Measured in real time. An infinite timeout gives an infinite end, which leaves the record
    // and the user to end the loop.
    const double end = getSecs() + timeoutSecs;
    bool hasRecord = false;
    runModalLoop(context,
                 {.isOpen = [&] { return !hasRecord && message.getParent() && getSecs() < end; },
                  .update = [&] { hasRecord = updateQuietly(client) && client.isConnected(); },
                  .renderBehind = [&] { context.panelManager->Render(); },  // it may be needed in flight
                  .background = context.skin->getBackgroundColor(),
                  .outlastsScreenChange = true});
    removeWithFocus(*context.device->getGUIEnvironment(), message);
    return hasRecord;
}

InternalSensors probeInternalSensors(Context& context, const RotationEstimationFactories& estimators) {
    // Settings for a trial run only; the engine made from them is gone when this function returns.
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
    // Fills the four results by reference, and needs the engine started by the update above.
    engine.checkAvailable(found.gyroscope, found.accelerometer, found.magnetometer, found.gnss);
    return found;
}

}  // namespace

std::unique_ptr<SensorFusionClient> tryConnectToNodrix(Context& context, double fallbackSpeedKnots,
                                                       const NodrixAddress& address,
                                                       const SensorClock& clock) {
    constexpr double untilClosed = std::numeric_limits<double>::infinity();
    auto client = std::make_unique<SensorFusionClient>(getClientSurroundings(context, clock), address);
    // waitForRecord() takes this box out of the GUI in the end, so `search` must not be used after
    // that call.
    auto* const search = new CMBox(*context.device, L"Looking for the Nodrix.\nPlease wait...", 0.5f, 0.5f,
                                   L"Cancel", nullptr, looks::Cancellation);
    search->setCloseOnScreenResize(false);
    // Taken before waitForRecord() sets its own end, so a search that ran out measures at least
    // searchSecs here. With 6 s to search, a cancel after 2 s stays below that and skips the
    // error.
    const double start = getSecs(), searchSecs = address.discoverySecs + address.answerSecs;
    bool isFound = waitForRecord(context, *client, *search, searchSecs);
    if (!isFound && getSecs() - start >= searchSecs)  // he hasn't cancelled
        isFound =
            waitForRecord(context, *client,
                          *new CMBox(*context.device,
                                     L"Error: Nodrix not connected.\nPlease check your wifi settings and\n"
                                     L"make sure the Nodrix is turned on.",
                                     0.5f, 0.5f, L"OK"),
                          untilClosed);
    // The client is still updated while the error is open. A box that is switched on at that point
    // closes the error by itself and counts as found.
    if (!isFound) return nullptr;
    client->setFallbackSpeed(fallbackSpeedKnots);
    return client;
}

bool isNodrixInReach(Context& context, const NodrixAddress& address) {
    for (std::size_t i = 0; i < context.sensorManager->getSensorInterfaceCount(); ++i) {
        // The cast gives null for other kinds of sensors, which are passed over. A sensor that
        // uses the box settles the question without a search.
        const auto* const sensor =
            dynamic_cast<const FlightStateIMU*>(&context.sensorManager->getSensorInterface(i));
        if (sensor && sensor->usesNodrix()) return true;
    }
    // The default speed will do, as this client is dropped at the end of the function.
    const auto client = tryConnectToNodrix(context, FusionSettings().fallbackSpeedKnots, address);
    if (client) client->removeHint();
    return client != nullptr;
}

std::unique_ptr<ISensorFusion> createInternalSensorFusion(Context& context, const FusionSettings& settings,
                                                          const RotationEstimationFactories& estimators) {
    // Without attitude the gyroscope's quality doesn't matter, so there is no warning. The engine
    // is made in either case.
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
    // The static is filled by the first call; later calls return the same result whatever their
    // arguments. Sensors that appear afterwards go unnoticed until the program restarts.
    static const InternalSensors found = probeInternalSensors(context, estimators);
    return found;
}
