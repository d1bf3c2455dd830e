#include "app/input/HWInputManager.h"

#include <algorithm>
#include <cstdio>

#include "gui/settings/IniEditorGUIElement.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IniEditor.h"

using namespace irr;

constexpr const char* settingsFile = "data/builtInConfig.ini";
constexpr const char* noPort = "None";

HWInputManager::HWInputManager(Context& context)
    : context_(context),
      settings_(context.getPath(settingsFile)),
      eventParser_(*context.device->getCursorControl()) {
    parser_.setAdditionalParser(&eventParser_);
    applyConfig();
}

std::string HWInputManager::getConfiguredPort() const {
    return settings_.get("", "serialPort", "/dev/ttyACM0");
}

void HWInputManager::applyConfig() {
    constexpr int baudRate = 9600;
    autoSelectSensors_ = settings_.getFlag("", "autoSensors");
    serialPort_.close();
    const std::string port = getConfiguredPort();
    if (port != noPort) serialPort_.open(baudRate, port, false, false);
}

void HWInputManager::update() {
    receive();
    // An event may open a dialog, whose loop calls this function again.
    while (!eventParser_.events.empty()) {
        const auto [event, isPlainTurn] = eventParser_.events.front();
        eventParser_.events.pop_front();
        if (event.EventType == EET_MOUSE_INPUT_EVENT)
            context_.eventReceiver->turnKnob(event);
        else
            context_.device->postEventFromUser(event);
        if (isPlainTurn) stepBrightness(event.MouseInput);
    }
}

void HWInputManager::receive() {
    char received[512];
    const int size = serialPort_.recv(received, sizeof received);
    if (size <= 0) return;
    std::fwrite(received, 1, static_cast<std::size_t>(size), stdout);
    std::fflush(stdout);
    std::for_each_n(received, size, [this](char c) { parser_.doStep(c); });
}

/// A knob that changes nothing else changes the light.
void HWInputManager::stepBrightness(const SEvent::SMouseInput& wheel) {
    const gui::IGUIElement* focused = context_.device->getGUIEnvironment()->getFocus();
    const bool isTyping = focused && focused->getType() == gui::EGUIET_EDIT_BOX;
    if (isTyping) return;
    setDesiredBrightness(desiredBrightness_ + (wheel.Wheel > 0 ? 5 : -5));
}

void HWInputManager::setDesiredBrightness(int percent) {
    desiredBrightness_ = std::clamp(percent, 0, 100);
    const std::string sentence = "$BRLED," + std::to_string(desiredBrightness_) + "*";
    char checksum[8];
    std::snprintf(checksum, sizeof checksum, "%02X\r\n", calculateNMEAChecksum(sentence));
    const std::string command = sentence + checksum;
    serialPort_.send(command.data(), static_cast<unsigned>(command.size()));
    std::fputs(command.c_str(), stdout);
}

void HWInputManager::edit() {
    std::vector<std::string> ports = findSerialPorts();
    for (const std::string& port : ports) std::printf("found serial port: %s\n", port.c_str());

    // The form would take the first choice for a port that isn't there, such as one just unplugged.
    const std::string current = getConfiguredPort();
    if (current != noPort && std::ranges::find(ports, current) == ports.end()) ports.push_back(current);
    settings_.set("", "serialPort", current);

    std::string choices = noPort;
    for (const std::string& port : ports) choices += ";" + port;
    const std::vector<IniEntry> entries = {
        {"serialPort", L"User Input Serial Port: ", choices, IniEntry::ONE_OF},
        {"autoSensors", L"Automatically use last sensors on startup", "0", IniEntry::BOOLEAN}};
    auto* form = new IniEditorGUIElement(std::make_unique<IniEditor>(context_, "", entries), nullptr, true);
    form->edit(settings_, [this] {
        if (!settings_.save(context_.getPath(settingsFile))) context_.panelManager->tellOfLostChanges();
        applyConfig();
    });
}
