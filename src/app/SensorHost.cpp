#include "app/SensorHost.h"

#include "aircraft/AircraftManager.h"
#include "devices/gdl90/GDL90TrimScreen.h"
#include "gui/CMBox.h"
#include "panels/PanelManager.h"
#include "sensors/setup/SensorProfileChooser.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

static_assert(int{ISensorHost::GREEN} == int{PanelManager::GREEN} &&
              int{ISensorHost::RED} == int{PanelManager::RED});

void SensorHost::setMessage(const void* owner, const std::wstring& text, MessageLevel level, int timeOutMs) {
    context_.panelManager->setMessage(owner, text, static_cast<PanelManager::MESSAGECOLOR>(level), timeOutMs);
}

void SensorHost::removeMessage(const void* owner) { context_.panelManager->removeMessage(owner); }

void SensorHost::showError(const std::wstring& text) { showMessageBox(*context_.device, text); }

void SensorHost::showNotice(const std::wstring& text) {
    new CMBox(*context_.device, text, 0.75f, 0.75f, L"Ok");
}

void SensorHost::showPlaybackGUI() {
    if (IMenu* const menu = context_.panelManager->getMenu()) menu->showPlaybackGUI();
}

bool SensorHost::editSettings(IniFile& ini, const std::string& section, std::wstring_view description,
                              const std::string& helpPage, const SettingsCheck& check) {
    IniEditor editor(context_, section, description, helpPage);
    editor.setCheck(check);
    return editor.run(ini);
}

bool SensorHost::chooseSensorConfigOverride(IniFile& settings) {
    PanelManager& panels = *context_.panelManager;
    const bool accepting = panels.isAcceptMessagesEnabled();
    panels.setAcceptMessagesEnabled(false);  // the choices take up the whole screen
    const bool hasChosen =
        SensorProfileChooser(context_, *context_.sensorManager).chooseSensorConfigOverride(settings);
    panels.setAcceptMessagesEnabled(accepting);
    return hasChosen;
}

void SensorHost::trimReceiver(GDL90Trim& trim, GDL90Flavor flavor, bool isConnected) {
    if (isConnected)
        GDL90TrimScreen(context_, flavor, trim).run();
    else
        showMessageBox(*context_.device, L"Error: GDL90 interface in use but no GDL90 device connected.");
}

ISensorHost::OwnAircraft SensorHost::getOwnAircraft() const {
    const AircraftManager& aircrafts = *context_.aircraftManager;
    const Aircraft* const own = aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex());
    return own ? OwnAircraft{own->icaoAddress, own->callsign} : OwnAircraft();
}

void SensorHost::keepWindowAlive() { context_.device->run(); }

void SensorHost::OnSensorChanged() { context_.panelManager->OnSensorChanged(); }

std::string SensorHost::getConfigurationPath() const { return context_.getPath("data/config.ini"); }
