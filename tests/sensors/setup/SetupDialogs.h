/*
 * Puts a sensor manager of its own in the place of the program's while a test runs, so that test
 * factories can be registered without touching the program's sensors.
 */
#pragma once

#include "foundation/text/IniFile.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/TestSensor.h"
#include "sensors/records/SensorDataFactory.h"
#include "support/RunningProgram.h"

/// The program with sensors that only its test knows, to be set up with a finger.
class SetupDialogs : public RunningProgram {
protected:
    SetupDialogs() { addSensorDataFactories(sensors); }
    // The context gets its old manager back before own_ is destroyed, so the base class isn't torn
    // down with a dangling pointer.
    ~SetupDialogs() override { context.sensorManager = programsOwn_; }

    TestSensorFactory& addFactory(const std::string& name) {
        auto factory = std::make_unique<TestSensorFactory>();
        TestSensorFactory& result = *factory;
        result.name = name;
        sensors.addSensorFactory(std::move(factory));
        return result;
    }

    static IniFile parse(const std::string& text) {
        IniFile ini;
        ini.setFromString(text);
        return ini;
    }

    RecordingHost host;

private:
    SensorManager own_{host, *context.unitConverter};
    // The order of declaration matters: own_ exists first, the exchange puts it into the context,
    // and sensors then binds to own_ and not to the program's manager.
    SensorManager* const programsOwn_ = std::exchange(context.sensorManager, &own_);

protected:
    SensorManager& sensors = *context.sensorManager;
};
