// Records come from the network and from files that somebody else wrote.

#include <gtest/gtest.h>

#include <tuple>

#include "foundation/text/UnitConverter.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Raw_Data.h"
#include "sensors/records/SensorDataFactory.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/UATUplink_Data.h"
#include "support/corruption.h"

TEST(SensorRecords, SurviveEveryDamage) {
    RecordingHost host;
    const units::UnitConverter units(true);
    SensorManager sensors(host, units);
    addSensorDataFactories(sensors);

    Raw_Data raw;
    raw.nmea = "$GPGGA,123456.00,4830.0000,N*00\r\n";
    Traffic_Data traffic;
    for (std::uint32_t address = 1; address < 5; ++address) traffic.targets[address].icaoAddress = address;
    UATUplink_Data uplink;
    uplink.packages = {UATUplinkPackage(432), {1, 2, 3}, {}};

    std::mt19937 random(7);
    int faults = 0;
    testing::internal::CaptureStdout();
    for (int round = 0; round < 2000; ++round) {
        for (int type = 0; type < ISensorData::typeCount; ++type) {
            const auto record = sensors.createSensorData(static_cast<ISensorData::Type>(type));
            std::string image(record->serialize());
            if (type == ISensorData::RAW) image = raw.serialize();
            if (type == ISensorData::TRAFFIC) image = traffic.serialize();
            if (type == ISensorData::UAT_UPLINK) image = uplink.serialize();
            image = corrupt(image, random);

            std::ignore = record->deserialize(image);
            // What isn't in the image can't be in the record. 372 bytes take the values it starts with.
            if (record->getType() != type || record->serialize().size() > 2 * image.size() + 372) ++faults;
            if (random() % 64 == 0) record->print();
        }
    }
    testing::internal::GetCapturedStdout();
    EXPECT_EQ(faults, 0);
}
