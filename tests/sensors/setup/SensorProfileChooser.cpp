#include "sensors/setup/SensorProfileChooser.h"

#include "foundation/clock.h"
#include "gui/CMBox.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/setup/SetupDialogs.h"
#include "support/waitUntil.h"

using namespace irr;

namespace {

struct TestProfile : IConfigOverride {
    explicit TestProfile(std::wstring name) : name(std::move(name)) {}
    std::wstring getName() const override { return name; }
    std::wstring getDescription() const override {
        return description.empty() ? IConfigOverride::getDescription() : description;
    }
    bool isApplicableWebsiteURL() const override { return !url.empty(); }
    std::string getWebsiteURL() const override { return url; }
    bool OnConfigChosen(IniFile& ini) override {
        ++chosen;
        ini.set("", "chosen", "yes");
        ini.set("S1", "name", "another");
        if (onChosen) onChosen();
        return accepts;
    }

    const std::wstring name;
    std::wstring description;
    std::string url;
    bool accepts = true;
    std::function<void()> onChosen;
    int chosen = 0;
};

class ProfileChooser : public SetupDialogs {
protected:
    ProfileChooser() {
        for (const wchar_t* name : {L"Box", L"Radio", L"Simulator"}) {
            auto profile = std::make_unique<TestProfile>(name);
            profiles.push_back(profile.get());
            sensors.addSensorConfigOverride(std::move(profile));
        }
    }

    void run(const std::vector<std::wstring>& captions) {
        tapInDialog(captions);
        hasChosen = SensorProfileChooser(context, sensors).chooseSensorConfigOverride(settings);
    }

    std::vector<TestProfile*> profiles;
    bool hasChosen = false;
    IniFile settings = parse("SensorCount = 2\n");
    const std::string file = home.path("data/config.ini");
    const std::string before = readBytes(file);
};

}  // namespace

TEST_F(ProfileChooser, StoresWhatTheChosenProfileWrites) {
    run({L"Radio"});
    EXPECT_EQ(settings.get("", "chosen"), "yes");
    EXPECT_EQ(readBytes(file), settings.toString());
    EXPECT_EQ(profiles[0]->chosen + profiles[2]->chosen, 0);
}

TEST_F(ProfileChooser, ForgetsWhatWasCancelled) {
    profiles[0]->accepts = false;
    run({L"Box", L"Box", L"Use Last Settings"});
    EXPECT_EQ(profiles[0]->chosen, 2);
    EXPECT_EQ(settings.toString(), "SensorCount = 2\n\n");
    EXPECT_EQ(readBytes(file), before);

    run({L"Box", L"Radio"});
    EXPECT_EQ(settings.get("", "chosen"), "yes");
}

TEST_F(ProfileChooser, LetsThePilotReadARefusal) {
    profiles[0]->accepts = false;
    profiles[0]->onChosen = [this] { new CMBox(window.device, L"No compass", 0.75f, 0.75f, L"Oh"); };
    run({L"Box", L"Oh", L"Radio"});
    EXPECT_EQ(profiles[1]->chosen, 1);
    EXPECT_FALSE(findText(L"No compass"));
}

TEST_F(ProfileChooser, OffersLastSettingsWhenThereAreSome) {
    settings = parse("SensorCount = 1\n");
    run({L"Help", L"OK", L"Radio"});
    for (const char* text : {"", "SensorCount = 0\n", "SensorCount = 3\n"}) {
        settings = parse(text);
        run({L"Use Last Settings"});
    }
    EXPECT_EQ(profiles[1]->chosen, 1);
}

TEST_F(ProfileChooser, SaysThatItCannotSave) {
    std::filesystem::remove(file);
    std::filesystem::create_directories(file + "/in the way");
    run({L"Radio"});
    EXPECT_EQ(settings.get("", "chosen"), "yes") << "counts for this flight";
    EXPECT_TRUE(findText(L"Your choice could not be saved. It counts until you close Aurilon."));
}

TEST_F(ProfileChooser, TellsMoreOfEachProfile) {
    run({L"More Details", L"No description available.", L"OK", L"Use Last Settings"});

    const std::string browser = home.path("xdg-open"), opened = home.path("opened");
    writeBytes(browser, "#!/bin/sh\necho \"$1\" > " + opened + ".new && mv " + opened + ".new " + opened);
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    const std::string path = getenv("PATH");
    setenv("PATH", (home.path() + ":" + path).c_str(), 1);
    profiles[0]->url = "https://box.invalid/";
    run({L"More Details", L"Ok", L"More Details", L"Website", L"Use Last Settings"});
    waitUntil([&] { return std::filesystem::exists(opened); });
    EXPECT_EQ(readBytes(opened), "https://box.invalid/\n");
    setenv("PATH", path.c_str(), 1);
}

TEST_F(ProfileChooser, FitsItselfToANewScreen) {
    const Place boxOnNewScreen = [this] {
        return context.isPortrait() ? placeOf(window, L"Box")() : std::nullopt;
    };
    tapPlacesInDialog(window, {after([this] { window.resize({480, 800}); }, boxOnNewScreen)});
    EXPECT_TRUE(SensorProfileChooser(context, sensors).chooseSensorConfigOverride(settings));
    EXPECT_EQ(profiles[0]->chosen, 1);
}

TEST_F(ProfileChooser, LeavesAReceiverThatWorksUntilItIsReplacedForSure) {
    int made = 0;
    bool isReceiver = true, hasFix = true;
    TestSensor* source = nullptr;
    addFactory("Source").onCreate = [&](TestSensor& sensor) {
        ++made;
        source = &sensor;
        sensor.add(Heading_Data(0, 7));  // comes only once
        sensor.isUsable = isReceiver;
        sensor.warnings[ISensorData::POSITION] = hasFix ? ISensor::GOOD : ISensor::WRONG;
        sensor.onUpdate = [&position = sensor.add(Position_Data(10, 50, 0))] {
            return ++position.timeStamp > 0;
        };
    };
    host.onChoose = [this](IniFile& ini) {
        EXPECT_GT(sensors.getSensorInterfaceCount(), 1U) << "all else goes on meanwhile";
        return SensorProfileChooser(context, sensors).chooseSensorConfigOverride(ini);
    };
    const IniFile last = parse("SensorCount = 2\nD2 = 1\nD4 = 1\n[S1]\nFactoryIndex = 0\nname = receiver\n");

    struct Case {
        const char* name;
        std::vector<std::wstring> taps;
        bool isReceiver, hasFix, isStored;
        int made;
        bool hasLostFix = false;
    };
    for (const Case& each : {
             Case{"he only looks", {L"Use Last Settings"}, true, true, false, 0},
             Case{"it has lost its position", {L"Radio", L"Keep it"}, true, true, false, 1, true},
             {"his finger has slipped", {L"Radio", L"Keep it"}, true, true, false, 0},
             {"he wants another one", {L"Radio", L"Replace"}, true, true, true, 1},
             {"a simulator", {L"Radio"}, false, true, true, 1},
             {"it doesn't know where he is", {L"Radio"}, true, false, true, 1},
             {"one that doesn't work may start again", {L"Use Last Settings"}, true, false, false, 1},
         }) {
        isReceiver = each.isReceiver;
        hasFix = each.hasFix;
        sensors.loadSensorSettingsFromIni(last);
        sensors.Update(getSecs() - 60);
        sensors.Update();
        if (each.hasLostFix) source->warnings[ISensorData::POSITION] = ISensor::WRONG;
        sensors.Update();
        made = 0;
        writeBytes(file, before);
        settings = last;
        tapInDialog(each.taps);
        sensors.loadSensorSettingsFromIni(settings, true);
        EXPECT_EQ(made, each.made) << each.name;
        EXPECT_EQ(readBytes(file) != before, each.isStored) << each.name;
    }
}
