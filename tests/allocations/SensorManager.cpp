// Sensors that deliver in every frame, and a forwarder that writes all of it, cost no memory.

#include "sensors/core/SensorManager.h"

#include <gtest/gtest.h>

#include "bench/support.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/TestSensor.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Raw_Data.h"
#include "sensors/records/SensorDataFactory.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

namespace {

// Asks a sensor for each type of data and serializes what is there. A type that the sensor lacks
// comes as null and is skipped. The sizes are summed up in bytes.
struct Forwarder : ISensorForwarder {
    void forward(ISensor& sensor) override {
        for (int type = 0; type < ISensorData::typeCount; ++type) {
            if (ISensorData* data = sensor.getData(static_cast<ISensorData::Type>(type)))
                bytes += data->serialize().size();
        }
    }
    void setForwardPeriod(int) override {}
    std::string getName() const override { return {}; }
    void setPause(bool) override {}
    bool isPaused() const override { return false; }

    std::size_t bytes = 0;
};

struct ForwarderFactory : ISensorForwarderFactory {
    bool setup() override { return true; }
    bool loadSetupFromIni(const IniFile&, const std::string&) override { return true; }
    std::unique_ptr<ISensorForwarder> Create() override { return std::make_unique<Forwarder>(); }
    std::string getName() const override { return {}; }
};

}  // namespace

TEST(SensorManagerFrame, AllocatesNothing) {
    RecordingHost host;
    host.aircraft.callsign = "D-EABC";
    const units::UnitConverter unitConverter(true);
    SensorManager sensors(host, unitConverter);
    addSensorDataFactories(sensors);
    // The factories are registered before the settings are loaded, since those settings ask for
    // two sensors and a forwarder.
    sensors.addSensorFactory(std::make_unique<TestSensorFactory>());
    sensors.addSensorForwarderFactory(std::make_unique<ForwarderFactory>());
    IniFile ini;
    ini.setFromString(
        "SensorCount = 2\nForwarderCount = 1\nD0 = 1\nD4 = 1\nD5 = 1\nD7 = 1\nD11 = 1\nD15 = 1\n"
        "deriveVerticalSpeedFromPressure = 1\nenableTrafficWarnings = 1\ntrafficWarningAlitude = 1000\n");
    sensors.loadSensorSettingsFromIni(ini);

    // A cast to a reference throws if sensor 1 is of another type, so the test can't go on with a
    // wrong one.
    auto& sensor = dynamic_cast<TestSensor&>(sensors.getSensorInterface(1));
    sensor.add(GPS_Data());
    sensor.add(Raw_Data());
    // The references to the records are kept and written to later, so they must stay valid while
    // further records are added.
    Position_Data& position = sensor.add(Position_Data(11, 48, 1));
    sensor.add(Altitude_Data(1000, 1));
    Pressure_Data& pressure = sensor.add(Pressure_Data(900, false, 1));
    auto& targets = sensor.add(Traffic_Data()).targets;
    // The 50 targets get their entries and names here, before anything is counted.
    for (std::uint32_t address = 0; address < 50; ++address) {
        targets[address].longitude = 12;
        targets[address].latitude = 48;
        targets[address].name = "D-EFGH";
    }
    // The records are changed in place: the position moves and the pressure gets a newer time
    // stamp in each update, without a new object that would spoil the count.
    sensor.onUpdate = [&] {
        position.longitude += 0.0001;
        pressure.timeStamp += 40;
        return true;
    };

    double now = 100;
    // Three uncounted updates at 102, 104 and 106 let buffers and records settle. The hundred
    // counted ones then run in steps of 0.04 up to about 110.
    for (int i = 0; i < 3; ++i) sensors.Update(now += 2);
    const long before = allocations;
    for (int i = 0; i < 100; ++i) sensors.Update(now += 0.04);
    EXPECT_EQ(allocations - before, 0);
}
