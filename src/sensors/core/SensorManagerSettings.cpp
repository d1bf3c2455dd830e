// The sensor manager's part of the settings: the sensors, see sensorSettings.h, and forwarders in the
// sections "F0", "F1" ...

#include <algorithm>

#include "foundation/files/Logger.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "sensors/core/NullSensor.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/Trust.h"
#include "sensors/core/sensorSettings.h"
#include "sensors/records/Position_Data.h"

namespace {

std::string forwarderSection(int number) { return "F" + convertToString(number); }

int getForwarderCount(const IniFile& ini) {
    constexpr int mostForwarders = 1000;  // a damaged number must not fill the memory
    return std::clamp(ini.getInt("", "ForwarderCount"), 0, mostForwarders);
}

/// Null when there is none at that position.
template <class Items>
auto getItem(const Items& items, int position) {
    return position >= 0 && position < std::ssize(items) ? items[position].get() : nullptr;
}

bool save(const IniFile& ini, const std::string& path) {
    if (ini.save(path)) return true;
    writeLog("Can't write " + path + "\n");
    return false;
}

}  // namespace

void SensorManager::loadSensorSettingsFromIni(IniFile& ini, bool chooseProfile) {
    const bool keepsLast = chooseProfile && !host_.chooseSensorConfigOverride(ini);
    if (keepsLast && getDefaultData<Position_Data>(ISensorData::POSITION) && !hasSilentSource()) return;
    loadSensorSettingsFromIni(ini);
}

/// One that tells nothing any more may have hung up, and work again once it is made anew. A single kind of
/// data ends in every flight, such as that of aircraft which have passed.
bool SensorManager::hasSilentSource() const {
    return std::ranges::any_of(sensors_, [](const SensorInUse& used) {
        bool hasTold = false;
        for (int type = 0; type < ISensorData::typeCount; ++type) {
            const double age = used.ages[type].seconds;
            if (age <= getSilenceLimit(static_cast<ISensorData::Type>(type))) return false;
            hasTold |= std::isfinite(age);
        }
        return hasTold;
    });
}

bool SensorManager::wouldLoseReceiver(const IniFile& ini) const {
    const auto isReceiver = [](const SensorInUse& used) {
        return used.hasToldPosition && used.sensor->tellsRealTime();
    };
    const auto receiver = std::ranges::find_if(sensors_, isReceiver);
    return receiver != sensors_.end() &&
           !areForSameSensor(receiver->settings,
                             ini.getSection(getSensorSection(getSource(ini, ISensorData::POSITION))));
}

void SensorManager::loadSensorSettingsFromIni(const IniFile& ini) {
    unload();
    loadGeneralSettings(ini);
    loadSensors(ini);
    loadForwarders(ini);
    host_.OnSensorChanged();
}

void SensorManager::loadGeneralSettings(const IniFile& ini) {
    verticalSpeed_.setDerivedFromPressure(ini.getFlag("", "deriveVerticalSpeedFromPressure"));
    trafficWarningAltitudeFt_ = ini.getInt("", "trafficWarningAlitude");
    trafficWarningsEnabled_ = ini.getFlag("", "enableTrafficWarnings");
}

void SensorManager::loadSensors(const IniFile& ini) {
    sensors_.push_back({std::make_shared<NullSensor>(*this), {}});
    const int count = getSensorCount(ini);
    for (int i = 1; i < count; ++i) {
        ISensorFactory* const factory = findFactory(ini, i);
        if (!factory) continue;
        factory->loadSetupFromIni(ini, getSensorSection(i));
        sensors_.push_back({factory->Create(), ini.getSection(getSensorSection(i))});
        if (const std::any choices = takeChoices(sensors_.back().settings); choices.has_value())
            sensors_.back().sensor->setChoices(choices);
        host_.keepWindowAlive();
    }
    choices_.clear();
    for (int type = 0; type < ISensorData::typeCount; ++type) {
        const int source = getSource(ini, type);
        const bool isInUse = source >= 0 && source < std::ssize(sensors_);
        defaultSensors_[type] = sensors_[isInUse ? source : 0].sensor.get();
    }
}

/// Those for the sensor that had the same settings. Only sensors of one factory understand each other's
/// choices.
std::any SensorManager::takeChoices(const IniFile::Section& settings) {
    const auto isSameSensor = [&settings](const Choices& former) {
        return areForSameSensor(former.settings, settings);
    };
    auto found = std::ranges::find(choices_, settings, &Choices::settings);
    if (found == choices_.end()) found = std::ranges::find_if(choices_, isSameSensor);
    if (found == choices_.end()) return {};
    std::any value = std::move(found->value);
    choices_.erase(found);
    return value;
}

void SensorManager::loadForwarders(const IniFile& ini) {
    const int count = getForwarderCount(ini);
    for (int i = 0; i < count; ++i) {
        const std::string section = forwarderSection(i);
        ISensorForwarderFactory* const factory =
            getItem(forwarderFactories_, ini.getInt(section, "ForwarderFactory"));
        if (!factory || !factory->loadSetupFromIni(ini, section)) continue;
        forwarders_.push_back({factory->Create(), i});
        host_.keepWindowAlive();
    }
}

/// Those that no settings will make again: recordings.
void SensorManager::tellOfEndingForwarders() const {
    constexpr int messageMs = 20000;
    std::wstring names;
    for (const Forwarder& forwarder : forwarders_)
        if (forwarder.section < 0 && !forwarder.forwarder->fail())
            names += L"\n" + convertUtf8ToWString(stripDir(forwarder.forwarder->getName()));
    if (!names.empty())
        host_.setMessage(&forwarders_, L"Recording ended, as the sensors begin anew:" + names,
                         ISensorHost::YELLOW, messageMs);
}

ISensorFactory* SensorManager::findFactory(const IniFile& ini, int sensor) const {
    return getItem(factories_, ini.getInt(getSensorSection(sensor), "FactoryIndex"));
}

int SensorManager::findUsedSensorFactory(const IniFile& ini) {
    int used = 0;
    for (int type = 0; type < ISensorData::typeCount; ++type) {
        const int position = getSource(ini, type);
        if (used != 0 && position != 0 && position != used) return 0;
        if (position != 0) used = position;
    }
    return used;
}

void SensorManager::setAllPossibleDefaults(IniFile& ini, int position) const {
    if (position <= 0) {
        for (int type = 0; type < ISensorData::typeCount; ++type) setSource(ini, type, 0);
        return;
    }
    const ISensorFactory* const factory = findFactory(ini, position);
    if (!factory) return;
    for (const ISensorData::Type type : factory->getSupportedDataTypes()) setSource(ini, type, position);
}

void SensorManager::addSensorForwarder(std::size_t factoryPosition,
                                       std::unique_ptr<ISensorForwarder> forwarder) {
    const std::string path = host_.getConfigurationPath();
    IniFile ini(path);
    const int number = getForwarderCount(ini);
    const std::string section = forwarderSection(number);
    ISensorForwarderFactory& factory = getForwarderFactory(factoryPosition);
    bool stored = factory.saveSetupToIni(ini, section);
    if (stored) {
        ini.set("", "ForwarderCount", convertToString(number + 1));
        ini.set(section, "ForwarderFactory", convertToString(factoryPosition));
        ini.set(section, "ForwarderFactoryName", factory.getName());
        stored = save(ini, path);
    }
    forwarders_.push_back({std::move(forwarder), stored ? number : -1});
}

void SensorManager::deleteSensorForwarder(std::size_t position) {
    const Forwarder removed = forwarders_[position];
    forwarders_.erase(forwarders_.begin() + position);
    if (removed.section < 0) return;

    const std::string path = host_.getConfigurationPath();
    IniFile ini(path);
    const int count = getForwarderCount(ini);
    ini.removeSection(forwarderSection(removed.section));
    for (int i = removed.section + 1; i < count; ++i)
        ini.moveSection(forwarderSection(i), forwarderSection(i - 1));
    ini.set("", "ForwarderCount", convertToString(std::max(count - 1, 0)));
    if (!save(ini, path)) return;
    for (Forwarder& forwarder : forwarders_) {
        if (forwarder.section > removed.section) --forwarder.section;
    }
}
