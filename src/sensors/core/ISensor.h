#pragma once

#include <any>
#include <string>
#include <vector>

#include "sensors/records/ISensorData.h"

/// Any source of flight data: a receiver, a simulator, a recorded flight. The sensor manager owns it and
/// calls it from the main thread; a sensor with a thread of its own takes over that thread's data in
/// Update().
class ISensor {
public:
    enum WarningLevel { GOOD, MAYBE_WRONG, WRONG };  // of several, the greatest counts

    virtual ~ISensor() = default;

    virtual std::string getName() const = 0;

    /// Takes what has come in since the last frame, and never waits for more. True when any data is new.
    virtual bool Update() = 0;

    /// Whether the last Update() brought new data of the type.
    virtual bool lastTimeUpdated(ISensorData::Type type) const = 0;

    /// The sensor's record, to be read until its next Update(). Null when it has none.
    virtual ISensorData* getData(ISensorData::Type type) = 0;

    virtual bool isDataTypeSupported(ISensorData::Type type) const = 0;
    virtual std::vector<ISensorData::Type> getSupportedDataTypes() const = 0;
    virtual WarningLevel getWarning(ISensorData::Type type) const = 0;

    // The window in which sensors are set up opens and closes.
    virtual void OnSetup() {}
    virtual void OnSetupExit() {}

    /// The user wants to calibrate. False when the sensor can't.
    virtual bool OnCalibrate() { return false; }

    // What the pilot has chosen there and no settings hold. The sensor manager hands it to the sensor of the
    // same factory that takes this one's place.
    virtual std::any getChoices() const { return {}; }
    virtual void setChoices(const std::any& /*choices*/) {}

    /// For the user, below the name.
    virtual std::string getSensorDetails() const { return "-"; }

    /// What the button calls that calibrates the source of the attitude. Empty for its usual name.
    virtual std::wstring getCalibLabelOverride() const { return {}; }

    virtual void OnScreenChanged() {}

    /// Whether its ground speed may start and end flights in the logbook.
    virtual bool isUsableForAutomaticLogging() const { return false; }

    /// Whether its date and time are those of now: neither simulated nor recorded.
    virtual bool tellsRealTime() const { return isUsableForAutomaticLogging(); }
};
