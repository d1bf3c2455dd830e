/*
 * Checks how the list of aircraft gets from its INI file into memory and back, through saving,
 * export and import. Most tests write a file, open a manager on it, change something and then look
 * at the file again. The index of the current aircraft goes along with the list and may point at
 * nothing, in which case getAircraft returns null.
 */
#include "aircraft/AircraftManager.h"

#include <gtest/gtest.h>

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

    // Both aircraft count although they have no sections. The index 5 isn't corrected, so whoever
    // asks for the current aircraft must be ready for null.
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
    EXPECT_TRUE(manager.saveAircrafts());
    // An index of -1, no aircraft chosen, survives saving as it is.
    EXPECT_EQ(IniFile(path).get("", "currentAircraft"), "-1");

    EXPECT_EQ(manager.addAircraft(std::make_unique<Aircraft>()), 2);
    // An added aircraft becomes the current one.
    EXPECT_EQ(manager.getCurrentAircraftIndex(), 2);
    // Index 3 is past the end and changes nothing. Removing 0 leaves the second and the new
    // aircraft; removing 1 then takes the new one, which was current, so the index has to come
    // down to 0.
    manager.removeAircraft(3);
    manager.removeAircraft(0);
    manager.removeAircraft(1);
    EXPECT_TRUE(manager.saveAircrafts());

    const IniFile ini(path);
    EXPECT_EQ(ini.get("", "aircraftCount"), "1");
    EXPECT_EQ(ini.get("", "currentAircraft"), "0");
    EXPECT_EQ(ini.get("A0", "Name"), "second");
    // The keys above the first header count as a section too, so 2 means these and A0. A section
    // A1 left over from before would make it 3.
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
        EXPECT_TRUE(manager.saveAircrafts());
    }
    const std::string whole = readBytes(path);
    // The fixed seed repeats the same damage in each run, so a failure can be reproduced.
    std::mt19937 random(1);
    for (int round = 0; round < 150; ++round) {
        // Each round damages the whole text afresh, so the damage doesn't add up.
        writeBytes(path, corrupt(whole, random));
        EXPECT_TRUE(AircraftManager(path).saveAircrafts());
        const std::string saved = readBytes(path);
        EXPECT_TRUE(AircraftManager(path).saveAircrafts());
        // The first save may drop or repair what it couldn't read, but its result must be stable:
        // reading and saving it again gives the same bytes.
        ASSERT_EQ(readBytes(path), saved);
    }
}

TEST_F(AircraftManagerTest, ExportsTheTextOfItsFile) {
    writeBytes(path, standardAircraftsINI);
    EXPECT_EQ(AircraftManager(path).exportData(),
              "aircraftCount = 1\ncurrentAircraft = 0\n\n[A0]\nListCount = 0\nName = Default\nVbe = 55\n"
              "Vbg = 60\nVfe = 100\nVne = 200\nVno = 120\nVs = 55\nVso = 45\nVsse = -1\ncallsign = \n"
              "icaoAddress = -1\ninverseGlideRatio = 9.35\n\n");
}

TEST_F(AircraftManagerTest, ImportGivesBackEveryCharacter) {
    // Holds what an INI file could lose or misread: blanks at both ends, brackets, separators,
    // comment signs, a backslash before an n, line breaks and characters of two to four bytes in
    // UTF-8. It has no |, which separates the items of a checklist.
    const std::string odd = " [a]=b; #c,\\n\\\t\r\n\"\u00fc\u2708\U0001F6E9 ";
    AircraftManager first(folder.path("first.ini"));
    first.addAircraft(std::make_unique<Aircraft>());
    Aircraft& aircraft = *first.getAircraft(first.addAircraft(std::make_unique<Aircraft>()));
    aircraft.Name = aircraft.callsign = odd;
    *aircraft.getCheckList(aircraft.createCheckList()) = {odd, {odd, odd}};

    writeBytes(path, standardAircraftsINI);
    std::vector<bool> changes;
    AircraftManager second(path, [&](bool saved) { changes.push_back(saved); });
    // Without merging, the import replaces the list, so Default is gone and the current index
    // comes from the imported text. It saves by itself and reports that once.
    second.importData(first.exportData(), false);
    EXPECT_EQ(changes, std::vector{true});
    EXPECT_EQ(readBytes(path), first.exportData());
    ASSERT_EQ(second.getCurrentAircraftIndex(), 1);
    EXPECT_EQ(second.getAircraft(1)->Name, odd);
    EXPECT_EQ(second.getAircraft(1)->getCheckList(0)->items, std::vector({odd, odd}));

    // The folder doesn't exist, so saving fails and the callback is told false.
    AircraftManager(folder.path("gone/aircrafts.ini"), [&](bool saved) {
        changes.push_back(saved);
    }).importData(first.exportData(), false);
    EXPECT_EQ(changes, std::vector({true, false}));
}

TEST_F(AircraftManagerTest, MergesWhatHasANewName) {
    writeBytes(path,
               "aircraftCount = 1\n[A0]\nName = Cub\nVne = 100\nListCount = 1\nL0.Name = Start\nL0 = mine\n");
    AircraftManager manager(path);
    // Names are compared with their case. Cub is known, so it keeps its speed and its list Start
    // and gains only the first Land, as the second has a known name by then. The first cub is new
    // and becomes A1; the second then only adds its list Taxi to it. A3 lies beyond the count of 3
    // and is ignored.
    manager.importData(
        "aircraftCount = 3\ncurrentAircraft = 2\n"
        "[A0]\nName = Cub\nVne = 1\nListCount = 3\nL0.Name = Start\nL0 = x\nL1.Name = Land\nL1 = a|b\n"
        "L2.Name = Land\nL2 = x\n"
        "[A1]\nName = cub\nVne = 2\n[A2]\nName = cub\nVne = 3\nListCount = 1\nL0.Name = Taxi\nL0 = c\n"
        "[A3]\nName = beyond\n",
        true);
    // A negative count imports nothing, even though a section is there.
    manager.importData("aircraftCount = -1\n[A0]\nName = none\n", true);

    const IniFile ini(path);
    for (const auto& [section, key, value] :
         std::vector<std::array<std::string, 3>>{{"", "aircraftCount", "2"},
                                                 {"", "currentAircraft", "0"},
                                                 {"A0", "Vne", "100"},
                                                 {"A0", "ListCount", "2"},
                                                 {"A0", "L0", "mine"},
                                                 {"A0", "L1.Name", "Land"},
                                                 {"A0", "L1", "a|b"},
                                                 {"A1", "Vne", "2"},
                                                 {"A1", "L0.Name", "Taxi"}})
        EXPECT_EQ(ini.get(section, key), value) << section << ' ' << key;
}
