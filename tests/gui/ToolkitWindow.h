/*
 * Drives GUI elements with a simulated finger, wheel and clock. Touches pass through steadyFinger_
 * and then finger_ into the GUI, while tapDirectly skips both and turnWheel posts to the device.
 * GUI events that travel up to dialog end in note, which stores them in messages and calls
 * onMessage. Time stands still until frame advances now and draws.
 */
#pragma once

#include <vector>

#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/skin/SkinWindow.h"
#include "gui/SteadyFinger.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/CallbackInsertGUIElement.h"
#include "gui/toolkit/FingerOnGUI.h"
#include "gui/toolkit/toolkitSecs.h"
#include "support/Finger.h"
#include "support/mouseEvent.h"

/// A window of 800 × 480 with the program's skin and font, a finger, and a clock that only frames move on.
class ToolkitWindow : public SkinWindow, public Finger {
protected:
    ToolkitWindow() {
        now = 100;
        toolkitSecs = [] { return now; };
        fonts.addFontLoader(std::make_unique<BMFontLoader>(fonts));
        FlexibleFont* font = fonts.getFont(home("media/sdff/Roboto.fnt").c_str());
        font->setDefaultMaterialType(fonts.getSDFFMaterialType());
        font->setDefaultScale({0.25f, 0.25f});
        skin->setFont(font);
    }
    // toolkitSecs outlives the fixture, so it must not go on reading the halted clock.
    ~ToolkitWindow() override { toolkitSecs = getSecs; }

    void frame(double seconds = 0.04) {
        now += seconds;
        draw();
    }

    /// Irrlicht holds on to an element that its finger touches. This one goes to the element alone.
    static void tapDirectly(irr::gui::IGUIElement* element) {
        // Computed once, so that both events hit the same spot even if the press moves the
        // element.
        const irr::core::position2di place = element->getAbsolutePosition().getCenter();
        element->OnEvent(mouseEvent(irr::EMIE_LMOUSE_PRESSED_DOWN, place, 0));
        element->OnEvent(mouseEvent(irr::EMIE_LMOUSE_LEFT_UP, place, 0));
    }

    void turnWheel(irr::core::position2di place, float notches) {
        irr::SEvent event = mouseEvent(irr::EMIE_MOUSE_WHEEL, place, 0);
        event.MouseInput.Wheel = notches;
        window.device.postEventFromUser(event);
    }

    /// GUI events that have reached the dialog, such as those of a strip below it.
    struct Message {
        irr::gui::EGUI_EVENT_TYPE type;
        irr::gui::IGUIElement* caller;
        irr::gui::IGUIElement* element;
        bool operator==(const Message&) const = default;
    };
    std::vector<Message> messages;
    // Does nothing by default, so that note can call it without a check.
    std::function<void(const Message&)> onMessage = [](const Message&) {};

    // Must stay above dialog, whose initialiser uses it: members are initialised in the order of
    // declaration.
    irr::gui::IGUIEnvironment* const gui = &window.gui;

    /// Covers the window.
    irr::gui::IGUIElement* const dialog = new CallbackInsertGUIElement(
        gui, gui->getRootGUIElement(), {.onEvent = [this](const irr::SEvent& event) { return note(event); }});

    // Static, so that the clock's lambda needs no capture. It keeps its value between tests, which
    // is why the constructor sets it to 100.
    static inline double now = 0;
    FlexibleFontManager fonts{window.device};

private:
    void touch(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di place) override {
        irr::SEvent event = fingerEvent(kind, place);
        // Events that steady turns down don't reach the GUI.
        if (steadyFinger_.steady(event.MouseInput)) finger_.follow(event);
    }

    bool note(const irr::SEvent& event) {
        using namespace irr::gui;
        const EGUI_EVENT_TYPE type = event.GUIEvent.EventType;
        // Keeps focus and hover changes out of messages. Recorded or not, an event is returned as
        // unhandled.
        if (event.EventType != irr::EET_GUI_EVENT || type == EGET_ELEMENT_FOCUSED ||
            type == EGET_ELEMENT_FOCUS_LOST || type == EGET_ELEMENT_HOVERED || type == EGET_ELEMENT_LEFT)
            return false;
        const Message message{type, event.GUIEvent.Caller, event.GUIEvent.Element};
        messages.push_back(message);
        onMessage(message);
        return false;
    }

    SteadyFinger steadyFinger_{window.driver};
    FingerOnGUI finger_{window.gui};
};
