/*
 * Lets a test decide what a sensor measures, when and how well. The test fills the sensor's
 * records and flags or hooks in functions, and the overridden methods read them back; which types
 * are supported follows from the records held. The factory takes a name from an ini section first,
 * gives it to the sensors it creates afterwards, and lets onCreate furnish them.
 */
#pragma once

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <utility>

#include "foundation/text/IniFile.h"
#include "sensors/core/ISensor.h"
#include "sensors/core/ISensorFactory.h"

/// A sensor whose test says what it measures.
class TestSensor : public ISensor {
public:
    explicit TestSensor(std::string name) : name_(std::move(name)) {}

    std::string getName() const override { return name_; }
    bool Update() override { return onUpdate ? onUpdate() : false; }
    bool lastTimeUpdated(ISensorData::Type type) const override {
        return isDataTypeSupported(type) && type != silent;
    }
    // The sensor keeps the record, so the pointer ends when that record is replaced or the sensor
    // goes.
    ISensorData* getData(ISensorData::Type type) override {
        return isDataTypeSupported(type) ? records.at(type).get() : nullptr;
    }
    bool isDataTypeSupported(ISensorData::Type type) const override { return records.contains(type); }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return {}; }
    WarningLevel getWarning(ISensorData::Type type) const override {
        return warnings.contains(type) ? warnings.at(type) : GOOD;
    }
    bool OnCalibrate() override { return onCalibrate ? onCalibrate() : ISensor::OnCalibrate(); }
    bool isUsableForAutomaticLogging() const override { return isUsable; }
    bool tellsRealTime() const override { return isReal.value_or(isUsable); }
    std::any getChoices() const override { return choices; }
    void setChoices(const std::any& others) override { choices = others; }
    void OnSetup() override { ++openSetups; }
    void OnSetupExit() override { --openSetups; }

    // Files the record under the type it reports itself and returns it for later changes. A second
    // record of the same type destroys the first, and references to that one dangle.
    template <class Record>
    Record& add(Record record) {
        auto owned = std::make_unique<Record>(std::move(record));
        // Refers to the object on the heap, which stays where it is when its owner changes in the
        // next step.
        Record& result = *owned;
        records[result.getType()] = std::move(owned);
        return result;
    }

    std::map<ISensorData::Type, std::unique_ptr<ISensorData>> records;
    std::map<ISensorData::Type, WarningLevel> warnings;
    ISensorData::Type silent = static_cast<ISensorData::Type>(-1);  // is no longer new
    std::function<bool()> onUpdate;
    std::function<bool()> onCalibrate;
    bool isUsable = false;       // for automatic logging
    std::optional<bool> isReal;  // its time; as isUsable unless set
    // Back at 0 once each OnSetup() has had its OnSetupExit(), below 0 after an exit too many.
    int openSetups = 0;
    std::any choices;

private:
    std::string name_;
};

/// Makes test sensors that are called like the text under "name" in their section.
class TestSensorFactory : public ISensorFactory {
public:
    // Has to come before Create(), which uses the name read last; until then that is empty.
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override {
        sensorName_ = ini.get(section, "name");
    }
    bool setup(IniFile& ini, const std::string& section) override {
        return !onSetup || onSetup(ini, section);
    }
    bool hasSettings() const override { return hasForm; }
    std::unique_ptr<ISensor> Create() override {
        auto sensor = std::make_unique<TestSensor>(sensorName_);
        // Returning the sensor doesn't move it, so a test may keep its address from here for as
        // long as the sensor lives.
        if (onCreate) onCreate(*sensor);
        return sensor;
    }
    std::string getName() const override { return name; }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override {
        return {ISensorData::POSITION, ISensorData::TRAFFIC};
    }
    // Has to name the same types as the list above.
    bool isDataTypeSupported(ISensorData::Type type) const override {
        return type == ISensorData::POSITION || type == ISensorData::TRAFFIC;
    }

    std::string name = "Test";
    bool hasForm = true;
    std::function<void(TestSensor&)> onCreate;
    std::function<bool(IniFile&, const std::string& section)> onSetup;

private:
    std::string sensorName_;
};
