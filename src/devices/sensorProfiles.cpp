/*
 * Turns the choice of a ready-made profile into sensor settings in an ini file. addSensorProfiles
 * gives the manager one object per profile; when the pilot picks one, its OnConfigChosen checks
 * what it needs, asks if there is something to ask, and then writes. Most share the steps of
 * SensorProfile and AttitudeProfile, which replace the old sensors by a single one that supplies
 * all it can. False means that the profile wasn't applied. The order of writing matters, since
 * later steps build on or override earlier ones.
 */
#include "devices/sensorProfiles.h"

#include <algorithm>

#include "devices/flybox/FlyBoxSensor.h"
#include "devices/gdl90/GDL90SensorFactory.h"
#include "devices/logs/LogFileSensorFactory.h"
#include "devices/profileTexts.h"
#include "devices/simulators/FlightGearSensorFactory.h"
#include "devices/simulators/PositionSimulationSensor.h"
#include "devices/simulators/XPlaneSensorFactory.h"
#include "foundation/files/Logger.h"
#include "foundation/text/IniFile.h"
#include "gui/CMBox.h"
#include "net/web/serverSettings.h"
#include "sensors/core/sensorSettings.h"
#include "sensors/setup/IConfigOverride.h"
#include "sensors/setup/SensorSetupWindow.h"
#include "shell/Context.h"
#include "shell/prompts.h"

using namespace irr;

int findSensorFactory(const SensorManager::SensorFactories& factories, const std::string& name) {
    // Gives the place in the list, which is also the number that makeSensor stores. Of several
    // factories with the same name the first one counts.
    const auto found =
        std::ranges::find_if(factories, [&name](const auto& factory) { return factory->getName() == name; });
    return found == factories.end() ? -1 : static_cast<int>(found - factories.begin());
}

std::string getNodrixProductPage(const Context& context) {
    // The server comes from the settings file, so the profile asks isServerSet about the finished
    // address before it offers the page.
    return getServerSetting(context.getPath(serverSettingsFile), "www") + "/product/nodrix/";
}

namespace {

// Has to equal the name that the factory gives itself, as factories are looked up by name.
constexpr char attitudeSensor[] = "Official SensorFusion";
constexpr const char* gdl90Device = GDL90SensorFactory::name;
constexpr const char* flightGear = FlightGearSensorFactory::name;
constexpr const char* xPlane = XPlaneSensorFactory::name;

class SensorProfile : public IConfigOverride {
public:
    // Keeps references to all three, so context, manager and text have to outlive the profile.
    SensorProfile(Context& context, const SensorManager& sensors, const ProfileText& text)
        : context_(context),
          sensors_(sensors),
          text_(text),
          icon_(text.icon ? context.getPicture(text.icon) : nullptr) {}

    std::wstring getName() const override { return text_.name; }
    video::ITexture* getIcon() const override { return icon_; }
    std::wstring getDescription() const override { return text_.description; }

protected:
    /// Logs the failure.
    bool hasFactory(const char* factory,
                    const char* failure = "Fatal error: SensorFactory not found.") const {
        // Profiles call this before they touch the ini, so a missing factory leaves the old
        // settings as they are.
        const bool found = findSensorFactory(sensors_.getSensorFactories(), factory) >= 0;
        if (!found) writeLog(failure);
        return found;
    }

    void makeSensor(IniFile& ini, int sensor, const char* factory) const {
        // A missing factory would be passed on as number -1, so callers check for it first.
        setFactory(ini, sensor, findSensorFactory(sensors_.getSensorFactories(), factory), factory);
    }

    /// Makes the first sensor the only one and the source of all that it delivers.
    void useSensor(IniFile& ini, const char* factory) const {
        // The count is one more than the number of the last sensor: 2 for sensor 1 alone, 3 for
        // sensors 1 and 2.
        setSensorCount(ini, 2);
        makeSensor(ini, 1, factory);
        // Comes after makeSensor, so the ini already says which factory sensor 1 belongs to.
        sensors_.setAllPossibleDefaults(ini, 1);
    }

    std::optional<int> choose(const std::wstring& title, std::vector<std::wstring> captions) const {
        // The result is the index of the chosen caption, counted from 0. Callers give up when
        // there is none.
        return startChooseFromListDialog(context_, title, std::move(captions), true, looks::ActiveClear);
    }

    Context& context_;
    const SensorManager& sensors_;

private:
    const ProfileText& text_;
    video::ITexture* const icon_;
};

// The attitude sensor

constexpr std::pair<const char*, const char*> attitudeDefaults[] = {
    {"AccSigma", "0.33"},
    {"AngularSigma", "1.5"},
    {"FallbackSpeed", "120"},
    {"MagSigma", "0.33"},
    {"MaxAcc", "1"},
    {"RollContribution", "0.25"},
    {"UseGPSFilter", "1"},
    {"autoCalibFactor", "0.4"},
    {"autoCalibRecoveryTime", "36000"},
    {"gpsK", "1"},
    {"lmodeSelected", "0"},
    {"restAccThreshhold", "0.1"},
    {"restGyrThreshhold", "0.24"},
    {"slerpPerSecond", "0.7"},
    {"timeout", "2000"},
};

class AttitudeProfile : public SensorProfile {
public:
    using SensorProfile::SensorProfile;

protected:
    /// In place of all sensors. The mode says what it measures with.
    void useAttitudeSensor(IniFile& ini, const char* mode) const {
        // Has to come first, or it would remove the keys that are written below.
        deleteAllSensorConfigs(ini);
        const std::string section = getSensorSection(1);
        ini.set(section, "configMode", mode);
        // Written anew at each choice, so values that were tuned before don't survive it.
        for (const auto& [key, value] : attitudeDefaults) ini.set(section, key, value);
        useSensor(ini, attitudeSensor);
    }
};

/// Without all of them there is no attitude, and the pilot is told why.
bool handleSensors(IrrlichtDevice& device, const InternalSensors& sensors) {
    // Gathers all that is missing, so the pilot gets one message. Without magnetometer and GNSS it
    // has the general sentence and two lines after it.
    std::wstring missing;
    if (!sensors.gyroscope) missing += L"Gyroscope is missing.\n";
    if (!sensors.accelerometer) missing += L"Accelerometer is missing.\n";
    if (!sensors.magnetometer) missing += L"Magnetometer is missing.\n";
    if (!sensors.gnss) missing += L"GNSS/GPS is missing.\n";
    if (missing.empty()) return true;
    const wchar_t* required =
        L"Error: A gyroscope, accelerometer, magnetometer and GPS/GNSS receiver is required.\n";
    showMessageBox(device, required + missing);
    return false;
}

class InternalSensorConfig : public AttitudeProfile {
public:
    InternalSensorConfig(Context& context, const SensorManager& sensors, const ProfileText& text,
                         const InternalSensorProbe& probe)
        : AttitudeProfile(context, sensors, text), probe_(probe) {}

    bool OnConfigChosen(IniFile& ini) override {
        // The sensors are probed at the moment of the choice, not when the profile is made. If one
        // is missing, the pilot has had his message and the factory isn't looked up any more.
        if (!handleSensors(*context_.device, probe_()) || !hasFactory(attitudeSensor)) return false;
        useAttitudeSensor(ini, "INTERNAL_AHRS");
        return true;
    }

private:
    // A copy, since the profile lives on after the call that handed over the reference.
    const InternalSensorProbe probe_;
};

class InternalGNSSConfig : public AttitudeProfile {
public:
    using AttitudeProfile::AttitudeProfile;

    bool OnConfigChosen(IniFile& ini) override {
        // Nothing is probed here, so this profile can be chosen on a device without a gyroscope or
        // even without GNSS.
        if (!hasFactory(attitudeSensor)) return false;
        useAttitudeSensor(ini, "INTERNAL_GNSS_ONLY");
        return true;
    }
};

class PelmarAvionicsNodrixConfig : public AttitudeProfile {
public:
    PelmarAvionicsNodrixConfig(Context& context, const SensorManager& sensors, const ProfileText& text,
                               std::function<bool()> findNodrix)
        : AttitudeProfile(context, sensors, text), findNodrix_(std::move(findNodrix)) {}

    bool isApplicableWebsiteURL() const override { return isServerSet(getWebsiteURL()); }
    std::string getWebsiteURL() const override { return getNodrixProductPage(context_); }

    bool OnConfigChosen(IniFile& ini) override {
        // The search for the device runs only if there is a factory that could use it. If it finds
        // nothing, the settings stay as they were.
        if (!hasFactory(attitudeSensor) || !findNodrix_()) return false;
        useAttitudeSensor(ini, "NODRIX");
        return true;
    }

private:
    const std::function<bool()> findNodrix_;
};

// Receivers

void addGDL90Keys(IniFile& ini, int sensor, const char* port, const char* flavor) {
    // Written as text into the section of that sensor. Deleting the sensor configurations
    // afterwards would lose both keys, so callers delete first.
    ini.set(getSensorSection(sensor), "port", port);
    ini.set(getSensorSection(sensor), "flavor", flavor);
}

class GDL90Config : public SensorProfile {
public:
    // The defaults are those of a generic receiver; special devices override the flavor and, where
    // needed, the port.
    GDL90Config(Context& context, const SensorManager& sensors, const ProfileText& text,
                const char* flavor = "Generic", const char* port = "4000")
        : SensorProfile(context, sensors, text), flavor_(flavor), port_(port) {}

    bool OnConfigChosen(IniFile& ini) override {
        if (!hasFactory(gdl90Device)) return false;
        deleteAllSensorConfigs(ini);
        addGDL90Keys(ini, 1, port_, flavor_);
        useSensor(ini, gdl90Device);
        return true;
    }

private:
    // Only the pointers are kept, so the strings have to outlive the profile, as literals do.
    const char* const flavor_;
    const char* const port_;
};

/// Position from the computer, traffic and weather from a receiver.
class GLD90WeatherTraffic : public AttitudeProfile {
public:
    GLD90WeatherTraffic(Context& context, const SensorManager& sensors, const ProfileText& text,
                        const InternalSensorProbe& probe)
        : AttitudeProfile(context, sensors, text), probe_(probe) {}

    bool OnConfigChosen(IniFile& ini) override {
        constexpr char failure[] = "Fatal error: SensorFactories not found.";
        // Stops at the first factory that is missing, so the failure is logged once even if both
        // are.
        if (!hasFactory(attitudeSensor, failure) || !hasFactory(gdl90Device, failure)) return false;
        const auto chosen = choose(L"Please select your prefered Tablet/Phone sensor usage:",
                                   {L"Tablet/Phone Sensors with AHRS", L"GPS/GNNS only"});
        // The hardware is probed only for the first caption, with AHRS. GNSS alone goes ahead
        // without it.
        if (!chosen || (chosen == 0 && !handleSensors(*context_.device, probe_()))) return false;
        useAttitudeSensor(ini, chosen == 0 ? "INTERNAL_AHRS" : "INTERNAL_GNSS_ONLY");
        // useAttitudeSensor has just removed all sensors and set the count to 2, so the second
        // sensor can be added only now.
        setSensorCount(ini, 3);
        makeSensor(ini, 2, gdl90Device);
        addGDL90Keys(ini, 2, "4000", "Generic");
        // Has to follow useAttitudeSensor, whose defaults may give these sources to sensor 1.
        // Everything else stays with the internal sensors.
        setSource(ini, ISensorData::TRAFFIC, 2);
        setSource(ini, ISensorData::UAT_UPLINK, 2);
        return true;
    }

private:
    const InternalSensorProbe probe_;
};

// Others

/// One sensor for everything, with the settings that its factory asks for. `Named` holds the factory's name.
template <class Named>
class OneSensorConfig : public SensorProfile {
public:
    using SensorProfile::SensorProfile;

    bool OnConfigChosen(IniFile& ini) override {
        if (!hasFactory(Named::name)) return false;
        const auto& factories = sensors_.getSensorFactories();
        // Can't be -1, as hasFactory has just found the same name, so it may serve as an index
        // below.
        const int factory = findSensorFactory(factories, Named::name);
        // Asks before the sensor is put in place: if setup is declined, this method changes
        // neither the sensor count nor the factory.
        if (!factories[factory]->setup(ini, getSensorSection(1))) return false;
        useSensor(ini, Named::name);
        return true;
    }
};
using PositionSimulatorConfig = OneSensorConfig<PositionSimulationSensor>;
using FlyBoxConfig = OneSensorConfig<FlyBoxSensor>;
using LogFileConfig = OneSensorConfig<LogFileSensorFactory>;

class FlightSimulatorConfig : public SensorProfile {
public:
    using SensorProfile::SensorProfile;

    bool OnConfigChosen(IniFile& ini) override {
        const auto chosen = choose(L"Please select your Flight Simulator:", {L"FlightGear", L"XPlane"});
        if (!chosen) return false;
        // Follows the order of the captions above: 0 is the first, anything else the second.
        const char* const simulator = chosen == 0 ? flightGear : xPlane;
        // Looks up the factory directly, so unlike with hasFactory nothing is logged when it is
        // missing.
        if (findSensorFactory(sensors_.getSensorFactories(), simulator) < 0) return false;
        deleteAllSensorConfigs(ini);
        useSensor(ini, simulator);
        return true;
    }
};

class CustomConfig : public SensorProfile {
public:
    using SensorProfile::SensorProfile;

    bool OnConfigChosen(IniFile& ini) override {
        // The window gets the ini and does all of the work; its answer is passed on as the result.
        return SensorSetupWindow(context_, sensors_).selectSensorSettings(ini);
    }
};

// Saves repeating the arguments that all profiles share. It holds references and is needed only
// while the profiles are being added.
struct Registry {
    template <class Profile, class... More>
    void add(const ProfileText& text, const More&... more) const {
        // The manager takes over the profile. What follows the text goes to the constructor
        // unchanged, so a profile without extra arguments needs none here.
        sensors.addSensorConfigOverride(std::make_unique<Profile>(context, sensors, text, more...));
    }

    Context& context;
    SensorManager& sensors;
};

}  // namespace

// Context and manager are kept by reference in the profiles and have to outlive them, while the
// probe and the search function are copied into those that use them.
void addSensorProfiles(Context& context, SensorManager& sensors, const InternalSensorProbe& probe,
                       const std::function<bool()>& findNodrix) {
    namespace texts = profileTexts;
    const Registry profiles{context, sensors};
    profiles.add<InternalSensorConfig>(texts::internalSensors, probe);
    profiles.add<InternalGNSSConfig>(texts::internalGNSS);
    profiles.add<PelmarAvionicsNodrixConfig>(texts::nodrix, findNodrix);
    profiles.add<PositionSimulatorConfig>(texts::positionSimulator);
    // Only the flavor is given, so the port stays 4000.
    profiles.add<GDL90Config>(texts::talos, "Talos");
    profiles.add<GDL90Config>(texts::gdl90);
    // The one receiver here that overrides both flavor and port.
    profiles.add<GDL90Config>(texts::levil, "Levil", "43211");
    profiles.add<GLD90WeatherTraffic>(texts::gdl90WeatherTraffic, probe);
    profiles.add<GDL90Config>(texts::pilotAware, "PilotAware");
    profiles.add<FlyBoxConfig>(texts::flyBox);
    profiles.add<LogFileConfig>(texts::logFile);
    profiles.add<FlightSimulatorConfig>(texts::flightSimulator);
    profiles.add<CustomConfig>(texts::custom);
}
