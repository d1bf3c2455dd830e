#pragma once

#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/TestSensor.h"
#include "sensors/records/SensorDataFactory.h"

/// A sensor manager whose only sensor measures what the test says.
class Flight {
public:
    explicit Flight(const units::UnitConverter& unitConverter)
        : own_(std::make_unique<SensorManager>(host_, unitConverter)), sensors(*own_) {
        addSensorDataFactories(sensors);
        start();
    }
    /// In a program that has a sensor manager.
    explicit Flight(SensorManager& sensors) : sensors(sensors) { start(); }

    /// Makes the sensor anew. It is the source of all data.
    void load(const std::string& settings = {}) {
        std::string text = "SensorCount = 2\n" + settings;
        for (int type = 0; type < ISensorData::typeCount; ++type)
            text += "D" + std::to_string(type) + " = 1\n";
        text += "[S1]\nFactoryIndex = " + std::to_string(factory_) + "\n";
        IniFile ini;
        ini.setFromString(text);
        sensors.loadSensorSettingsFromIni(ini);
        sensor = &dynamic_cast<TestSensor&>(sensors.getSensorInterface(1));
    }

    /// A new measurement takes the place of the last one of its type.
    template <class Record>
    void measure(Record record) {
        record.timeStamp = ++lastTimeStamp_;
        sensor->add(std::move(record));
        pass(0.04);
    }

    void pass(double seconds) { sensors.Update(now_ += seconds); }

private:
    void start() {
        factory_ = sensors.getSensorFactories().size();
        sensors.addSensorFactory(std::make_unique<TestSensorFactory>());
        load();
    }

    RecordingHost host_;
    const std::unique_ptr<SensorManager> own_;
    std::size_t factory_ = 0;
    double now_ = 1e6;
    std::uint32_t lastTimeStamp_ = 0;

public:
    SensorManager& sensors;
    TestSensor* sensor = nullptr;
};
