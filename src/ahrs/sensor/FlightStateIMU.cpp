/*
 * Puts one source of flight data and the records of a radio box behind a single sensor interface.
 * The source comes about in one of three ways: the constructor starts the engine, the first
 * Update() searches for the box, or a later Update() asks the user. Each Update() refreshes the
 * radio's records before it turns to the source, whose message it passes to the screen. The
 * getters accept a missing source, since there may be none for a while.
 */
#include "ahrs/sensor/FlightStateIMU.h"

#include <utility>

#include "ahrs/screens/CalibrationScreen.h"
#include "ahrs/screens/SensorChoiceScreen.h"
#include "ahrs/sensor/fusionSources.h"
#include "aircraft/AircraftManager.h"
#include "foundation/files/Logger.h"
#include "foundation/text/utf8.h"
#include "gui/ModalLayers.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"

FlightStateIMU::FlightStateIMU(ConfigMode mode, Context& context,
                               const RotationEstimationFactories& estimators, const FusionSettings& settings,
                               const NodrixAddress& nodrix, const SensorClock& nodrixClock)
    : context_(context),
      estimators_(estimators),
      settings_(settings),
      nodrix_(nodrix),
      nodrixClock_(nodrixClock),
      mustFindNodrix_(mode == NODRIX),
      radio_(nodrix.host, nodrix.radioControlPort, nodrix.radioDataPort) {
    Logger::logStringConsole("configMode: " + std::to_string(mode));
    // The four remaining modes need no question and start the engine at once. EXT_GNSS_ONLY, for
    // example, sets externalGnss and starts without attitude; INTERNAL_AHRS does the reverse.
    if (mode != ASK_USER && mode != NODRIX) {
        settings_.externalGnss = mode == EXT_GNSS_AND_AHRS || mode == EXT_GNSS_ONLY;
        startEngine(mode == INTERNAL_AHRS || mode == EXT_GNSS_AND_AHRS);
    }
}

// Messages are filed under this object's address, which means nothing once the object is gone.
FlightStateIMU::~FlightStateIMU() { context_.screen->removeMessage(this); }

bool FlightStateIMU::connectToNodrix() {
    auto client = tryConnectToNodrix(context_, settings_.fallbackSpeedKnots, nodrix_, nodrixClock_);
    if (!client) return false;
    // From here on the radio client uses the address that the client reports, not the configured
    // host. This has to come before the move, which leaves `client` null.
    radio_.setIPAddress(client->getIPAddress());
    source_ = std::move(client);
    return true;
}

void FlightStateIMU::startEngine(bool withAttitude) {
    // Set before the engine is made, because the engine gets its settings at construction. Without
    // attitude no calibration is offered.
    settings_.attitudeEnabled = mayOfferCalibration_ = withAttitude;
    source_ = createInternalSensorFusion(context_, settings_, estimators_);
}

void FlightStateIMU::askForSource() {
    // Only a source that the user chooses here assumes the aircraft's cruising speed.
    const AircraftManager& aircrafts = *context_.aircraftManager;
    // Without a current aircraft the configured speed stays.
    if (const Aircraft* own = aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex()))
        settings_.fallbackSpeedKnots = own->Vno;

    // The screen gets the search for the box as a callback, and a successful search has already
    // set source_. So only the two choices of internal sensors are left to handle below. After any
    // other outcome without a source, the next Update() asks again.
    const SensorChoiceScreen::Choice choice =
        SensorChoiceScreen(context_, checkInternalSensorAvailability(context_, estimators_), [this] {
            return connectToNodrix();
        }).run();
    if (choice == SensorChoiceScreen::Internal || choice == SensorChoiceScreen::GnssOnly) {
        settings_.askForGnssSource = true;
        startEngine(choice == SensorChoiceScreen::Internal);
    }
    showPleaseWait(*context_.device);
}

bool FlightStateIMU::Update() {
    updateRadios();
    // Cleared before the search, so that it runs once even if it fails. Then source_ stays null
    // and the next Update() asks the user.
    if (std::exchange(mustFindNodrix_, false)) {
        Logger::logStringConsole(connectToNodrix() ? "sensorFusion: 1" : "sensorFusion: 0");
        return false;
    }
    if (!source_) {
        askForSource();
        return false;
    }

    std::string message;
    int durationMs = 0;
    bool isWarning = false;
    const bool hasData = source_->Update(message, durationMs, isWarning);
    if (!message.empty())
        context_.screen->setMessage(this, convertUtf8ToWString(message),
                                    isWarning ? IScreen::RED : IScreen::GREEN, durationMs);

    // While another question is open, a finger may be on its way to that answer.
    if (hasData && mayOfferCalibration_ && !source_->manualGyroCalibrationDone() &&
        !isUnderModalScreen(*context_.device->getGUIEnvironment()->getRootGUIElement())) {
        // Cleared before the question opens, so a user who declines isn't asked again.
        mayOfferCalibration_ = false;
        offerCalibration();
    }
    // News from the radio box counts as an update even when the source had none.
    return hasData || radio_.hasNews();
}

void FlightStateIMU::offerCalibration() {
    // The answer comes back through a callback that uses source_. That is set by now, since
    // Update() returns early without one.
    calibration_.ask(
        *context_.device,
        {L"Calibration:\nDO NOT TOUCH/MOVE YOUR DEVICE DURING CALIBRATION.\n\nFor enhanced precision it is "
         L"recommended to perform a gyro rate calibration before each flight. This will take ~15 seconds. "
         L"During that time the tablet must not be touched, moved or rotated. The gyro rate calibration must "
         L"not be performed in flight or while moving.\n",
         L"Calibrate now", L"Cancel"},
        [this] { source_->OnCalibrationEvent(ISensorFusion::GYRO_RATE_CALIBRATION, {}); });
}

void FlightStateIMU::updateRadios() {
    radio_.Update();
    // Emptied first, so that no pointer stays to a record that the radio client has stopped
    // listing. The records belong to the radio client; of two with the same type the later one
    // wins.
    radioRecords_ = {};
    for (ISensorData* record : radio_.getRecords()) radioRecords_[record->getType()] = record;
}

bool FlightStateIMU::lastTimeUpdated(ISensorData::Type type) const {
    if (type < 0 || type >= ISensorData::typeCount) return false;
    // A supported type implies a source, so source_ is not null in the first branch.
    return isDataTypeSupported(type) ? source_->isNew(type) : radio_.isNew(type);
}

ISensorData* FlightStateIMU::getData(ISensorData::Type type) {
    if (type < 0 || type >= ISensorData::typeCount) return nullptr;
    ISensorData* const record = source_ ? source_->getData(type) : nullptr;
    // Goes by the record and not by the supported types: a source that has none of this type
    // leaves it to the radio. Null if neither has one.
    return record ? record : radioRecords_[type];
}

bool FlightStateIMU::isDataTypeSupported(ISensorData::Type type) const {
    return source_ && source_->isDataTypeSupported(type);
}

std::vector<ISensorData::Type> FlightStateIMU::getSupportedDataTypes() const {
    return source_ ? source_->getSupportedDataTypes() : std::vector<ISensorData::Type>();
}

ISensor::WarningLevel FlightStateIMU::getWarning(ISensorData::Type type) const {
    const bool isBeam = type == ISensorData::LOCALIZER || type == ISensorData::GLIDESLOPE;
    // Uplinks are never warned about here, and neither are the two beams as long as the source
    // doesn't support them. Every other type is WRONG without a source.
    if (type == ISensorData::UAT_UPLINK || (isBeam && !isDataTypeSupported(type))) return GOOD;
    return source_ ? source_->getWarning(type) : WRONG;
}

// The cast of a null pointer gives null, so the answer is false without a source.
bool FlightStateIMU::usesNodrix() const { return dynamic_cast<const SensorFusionClient*>(source_.get()); }

bool FlightStateIMU::OnCalibrate() {
    // Without a source there is nothing to calibrate, and the result is still true.
    if (source_) CalibrationScreen(context_, *source_).run();
    return true;
}
