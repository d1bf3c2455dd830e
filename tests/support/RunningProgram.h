#pragma once

#include "app/Application.h"
#include "app/frame.h"
#include "graphics/skin/Skin.h"
#include "panels/PanelManager.h"
#include "shell/EventReceiver.h"
#include "support/Finger.h"
#include "support/ProgramHome.h"
#include "support/taps.h"

/// The whole program, which runs a frame at a time, with a finger and keys.
class RunningProgram : public testing::Test, public Finger {
protected:
    explicit RunningProgram(irr::core::dimension2du size = {800, 480}) : window(size) {}
    ~RunningProgram() override {
        context_.reset();
        window.gui.clear();
    }

    void handleEvents() { processEvents(context); }

    void frame() {
        handleEvents();
        drawFrame(context);
    }

    void postKey(irr::EKEY_CODE key) {
        for (const bool down : {true, false}) {
            irr::SEvent event = engine::zeroEvent(irr::EET_KEY_INPUT_EVENT);
            event.KeyInput.Key = key;
            event.KeyInput.PressedDown = down;
            window.device.postEventFromUser(event);
        }
    }
    void type(irr::EKEY_CODE key) {
        postKey(key);
        handleEvents();
    }

    /// Null when nobody can see such a text.
    irr::gui::IGUIElement* findText(const std::wstring& text) {
        return ::findText(window.gui.getRootGUIElement(), text);
    }
    /// Taps the button with that caption.
    void tapText(const std::wstring& caption) {
        frame();  // lays lists out
        const irr::gui::IGUIElement* button = findText(caption);
        ASSERT_TRUE(button) << std::string(caption.begin(), caption.end());
        tap(button->getAbsolutePosition().getCenter());
    }

    /// Taps the buttons one after the other while a dialog runs frames of its own.
    void tapInDialog(const std::vector<std::wstring>& captions) { ::tapInDialog(window, captions); }

    TestWindow window;
    const ProgramHome home;

private:
    std::unique_ptr<Context> context_ =
        std::make_unique<Application>(&window.device, home.program.c_str(), true);

    /// What nobody in the user interface keeps goes to the panels.
    void touch(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di place) override {
        const bool hovers = kind == irr::EMIE_MOUSE_MOVED && !context.eventReceiver->isFingerDown();
        window.device.postEventFromUser(hovers ? mouseEvent(kind, place, 0) : fingerEvent(kind, place));
        handleEvents();
    }

protected:
    Context& context = *context_;
    PanelManager& panels = *context.panelManager;
};
