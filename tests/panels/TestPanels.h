/*
 * Provides panels that note the calls they get, and a factory that makes them. A test describes
 * panels in layout with addPanel(); load() registers the factory and hands the layout to the
 * manager, which lets the factory read a name from a section and then create the panel. Panels and
 * factory refer back to the fixture, where they look up how to behave in members such as onEvent,
 * passes and hasForm. So a test can change their behavior without building them anew.
 */
#pragma once

#include <map>
#include <vector>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "support/RunningProgram.h"

/// The program with panels that note what they are told. The key "name" of its section names a panel.
class TestPanels : public RunningProgram {
protected:
    using RunningProgram::RunningProgram;
    // The panels note their end in this object, so they have to go while its members still exist.
    // The base class, which holds the manager, is destroyed only after them.
    ~TestPanels() override { panels.unload(); }

    struct Panel : IPanel {
        Panel(TestPanels& test, const std::string& name) : test(test), name(name) {}
        ~Panel() override { test.note(name + " deleted"); }

        std::string getName() const override { return name; }
        void render(const irr::core::recti& area) override { test.note(name + " render " + toText(area)); }
        bool renderOnTop(int pass, const irr::core::recti&) override {
            test.note(name + " on top " + std::to_string(pass));
            // A name without an entry gets 0 here, so such a panel agrees in the first pass.
            return pass >= test.passes[name];
        }
        bool processEvent(const irr::SEvent& event) override {
            // GUI events pass on without a note, so they can't disturb the expected lists.
            if (event.EventType == irr::EET_GUI_EVENT) return true;
            test.note(name + " event");
            const auto handler = test.onEvent.find(name);
            // Without a handler the event goes on to the next panel; a handler returns false to
            // keep it.
            const bool goesOn = handler == test.onEvent.end() || handler->second(*this);
            test.note(name + " back");  // would fail if the panel were deleted by now
            return goesOn;
        }
        void OnPageChange() override { test.note(name + " page"); }
        void OnHideGUI() override { test.note(name + " hide"); }
        void applyCurrentConfiguration(IniFile& ini, const std::string& section) override {
            ini.set(section, "option", name + "'s own");
        }
        void applyOptimizedSettings(OptimizedSettings settings) override {
            test.note(name + " settings " + std::to_string(settings));
        }
        void processPanelEvent(const std::string& event, const EventParameters& parameters) override {
            // at() throws if there is no "value", so each event sent to these panels has to carry
            // one.
            test.note(name + " " + event + " " + parameters.at("value"));
        }
        // An empty choice is given as no value at all. setChoices() would throw on an empty
        // std::any, so it may only get what a filled choice gave here.
        std::any getChoices() const override { return choice.empty() ? std::any() : std::any(choice); }
        void setChoices(const std::any& choices) override { choice = std::any_cast<std::string>(choices); }

        TestPanels& test;
        const std::string name;
        std::string choice;
    };

    struct Factory : IPanelFactory {
        explicit Factory(TestPanels& test) : IPanelFactory(test.context), test(test) {}
        std::string getName() const override { return "Test"; }
        void loadSetupFromIni(const IniFile& ini, const std::string& section) override {
            // The name is kept for createPanel(), so this has to be called before it for each
            // panel.
            name = ini.get(section, "name");
        }
        bool setup(IniFile& ini, const std::string& section) override { return test.onSetup(ini, section); }
        bool hasSettings() const override { return test.hasForm; }
        IniFile::Section getPreset(IPanel::OptimizedSettings settings) const override {
            // The default settings lay down no keys, so each panel keeps its own values.
            return settings == IPanel::Default ? IniFile::Section() : test.preset;
        }
        std::unique_ptr<IPanel> createPanel() override { return std::make_unique<Panel>(test, name); }
        void renderPreview(const irr::core::recti& area) override {
            // One plain color fills the area, so that tests can find it again in the pixels.
            test.window.driver.draw2DRectangle(test.previewColor, area);
        }

        TestPanels& test;
        std::string name;
    };

    static std::string toText(const irr::core::recti& area) {
        std::string text;
        for (const int value : {area.UpperLeftCorner.X, area.UpperLeftCorner.Y, area.LowerRightCorner.X,
                                area.LowerRightCorner.Y})
            text += std::to_string(value) + " ";
        // The last space is cut off: (0, 0, 800, 449) gives "0 0 800 449".
        return text.substr(0, text.size() - 1);
    }

    void note(std::string what) { notes.push_back(std::move(what)); }
    // Leaves the list empty, so the next call gives only what was noted since this one.
    std::vector<std::string> takeNotes() { return std::exchange(notes, {}); }

    /// A panel of factory 3; the area is left, top, right and bottom as fractions.
    void addPanel(const std::string& name, int page, const std::string& area, bool portrait = false) {
        // A layout without panels has no count yet, which is taken as 0 and gives the section P0.
        // The change reaches the manager only with the next load().
        const int number = convertStringTo<int>(layout.get("", "PanelCount"));
        const std::string section = "P" + std::to_string(number);
        layout.set("", "PanelCount", std::to_string(number + 1));
        layout.set(section, "name", name);
        layout.set(section, "FactoryIndex", "3");
        layout.set(section, "Page", std::to_string(page));
        layout.set(section, "Portrait", portrait ? "1" : "0");
        const auto sides = parseSeparatedString(area, ' ');
        const char* const keys[] = {"ViewPortSX", "ViewPortSY", "ViewPortTX", "ViewPortTY"};
        // There are four keys, so the area must not have more than four parts.
        for (std::size_t i = 0; i < sides.size(); ++i) layout.set(section, keys[i], sides[i]);
    }

    // Can be called again after the layout has changed. The notes that building and deleting
    // panels leave are dropped, so a test starts with an empty list.
    void load() {
        panels.addPanelFactory(3, std::make_unique<Factory>(*this));
        panels.OnScreenChanged(layout);
        notes.clear();
    }

    std::vector<std::string> notes;
    std::map<std::string, std::function<bool(Panel&)>> onEvent;
    // Unless a test sets another one, the form is confirmed with nothing changed.
    std::function<bool(IniFile&, const std::string&)> onSetup = [](auto&&...) { return true; };
    bool hasForm = true;
    IniFile::Section preset;            // what all settings but the own ones give a panel
    std::map<std::string, int> passes;  // that a panel wants before it agrees
    irr::video::SColor previewColor = 0xFFFF00FF;
    IniFile layout;
};
