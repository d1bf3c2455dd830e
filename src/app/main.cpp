#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <memory>
#include <span>

#include "app/Application.h"
#include "app/StartUpChoices.h"
#include "app/frame.h"
#include "app/waitForHome.h"
#include "foundation/clock.h"
#include "foundation/text/IniFile.h"
#include "graphics/engine.h"
#include "gui/guiUtilities.h"
#include "net/web/http.h"
#include "shell/system/HomeLock.h"
#include "shell/system/appHome.h"
#include "updates/UpdateManager.h"

using namespace irr;

static std::atomic<IrrlichtDevice*> runningDevice = nullptr;

/// When the computer shuts down, the flight must get into the logbook. Closing the device only sets a flag,
/// which ends the loops of all open dialogs and then the main loop.
static void endOnSignals(IrrlichtDevice& device) {
    runningDevice = &device;
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        std::signal(signal, [](int) {
            if (IrrlichtDevice* const device = runningDevice) device->closeDevice();
        });
}

static void showFrameRate(IrrlichtDevice& device, s32 framesPerSecond) {
    core::stringw caption = L"Aurilon [";
    caption += device.getVideoDriver()->getName();
    caption += L"] FPS:";
    caption += framesPerSecond;
    device.setWindowCaption(caption.c_str());
}

static void runMainLoop(Context& context) {
    IrrlichtDevice& device = *context.device;
    s32 shownFrameRate = -1;
    while (device.run() && !context.shallExit()) {
        runFrame(context);
        const s32 frameRate = device.getVideoDriver()->getFPS();
        if (frameRate != shownFrameRate) showFrameRate(device, frameRate);
        shownFrameRate = frameRate;
    }
}

static void closeWindow(IrrlichtDevice& device) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    while (driver.getTextureCount() > 0) engine::removeTexture(driver, driver.getTextureByIndex(0));
    device.closeDevice();
    while (device.run()) delay(1);
    runningDevice = nullptr;
    device.drop();
}

int main(int argc, char** argv) {
    const std::string home = getAppHomePathFromArgV0(argv[0]);
    const HomeLock lock(home);
    StartUpChoices choices;
    if (argc > 1) {
        const auto chosen = StartUpChoices::fromArguments(std::span(argv, argc).subspan(1));
        if (!chosen) {
            std::printf(
                "Usage: %s without parameters or %s <resolution width> <resolution height> "
                "[<fullscreen 0|1 (optional)>]\n",
                argv[0], argv[0]);
            return 0;
        }
        choices = *chosen;
    } else {
        const IniFile settings(home + "desktopConfig.ini");
        choices = StartUpChoices::fromSettings(settings, engine::desktopSize());
    }

    IrrlichtDevice* device = engine::openDevice(choices.size, choices.fullscreen, 16);
    if (!device) {
        std::fprintf(stderr, "No window of %u x %u pixels: Aurilon needs a display with OpenGL.\n",
                     choices.size.Width, choices.size.Height);
        return 1;
    }
    std::signal(SIGPIPE, SIG_IGN);  // a closed connection shall end no more than itself
    endOnSignals(*device);
    device->setWindowCaption(L"Aurilon");
    if (!lock.take() && !waitForHome(*device, home, lock)) {
        closeWindow(*device);
        return 0;
    }
    initURLLibraryGlobally();
    device->getVideoDriver()->setTextureCreationFlag(video::ETCF_CREATE_MIP_MAPS, choices.mipmaps);
    std::srand(static_cast<unsigned>(std::time(nullptr)));

    auto context = std::make_unique<Application>(device, argv[0], true);
    context->updateManager->checkInstalled();
    context->updateManager->continueUpgrades(true);
    runMainLoop(*context);

    drawState(*device, L"Cleaning up, please wait...");
    device->run();
    context.reset();
    device->getGUIEnvironment()->clear();  // what is left of it knew the managers
    closeWindow(*device);
    cleanupURLLibraryGlobally();
    return 0;
}
