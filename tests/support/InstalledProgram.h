#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <source_location>
#include <stdexcept>

#include "app/Application.h"
#include "app/frame.h"
#include "foundation/text/IniFile.h"
#include "graphics/skin/Skin.h"
#include "gui/keyboard/typing.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "sensors/core/sensorSettings.h"
#include "support/TemporaryFolder.h"
#include "support/prepareHome.h"
#include "support/reading.h"

/// The program as it is installed, with the sample land, and a pilot who has nothing but a finger. Unlike a
/// RunningProgram it runs its real main loop, and can be ended and started again.
class InstalledProgram : public testing::Test {
protected:
    /// From left to right; upright the first five are at the top.
    enum class MenuButton {
        PreviousPage,
        NextPage,
        Procedure,
        Plan,
        Altimeter,
        Weather,
        Sensors,
        Calibration,
        Data,
        Setup
    };

    ~InstalledProgram() override { switchOff(); }

    void install(int receiverPort) {
        ASSERT_EQ(prepareHome(home.path(), true), 0);
        IniFile settings(home.path("data/config.ini"));
        settings.set(getSensorSection(1), "port", std::to_string(receiverPort));
        settings.set("", "messagesDisabled", "1");  // they come and go by the clock, and would catch taps
        ASSERT_TRUE(settings.save(home.path("data/config.ini")));
        writeBytes(home.path("data/server.ini"), "weather = https://weather.invalid\n");
    }
    void switchOn() {
        program = std::make_unique<Application>(&window.device, home.path("aurilon").c_str(), true);
    }
    void switchOff() {
        program.reset();
        window.gui.clear();
    }

    /// Runs the main loop. False when that has taken too many frames.
    [[nodiscard]] bool runUntil(const std::function<bool()>& isDone) {
        constexpr int mostFrames = 500;
        for (int frames = 0; !isDone(); ++frames) {
            if (frames == mostFrames || !window.device.run()) return false;
            runFrame(*program);
        }
        return true;
    }

    /// Taps each place as soon as it can be seen, in the main loop or in that of a dialog, and lets the
    /// program answer the last tap.
    void tap(const std::vector<Place>& places,
             std::source_location caller = std::source_location::current()) {
        const auto tapped = std::make_shared<std::size_t>(0);
        std::vector<Place> counted;
        for (const Place& place : places)
            counted.push_back([place, tapped] {
                const auto position = place();
                *tapped += position.has_value();
                return position;
            });
        tapPlacesInDialog(window, std::move(counted));
        if (!runUntil([&] { return *tapped == places.size(); })) {
            throw std::runtime_error("Place " + std::to_string(*tapped + 1) + " of line " +
                                     std::to_string(caller.line()) + " has not appeared.");
        }
        runFrame(*program);
    }

    // Places

    Place text(const std::wstring& caption) { return frontmostPlaceOf(window, caption); }

    Place menu(MenuButton button) {
        return [this, number = static_cast<int>(button)] {
            const int perBand = program->isPortrait() ? 5 : 10;
            const int middle = program->getRecommendedButtonHeight() / 2;
            const bool isAtTop = program->isPortrait() && number < perBand;
            return irr::core::position2di(
                program->getScreenWidth() * (2 * (number % perBand) + 1) / perBand / 2,
                isAtTop ? middle : program->getScreenHeight() - middle);
        };
    }

    /// The row of any list that holds the words.
    Place row(const std::wstring& words) {
        return [this, words]() -> std::optional<irr::core::position2di> {
            for (const irr::gui::IGUIListBox* list : findAll<irr::gui::IGUIListBox>()) {
                const irr::core::recti area = list->getAbsolutePosition();
                const int x = area.getCenter().X;
                for (int y = area.UpperLeftCorner.Y + 10; y < area.LowerRightCorner.Y; y += 10) {
                    const int item = list->getItemAt(x, y);
                    if (item >= 0 && std::wstring(list->getListItem(item)).find(words) != std::wstring::npos)
                        return irr::core::position2di(x, y);
                }
            }
            return {};
        };
    }

    /// A text at the end of a strip that scrolls.
    Place scrolledDownTo(const std::wstring& caption) {
        return [this, caption, isScrolled = false]() mutable -> std::optional<irr::core::position2di> {
            if (isScrolled) return text(caption)();
            for (auto* element = findText(&getRoot(), caption); element; element = element->getParent()) {
                if (auto* const strip = dynamic_cast<AggregateGUIElement*>(element))
                    strip->setScrollPosition(1, false);
                isScrolled = true;
            }
            return {};
        };
    }

    /// Types into the edit box that has the focus, puts the keyboard away and goes on.
    Place typing(const std::wstring& keys, Place next) {
        return [this, keys, next, isTyped = false]() mutable -> std::optional<irr::core::position2di> {
            if (isTyped) return next();
            if (!getFocusedEditBox(window.device)) return {};
            for (const wchar_t character : keys) typeKey(window.device, character, getKeyCode(character));
            window.gui.setFocus(nullptr);
            isTyped = true;
            return {};
        };
    }

    /// The first one that can be seen.
    template <class Element>
    Place first() {
        return [this]() -> std::optional<irr::core::position2di> {
            const std::vector<Element*> elements = findAll<Element>();
            if (elements.empty()) return {};
            return elements.front()->getAbsolutePosition().getCenter();
        };
    }

    template <class Element>
    std::vector<Element*> findAll() {
        return findVisible<Element>(getRoot());
    }
    irr::gui::IGUIElement& getRoot() { return *window.gui.getRootGUIElement(); }

    TestWindow window;
    const TemporaryFolder home;
    std::unique_ptr<Context> program;
};
