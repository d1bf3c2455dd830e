#include "app/frame.h"

#include "aircraft/AircraftManager.h"
#include "foundation/files/keptFiles.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/skin/Skin.h"
#include "panels/PanelManager.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/input/InputSystem.h"
#include "updates/UpdateManager.h"

using namespace irr;

static void drawFrameRate(IrrlichtDevice& device) {
    gui::IGUIFont& font = *device.getGUIEnvironment()->getSkin()->getFont();
    core::stringw text(device.getVideoDriver()->getFPS());
    text += L" FPS";
    const core::recti area({0, 0}, core::dimension2di(font.getDimension(text.c_str())));
    device.getVideoDriver()->draw2DRectangle(0xFF000000, area);
    font.draw(text, area, 0xFFFFFFFF, true, true);
}

static void tellOfKeptFiles(IScreen& screen) {
    static constexpr char owners[8] = {};  // so that the latest stand together
    static std::size_t next = 0;
    constexpr int shownMs = 60000;
    for (const std::string& news : takeFileNews())
        screen.setMessage(&owners[next++ % std::size(owners)], convertUtf8ToWString(news), IScreen::YELLOW,
                          shownMs);
}

void runFrame(Context& context) {
    tellOfKeptFiles(*context.screen);
    context.sensorManager->Update();
    context.procedureManager->Update(false);
    context.updateManager->Update();
    processEvents(context);
    context.yieldAndUpdate();
    drawFrame(context);
}

void processEvents(Context& context) {
    while (context.eventReceiver->isEventAvailable()) {
        const QueuedEvent event = context.eventReceiver->popEvent();
        context.panelManager->processEvent(event);
        context.aircraftManager->processEvent(event);
        context.updateManager->processEvent(event);
    }
}

void drawFrame(Context& context) {
    IrrlichtDevice& device = *context.device;
    context.eventReceiver->prepareFrame();
    engine::beginFrame(*device.getVideoDriver(), context.skin->getBackgroundColor());
    context.panelManager->Render();
    device.getGUIEnvironment()->drawAll();
    context.updateManager->Render();
    context.panelManager->RenderAfterGUI();
    context.inputSystem->render();
    if (context.panelManager->isFrameRateShown()) drawFrameRate(device);
    device.getVideoDriver()->endScene();
}
