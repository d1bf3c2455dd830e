/*
 * Checks the sensor profiles a user can choose from: what each writes into the settings, what it
 * asks and when it refuses. addFactories registers test factories, whose positions come back as
 * FactoryIndex. choose resets the settings, lines up the taps that answer dialogs and runs the
 * profile; describe then puts a section into one line to compare. The functions given to
 * addSensorProfiles tell which internal sensors there are and whether a box was found.
 */
#include "devices/sensorProfiles.h"

#include <algorithm>

#include "sensors/setup/IConfigOverride.h"
#include "sensors/setup/SetupDialogs.h"

using namespace irr;

class Profiles : public SetupDialogs {
protected:
    /// At the positions that settings know.
    void addFactories() {
        // The order matters: the expected FactoryIndex values count from 0 along this list, so
        // LogFile is 1 and the GDL90 device 6.
        for (const char* name : {"Official SensorFusion", "LogFile", "UDP (forwarded data)",
                                 "Flybox Autopilot + Sensors", "FlightGear Flight Simulator",
                                 "XPlane Flight Simulator", "GDL90 compatible device", "Position Simulation"})
            factories.push_back(&addFactory(name));
    }

    /// The beginnings of the names, in their order.
    std::wstring getNames() const {
        std::wstring names;
        for (const auto& profile : sensors.getSensorConfigOverrides())
            names += profile->getName().substr(0, 4) + L";";
        return names;
    }

    /// Chooses a profile by the beginning of its name, and then whatever it asks for. True when it wrote its
    /// sensors over two others.
    bool choose(const std::wstring& name, const std::vector<std::wstring>& answers = {}) {
        // The key old marks the two sensors that were there before. Where it is gone, the profile
        // replaced the section; where it stands beside a FactoryIndex, the section was kept and
        // added to.
        settings = parse("SensorCount = 3\nD16 = 2\n[S1]\nold = 1\n[S2]\nold = 2\n");
        // The answers are lined up first, because OnConfigChosen asks and returns its result in
        // one call.
        tapInDialog(answers);
        // The first match wins. Two names begin with "Tablet/Phone", so a caller has to give
        // enough of the name, such as "Tablet/Phone +".
        for (const auto& profile : sensors.getSensorConfigOverrides())
            if (profile->getName().starts_with(name)) return profile->OnConfigChosen(settings);
        ADD_FAILURE() << "no such profile";
        return false;
    }

    /// What a box says, in one line. Closes it.
    std::wstring takeError() {
        std::wstring text;
        // The text stands beside the button, under the same parent. Of several static texts the
        // last is taken.
        for (const gui::IGUIElement* element : findText(L"OK")->getParent()->getChildren())
            if (element->getType() == gui::EGUIET_STATIC_TEXT) text = element->getText();
        std::ranges::replace(text, L'\n', L' ');
        tapText(L"OK");
        return text;
    }

    /// The keys of a section, without those that each attitude sensor gets.
    std::string describe(const char* section) const {
        std::string text;
        int count = 0;
        for (const auto& [key, value] : settings.getSection(section)) {
            ++count;
            // A key passes if it occurs anywhere in this text, so D1 would pass as well, being a
            // part of D15.
            if (std::string("FactoryIndex port flavor configMode old D4 D15 D16 D18 SensorCount").find(key) !=
                std::string::npos)
                text += key + "=" + value + " ";
        }
        if (settings.isAvailable(section, "configMode")) {
            EXPECT_EQ(count, 18);
            EXPECT_EQ(settings.get(section, "autoCalibRecoveryTime"), "36000");
        }
        return text;
    }

    std::vector<TestSensorFactory*> factories;
    IniFile settings;
};

TEST_F(Profiles, HaveIconsAndRefuseWithoutTheirFactory) {
    addFactory("GDL90 compatible device");
    const auto getNone = [] { return InternalSensors(); };
    addSensorProfiles(context, sensors, getNone, nullptr);
    EXPECT_TRUE(choose(L"Stratux"));
    for (const wchar_t* name : {L"Int. GPS", L"Pelmar", L"Tablet/Phone +", L"Log File"})
        EXPECT_FALSE(choose(name)) << name;
    // Comparing the two conditions checks both ways: Custom must lack an icon, and each other
    // profile must have one.
    for (const auto& profile : sensors.getSensorConfigOverrides())
        EXPECT_EQ(profile->getIcon() == nullptr, profile->getName() == L"Custom");
}

TEST_F(Profiles, WriteTheirSensors) {
    addFactories();
    bool boxFound = false;
    const auto getAll = [] { return InternalSensors{true, true, true, true}; };
    addSensorProfiles(context, sensors, getAll, [&boxFound] { return boxFound; });
    EXPECT_EQ(getNames(), L"Tabl;Int.;Pelm;Flig;Talo;Stra;Levi;Tabl;Pilo;Flyb;Log ;Flig;Cust;");

    // SensorCount is one more than the sensors in use: 2 with S1 alone, 3 with S1 and S2. At 2, an
    // old S2 may stay in the settings without being counted.
    const std::string allFromOne = "D15=1 D16=2 D4=1 SensorCount=2 ";
    const std::string receiver = "FactoryIndex=6 flavor=Generic port=4000 ";
    const struct {
        std::wstring profile;
        std::vector<std::wstring> answers;
        std::string first, second, general;
    } cases[] = {
        {L"Tablet/Phone Sensors", {}, "FactoryIndex=0 configMode=INTERNAL_AHRS ", "", allFromOne},
        {L"Int. GPS", {}, "FactoryIndex=0 configMode=INTERNAL_GNSS_ONLY ", "", allFromOne},
        {L"Flight Planning", {}, "FactoryIndex=7 old=1 ", "old=2 ", allFromOne},
        {L"TalosAvionics", {}, "FactoryIndex=6 flavor=Talos port=4000 ", "", allFromOne},
        {L"Stratux", {}, receiver, "", allFromOne},
        {L"Levil", {}, "FactoryIndex=6 flavor=Levil port=43211 ", "", allFromOne},
        {L"Tablet/Phone +",
         {L"Tablet/Phone Sensors with AHRS"},
         "FactoryIndex=0 configMode=INTERNAL_AHRS ",
         receiver,
         "D15=2 D16=2 D18=2 D4=1 SensorCount=3 "},
        {L"Tablet/Phone +",
         {L"GPS/GNNS only"},
         "FactoryIndex=0 configMode=INTERNAL_GNSS_ONLY ",
         receiver,
         "D15=2 D16=2 D18=2 D4=1 SensorCount=3 "},
        {L"PilotAware", {}, "FactoryIndex=6 flavor=PilotAware port=4000 ", "", allFromOne},
        {L"Flybox", {}, "FactoryIndex=3 old=1 ", "old=2 ", allFromOne},
        {L"Log File", {}, "FactoryIndex=1 old=1 ", "old=2 ", allFromOne},
        {L"Flight Simulator", {L"FlightGear"}, "FactoryIndex=4 ", "", allFromOne},
        {L"Flight Simulator", {L"XPlane"}, "FactoryIndex=5 ", "", allFromOne},
        {L"Custom", {L"OK"}, "old=1 ", "old=2 ", "D16=2 SensorCount=3 "},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.profile.begin(), row.profile.end()));
        EXPECT_TRUE(choose(row.profile, row.answers));
        EXPECT_EQ(describe("S1"), row.first);
        EXPECT_EQ(describe("S2"), row.second);
        EXPECT_EQ(describe(""), row.general);
    }

    const std::wstring box = L"Pelmar";
    EXPECT_FALSE(choose(box));
    // The lambda holds a reference and is asked at each choice, so the profile need not be added
    // again.
    boxFound = true;
    EXPECT_TRUE(choose(box));
    EXPECT_EQ(describe("S1"), "FactoryIndex=0 configMode=NODRIX ");
}

TEST_F(Profiles, CanBeRefusedAndCancelled) {
    addFactories();
    addSensorProfiles(
        context, sensors,
        [] { return InternalSensors{.gyroscope = true, .accelerometer = true, .gnss = true}; }, nullptr);
    // The comma runs the cancelled choice first and then copies the settings that it left.
    const IniFile before = (choose(L"Custom", {L"Cancel"}), settings);
    // Position 1 is the LogFile factory, whose setup now reports a cancel.
    factories[1]->onSetup = [](IniFile&, const std::string&) { return false; };

    EXPECT_FALSE(choose(L"Tablet/Phone Sensors"));
    EXPECT_EQ(takeError(),
              L"Error: A gyroscope, accelerometer, magnetometer and GPS/GNSS receiver is required. "
              L"Magnetometer is missing.");
    // Both factories are there, but this choice needs the magnetometer too, which is left false
    // above.
    EXPECT_FALSE(choose(L"Tablet/Phone +", {L"Tablet/Phone Sensors with AHRS"}));
    EXPECT_FALSE(choose(L"Tablet/Phone +", {L"Cancel"}));
    EXPECT_FALSE(choose(L"Flight Simulator", {L"Cancel"}));
    EXPECT_FALSE(choose(L"Log File"));
    EXPECT_EQ(settings.toString(), before.toString());
}
