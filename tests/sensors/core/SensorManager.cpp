/*
 * Drives a SensorManager with settings texts and checks what it chooses as sources, forwards,
 * stores, computes and warns of. A typical test loads settings, puts records into the TestSensor
 * made from them, calls Update() and then asks the manager or reads what the RecordingHost has
 * kept. Sensor 0 is a placeholder, so loaded sensors begin at 1, and the settings D0 to D20 give
 * the number of the sensor that is the source of each data type. Loading replaces the sensors, so
 * a reference to a sensor or its records must be fetched anew after it.
 */
#include "sensors/core/SensorManager.h"

#include <gtest/gtest.h>

#include <cmath>

#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/ISensorDataReceiver.h"
#include "sensors/core/NullSensor.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/TestSensor.h"
#include "sensors/core/receiverTime.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/SensorDataFactory.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "support/TemporaryFolder.h"

namespace {

/// Keeps its settings under "target", unless it is a recorder.
class TestForwarderFactory : public ISensorForwarderFactory {
public:
    // Writes down each sensor it is handed as target and sensor name, such as "a<lively". It
    // refers to the list of the fixture, which must outlive it.
    struct Forwarder : ISensorForwarder {
        Forwarder(std::string name, std::vector<std::string>& forwarded)
            : name(std::move(name)), forwarded(forwarded) {}
        void forward(ISensor& sensor) override {
            if (!paused) forwarded.push_back(name + "<" + sensor.getName());
        }
        void setForwardPeriod(int) override {}
        std::string getName() const override { return name; }
        void setPause(bool pause) override { paused = pause; }
        bool isPaused() const override { return paused; }

        std::string name;
        bool paused = false;
        std::vector<std::string>& forwarded;
    };

    TestForwarderFactory(bool stores, std::vector<std::string>& forwarded)
        : stores_(stores), forwarded_(forwarded) {}

    bool setup() override { return true; }
    // The result decides whether the section yields a forwarder. With false the manager creates
    // none, although target has been read all the same.
    bool loadSetupFromIni(const IniFile& ini, const std::string& section) override {
        target = ini.get(section, "target");
        return stores_;
    }
    // False keeps the forwarder out of the configuration file, as StoresForwarders checks with
    // factory 0.
    bool saveSetupToIni(IniFile& ini, const std::string& section) override {
        if (stores_) ini.set(section, "target", target);
        return stores_;
    }
    // The forwarder gets the target of this moment, so a test sets target before it calls this.
    std::unique_ptr<ISensorForwarder> Create() override {
        return std::make_unique<Forwarder>(target, forwarded_);
    }
    std::string getName() const override { return "Test"; }

    std::string target;

private:
    bool stores_;
    std::vector<std::string>& forwarded_;
};

// Gives each test a manager with seven sensor factories, 0 to 6, and two forwarder factories, of
// which 0 does not store its settings and 1 does. The manager owns the factories; the plain
// pointers kept beside it let a test change them after they were handed over.
class SensorManagerTest : public testing::Test {
protected:
    SensorManagerTest() {
        host.configurationPath = folder.path("config.ini");
        addSensorDataFactories(sensors);
        for (int i = 0; i < 7; ++i) {
            auto factory = std::make_unique<TestSensorFactory>();
            factories.push_back(factory.get());
            sensors.addSensorFactory(std::move(factory));
        }
        for (const bool stores : {false, true}) {
            auto factory = std::make_unique<TestForwarderFactory>(stores, forwarded);
            forwarderFactories.push_back(factory.get());
            sensors.addSensorForwarderFactory(std::move(factory));
        }
    }

    void load(const std::string& text) {
        IniFile ini;
        ini.setFromString(text);
        sensors.loadSensorSettingsFromIni(ini);
    }

    /// Loads one sensor that is the source of everything.
    TestSensor& loadOne() {
        // SensorCount includes the placeholder, so 2 makes one sensor. The keys before [S1] belong
        // to no section, so they have to come first. Without a FactoryIndex the sensor is made by
        // factory 0, and the cast below throws if it is not a TestSensor.
        std::string text = "SensorCount = 2\ntrafficWarningAlitude = 10000\nenableTrafficWarnings = 1\n";
        for (int type = 0; type < ISensorData::typeCount; ++type)
            text += "D" + std::to_string(type) + " = 1\n";
        load(text + "[S1]\nname = one\n");
        return dynamic_cast<TestSensor&>(sensors.getSensorInterface(1));
    }

    std::vector<std::string> getForwarders() const {
        std::vector<std::string> names;
        for (std::size_t i = 0; i < sensors.getSensorForwarderCount(); ++i)
            names.push_back(sensors.getSensorForwarder(i).getName());
        return names;
    }

    // Members are destroyed from the last to the first. The manager must therefore stand after the
    // host and the converter it was given, and after forwarded, to which its forwarders refer.
    TemporaryFolder folder;
    RecordingHost host;
    units::UnitConverter unitConverter{true};
    std::vector<std::string> forwarded;
    SensorManager sensors{host, unitConverter};
    std::vector<TestSensorFactory*> factories;
    std::vector<TestForwarderFactory*> forwarderFactories;
    // Raised for each fix that a test tells, so that no two of them have the same time stamp.
    std::uint32_t lastTimeStamp = 0;
};

// Choices outlive a reload only when the new settings describe the same sensor. An added "serial =
// 0" makes no difference, while another port or factory does. The FactoryIndex appended to the
// text belongs to S1, as the text ends inside that section.
TEST_F(SensorManagerTest, HandsChoicesToTheSameSensorOnly) {
    const std::string one = "SensorCount = 2\n[S1]\nport = 5\n";
    const struct {
        std::string former, settings;
        bool isSame;
    } cases[] = {{one + "FactoryIndex = 3\n", one + "FactoryIndex = 3\nserial = 0\n", true},
                 {one + "FactoryIndex = 3\n", "SensorCount = 2\n[S1]\nFactoryIndex = 3\nport = 6\n", false},
                 {one + "FactoryIndex = 3\n", one + "FactoryIndex = 4\n", false},
                 {one + "FactoryIndex = 3\n", one, false},  // the first factory
                 {one, one + "FactoryIndex = 3\n", false}};
    for (const auto& [former, settings, isSame] : cases) {
        load(former);
        sensors.getSensorInterface(1).setChoices(true);
        load(settings);
        EXPECT_EQ(sensors.getSensorInterface(1).getChoices().has_value(), isSame) << former << settings;
    }
}

// Before the first load and after unload() there is no source at all, not even the placeholder,
// and Update() must cope with that. An empty text is enough to create the placeholder, which has a
// record for each type but warns that it is WRONG.
TEST_F(SensorManagerTest, HasAPlaceholderForEverySource) {
    EXPECT_EQ(sensors.getDefaultSensor(ISensorData::ALTITUDE), nullptr);
    load("");
    ASSERT_EQ(sensors.getSensorInterfaceCount(), 1U);
    // The order is that of the enumeration, and so also that of the settings: D4 is the position,
    // D5 the altitude and D15 the traffic.
    const std::string names[] = {"GPS",
                                 "Attitude",
                                 "Heading",
                                 "Acceleration",
                                 "Position",
                                 "Altitude",
                                 "GroundSpeed",
                                 "VerticalSpeed",
                                 "TurnRate",
                                 "AirSpeed",
                                 "InsidePressure",
                                 "OutsidePressure",
                                 "InsideTemperature",
                                 "OutsideTemperature",
                                 "Raw",
                                 "Traffic",
                                 "Localizer",
                                 "Glideslope",
                                 "UAT Uplink",
                                 "Angle of Attack",
                                 "True and Magnetic Heading"};
    for (int i = 0; i < ISensorData::typeCount; ++i) {
        const auto type = static_cast<ISensorData::Type>(i);
        ISensor* const source = sensors.getDefaultSensor(type);
        ASSERT_EQ(source, &sensors.getSensorInterface(0));
        ASSERT_TRUE(source->getData(type));
        EXPECT_EQ(source->getData(type)->getType(), type);
        EXPECT_EQ(sensors.getSensorDataFactory(type)->getName(), names[i]);
        EXPECT_EQ(source->getWarning(type), ISensor::WRONG);
    }
    // Types run from 0 to 20, so this is the first number past the end. It must give nullptr and
    // not read beyond a table.
    const auto beyond = static_cast<ISensorData::Type>(21);
    EXPECT_EQ(sensors.getDefaultSensor(beyond), nullptr);
    EXPECT_EQ(sensors.getSensorInterface(0).getData(beyond), nullptr);

    sensors.Update();
    EXPECT_EQ(sensors.getDefaultSensorsWarningLevel(), ISensor::WRONG);
    EXPECT_EQ(sensors.getLastData<Altitude_Data>(ISensorData::ALTITUDE)->altitude, 400);
    EXPECT_EQ(sensors.getLastData<Pressure_Data>(ISensorData::INSIDE_PRESSURE)->pressure, 0);
    sensors.unload();
    EXPECT_EQ(sensors.getDefaultSensor(ISensorData::ALTITUDE), nullptr);
    sensors.Update();
}

TEST_F(SensorManagerTest, TellsOfNewSensorsAndListsThemByWhatTheyDeliver) {
    TestSensor& sensor = loadOne();
    EXPECT_EQ(host.sensorChanges, 1);

    sensor.add(Heading_Data());
    // The placeholder is listed for every type asked here, but the sensor only for the heading,
    // the one record it was given.
    ISensor* const placeholder = &sensors.getSensorInterface(0);
    EXPECT_EQ(sensors.getSensorInterfaces(ISensorData::HEADING),
              (std::vector<ISensor*>{placeholder, &sensor}));
    EXPECT_EQ(sensors.getSensorInterfaces(ISensorData::TRAFFIC), std::vector<ISensor*>{placeholder});
}

TEST_F(SensorManagerTest, FindsSourcesByTheirPosition) {
    // The factories end at 6, so S1 with 9 makes no sensor and the one of S2 moves up to position
    // 1. The D settings count sensors that exist, not sections: D4 = 1 finds the GDL90, while 2 is
    // past the end and -1 before the start, so both fall back to the placeholder.
    load(
        "SensorCount = 3\nD15 = 2\nD4 = 1\nD5 = -1\n[S1]\nFactoryIndex = 9\n[S2]\nFactoryIndex = 6\nname = "
        "GDL90\n");
    ASSERT_EQ(sensors.getSensorInterfaceCount(), 2U) << "section S1 names no factory";
    EXPECT_EQ(sensors.getSensorInterface(1).getName(), "GDL90");
    EXPECT_EQ(sensors.getDefaultSensor(ISensorData::POSITION), &sensors.getSensorInterface(1));
    EXPECT_EQ(sensors.getDefaultSensor(ISensorData::TRAFFIC), &sensors.getSensorInterface(0));
    EXPECT_EQ(sensors.getDefaultSensor(ISensorData::ALTITUDE), &sensors.getSensorInterface(0));

    load("SensorCount = 2\n");
    EXPECT_EQ(sensors.getSensorInterfaceCount(), 2U) << "without a section it is the first factory's";
}

TEST_F(SensorManagerTest, SurvivesDamagedNumbers) {
    // Such a count must neither exhaust the memory nor keep the loop running, yet some sensors are
    // still made. Forwarders differ: without their sections none is made, which is why the count
    // below ends at 0.
    load("SensorCount = 2000000000\nForwarderCount = 2000000000\n");
    EXPECT_GT(sensors.getSensorInterfaceCount(), 1U);

    // This is the greatest 32-bit int, so simply adding one for the new forwarder would overflow.
    writeBytes(host.configurationPath, "ForwarderCount = 2147483647\n");
    sensors.addSensorForwarder(1, forwarderFactories[1]->Create());
    sensors.deleteSensorForwarder(0);
    EXPECT_EQ(sensors.getSensorForwarderCount(), 0U);
}

TEST_F(SensorManagerTest, EditsSources) {
    // findUsedSensorFactory() gives the number that all D settings in the text share. As soon as
    // two of them differ the answer is 0, even if one number occurs more often, as 2 does in the
    // last row.
    struct {
        std::string text;
        int used;
    } cases[] = {
        {"", 0}, {"D1 = 2\nD7 = 2\nD20 = 2\n", 2}, {"D1 = 2\nD7 = 3\n", 0}, {"D1 = 2\nD7 = 3\nD8 = 2\n", 0}};
    for (const auto& c : cases) {
        IniFile ini;
        ini.setFromString(c.text);
        EXPECT_EQ(SensorManager::findUsedSensorFactory(ini), c.used) << c.text;
    }

    IniFile ini;
    // S4 names no existing factory, so the first call changes nothing. The second makes sensor 3
    // the source of what its factory offers, here position and traffic: D4 goes from 1 to 3, D15
    // is added and D5 keeps its 1.
    ini.setFromString("D4 = 1\nD5 = 1\n[S3]\nFactoryIndex = 2\n[S4]\nFactoryIndex = 99\n");
    sensors.setAllPossibleDefaults(ini, 4);
    sensors.setAllPossibleDefaults(ini, 3);
    EXPECT_EQ(ini.getSection(""), (IniFile::Section{{"D4", "3"}, {"D5", "1"}, {"D15", "3"}}));
    // The placeholder offers everything, so all 21 types are set to 0.
    sensors.setAllPossibleDefaults(ini, 0);
    EXPECT_EQ(ini.getSection("").size(), 21U);
    for (const auto& [key, value] : ini.getSection("")) EXPECT_EQ(value, "0") << key;
}

TEST_F(SensorManagerTest, ForwardsWhatIsNew) {
    // F1 belongs to the factory whose loadSetupFromIni() returns false, so two of the three
    // forwarders remain and b moves up to position 1.
    load(
        "SensorCount = 3\nForwarderCount = 3\n[S1]\nname = quiet\n[S2]\nname = lively\n"
        "[F0]\nForwarderFactory = 1\ntarget = a\n[F1]\nForwarderFactory = 0\n[F2]\nForwarderFactory = "
        "1\ntarget = b\n");
    EXPECT_EQ(getForwarders(), (std::vector<std::string>{"a", "b"}));
    // Only a sensor whose Update() returns true is forwarded, and then to every forwarder. The
    // quiet one therefore leaves no entry, and once all forwarders pause the list stays at two.
    dynamic_cast<TestSensor&>(sensors.getSensorInterface(2)).onUpdate = [] { return true; };
    sensors.Update();
    EXPECT_EQ(forwarded, (std::vector<std::string>{"a<lively", "b<lively"}));
    sensors.setAllForwarderPause(true);
    sensors.Update();
    EXPECT_EQ(forwarded.size(), 2U);
}

TEST_F(SensorManagerTest, StoresForwarders) {
    // Stands for settings of others in the same file, which must still be there after each
    // rewrite.
    writeBytes(host.configurationPath, "other = kept\n");
    for (const char* target : {"a", "b", "c"}) {
        forwarderFactories[1]->target = target;
        sensors.addSensorForwarder(1, forwarderFactories[1]->Create());
    }
    const std::string stored = readBytes(host.configurationPath);
    // A recorder takes position 3 in the list but not in the file, so the file must stay the same
    // byte for byte both when it is added and when it is deleted.
    forwarderFactories[0]->target = "recorder";
    sensors.addSensorForwarder(0, forwarderFactories[0]->Create());
    EXPECT_EQ(readBytes(host.configurationPath), stored);
    sensors.deleteSensorForwarder(3);
    EXPECT_EQ(readBytes(host.configurationPath), stored);

    // Positions close up after each deletion: without a, c is at 1. What is left is b, which is
    // stored anew as F0, and the old F1 and F2 must go from the file. The two sections counted
    // below are the unnamed one and F0.
    sensors.deleteSensorForwarder(0);
    sensors.deleteSensorForwarder(1);
    EXPECT_EQ(getForwarders(), (std::vector<std::string>{"b"}));
    const IniFile ini(host.configurationPath);
    EXPECT_EQ(ini.getSection(""), (IniFile::Section{{"ForwarderCount", "1"}, {"other", "kept"}}));
    EXPECT_EQ(
        ini.getSection("F0"),
        (IniFile::Section{{"ForwarderFactory", "1"}, {"ForwarderFactoryName", "Test"}, {"target", "b"}}));
    EXPECT_EQ(ini.getSections().size(), 2U);
    sensors.loadSensorSettingsFromIni(ini);
    EXPECT_EQ(getForwarders(), (std::vector<std::string>{"b"}));
}

TEST_F(SensorManagerTest, TellsOfRecordingsThatEndWithTheSensors) {
    // Makes two recorders and a display, in this order. The first recorder is deleted by hand,
    // which gives no message. The second ends because the sensors are loaded anew and is named in
    // the message, while the display comes back from the file.
    for (const int recorder : {0, 0, 1}) {
        forwarderFactories[recorder]->target = recorder == 0 ? "recorder" : "display";
        sensors.addSensorForwarder(recorder, forwarderFactories[recorder]->Create());
    }
    sensors.deleteSensorForwarder(0);
    EXPECT_EQ(host.getText(), L"") << "the pilot has ended it himself";
    sensors.loadSensorSettingsFromIni(IniFile(host.configurationPath));
    EXPECT_EQ(host.getText(), L"Recording ended, as the sensors begin anew:\nrecorder");
    EXPECT_EQ(getForwarders(), std::vector<std::string>{"display"});
}

TEST_F(SensorManagerTest, GoesOnWhileASensorWaitsForTheUser) {
    load("SensorCount = 4\n[S1]\nname = a\n[S2]\nname = b\n[S3]\nname = c\n");
    std::string updated;
    for (const int i : {1, 2, 3}) {
        auto& sensor = dynamic_cast<TestSensor&>(sensors.getSensorInterface(i));
        // The number is captured by value, since the loop variable is gone when the callback runs.
        // The name sensor refers to the object itself, which stays as long as nothing is loaded.
        sensor.onUpdate = [&, i] {
            updated += sensor.getName();
            // The outer round updates a and b, and b starts an inner round. That one updates a,
            // passes over b, which is still busy, and updates c; then the outer round goes on with
            // c, which gives "abacc". The limit on the length ends the recursion should b be
            // updated again.
            if (i == 2 && updated.size() < 6) sensors.Update();  // as the loop of its dialog does
            return false;
        };
    }
    sensors.Update();
    EXPECT_EQ(updated, "abacc");
}

TEST_F(SensorManagerTest, KnowsTheWorstSource) {
    TestSensor& sensor = loadOne();
    EXPECT_EQ(sensors.getDefaultSensorsWarningLevel(), ISensor::WRONG) << "nothing was measured yet";
    sensor.add(Position_Data(11, 48, 1));
    sensor.add(Attitude_Data()).timeStamp = 1;
    sensor.add(Heading_Data(90, 1));
    sensor.add(Altitude_Data(1000, 1));
    // The warnings add up from row to row. Traffic does not count for the worst level, so it stays
    // GOOD although traffic is WRONG; the heading and then the altitude do count.
    struct {
        ISensorData::Type type;
        ISensor::WarningLevel level, worst;
    } cases[] = {{ISensorData::TRAFFIC, ISensor::WRONG, ISensor::GOOD},
                 {ISensorData::HEADING, ISensor::MAYBE_WRONG, ISensor::MAYBE_WRONG},
                 {ISensorData::ALTITUDE, ISensor::WRONG, ISensor::WRONG}};
    for (const auto& c : cases) {
        sensor.warnings[c.type] = c.level;
        sensors.Update();
        EXPECT_EQ(sensors.getDefaultSensorsWarningLevel(), c.worst);
    }
}

TEST_F(SensorManagerTest, WarnsOfTraffic) {
    TestSensor& sensor = loadOne();
    sensor.add(Position_Data(11, 48, 1));
    // The own altitude is in metres, 3000 ft here, while that of the target below is in feet. The
    // target is 0.005 degrees or 0.3 NM to the north, which is at 9 o'clock when heading east.
    sensor.add(Altitude_Data(3000 * 0.3048, 1));
    sensor.add(Heading_Data(90, 1));
    TrafficElement& target = sensor.add(Traffic_Data()).targets[7];
    target.longitude = 11;
    target.latitude = 48.005;
    target.altitude = 3250;
    sensors.Update();
    EXPECT_EQ(host.getText(), L"TRAFFIC WARNING:\n<0.5NM ADS-B 1x\nClosest: (9 o'clock)")
        << "its altitude is by another pressure, and nobody knows the QNH";
    sensors.setForceAltimeterFallback(true);
    sensors.Update();
    EXPECT_EQ(host.getText(), L"TRAFFIC WARNING:\n<0.5NM +250ft  ADS-B 1x\nClosest: (9 o'clock)");
    sensors.setForceAltimeterFallback(false);
    // At a sea level pressure of 990 hPa, 3000 ft are about 3630 ft by the standard pressure. The
    // target tells 3250 ft by that pressure, so it is some 380 ft below.
    sensors.setFallbackSeaLevelPressure(990);
    sensors.Update();
    EXPECT_EQ(host.getText(), L"TRAFFIC WARNING:\n<0.5NM -380ft  ADS-B 1x\nClosest: (9 o'clock)");
    // A standard pressure that was set counts as known, unlike the same value before anything was
    // set, so the height is told without the forced fallback.
    sensors.setFallbackSeaLevelPressure(standardPressure);
    sensors.Update();
    EXPECT_EQ(host.getText(), L"TRAFFIC WARNING:\n<0.5NM +250ft  ADS-B 1x\nClosest: (9 o'clock)");
    ASSERT_EQ(host.messages.size(), 1U);
    EXPECT_EQ(host.messages.begin()->second.timeOutMs, 5000);
    sensors.Update();
    EXPECT_EQ(host.messages.size(), 1U);
    // Each of the five updates sets the message again, even an unchanged one, so that its time-out
    // of five seconds starts anew. All of them use the same owner, which is why one message is
    // left.
    EXPECT_EQ(host.messagesSet, 5);

    host.messages.clear();
    load("SensorCount = 2\nD4 = 1\nD15 = 1\ntrafficWarningAlitude = 10000\n");
    sensors.Update();
    EXPECT_TRUE(host.messages.empty()) << "warnings are off";
}

TEST_F(SensorManagerTest, NamesWhoeverBringsTheTrafficWarningBack) {
    TestSensor& sensor = loadOne();
    Position_Data& position = sensor.add(Position_Data(11, 48, 0));
    Heading_Data& heading = sensor.add(Heading_Data(0, 0));
    auto& targets = sensor.add(Traffic_Data()).targets;
    targets[7] = {.longitude = 11, .latitude = 47.9995, .name = "D1234"};
    // Moves the time stamps, in milliseconds, along with the clock given to Update() in seconds,
    // so that position and heading stay recent at every step.
    const auto warnAt = [&](double secs) {
        position.timeStamp = heading.timeStamp = static_cast<std::uint32_t>(secs * 1000);
        sensors.Update(secs);
        return host.getText();
    };
    const std::wstring glider = L"Closest: Callsign: D1234 (6 o'clock)";
    EXPECT_EQ(warnAt(100), L"TRAFFIC WARNING:\n<0.5NM ADS-B 1x\n" + glider);
    targets[8] = {.longitude = 11, .latitude = 48.03, .name = "DEXYZ"};
    const std::wstring both = L"TRAFFIC WARNING:\n<0.5NM ADS-B 1x\n<2.0NM ADS-B 1x\n" + glider;
    // The second aircraft, 1.8 NM to the north, is news from 101 on. It is named up to and
    // including 111, ten seconds later, and from 112 on only the closest one is. The rings count
    // both aircraft throughout.
    for (int secs = 101; secs < 115; ++secs)
        EXPECT_EQ(warnAt(secs), secs <= 111 ? both + L"\nNearer now: Callsign: DEXYZ (12 o'clock)" : both);
}

// A second sender on board has an address of its own.
TEST_F(SensorManagerTest, WarnsOfTheAircraftOfTheProfileOnlyWhenSomebodyElseFliesIt) {
    const std::wstring warning = L"TRAFFIC WARNING:\n<1.0NM Mode-S/C 1x\nClosest: Callsign: DEABC";
    // Makes what a receiver tells of the own aircraft; a call sign may be empty or have blanks at
    // its end.
    const auto tell = [](std::uint32_t address, const std::string& callSign) {
        TrafficElement own;
        own.icaoAddress = address;
        own.name = callSign;
        return std::optional(own);
    };
    const struct {
        const char* what;
        ISensorHost::OwnAircraft profile;
        std::optional<TrafficElement> own;
        // Whether target 7, which sends the call sign DEABC, is taken for the own aircraft and
        // gives no warning. What the receiver tells decides whether the profile is the aircraft
        // flown: by the address if the profile has one, else by the call sign. Both 0 and -1 mean
        // that it has none. Case, hyphens and blanks do not matter in call signs.
        bool isOwn;
    } cases[] = {{"no receiver tells the own aircraft", {7, "D-EABC"}, {}, true},
                 {"nor does the profile its address", {-1, "d-eabc "}, {}, true},
                 {"another aircraft of the club", {7, "D-EABC"}, tell(8, "DEXYZ"), false},
                 {"the own address", {8, "d-eabc "}, tell(8, ""), true},
                 {"the own address, another call sign", {8, "D-EABC"}, tell(8, "DEXYZ"), true},
                 {"no address, the own call sign", {-1, "D-EABC"}, tell(8, "DEABC  "), true},
                 {"no address, another call sign", {-1, "D-EABC"}, tell(8, "DEXYZ"), false},
                 {"no address, and nobody tells the call sign", {0, "D-EABC"}, tell(8, ""), false}};
    for (const auto& [what, profile, own, isOwn] : cases) {
        host.messages.clear();
        TestSensor& sensor = loadOne();
        sensor.add(Position_Data(11, 48, 1));
        Traffic_Data& traffic = sensor.add(Traffic_Data());
        // The target has no position, so its warning names no direction.
        traffic.targets[7] = {.icaoAddress = 7, .capabilityIndex = 9, .name = "DEABC"};
        traffic.own = own;
        host.aircraft = profile;
        sensors.Update();
        EXPECT_EQ(host.getText(), isOwn ? L"" : warning) << what;
    }
}

// A made-up direction or height would make the pilot look to the wrong side.
TEST_F(SensorManagerTest, WarnsOfTrafficOnlyWithWhatIsMeasured) {
    TestSensor& sensor = loadOne();
    sensor.add(Position_Data(11, 48, 1));
    sensor.add(Altitude_Data());
    sensor.add(Heading_Data(90, 1));
    ExtendedHeading_Data& headings = sensor.add(ExtendedHeading_Data(0, 0, 1));
    TrafficElement& target = sensor.add(Traffic_Data()).targets[7];
    target.longitude = 11;
    target.latitude = 48.005;
    target.altitude = 3250;

    using enum ISensor::WarningLevel;
    struct {
        ISensor::WarningLevel headings, heading;
        // The true heading of 0 puts the target at 12 o'clock, the plain heading of 90 at 9
        // o'clock, so the text shows which was used. The extended one must be GOOD to be taken.
        // The plain one will do even when MAYBE_WRONG, and if it is WRONG the direction is left
        // out.
        std::wstring direction;
    } cases[] = {{GOOD, GOOD, L" (12 o'clock)"},
                 {MAYBE_WRONG, GOOD, L" (9 o'clock)"},
                 {WRONG, MAYBE_WRONG, L" (9 o'clock)"},
                 {WRONG, WRONG, L""}};
    sensor.warnings[ISensorData::ALTITUDE] = WRONG;
    for (const auto& c : cases) {
        sensor.warnings[ISensorData::EXTENDED_HEADING] = c.headings;
        sensor.warnings[ISensorData::HEADING] = c.heading;
        sensors.Update();
        EXPECT_EQ(host.getText(), L"TRAFFIC WARNING:\n<0.5NM ADS-B 1x" +
                                      (c.direction.empty() ? L"" : L"\nClosest:" + c.direction));
    }

    // The record itself is now free of warnings, but a heading that is not a number must still
    // lead to the plain one.
    headings.trueHeading = std::nanf("");
    sensor.warnings.clear();
    sensors.Update();
    EXPECT_TRUE(host.getText().ends_with(L"(9 o'clock)"));

    // Both altitudes by the pressure: 3244 ft and 3250 ft.
    sensor.warnings[ISensorData::ALTITUDE] = WRONG;
    // Heights are told in tens of feet, so the difference of 6 ft reads +10ft.
    sensor.add(Pressure_Data(900, true, 1));
    sensors.Update();
    EXPECT_NE(host.getText().find(L"<0.5NM +10ft  ADS-B 1x"), std::wstring::npos);
}

TEST_F(SensorManagerTest, TellsReceiversAfterAllSensors) {
    // Notes which sensor it could reach when it was called. Both receivers are registered before
    // anything is loaded, so the registration has to survive the loading.
    struct Receiver : ISensorDataReceiver {
        void OnSensorUpdate(SensorManager& sensors) override { updated = &sensors.getSensorInterface(1); }
        ISensor* updated = nullptr;
    } receiver, gone;
    sensors.registerSensorDataReceiver(gone);
    sensors.registerSensorDataReceiver(receiver);
    sensors.unregisterSensorDataReceiver(gone);
    // Taking away a receiver that is no longer registered must do no harm.
    sensors.unregisterSensorDataReceiver(gone);
    TestSensor& sensor = loadOne();
    sensors.Update();
    EXPECT_EQ(receiver.updated, &sensor);
    EXPECT_EQ(gone.updated, nullptr);
}

// A sensor may open a window, and there the user may choose other sensors.
TEST_F(SensorManagerTest, LetsSensorsReplaceThemselves) {
    factories[0]->onCreate = [this](TestSensor& sensor) {
        // Loads other sensors from inside a call to this one. The string belongs to the callback,
        // and so to the sensor: reading it after the load only works if the manager keeps the old
        // sensor until the call has returned. Setting onCreate to nullptr first keeps the new
        // sensors from doing the same.
        const auto reload = [this, alive = std::make_shared<std::string>("still here")] {
            factories[0]->onCreate = nullptr;
            load("SensorCount = 3\nD4 = 2\n");
            return *alive == "still here";
        };
        sensor.onUpdate = reload;
        sensor.onCalibrate = reload;
    };
    // Kept for the second half, as the reload sets the original to nullptr.
    const auto onCreate = factories[0]->onCreate;
    // The replaced sensor returns true as if it had new data, so with a forwarder the manager also
    // goes on to the forwarding after the exchange.
    load("SensorCount = 2\nForwarderCount = 1\n[F0]\nForwarderFactory = 1\n");
    sensors.Update();
    EXPECT_EQ(sensors.getSensorInterfaceCount(), 3U);

    factories[0]->onCreate = onCreate;
    load("SensorCount = 2\n");
    EXPECT_TRUE(sensors.OnCalibrationButtonPressed());
    // The sensors made by the reload have no callback, so nobody handles the second press.
    EXPECT_FALSE(sensors.OnCalibrationButtonPressed());
}

TEST_F(SensorManagerTest, IsNotUpdatedAgainWhileASensorAsksThePilot) {
    int updates = 0;
    loadOne().onUpdate = [&] {
        ++updates;
        // The sensor that is still in its callback is passed over; otherwise this would recurse
        // without end. The second update outside shows that it is called again once the callback
        // has returned, which makes two calls in all.
        sensors.Update();  // as the loop of a dialog does
        return false;
    };
    sensors.Update();
    sensors.Update();
    EXPECT_EQ(updates, 2);
}

// Registers itself as a seekable sensor when it is made. Its Update() always returns false and its
// records are changed by the test, so the manager can notice new data only by the records.
struct Player : ISeekableSensor {
    explicit Player(SensorManager& sensors) { sensors.registerSeekableSensor(*this); }
    std::string getName() const override { return "Player"; }
    bool Update() override { return false; }
    bool lastTimeUpdated(ISensorData::Type) const override { return false; }
    ISensorData* getData(ISensorData::Type type) override {
        if (type == ISensorData::GPS) return &fix;
        return type == ISensorData::ALTITUDE ? &altitude : nullptr;
    }
    bool isDataTypeSupported(ISensorData::Type) const override { return false; }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return {}; }
    WarningLevel getWarning(ISensorData::Type) const override { return GOOD; }
    float getPlayPosition() const override { return 0; }
    void setPlayPosition(float) override {}

    Altitude_Data altitude;
    GPS_Data fix;
};

// Hands out players in place of test sensors. Added after the seven factories of the fixture, it
// has the index 7.
struct PlayerFactory : TestSensorFactory {
    explicit PlayerFactory(SensorManager& sensors) : sensors(sensors) {}
    std::unique_ptr<ISensor> Create() override { return std::make_unique<Player>(sensors); }
    SensorManager& sensors;
};

TEST_F(SensorManagerTest, KnowsWhichRecordingIsPlayed) {
    // The one registered first is the primary one. unload() forgets both, although here they still
    // exist, as they belong to the test and not to the manager.
    Player first(sensors), second(sensors);
    EXPECT_EQ(sensors.getPrimarySeekableSensor(), &first);
    sensors.unload();
    EXPECT_EQ(sensors.getPrimarySeekableSensor(), nullptr);
}

TEST_F(SensorManagerTest, KnowsHowOldDataIs) {
    sensors.addSensorFactory(std::make_unique<PlayerFactory>(sensors));
    load("SensorCount = 2\nD5 = 1\n[S1]\nFactoryIndex = 7\n");
    auto& player = dynamic_cast<Player&>(sensors.getSensorInterface(1));
    const auto getAge = [&](double now) {
        sensors.Update(now);
        return sensors.getDataAge(ISensorData::ALTITUDE);
    };
    EXPECT_EQ(getAge(10), std::numeric_limits<double>::infinity());
    // The age counts from the moment the manager first sees another time stamp, not from the stamp
    // itself, as a recording runs by a clock of its own: seen at 11, the altitude is 2 seconds old
    // at 13.
    player.altitude.timeStamp = 7;  // by the clock of the recording
    EXPECT_EQ(getAge(11), 0);
    EXPECT_EQ(getAge(13), 2);
    // The age stands still in a pause, so the 87 seconds up to 100 do not count and it goes on
    // from 2 to 3 afterwards.
    sensors.setPlaybackState(SensorManager::PAUSED);
    EXPECT_EQ(getAge(100), 2);
    sensors.setPlaybackState(SensorManager::PLAYING);
    EXPECT_EQ(getAge(101), 3);
    // At a quarter of the speed the four seconds from 101 to 105 add only one.
    sensors.setPlaybackSpeed(0.25f);
    EXPECT_EQ(getAge(105), 4);
    // A time stamp lower than the last one is new data as well, so the age begins at 0 again.
    player.altitude.timeStamp = 5;  // it begins anew
    EXPECT_EQ(getAge(106), 0);
    load("");
    EXPECT_EQ(getAge(107), std::numeric_limits<double>::infinity());
}

// Air data

TEST_F(SensorManagerTest, TakesTheOutsidePressureFirst) {
    TestSensor& sensor = loadOne();
    EXPECT_EQ(sensors.getMostSuitablePressureData(), nullptr);
    Pressure_Data& inside = sensor.add(Pressure_Data(950, true, 1));
    Pressure_Data& outside = sensor.add(Pressure_Data(940, false, 1));
    sensors.Update();
    EXPECT_EQ(sensors.getMostSuitablePressureData(), &outside);
    // Too low to be a pressure in flight, so the inside one takes its place. Neither change needs
    // another Update(), since the records are examined when they are asked for.
    outside.pressure = 99.9;
    EXPECT_EQ(sensors.getMostSuitablePressureData(), &inside);
    inside.pressure = std::nan("");
    EXPECT_EQ(sensors.getMostSuitablePressureData(), nullptr);
}

TEST_F(SensorManagerTest, ShowsTheAltitudeThatThePilotChose) {
    TestSensor& sensor = loadOne();
    EXPECT_EQ(sensors.getIndicatedAltitude(), std::nullopt);
    EXPECT_EQ(sensors.getLastIndicatedAltitude(), -1);
    sensor.add(Altitude_Data(700, 1));
    sensors.Update();
    // The pilot relies on the pressure altimeter with a fallback. While there is no pressure the
    // satellite altitude of 700 m is shown, and as soon as there is one its altitude of 0 takes
    // over.
    sensors.setForceAltimeterFallback(true);
    EXPECT_EQ(sensors.getIndicatedAltitude(), 700);
    EXPECT_EQ(sensors.getAltimeterSetting(), L"GPS/GNSS");
    EXPECT_EQ(sensors.getSeaLevelPressure(), 1013.25);

    sensor.add(Pressure_Data(1013.25, false, 1));
    sensors.Update();
    EXPECT_EQ(sensors.getIndicatedAltitude(), 0);
    EXPECT_EQ(sensors.getAltimeterSetting(), L"29.92");
    // The manager refers to the converter of the fixture, so exchanging its value changes the unit
    // of the next text from inches of mercury to hectopascals.
    unitConverter = units::UnitConverter(false);
    EXPECT_EQ(sensors.getAltimeterSetting(), L"1013");

    // A lost pressure doesn't make the altimeter jump to another altitude.
    sensor.warnings[ISensorData::OUTSIDE_PRESSURE] = ISensor::WRONG;
    EXPECT_EQ(sensors.getIndicatedAltitude(), std::nullopt);
    EXPECT_EQ(sensors.getLastIndicatedAltitude(), 0);
    EXPECT_EQ(sensors.getAltimeterSetting(), L"1013");
    sensor.warnings.clear();

    // The sea level pressure now follows from both records: 1013.25 hPa measured at 700 m makes
    // about 1101.65 hPa at sea level. The forced fallback has no influence on it.
    sensors.setForceGNSSAltitude(true);
    EXPECT_EQ(sensors.getIndicatedAltitude(), 700);
    EXPECT_EQ(sensors.getAltimeterSetting(), L"GPS/GNSS");
    EXPECT_NEAR(sensors.getSeaLevelPressure(), 1101.65, 0.01);
    sensors.setForceAltimeterFallback(false);
    EXPECT_NEAR(sensors.getSeaLevelPressure(), 1101.65, 0.01);
}

TEST_F(SensorManagerTest, KnowsWhereFlightLevelsAreWhateverThePilotHasSet) {
    TestSensor& sensor = loadOne();
    Altitude_Data& altitude = sensor.add(Altitude_Data(0, 1));
    // By the standard pressure the aircraft is at 7000 ft, so flight level 65 lies about 500 ft
    // below it, wherever the aircraft really is. At a true altitude of 6120 ft, for example, the
    // level must come out near 5620 ft for each of the three settings.
    const double pressure = calcPressureFromAltitude(7000 * metresPerFoot, standardPressure);
    sensor.add(Pressure_Data(pressure, false, 1));
    sensors.Update();
    sensors.setForceAltimeterFallback(true);
    for (const int feet : {5680, 6120, 7710})  // QNH 980 on a cold day, the same on a usual one, and 1041
        for (const double setting : {standardPressure, 980.0, 1041.0}) {
            altitude.altitude = feet * metresPerFoot;
            sensors.setFallbackSeaLevelPressure(setting);
            const double level65 =
                convertPressureAltitude2MSL(6500 * metresPerFoot, sensors.getSeaLevelPressure());
            EXPECT_NEAR(feet - level65 / metresPerFoot, 500, 20) << feet << " ft, " << setting;
        }
}

TEST_F(SensorManagerTest, WorksOutTheTrueAirspeed) {
    TestSensor& sensor = loadOne();
    AirSpeed_Data& airSpeed = sensor.add(AirSpeed_Data(100, 1));
    // A missing temperature makes the result -1. At 0 degrees and 700 hPa the air has about 0.73
    // of the standard density at sea level, and 100 divided by the root of that gives 117.1.
    Temperature_Data& temperature = sensor.add(Temperature_Data(Temperature_Data::missing, false, 1));
    sensor.add(Pressure_Data(700, false, 1));
    sensors.Update();
    EXPECT_EQ(sensors.getTrueAirspeed(), -1);
    temperature.temperature = 0;
    EXPECT_NEAR(sensors.getTrueAirspeed(), 117.1, 0.1);
    airSpeed.airSpeed = std::nan("");
    EXPECT_EQ(sensors.getTrueAirspeed(), -1);
}

TEST_F(SensorManagerTest, TakesTheTimeFromSatellites) {
    // A pointer, as the test loads another receiver later and tell() must then speak for that one.
    TestSensor* receiver = &loadOne();
    const auto tell = [&](int hours, int minutes, int seconds, bool isAvailable = true) {
        GPS_Data fix;
        fix.hours = hours;
        fix.minutes = minutes;
        fix.seconds = seconds;
        fix.timeAvailable = isAvailable;
        fix.timeStamp = ++lastTimeStamp;
        receiver->add(fix);
    };
    constexpr int computersClock = -1;
    const auto getTime = [this](double now) {
        sensors.Update(now);
        int hours, minutes, seconds;
        // Packs the time into one number: 13:31:32 becomes 133132, and 00:00:01 is just 1.
        return sensors.getUTCTime(hours, minutes, seconds) ? hours * 10000 + minutes * 100 + seconds
                                                           : computersClock;
    };
    tell(13, 31, 32, false);
    EXPECT_EQ(getTime(99), computersClock);
    // An hour of 30 makes the whole time invalid, even though the receiver calls it available.
    tell(30, 31, 32);
    EXPECT_EQ(getTime(99), computersClock);
    tell(13, 31, 32);
    EXPECT_EQ(getTime(99), 133132);

    // The receiver falls silent, the clock goes on.
    tell(23, 59, 58);
    // Only full seconds are added to 23:59:58: none after 0.9 seconds and three after 3.5, which
    // leads past midnight to 00:00:01.
    for (const auto& [now, time] : {std::pair(100., 235958), {100.9, 235958}, {103.5, 1}})
        EXPECT_EQ(getTime(now), time) << now;

    // So it does when a real one no longer knows the time, or another one takes its place.
    tell(0, 0, 2, false);
    EXPECT_EQ(getTime(104), computersClock) << "a simulator's time is nobody else's";
    // From now on the manager may keep the time of this receiver and count on by itself: 3 at 105,
    // 4 at 106 and, after the sensors were loaded anew, 5 at 107. A new time from the next
    // receiver then replaces the counted one at once.
    receiver->isUsable = true;
    tell(0, 0, 3);
    EXPECT_EQ(getTime(105), 3);
    tell(0, 0, 4, false);
    EXPECT_EQ(getTime(106), 4);
    receiver = &loadOne();
    EXPECT_EQ(getTime(107), 5);
    tell(12, 0, 0);
    EXPECT_EQ(getTime(108), 120000);
}

TEST_F(SensorManagerTest, BelievesNoReceiverThatOnlyCounts) {
    enum Source { Receiver, Simulator, Recording };
    const struct {
        int day, month, year;
        bool hasFix;
        Source source;
        bool hasTime, hasDate;
    } cases[] = {
        {6, 1, 80, false, Receiver, false, false},   {22, 8, 99, false, Receiver, false, false},
        {7, 4, 2019, false, Receiver, false, false}, {4, 5, 26, false, Receiver, true, true},
        {13, 5, 7, true, Receiver, true, false},  // counts 1024 weeks too few
        {0, 0, 0, false, Receiver, true, false},     {1, 1, 2099, true, Simulator, true, true},
        {6, 1, 2001, true, Simulator, true, true},  // of any day
        {6, 1, 80, false, Simulator, false, false},  {4, 5, 2015, false, Recording, true, true},
    };
    sensors.addSensorFactory(std::make_unique<PlayerFactory>(sensors));
    for (const auto& c : cases) {
        GPS_Data fix;
        fix.timeAvailable = fix.dateAvailable = true;
        std::tie(fix.hours, fix.minutes, fix.seconds) = std::tuple(0, 0, 32);
        std::tie(fix.day, fix.month, fix.year) = std::tie(c.day, c.month, c.year);
        fix.status = c.hasFix;
        // A recording may be of any day in the past, so its date of 2015 counts without a fix.
        if (c.source == Recording) {
            load("SensorCount = 2\nD0 = 1\n[S1]\nFactoryIndex = 7\n");
            dynamic_cast<Player&>(sensors.getSensorInterface(1)).fix = fix;
        } else {
            TestSensor& sensor = loadOne();
            sensor.isReal = c.source == Receiver;
            sensor.add(fix);
        }
        int hours, minutes, seconds;
        // No Update() comes before this, so the answer comes straight from the record of the
        // source.
        EXPECT_EQ(sensors.getUTCTime(hours, minutes, seconds), c.hasTime) << "case " << &c - cases;
        EXPECT_EQ(readUTCDate(sensors).has_value(), c.hasDate) << "case " << &c - cases;
    }
}

TEST_F(SensorManagerTest, ForgetsWhatAReceiverHasCountedBeforeItToldTheDate) {
    TestSensor& receiver = loadOne();
    // Lets the manager keep the time and count on, which it does not do for a simulator.
    receiver.isUsable = true;
    GPS_Data& fix = receiver.add(GPS_Data());
    std::tie(fix.hours, fix.minutes, fix.seconds) = std::tuple(0, 0, 32);
    fix.timeAvailable = true;
    fix.timeStamp = 1;
    sensors.Update(10);
    // The time taken at 10 came without a date. This date shows that it was only counted, so the
    // manager must drop it as well and not go on from 00:00:32.
    std::tie(fix.day, fix.month, fix.year) = std::tuple(6, 1, 80);
    fix.dateAvailable = true;
    fix.timeStamp = 2;
    sensors.Update(10.5);
    int hours, minutes, seconds;
    EXPECT_FALSE(sensors.getUTCTime(hours, minutes, seconds));

    // One that has had a fix does know the time, even when it counts 1024 weeks too few.
    fix.year = 7;
    // The order matters: the fix comes first and is then lost, and the time must still hold after
    // that.
    for (const bool hasFix : {true, false}) {
        fix.status = hasFix;
        ++fix.timeStamp;
        sensors.Update(11);
        EXPECT_TRUE(sensors.getUTCTime(hours, minutes, seconds)) << hasFix;
    }
}

}  // namespace
