/*
 * Drives the sensor setup window with taps that are prepared beforehand and then judges the
 * settings it leaves behind. A test hands a list of places to run, which queues them and opens the
 * window. A place is worked out from the elements on the screen when its tap is due, so it can
 * name rows and buttons of pages that open later. Afterwards getNames and getSources boil the
 * settings down to short strings, which are compared with what the taps should have made of the
 * fixture's three sensors.
 */
#include "sensors/setup/SensorSetupWindow.h"

#include "sensors/setup/SetupDialogs.h"

using namespace irr;

class CustomSetup : public SetupDialogs {
protected:
    CustomSetup() {
        // Number 0 is the placeholder for no sensor, so SensorCount is 4 for the three sections S1
        // to S3. D4 = 3 lets data type 4 come from S3. FactoryIndex has to follow the order in
        // which receiver and simulator are added below.
        settings = parse(
            "SensorCount = 4\nD4 = 3\nD15 = 1\n"
            "[S1]\nFactoryIndex = 0\nFactoryName = Receiver\nname = one\n"
            "[S2]\nFactoryIndex = 1\nFactoryName = Simulator\nname = two\n"
            "[S3]\nFactoryIndex = 0\nFactoryName = Receiver\nname = three\n");
    }

    /// In the order in which they are shown. The last one is that of an open combo box.
    enum List { Kinds, Sensors, Types, Sources };
    // A row is taken to be as high as the Cancel button. With a height of 40, row 2 is tapped 2 *
    // 40 + 20 = 100 pixels below the top of the list.
    Place row(List list, int number) {
        return [=, this]() -> std::optional<core::position2di> {
            const auto lists = findAll(gui::EGUIET_LIST_BOX, *window.gui.getRootGUIElement());
            // Hidden lists aren't found, so the index counts visible ones. Sources is 3 and needs
            // four lists; until the combo box is open there is no place to tap.
            if (std::ssize(lists) <= list) return {};
            const s32 height = findText(L"Cancel")->getAbsolutePosition().getHeight();
            return lists[list]->getAbsolutePosition().UpperLeftCorner +
                   core::position2di(20, number * height + height / 2);
        };
    }
    Place sourceBox() {
        return [this]() -> std::optional<core::position2di> {
            const auto boxes = findAll(gui::EGUIET_COMBO_BOX, *window.gui.getRootGUIElement());
            if (boxes.empty()) return {};
            return boxes.front()->getAbsolutePosition().getCenter();
        };
    }
    Place button(const std::wstring& caption) { return placeOf(window, caption); }

    bool run(std::vector<Place> taps) {
        // The taps have to be waiting before the window opens, because selectSensorSettings
        // returns when the window has been closed.
        tapPlacesInDialog(window, std::move(taps));
        return SensorSetupWindow(context, sensors).selectSensorSettings(settings);
    }

    /// The numbers of the sensors that the types of data come from, without those that have none.
    std::string getSources() const {
        std::string sources;
        for (int type = 0; type < ISensorData::typeCount; ++type) {
            const std::string key = "D" + std::to_string(type), &source = settings.get("", key);
            if (!source.empty() && source != "0") sources += key + "=" + source + " ";
        }
        return sources;
    }
    /// The names of the sensors in the settings.
    std::string getNames() const {
        // The count ends the text, so the untouched settings give "S1=one S2=two S3=three 4".
        std::string names;
        for (const auto& [section, keys] : settings.getSections())
            if (section.starts_with("S")) names += section + "=" + settings.get(section, "name") + " ";
        return names + settings.get("", "SensorCount");
    }

    IniFile settings;
    TestSensorFactory& receiver = addFactory("Receiver");
    TestSensorFactory& simulator = addFactory("Simulator");

private:
    // Searches depth first, an element before its children. An invisible element hides its whole
    // branch, even children that are visible themselves.
    static std::vector<gui::IGUIElement*> findAll(gui::EGUI_ELEMENT_TYPE type, gui::IGUIElement& root) {
        std::vector<gui::IGUIElement*> found;
        if (!root.isVisible()) return found;
        if (root.getType() == type) found.push_back(&root);
        for (gui::IGUIElement* child : root.getChildren())
            for (gui::IGUIElement* element : findAll(type, *child)) found.push_back(element);
        return found;
    }
};

TEST_F(CustomSetup, ReplacesAllSensorsByOne) {
    // The form writes its section into the name, so the result also tells which section it was
    // asked to fill in.
    simulator.onSetup = [](IniFile& ini, const std::string& section) {
        ini.set(section, "name", "new in " + section);
        return true;
    };
    const auto seesSource = [this](const wchar_t* name) {
        return findText(std::wstring(L"Actual Sensor Data Source:\n") + name) != nullptr;
    };
    EXPECT_TRUE(run({after(
                         [&] {
                             EXPECT_TRUE(seesSource(L"see Advanced Setup"));
                             EXPECT_FALSE(findText(L"Edit Settings"));
                         },
                         row(Kinds, 1)),
                     button(L"Use selected Sensor"),
                     after([&] { EXPECT_TRUE(seesSource(L"Simulator")); }, button(L"Edit Settings")),
                     button(L"OK")}));
    // Three sensors have become one, which makes 2 with the placeholder. Both types that had a
    // source now point to it.
    EXPECT_EQ(getNames(), "S1=new in S1 2");
    EXPECT_EQ(settings.get("S1", "FactoryIndex"), "1");
    EXPECT_EQ(settings.get("S1", "FactoryName"), "Simulator");
    EXPECT_EQ(getSources(), "D4=1 D15=1 ");
}

TEST_F(CustomSetup, ChangesSensorsAndSources) {
    const IniFile before = settings;
    // A new sensor has no name when its form opens, so it ends up as "+", while an edited one gets
    // the plus behind its name.
    receiver.onSetup = simulator.onSetup = [](IniFile& ini, const std::string& section) {
        ini.set(section, "name", ini.get(section, "name") + "+");
        return true;
    };
    // Sensor numbers are row numbers, with the placeholder in row 0. Removing S2 lets S3 move up,
    // so D4 = 3 becomes D4 = 2, while D15 = 1 lies before the gap and stays. Removing S3 itself
    // leaves D4 without a source.
    const struct {
        const char* what;
        std::vector<Place> taps;
        std::string names, sources;
    } cases[] = {
        {"add",
         {row(Kinds, 1), button(L"Add selected Sensor")},
         "S1=one S2=two S3=three S4=+ 5",
         "D4=3 D15=1 "},
        {"edit", {row(Sensors, 2), button(L"Edit")}, "S1=one S2=two+ S3=three 4", "D4=3 D15=1 "},
        {"remove", {row(Sensors, 2), button(L"Remove")}, "S1=one S2=three 3", "D4=2 D15=1 "},
        {"remove a source", {row(Sensors, 3), button(L"Remove")}, "S1=one S2=two 3", "D15=1 "},
        {"the placeholder stays",
         {row(Sensors, 0), button(L"Remove")},
         "S1=one S2=two S3=three 4",
         "D4=3 D15=1 "},
        {"use for all",
         {row(Sensors, 2), button(L"Use for all Data")},
         "S1=one S2=two S3=three 4",
         "D4=2 D15=2 "},
        {"use none", {row(Sensors, 0), button(L"Use for all Data")}, "S1=one S2=two S3=three 4", ""},
        {"choose a source",
         {row(Types, 4), sourceBox(), row(Sources, 2)},
         "S1=one S2=two S3=three 4",
         "D4=2 D15=1 "},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        settings = before;
        std::vector<Place> taps = row.taps;
        taps.insert(taps.begin(), button(L"Advanced Setup"));
        taps.push_back(button(L"OK"));
        EXPECT_TRUE(run(taps));
        EXPECT_EQ(getNames(), row.names);
        EXPECT_EQ(getSources(), row.sources);
    }
}

TEST_F(CustomSetup, RemovesASensorThatStandsThereTwiceWithoutLosingItsData) {
    settings.set("S3", "name", "one");
    settings.set("S3", "baudRate", "9600");  // the form has written more than the profile
    const IniFile before = settings;
    // S1 and S3 pass for the same sensor although baudRate stands in S3 alone. When S3 goes, D4
    // passes to its twin S1. When S1 goes, the twin has moved up to S2, so both types end at 2.
    for (const auto& [sensor, sources] : {std::pair(3, "D4=1 D15=1 "), {1, "D4=2 D15=2 "}}) {
        settings = before;
        EXPECT_TRUE(run({button(L"Advanced Setup"), row(Sensors, sensor), button(L"Remove"), button(L"OK")}));
        EXPECT_EQ(getSources(), sources) << sensor;
    }
}

TEST_F(CustomSetup, EditsOnlySensorsThatHaveSettings) {
    simulator.hasForm = false;
    // Returns the check instead of doing it, since the buttons have to be looked at in the middle
    // of the run.
    const auto edit = [this](const wchar_t* caption, bool enabled) {
        return [=, this] { EXPECT_EQ(findText(caption)->isEnabled(), enabled); };
    };
    // Using a selected sensor leaves that one alone, in row 1. At the end this is the Simulator
    // without a form, and the Receiver added afterwards is row 2.
    EXPECT_TRUE(run({row(Kinds, 0), button(L"Use selected Sensor"),
                     after(edit(L"Edit Settings", true), row(Kinds, 1)), button(L"Use selected Sensor"),
                     after(edit(L"Edit Settings", false), button(L"Advanced Setup")), row(Sensors, 1),
                     after(edit(L"Edit", false), row(Kinds, 0)), button(L"Add selected Sensor"),
                     row(Sensors, 2), after(edit(L"Edit", true), button(L"OK"))}));
}

TEST_F(CustomSetup, RefusesSourcesThatDeliverNoSuchData) {
    const std::wstring refusal = L"Data Type not supported by selected sensor.";
    // The message box and the window behind it both have an OK button, so the right one is looked
    // up from the parent of the refusal's text.
    const Place boxButton = [&, this]() -> std::optional<core::position2di> {
        const gui::IGUIElement* text = findText(refusal);
        if (!text) return {};
        return ::findText(text->getParent(), L"OK")->getAbsolutePosition().getCenter();
    };
    // D0 starts with a source, so its absence from the result shows that a refused choice leaves
    // the type with none and doesn't bring back the old one.
    settings.set("", "D0", "3");
    EXPECT_TRUE(run(
        {button(L"Advanced Setup"), row(Types, 0), sourceBox(), row(Sources, 1), boxButton, button(L"OK")}));
    EXPECT_EQ(getSources(), "D4=3 D15=1 ");
}

TEST_F(CustomSetup, AddsNothingThatWasCancelled) {
    simulator.onSetup = [](IniFile&, const std::string&) { return false; };
    const std::string before = getNames();
    // The cancelled form has added nothing, so there is no selected row for this button to act on.
    const auto needsSelection = [this] { EXPECT_FALSE(findText(L"Use for all Data")->isEnabled()); };
    EXPECT_FALSE(run({row(Kinds, 1), button(L"Use selected Sensor"), button(L"Advanced Setup"),
                      button(L"Add selected Sensor"), after(needsSelection, button(L"Cancel"))}));
    EXPECT_EQ(getNames(), before);
}

TEST_F(CustomSetup, IsCancelledByTheBackKeyAndByANewScreen) {
    const auto pressBack = [this] {
        SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        event.KeyInput.Key = engine::KeyBrowserBack;
        window.device.postEventFromUser(event);
    };
    // No button bears this caption, so no tap can follow, and the key or the new size has to end
    // the window alone.
    EXPECT_FALSE(run({after(pressBack, button(L"nowhere"))}));
    EXPECT_FALSE(run({after([this] { window.resize({480, 800}); }, button(L"nowhere"))}));
    while (context.yieldAndUpdate() != 1) {
    }
    EXPECT_TRUE(run({button(L"Advanced Setup"), row(Sensors, 1), button(L"Remove"), button(L"OK")}));
    EXPECT_EQ(getNames(), "S1=two S2=three 3");
}

TEST_F(CustomSetup, LeavesSensorsAtWork) {
    int updates = 0, openSetups = 0;
    // Has to be set before the sensors are loaded, as it hooks each Receiver when it is created.
    receiver.onCreate = [&](TestSensor& sensor) {
        sensor.onUpdate = [&] {
            ++updates;
            openSetups = sensor.openSetups;
            return true;
        };
    };
    sensors.loadSensorSettingsFromIni(settings);
    // A form opens and, while it waits, the sensors are replaced by others.
    receiver.onSetup = [&](IniFile& ini, const std::string&) {
        // Nothing in the test has called Update yet, so these updates were made while the window
        // was open.
        EXPECT_GT(updates, 0);
        EXPECT_EQ(openSetups, 1);
        sensors.loadSensorSettingsFromIni(ini);
        sensors.Update();
        return true;
    };
    EXPECT_TRUE(run({button(L"Advanced Setup"), row(Sensors, 1), button(L"Edit"), button(L"Remove"),
                     row(Kinds, 1), button(L"Add selected Sensor"), button(L"OK")}));
    sensors.loadSensorSettingsFromIni(settings);
    sensors.Update();
    // One sensor removed and one added leave three, and the placeholder makes four.
    EXPECT_EQ(sensors.getSensorInterfaceCount(), 4U);
    EXPECT_EQ(openSetups, 0);
}

TEST_F(CustomSetup, NeedsItsWholeLayout) {
    std::filesystem::remove(home.path("media"));
    EXPECT_FALSE(SensorSetupWindow(context, sensors).selectSensorSettings(settings));
}
