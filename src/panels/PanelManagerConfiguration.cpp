// How the panel manager changes the configuration on disk.

#include <algorithm>

#include "foundation/text/IniFile.h"
#include "gui/guiUtilities.h"
#include "panels/PanelLayoutEditor.h"
#include "panels/PanelManager.h"
#include "panels/preferences.h"
#include "shell/Context.h"

static std::string getConfigurationPath(const Context& context) { return context.getPath("data/config.ini"); }

void PanelManager::tellOfLostChanges() {
    setMessage(this, L"Your changes couldn't be saved. Aurilon will forget them.", RED, 15000);
}

/// The screen shows the changes in any case.
bool PanelManager::saveConfiguration(const IniFile& ini) {
    const bool saved = ini.save(getConfigurationPath(context_));
    if (!saved) tellOfLostChanges();
    return saved;
}

bool PanelManager::selectPanelSettings() {
    const bool accepting = isAcceptMessagesEnabled();
    setAcceptMessagesEnabled(false);
    setLock(true);
    const IniFile former(getConfigurationPath(context_));
    const IPanel::OptimizedSettings formerPreset = getProfilePreference(context_);
    IniFile ini = former;
    IPanel::OptimizedSettings preset = formerPreset;
    const bool confirmed = PanelLayoutEditor(context_, factories_, ini, preset).run();
    setLock(false);
    setAcceptMessagesEnabled(accepting);
    const bool isShown = layoutStored_ && preset == formerPreset && ini.getSections() == former.getSections();
    if (!confirmed || isShown) return false;

    showPleaseWait(device_);
    if (preset != formerPreset) setProfilePreference(context_, preset);
    const bool saved = saveConfiguration(ini);
    reload(ini);
    whenPanelsRest([this, saved] { layoutStored_ = saved; });
    return true;
}

void PanelManager::endPreset() {
    const IPanel::OptimizedSettings preset = getProfilePreference(context_);
    if (preset == IPanel::Default) return;
    setProfilePreference(context_, IPanel::Default);
    IniFile ini(getConfigurationPath(context_));
    writePreset(ini, factories_, preset);
    saveConfiguration(ini);
}

bool PanelManager::applyToConfiguration() {
    const auto changeNothing = [](IniFile&, const std::string&) {};
    return applyToConfiguration({}, changeNothing, false);
}

bool PanelManager::applyToConfiguration(
    const Conditions& conditions, const std::function<void(IniFile&, const std::string& section)>& change,
    bool reload) {
    IniFile ini(getConfigurationPath(context_));
    if (layoutStored_)
        for (const PanelLayout::Place& place : layout_.getPlaces())
            place.panel->applyCurrentConfiguration(ini, getPanelSection(place.section));
    else
        tellOfLostChanges();  // the file has other panels under these numbers

    std::vector<std::string> sections;  // `change` may add some
    for (const auto& [section, keys] : ini.getSections()) sections.push_back(section);
    for (const std::string& section : sections) {
        const auto holds = [&](const auto& condition) {
            return ini.get(section, condition.first) == condition.second;
        };
        if (std::ranges::all_of(conditions, holds)) change(ini, section);
    }
    const bool stored = saveConfiguration(ini) && layoutStored_;
    if (reload) OnScreenChanged(ini);
    return stored;
}
