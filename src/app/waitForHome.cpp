#include "app/waitForHome.h"

#include <cstdio>

#include "foundation/clock.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "gui/guiUtilities.h"
#include "shell/system/DataLocations.h"
#include "shell/system/HomeLock.h"
#include "shell/system/loadFont.h"

using namespace irr;

namespace {

class TapReceiver : public IEventReceiver {
public:
    bool isTapped = false;

private:
    bool OnEvent(const SEvent& event) override {
        isTapped |= event.EventType == EET_MOUSE_INPUT_EVENT && event.MouseInput.Event == EMIE_LMOUSE_LEFT_UP;
        isTapped |= event.EventType == EET_KEY_INPUT_EVENT && !event.KeyInput.PressedDown;
        return false;
    }
};

}  // namespace

bool waitForHome(IrrlichtDevice& device, const std::string& home, const HomeLock& lock) {
    constexpr double shownSecs = 15;  // it may cover the flight
    const std::wstring message = L"Aurilon already runs here.\nTap to go back to it.";
    std::fprintf(stderr, "Aurilon already runs in %s\n", home.c_str());

    FlexibleFontManager fonts(device);
    fonts.addFontLoader(std::make_unique<BMFontLoader>(fonts));
    setFontFor(message, DataLocations(home), fonts);
    TapReceiver receiver;
    device.setEventReceiver(&receiver);
    const double end = getSecs() + shownSecs;
    bool isFree = false;
    while (!isFree && !receiver.isTapped && getSecs() < end && device.run()) {
        drawState(device, message);
        device.sleep(50);
        isFree = lock.take();
    }
    device.setEventReceiver(nullptr);
    gui::IGUIEnvironment& gui = *device.getGUIEnvironment();
    gui.getSkin()->setFont(gui.getBuiltInFont());
    return isFree;
}
