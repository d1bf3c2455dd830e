#pragma once

#include <any>
#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/geo/units.h"
#include "foundation/text/IniFile.h"
#include "sensors/core/BatteryWatch.h"
#include "sensors/core/ISensorFactory.h"
#include "sensors/core/ISensorForwarderFactory.h"
#include "sensors/core/ISensorHost.h"
#include "sensors/core/KnownThreats.h"
#include "sensors/core/Trust.h"
#include "sensors/core/VerticalSpeedFilter.h"
#include "sensors/records/ISensorDataFactory.h"

class IConfigOverride;
class ISeekableSensor;
class ISensorDataReceiver;
class Pressure_Data;
struct OwnFlight;
namespace units {
class UnitConverter;
}

/// Owns every sensor and says which one is the source of each type of data. Whoever needs a value asks for it
/// in every frame and keeps neither the sensor nor its record. Main thread only.
class SensorManager {
public:
    SensorManager(ISensorHost& host, const units::UnitConverter& unitConverter);
    ~SensorManager();
    SensorManager(const SensorManager&) = delete;
    SensorManager& operator=(const SensorManager&) = delete;

    // Registration, before the first settings are loaded. Settings name sensor and forwarder factories by
    // their position, so new ones go to the end.

    void addSensorDataFactory(ISensorData::Type type, std::unique_ptr<ISensorDataFactory> factory);
    void addSensorFactory(std::unique_ptr<ISensorFactory> factory);
    void addSensorForwarderFactory(std::unique_ptr<ISensorForwarderFactory> factory);
    /// The pilot gets them to choose from in this order.
    void addSensorConfigOverride(std::unique_ptr<IConfigOverride> profile);

    /// The receivers are called in this order. Each must be taken off before it goes.
    void registerSensorDataReceiver(ISensorDataReceiver& receiver);
    void unregisterSensorDataReceiver(ISensorDataReceiver& receiver);

    // Settings

    /// Makes sensors and forwarders anew.
    void loadSensorSettingsFromIni(const IniFile& ini);
    /// The same. At his wish the pilot first chooses a profile, which changes the settings and stores them.
    /// Until then all sensors stay, and also after that when he keeps those that tell him where he is.
    void loadSensorSettingsFromIni(IniFile& ini, bool chooseProfile);
    /// Whether these settings would take away the receiver that tells the position, or has told it before.
    bool wouldLoseReceiver(const IniFile& ini) const;

    /// Takes over what needs no other sensors.
    void loadGeneralSettings(const IniFile& ini);

    /// Removes sensors and forwarders. There is no source of any data until the next load.
    void unload();

    /// Polls all sensors: once a frame, also while a dialog is open. Does nothing in the dialog of a sensor
    /// that is being polled.
    void Update();
    /// The same at another time than getSecs().
    void Update(double now);
    /// When that was last.
    double getUpdateSecs() const { return lastUpdate_; }

    // Data

    /// The source of a type of data. Null before the first load and after unload(); otherwise at least a
    /// placeholder with values that never change.
    ISensor* getDefaultSensor(ISensorData::Type type) const;

    /// The source's record while it can be relied on or is doubtful, see Trust. Null when it is old, lost or
    /// was never measured.
    template <class Record>
    const Record* getDefaultData(ISensorData::Type type) const {
        return isLive(getTrust(*this, type)) ? getLastData<Record>(type) : nullptr;
    }

    /// The source's last record, whatever has become of it, or one with placeholders. For those who cross out
    /// what is no longer live.
    template <class Record>
    const Record* getLastData(ISensorData::Type type) const {
        ISensor* const sensor = getDefaultSensor(type);
        return sensor ? dynamic_cast<const Record*>(sensor->getData(type)) : nullptr;
    }

    /// Seconds since the source has measured, infinite before the first measurement. For a recording they
    /// pass as fast as it's played.
    double getDataAge(ISensorData::Type type) const { return getDataAge(getDefaultSensor(type), type); }
    /// The same for any sensor in use.
    double getDataAge(const ISensor* sensor, ISensorData::Type type) const;

    /// What the source thinks of its data; WRONG also when it has fallen silent.
    ISensor::WarningLevel getWarning(ISensorData::Type type) const;

    /// The worst of position, attitude, heading and altitude.
    ISensor::WarningLevel getDefaultSensorsWarningLevel() const;

    /// In m/s. Goes on when its source falls silent.
    double getFilteredVerticalSpeed() const { return verticalSpeed_.get(); }
    /// What it comes from: measured speeds or a pressure.
    ISensorData::Type getVerticalSpeedSource() const;

    /// Metres above mean sea level. None without a live altitude.
    std::optional<double> getIndicatedAltitude() const;
    /// The same, whatever has become of its source. -1 when there never was an altitude.
    double getLastIndicatedAltitude() const;
    /// What they come from: measured altitudes or a pressure. A pilot who has set the altimeter by hand keeps
    /// the pressure as its source when that is lost.
    ISensorData::Type getIndicatedAltitudeSource() const;

    /// In hPa, worked out from altitude and pressure whatever the altimeter is set to, else as set by hand.
    /// On a cold day it's below the reported QNH, and puts flight levels where they are around the aircraft.
    double getSeaLevelPressure() const;

    /// What traffic is compared with.
    OwnFlight getOwnFlight() const;

    /// What the altimeter is set to, in the user's unit, or "GPS/GNSS".
    std::wstring getAltimeterSetting() const;

    /// In knots. -1 when something is missing to work it out.
    double getTrueAirspeed() const;

    /// As the source tells it; goes on when a receiver falls silent or loses the time. False when nobody has
    /// told it: it's that of the computer's clock then, which may be hours off.
    bool getUTCTime(int& hours, int& minutes, int& seconds) const;

    /// From outside, else from inside the cabin. Null unless one of them is live.
    const Pressure_Data* getMostSuitablePressureData() const;

    // How the pilot has set the altimeter

    void setFallbackSeaLevelPressure(double pressure) { fallbackSeaLevelPressure_ = pressure; }
    /// The standard pressure until it is set.
    double getFallbackSeaLevelPressure() const {
        return fallbackSeaLevelPressure_.value_or(standardPressure);
    }
    /// Whether the altimeter goes by that pressure when there is a sensor for it.
    void setForceAltimeterFallback(bool force) { forceAltimeterFallback_ = force; }
    bool getForceAltimeterFallback() const { return forceAltimeterFallback_; }
    /// Shows the altitude by satellite nevertheless.
    void setForceGNSSAltitude(bool force) { forceGNSSAltitude_ = force; }
    bool getForceGNSSAltitude() const { return forceGNSSAltitude_; }

    // The battery of the computer, see BatteryWatch

    int getBatteryState() const { return battery_.getState(); }
    double getBatteryFill() const { return battery_.getFill(); }
    bool getBatteryChargeSpeed(double& perSecond) { return battery_.getChargeSpeed(perSecond); }
    double getLastChargeSpeedMeasurementTime() const { return battery_.getLastMeasurementTime(); }

    // Playback of recorded flights. Every ISeekableSensor follows these settings.

    enum PLAYBACK_STATE { PLAYING, PAUSED, AT_START };
    void setPlaybackState(PLAYBACK_STATE state) { playbackState_ = state; }
    PLAYBACK_STATE getPlaybackState() const { return playbackState_; }
    void setPlaybackSpeed(float speed) { playbackSpeed_ = speed; }
    float getPlaybackSpeed() const { return playbackSpeed_; }
    /// How many seconds of a recording pass in a second: none unless it's playing.
    double getPlaybackRate() const { return playbackState_ == PLAYING ? playbackSpeed_ : 0; }
    void setPlaybackLoop(bool loop) { playbackLoop_ = loop; }
    bool getPlaybackLoop() const { return playbackLoop_; }

    /// It begins to play, however the last one was left.
    void registerSeekableSensor(ISeekableSensor& sensor);
    /// The one whose position the user sees and moves. May be null.
    ISeekableSensor* getPrimarySeekableSensor() const { return primarySeekableSensor_; }
    void showPlaybackGUI() { host_.showPlaybackGUI(); }

    // Sensors in use. The first one is the placeholder.

    std::size_t getSensorInterfaceCount() const { return sensors_.size(); }
    ISensor& getSensorInterface(std::size_t position) const { return *sensors_[position].sensor; }
    /// Those that deliver a type of data, in the same order.
    std::vector<ISensor*> getSensorInterfaces(ISensorData::Type type) const;

    /// Asks all sensors to calibrate. False when none of them can.
    bool OnCalibrationButtonPressed();
    void OnScreenChanged();

    // For those who make and set up sensors

    using SensorFactories = std::vector<std::unique_ptr<ISensorFactory>>;
    const SensorFactories& getSensorFactories() const { return factories_; }
    /// The factory that the settings name for a sensor. Null when there is none such.
    ISensorFactory* findFactory(const IniFile& ini, int sensor) const;
    const std::vector<std::unique_ptr<IConfigOverride>>& getSensorConfigOverrides() const {
        return profiles_;
    }
    /// Null for a type without one.
    const ISensorDataFactory* getSensorDataFactory(ISensorData::Type type) const;
    /// An empty record. Null for a type without a factory.
    std::unique_ptr<ISensorData> createSensorData(ISensorData::Type type) const;

    /// The sensor that the settings make the source of all data that has one, by its position; else 0.
    static int findUsedSensorFactory(const IniFile& ini);
    /// Makes a sensor the source of all that it delivers; 0 takes every source away. From the next load on.
    void setAllPossibleDefaults(IniFile& ini, int position) const;

    // Forwarders in use

    std::size_t getSensorForwarderCount() const { return forwarders_.size(); }
    ISensorForwarder& getSensorForwarder(std::size_t position) const {
        return *forwarders_[position].forwarder;
    }
    std::size_t getForwarderFactoryCount() const { return forwarderFactories_.size(); }
    ISensorForwarderFactory& getForwarderFactory(std::size_t position) const {
        return *forwarderFactories_[position];
    }

    /// Takes over what the factory at the position has just set up and made, and stores its settings.
    void addSensorForwarder(std::size_t factoryPosition, std::unique_ptr<ISensorForwarder> forwarder);
    /// Forgets its settings as well.
    void deleteSensorForwarder(std::size_t position);
    void setAllForwarderPause(bool pause);

private:
    struct Forwarder {
        std::shared_ptr<ISensorForwarder> forwarder;
        int section;  // its settings are in "F" and this number; -1: nowhere
    };
    /// What the pilot has chosen for a sensor that is gone.
    struct Choices {
        IniFile::Section settings;
        std::any value;
    };
    struct DataAge {
        std::uint32_t timeStamp = 0;  // of the record seen last
        double seconds = std::numeric_limits<double>::infinity();
    };
    struct SensorInUse {
        std::shared_ptr<ISensor> sensor;  // shared with the loops that call it: it may unload itself there
        IniFile::Section settings;
        std::array<DataAge, ISensorData::typeCount> ages = {};
        bool hasToldPosition = false;  // the own one, as the default sensor
    };

    void loadSensors(const IniFile& ini);
    std::any takeChoices(const IniFile::Section& settings);
    void loadForwarders(const IniFile& ini);
    void tellOfEndingForwarders() const;
    void updateSensors();
    void updateDataAges(double now);
    bool hasSilentSource() const;
    void keepUTC(double elapsed);
    bool hasCome(const ISensor& sensor, const ISensorData& record, std::uint32_t lastTimeStamp) const;
    void warnOfTraffic(double now);
    std::optional<double> findHeading() const;
    const Pressure_Data* findAltimeterPressure() const;

    ISensorHost& host_;
    const units::UnitConverter& unitConverter_;

    std::array<std::unique_ptr<ISensorDataFactory>, ISensorData::typeCount> dataFactories_;
    SensorFactories factories_;
    std::vector<std::unique_ptr<ISensorForwarderFactory>> forwarderFactories_;
    std::vector<std::unique_ptr<IConfigOverride>> profiles_;
    std::vector<ISensorDataReceiver*> receivers_;

    bool tellingReceivers_ = false;
    unsigned updates_ = 0;
    std::vector<const ISensor*> busySensors_;  // the innermost last; some wait for the user in a dialog
    std::vector<SensorInUse> sensors_;
    std::vector<Choices> choices_;  // until the next load
    std::vector<Forwarder> forwarders_;
    std::array<ISensor*, ISensorData::typeCount> defaultSensors_ = {};
    double lastUpdate_ = 0;
    std::optional<double> receiverUTC_;  // seconds; what a receiver has told last, and the time since
    bool isReceiverUTCSure_ = false;     // else it may have counted only, and not told its date yet
    ISeekableSensor* primarySeekableSensor_ = nullptr;

    BatteryWatch battery_;
    VerticalSpeedFilter verticalSpeed_;
    int trafficWarningAltitudeFt_ = 10000;
    bool trafficWarningsEnabled_ = true;
    KnownThreats knownThreats_;

    std::optional<double> fallbackSeaLevelPressure_;
    bool forceAltimeterFallback_ = false;
    bool forceGNSSAltitude_ = false;

    PLAYBACK_STATE playbackState_ = PLAYING;
    float playbackSpeed_ = 1;
    bool playbackLoop_ = true;
};
