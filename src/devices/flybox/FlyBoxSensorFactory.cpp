#include "devices/flybox/FlyBoxSensorFactory.h"

#include "devices/flybox/FlyBoxSensor.h"
#include "foundation/Counted.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

using namespace irr;

FlyBoxSensorFactory::FlyBoxSensorFactory(Context& context, ISensorHost& host)
    : NoSetupGUISensorFactory(FlyBoxDecoder::getTypes(), FlyBoxSensor::name),
      context_(context),
      host_(host),
      route_(context) {}

std::unique_ptr<ISensor> FlyBoxSensorFactory::Create() {
    constexpr int port = 9876;
    const std::vector<IPv4Address> addresses = {{"192.168.4.1", port}, {"127.0.0.1", port}};
    return std::make_unique<FlyBoxSensor>(host_, *this, *context_.sensorManager, addresses);
}

std::optional<bool> FlyBoxSensorFactory::askForAutopilot() {
    const auto box = hold(
        new CMBox(*context_.device, L"Enable or disable autopilot?", 0.75f, 0.75f, L"Enable", L"Disable"));
    box->setCloseOnScreenResize(false);  // else that and Escape count as "Disable"

    std::optional<bool> answer;
    bool isGone = false;  // also once it is answered, but the answer comes before
    const auto processEvent = [&](const SEvent& event) {
        if (event.EventType != EET_GUI_EVENT || event.GUIEvent.Caller != box.get()) return;
        if (event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_YES) answer = true;
        if (event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_NO) answer = false;
    };
    runModalLoop(context_, {.isOpen = [&] { return !answer && !isGone; },
                            .processEvent = processEvent,
                            .update = [&] { isGone = !box->getParent(); },
                            .renderBehind = [this] { context_.panelManager->Render(); },
                            .background = context_.skin->getBackgroundColor()});
    removeWithFocus(*context_.device->getGUIEnvironment(), *box);
    return answer;
}
