#include "sensors/core/SensorManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/clock.h"
#include "foundation/geo/aviation.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/ISensorDataReceiver.h"
#include "sensors/core/trafficWarning.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "sensors/setup/IConfigOverride.h"

namespace {

bool isType(int type) { return type >= 0 && type < ISensorData::typeCount; }

}  // namespace

SensorManager::SensorManager(ISensorHost& host, const units::UnitConverter& unitConverter)
    : host_(host), unitConverter_(unitConverter), battery_(host, getSecs()) {}

SensorManager::~SensorManager() { unload(); }

void SensorManager::addSensorDataFactory(ISensorData::Type type,
                                         std::unique_ptr<ISensorDataFactory> factory) {
    if (isType(type)) dataFactories_[type] = std::move(factory);
}

void SensorManager::addSensorFactory(std::unique_ptr<ISensorFactory> factory) {
    factories_.push_back(std::move(factory));
}

void SensorManager::addSensorForwarderFactory(std::unique_ptr<ISensorForwarderFactory> factory) {
    forwarderFactories_.push_back(std::move(factory));
}

void SensorManager::addSensorConfigOverride(std::unique_ptr<IConfigOverride> profile) {
    profiles_.push_back(std::move(profile));
}

void SensorManager::registerSensorDataReceiver(ISensorDataReceiver& receiver) {
    receivers_.push_back(&receiver);
}

void SensorManager::unregisterSensorDataReceiver(ISensorDataReceiver& receiver) {
    const auto found = std::ranges::find(receivers_, &receiver);
    if (found != receivers_.end()) receivers_.erase(found);
}

void SensorManager::unload() {
    tellOfEndingForwarders();
    defaultSensors_ = {};
    primarySeekableSensor_ = nullptr;
    for (const SensorInUse& used : sensors_)
        if (std::any choices = used.sensor->getChoices(); choices.has_value())
            choices_.push_back({used.settings, std::move(choices)});
    // Those that go may still ask who is there. The forwarders go first.
    const auto sensors = std::exchange(sensors_, {});
    const auto forwarders = std::exchange(forwarders_, {});
}

void SensorManager::Update() { Update(getSecs()); }

void SensorManager::Update(double now) {
    if (tellingReceivers_) return;
    const unsigned update = ++updates_;
    battery_.update(now);
    updateSensors();
    if (update != updates_) return;  // a sensor's dialog has kept all this going until now
    updateDataAges(now);
    verticalSpeed_.update(getMostSuitablePressureData(),
                          getDefaultData<VerticalSpeed_Data>(ISensorData::VERTICAL_SPEED), now);
    if (trafficWarningsEnabled_) warnOfTraffic(now);
    tellingReceivers_ = true;
    for (std::size_t i = 0; i < receivers_.size(); ++i) receivers_[i]->OnSensorUpdate(*this);
    tellingReceivers_ = false;
}

void SensorManager::updateSensors() {
    for (std::size_t i = 0; i < sensors_.size(); ++i) {
        const auto sensor = sensors_[i].sensor;
        if (std::ranges::count(busySensors_, sensor.get()) > 0) continue;
        busySensors_.push_back(sensor.get());
        const bool hasNews = sensor->Update();
        busySensors_.pop_back();
        if (!hasNews) continue;
        for (std::size_t k = 0; k < forwarders_.size(); ++k) {
            const auto forwarder = forwarders_[k].forwarder;
            forwarder->forward(*sensor);
        }
    }
}

void SensorManager::updateDataAges(double now) {
    const double elapsed = now - std::exchange(lastUpdate_, now);
    for (SensorInUse& used : sensors_) {
        ISensor& sensor = *used.sensor;
        const bool isRecording = dynamic_cast<ISeekableSensor*>(&sensor);
        const double passed = isRecording ? elapsed * getPlaybackRate() : elapsed;
        for (int type = 0; type < ISensorData::typeCount; ++type) {
            const auto* const record = sensor.getData(static_cast<ISensorData::Type>(type));
            DataAge& age = used.ages[type];
            if (record && hasCome(sensor, *record, age.timeStamp)) {
                age = {record->getTimeStamp().value_or(0), 0};
            } else {
                age.seconds += passed;
            }
        }
        if (&sensor == getDefaultSensor(ISensorData::POSITION) &&
            getDefaultData<Position_Data>(ISensorData::POSITION))
            used.hasToldPosition = true;
    }
    keepUTC(elapsed);
}

/// A source may repeat what it has measured before, but not with another time. Without a time its word
/// counts, unless it calls the record wrong.
bool SensorManager::hasCome(const ISensor& sensor, const ISensorData& record,
                            std::uint32_t lastTimeStamp) const {
    if (const auto timeStamp = record.getTimeStamp()) return *timeStamp != 0 && *timeStamp != lastTimeStamp;
    const bool isBusy = std::ranges::count(busySensors_, &sensor) > 0;  // its word is from before
    return !isBusy && sensor.lastTimeUpdated(record.getType()) && isVouchedFor(sensor, record.getType());
}

double SensorManager::getDataAge(const ISensor* sensor, ISensorData::Type type) const {
    for (const SensorInUse& used : sensors_)
        if (used.sensor.get() == sensor && isType(type)) return used.ages[type].seconds;
    return DataAge().seconds;
}

ISensor::WarningLevel SensorManager::getWarning(ISensorData::Type type) const {
    return isLive(getTrust(*this, type)) ? getDefaultSensor(type)->getWarning(type) : ISensor::WRONG;
}

ISensor::WarningLevel SensorManager::getDefaultSensorsWarningLevel() const {
    ISensor::WarningLevel worst = ISensor::GOOD;
    for (const auto type :
         {ISensorData::POSITION, ISensorData::ATTITUDE, ISensorData::HEADING, ISensorData::ALTITUDE})
        worst = std::max(worst, getWarning(type));
    return worst;
}

void SensorManager::warnOfTraffic(double now) {
    const auto* const traffic = getDefaultData<Traffic_Data>(ISensorData::TRAFFIC);
    if (!traffic) return host_.removeMessage(&trafficWarningsEnabled_);
    if (traffic->targets.empty()) return;
    constexpr int timeOutMs = 5000;
    const OwnFlight own = getOwnFlight();
    auto warning = calcTrafficWarning(*traffic, own, trafficWarningAltitudeFt_, unitConverter_);
    if (!warning) return;
    if (knownThreats_.add(warning->threats, now))
        host_.removeMessage(&trafficWarningsEnabled_);  // so that it comes back when it was tapped away
    if (const auto news = knownThreats_.findNews(warning->threats, now))
        warning->text += describeTarget(L"\nNearer now:", traffic->targets.at(*news), own);
    host_.setMessage(&trafficWarningsEnabled_, warning->text, warning->level, timeOutMs);
}

OwnFlight SensorManager::getOwnFlight() const {
    OwnFlight own;
    own.aircraft = host_.getOwnAircraft();
    const auto* const traffic = getDefaultData<Traffic_Data>(ISensorData::TRAFFIC);
    if (traffic && traffic->own && !isProfileOf(*traffic->own, own.aircraft)) own.aircraft = {};
    if (const auto* const position = getDefaultData<Position_Data>(ISensorData::POSITION))
        own.position = {position->longitude, position->latitude};
    own.heading = findHeading();
    if (const auto* const altitude = getDefaultData<Altitude_Data>(ISensorData::ALTITUDE))
        own.heightAboveSea = altitude->altitude;
    // Others report what their altimeters show in the standard atmosphere. So does the own pressure. Without
    // it nobody knows how far the QNH is from the standard until somebody sets it.
    if (const Pressure_Data* const pressure = getMostSuitablePressureData()) {
        own.altitude = calcAltitudeFromPressure(pressure->pressure, standardPressure);
    } else if (fallbackSeaLevelPressure_ || forceAltimeterFallback_) {
        own.altitude = getIndicatedAltitude();
        own.seaLevelPressure = getFallbackSeaLevelPressure();
        own.isPressureSetByHand = true;
    }
    return own;
}

/// The more trustworthy one, in doubt the true heading.
std::optional<double> SensorManager::findHeading() const {
    std::optional<double> best;
    Trust highest = Trust::None;
    const auto compare = [&](ISensorData::Type type, double heading) {
        const Trust trust = getTrust(*this, type);
        if (trust >= highest || !std::isfinite(heading)) return;
        highest = trust;
        best = heading;
    };
    if (const auto* const both = getDefaultData<ExtendedHeading_Data>(ISensorData::EXTENDED_HEADING))
        compare(ISensorData::EXTENDED_HEADING, both->trueHeading);
    if (const auto* const any = getDefaultData<Heading_Data>(ISensorData::HEADING))
        compare(ISensorData::HEADING, any->heading);
    return best;
}

ISensor* SensorManager::getDefaultSensor(ISensorData::Type type) const {
    return isType(type) ? defaultSensors_[type] : nullptr;
}

std::vector<ISensor*> SensorManager::getSensorInterfaces(ISensorData::Type type) const {
    std::vector<ISensor*> found;
    for (const SensorInUse& used : sensors_)
        if (used.sensor->isDataTypeSupported(type)) found.push_back(used.sensor.get());
    return found;
}

void SensorManager::registerSeekableSensor(ISeekableSensor& sensor) {
    if (primarySeekableSensor_) return;
    primarySeekableSensor_ = &sensor;
    playbackState_ = PLAYING;
    playbackSpeed_ = 1;
}

bool SensorManager::OnCalibrationButtonPressed() {
    bool calibrated = false;
    for (std::size_t i = 0; i < sensors_.size(); ++i) {
        const auto sensor = sensors_[i].sensor;
        if (sensor->OnCalibrate()) calibrated = true;
    }
    return calibrated;
}

void SensorManager::setAllForwarderPause(bool pause) {
    for (const Forwarder& forwarder : forwarders_) forwarder.forwarder->setPause(pause);
}

void SensorManager::OnScreenChanged() {
    for (const auto& factory : factories_) factory->OnScreenChanged();
    for (const auto& factory : forwarderFactories_) factory->OnScreenChanged();
    for (const SensorInUse& used : sensors_) used.sensor->OnScreenChanged();
}

const ISensorDataFactory* SensorManager::getSensorDataFactory(ISensorData::Type type) const {
    return isType(type) ? dataFactories_[type].get() : nullptr;
}

std::unique_ptr<ISensorData> SensorManager::createSensorData(ISensorData::Type type) const {
    const ISensorDataFactory* const factory = getSensorDataFactory(type);
    return factory ? factory->Create() : nullptr;
}
