#include "shell/modalLoop.h"

#include <optional>

#include "graphics/engine.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"
#include "shell/ResizeLock.h"
#include "shell/input/InputSystem.h"

static void processEvents(Context& context, const ModalDialog& dialog) {
    while (dialog.isOpen() && context.eventReceiver->isEventAvailable()) {
        const irr::SEvent event = context.eventReceiver->popEvent();
        context.screen->processEvent(event);  // messages can be tapped away
        dialog.processEvent(event);
    }
}

static void drawFrame(Context& context, const ModalDialog& dialog) {
    irr::video::IVideoDriver& driver = *context.device->getVideoDriver();
    engine::beginFrame(driver, dialog.background);
    dialog.renderBehind();
    context.device->getGUIEnvironment()->drawAll();
    dialog.render();
    context.screen->RenderAfterGUI();
    context.inputSystem->render();
    driver.endScene();
}

bool runModalLoop(Context& context, const ModalDialog& dialog) {
    std::optional<ResizeLock> lock;
    if (!dialog.OnScreenChanged) lock.emplace(context);
    while (context.device->run()) {
        context.updateSensors();
        processEvents(context, dialog);
        if (dialog.isOpen()) dialog.update();
        if (!dialog.isOpen()) return true;

        const int change = context.yieldAndUpdate();
        if (change == ScreenWatch::Rebuild) dialog.OnScreenChanged();
        // Whoever has locked the screen, if only a dialog under this one, waits for it to close.
        if (change == ScreenWatch::ChangePending && context.isResizeLocked()) return false;
        drawFrame(context, dialog);
    }
    return false;
}

std::function<void()> keepFlying(Context& context) {
    return [&context] {
        context.updateSensors();
        context.screen->RenderAfterGUI();
        context.inputSystem->render();
    };
}
