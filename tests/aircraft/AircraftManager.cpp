#include "aircraft/AircraftManager.h"

#include <gtest/gtest.h>

#include "foundation/clock.h"
#include "shell/system/defaultSettings.h"
#include "support/TemporaryFolder.h"
#include "support/corruption.h"

class AircraftManagerTest : public testing::Test {
protected:
    const TemporaryFolder folder;
    const std::string path = folder.path("aircrafts.ini");
};

TEST_F(AircraftManagerTest, HasOneAircraftAtFirst) {
    writeBytes(path, standardAircraftsINI);
    const AircraftManager manager(path);
    ASSERT_EQ(manager.getAircraftCount(), 1);
    const Aircraft& aircraft = *manager.getAircraft(manager.getCurrentAircraftIndex());
    EXPECT_EQ(aircraft.Name, "Default");
    EXPECT_EQ(aircraft.Vno, 120);
    EXPECT_EQ(aircraft.inverseGlideRatio, 9.35);
    EXPECT_EQ(aircraft.callsign, "");
}

TEST_F(AircraftManagerTest, KnowsTheCurrentAircraft) {
    writeBytes(path, "aircraftCount = 2\ncurrentAircraft = 1\n[A0]\nName = first\n[A1]\nName = second\n");
    const AircraftManager manager(path);
    EXPECT_EQ(manager.getAircraft(manager.getCurrentAircraftIndex())->Name, "second");

    writeBytes(path, "aircraftCount = 2\ncurrentAircraft = 5\n");
    const AircraftManager confused(path);
    EXPECT_EQ(confused.getAircraftCount(), 2);
    EXPECT_EQ(confused.getAircraft(confused.getCurrentAircraftIndex()), nullptr);

    const AircraftManager without(folder.path("none"));
    EXPECT_EQ(without.getAircraft(without.getCurrentAircraftIndex()), nullptr);
}

TEST_F(AircraftManagerTest, KeepsNothingOfARemovedAircraft) {
    writeBytes(path, "aircraftCount = 2\ncurrentAircraft = -1\n[A0]\nName = first\n[A1]\nName = second\n");
    AircraftManager manager(path);
    manager.saveAircrafts();
    EXPECT_EQ(IniFile(path).get("", "currentAircraft"), "-1");

    EXPECT_EQ(manager.addAircraft(std::make_unique<Aircraft>()), 2);
    EXPECT_EQ(manager.getCurrentAircraftIndex(), 2);
    manager.removeAircraft(3);
    manager.removeAircraft(0);
    manager.removeAircraft(1);
    manager.saveAircrafts();

    const IniFile ini(path);
    EXPECT_EQ(ini.get("", "aircraftCount"), "1");
    EXPECT_EQ(ini.get("", "currentAircraft"), "0");
    EXPECT_EQ(ini.get("A0", "Name"), "second");
    EXPECT_EQ(ini.getSections().size(), 2U);
}

TEST_F(AircraftManagerTest, ReadsDamagedFiles) {
    {
        AircraftManager manager(path);
        for (const char* name : {"first", "second"}) {
            Aircraft& aircraft = *manager.getAircraft(manager.addAircraft(std::make_unique<Aircraft>()));
            aircraft.Name = name;
            *aircraft.getCheckList(aircraft.createCheckList()) = {"Landing", {"Gear", "Flaps"}};
        }
        manager.saveAircrafts();
    }
    const std::string whole = readBytes(path);
    std::mt19937 random(1);
    for (const double end = getSecs() + 1; getSecs() < end;) {
        writeBytes(path, corrupt(whole, random));
        AircraftManager(path).saveAircrafts();
        const std::string saved = readBytes(path);
        AircraftManager(path).saveAircrafts();
        ASSERT_EQ(readBytes(path), saved);
    }
}
