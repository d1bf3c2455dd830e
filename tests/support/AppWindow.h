/*
 * Stands in for the application so that dialogs can be tested with real events and drawing. Mouse
 * events come from the device to OnEvent(), which steadies them, offers them to the sub-receivers,
 * records those that nobody kept and lets FingerOnGUI act on them. The toolkit's clock is replaced
 * by a counter that frame() advances, so timing doesn't depend on the speed of the machine.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/screenRoot.h"
#include "graphics/skin/SkinWindow.h"
#include "gui/ICommonAppContext.h"
#include "gui/IMultiEventReceiver.h"
#include "gui/SteadyFinger.h"
#include "gui/comboBox.h"
#include "gui/toolkit/FingerOnGUI.h"
#include "gui/toolkit/toolkitSecs.h"
#include "support/Finger.h"
#include "support/taps.h"

/// The application as dialogs know it, in a window with the program's skin and font. One finger touches it,
/// and only frames move the toolkit's clock on.
class AppWindow : public SkinWindow, public Finger, public ICommonAppContext, public IMultiEventReceiver {
protected:
    // The clock is set first, as it is shared by all windows and still holds the time of the one
    // before. fitScreen() comes last because it needs the font.
    AppWindow() {
        now_ = 100;
        toolkitSecs = [] { return now_; };
        window.device.setEventReceiver(this);
        fonts_.addFontLoader(std::make_unique<BMFontLoader>(fonts_));
        font_ = fonts_.getFont(home("media/sdff/Roboto.fnt").c_str());
        font_->setDefaultMaterialType(fonts_.getSDFFMaterialType());
        skin->setFont(font_);
        fitScreen();
    }
    // Clears the elements while the fonts and this context still exist, and detaches the receiver
    // because the window outlives this part of the object. Then the toolkit gets its real clock
    // back.
    ~AppWindow() override {
        window.gui.clear();
        window.device.setEventReceiver(nullptr);
        toolkitSecs = getSecs;
    }

    void resize(irr::core::dimension2du size) {
        window.resize(size);
        window.gui.drawAll();
        skin->OnScreenChanged();
        fitScreen();
    }

    void frame(double seconds = 0.04) {
        now_ += seconds;
        draw(onFrame);
    }
    /// What is drawn after the user interface.
    std::function<void()> onFrame = [] {};

    /// Events that nobody kept, the oldest first.
    std::vector<irr::SEvent> events;

    irr::core::dimension2di buttonSize;
    bool platformKeyboardVisible = false;

    // True tells Irrlicht that the event is dealt with, so that its own user interface doesn't get
    // it as well.
    bool OnEvent(const irr::SEvent& event) override {
        if (event.EventType == irr::EET_LOG_TEXT_EVENT) return false;
        engine::fitOpenComboBox(event);
        showOpenComboBox(window.gui, event);
        if (event.EventType != irr::EET_MOUSE_INPUT_EVENT) return !offer(event);
        // Works on a copy, since steadying may change the event. The kind is read before that.
        irr::SEvent steady = event;
        const irr::EMOUSE_INPUT_EVENT kind = event.MouseInput.Event;
        if (!steadyFinger_.steady(steady.MouseInput)) return true;
        if (kind == irr::EMIE_LMOUSE_PRESSED_DOWN) isFingerDown_ = true;
        // Read before the lift clears the flag, so that the lift still belongs to the touch. A
        // move without a press is no finger and is left to Irrlicht.
        const bool isFinger = isFingerDown_;
        if (kind == irr::EMIE_LMOUSE_LEFT_UP) isFingerDown_ = false;
        if (!offer(steady)) return true;
        if (isFinger) finger_.follow(steady);
        return isFinger;
    }

private:
    /// False when a sub-receiver has kept it.
    bool offer(const irr::SEvent& event) {
        // Goes through a copy, because a receiver may add or remove receivers while it handles the
        // event.
        for (irr::IEventReceiver* receiver : std::vector(receivers_))
            if (receiver->OnEvent(event)) return false;
        events.push_back(event);
        return true;
    }

    // Derives the button size from the screen and then scales the font until eight characters fit
    // into a button. The driver must have its new size by then, which is why resize() calls this
    // last.
    void fitScreen() {
        const double root = getScreenRoot(window.driver);
        buttonSize = {irr::s32(std::lround(root * 0.12649)), irr::s32(std::lround(root * 0.049410625))};
        const float scale = font_->calculateOptimalScale(L"O_O_O_O_", irr::core::dimension2du(buttonSize));
        font_->setDefaultScale({scale, scale});
    }

    void touch(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di place) override {
        postMouse(window.device, kind, place);
    }

    void addSubEventReceiver(irr::IEventReceiver* receiver) override { receivers_.push_back(receiver); }
    void removeSubEventReceiver(irr::IEventReceiver* receiver) override { std::erase(receivers_, receiver); }
    void setBackButton(irr::gui::IGUIElement*) override {}
    irr::gui::IGUIElement* getBackButton() const override { return nullptr; }

    IMultiEventReceiver* getEventReceiver() override { return this; }
    Drawer2D* getDrawer() override { return &drawer; }
    irr::IrrlichtDevice* getIrrlichtDevice() override { return &window.device; }
    FlexibleFont* getFlexibleFont() override { return font_; }
    int getRecommendedButtonWidth() const override { return buttonSize.Width; }
    int getRecommendedButtonHeight() const override { return buttonSize.Height; }
    std::string getPath(const std::string& path) const override { return home(path); }
    void setSoftInputVisibility(bool visible) override { platformKeyboardVisible = visible; }
    void gotoURL(const std::string&) override {}

    // Static, because the function given to toolkitSecs captures nothing.
    static inline double now_ = 0;
    SteadyFinger steadyFinger_{window.driver};
    FingerOnGUI finger_{window.gui};
    bool isFingerDown_ = false;
    // Not owned: whoever adds a receiver has to remove it before it is destroyed.
    std::vector<irr::IEventReceiver*> receivers_;
    FlexibleFontManager fonts_{window.device};
    FlexibleFont* font_ = nullptr;
};
