/*
 * Runs a full-screen dialog in a frame loop nested inside the caller's, so that the call returns
 * only when the dialog has closed or must close. Each frame hands queued events to the dialog,
 * updates it, lets the rest of the program take its turn and then draws. Functions of the dialog
 * may start a further loop of this kind, and a rebuild of the screen in there is still noticed
 * here afterwards.
 */
#include "shell/modalLoop.h"

#include <optional>
#include <utility>

#include "graphics/engine.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"
#include "shell/ResizeLock.h"
#include "shell/input/InputSystem.h"

static void processEvents(Context& context, const ModalDialog& dialog) {
    // Asked again before each event: the tap that closes the dialog is the last one it gets, and
    // the rest stay queued for whatever lies under it.
    while (dialog.isOpen() && context.eventReceiver->isEventAvailable()) {
        const QueuedEvent event = context.eventReceiver->popEvent();
        context.screen->processEvent(event);  // messages can be tapped away
        dialog.processEvent(event);
    }
}

static void drawFrame(Context& context, const ModalDialog& dialog) {
    irr::video::IVideoDriver& driver = *context.device->getVideoDriver();
    context.eventReceiver->prepareFrame();
    engine::beginFrame(driver, dialog.background);
    dialog.renderBehind();
    context.device->getGUIEnvironment()->drawAll();
    dialog.render();
    context.screen->RenderAfterGUI();
    context.inputSystem->render();
    driver.endScene();
}

static bool runFrames(Context& context, const ModalDialog& dialog, bool& isScreenRebuilt) {
    while (context.device->run()) {
        context.updateSensors();
        processEvents(context, dialog);
        if (dialog.isOpen()) dialog.update();
        // Asked a second time because update() can close the dialog too, and a closed one must not
        // be drawn.
        if (!dialog.isOpen()) return true;

        const int change = context.yieldAndUpdate();
        // The flag is cleared before the call, so one rebuild is reported once.
        if (std::exchange(isScreenRebuilt, false) && dialog.OnScreenChanged) dialog.OnScreenChanged();
        // Whoever has locked the screen, if only a dialog under this one, waits for it to close.
        const bool isWaitedFor = change == ScreenWatch::ChangePending && context.isResizeLocked();
        if (isWaitedFor && !dialog.outlastsScreenChange) return false;
        drawFrame(context, dialog);
    }
    return false;
}

bool runModalLoop(Context& context, const ModalDialog& dialog) {
    std::optional<ResizeLock> lock;
    // Held until this function returns, thus through all frames.
    if (!dialog.OnScreenChanged) lock.emplace(context);
    bool isScreenRebuilt = false;  // perhaps in the loop of a dialog over this one
    // The callback refers to a local variable, so it has to be removed before the return.
    const int callback = context.addResizeCallback([&] { isScreenRebuilt = true; });
    context.eventReceiver->getModalLayers().beginDialog();
    const bool isClosed = runFrames(context, dialog, isScreenRebuilt);
    context.eventReceiver->getModalLayers().endDialog();
    context.removeResizeCallback(callback);
    return isClosed;
}
