#include "view3d/ViewOptions.h"

#include "foundation/text/IniFile.h"
#include "panels/PresetSwitch.h"

static constexpr PresetSwitch<ViewSwitches> switches[] = {
    {"terrain", &ViewSwitches::terrain, {1, 1, 1, 1}},
    {"lowObstacles", &ViewSwitches::lowObstacles, {0, 0, 0, 0}},
    {"privateAirports", &ViewSwitches::privateAirports, {1, 0, 0, 0}},
    {"heliports", &ViewSwitches::heliports, {0, 0, 0, 0}},
    {"glider", &ViewSwitches::glider, {1, 0, 0, 0}},
    {"closed", &ViewSwitches::closed, {0, 0, 0, 0}},
    {"lowIFR", &ViewSwitches::lowIFR, {0, 0, 1, 0}},
    {"highIFR", &ViewSwitches::highIFR, {0, 0, 0, 1}},
    {"standAlone", &ViewSwitches::standAlone, {0, 0, 0, 0}},
};

IniFile::Section ViewSwitches::getPreset(IPanel::OptimizedSettings preset) {
    return getPresetKeys(switches, preset);
}

void ViewSwitches::applyPreset(IPanel::OptimizedSettings preset) {
    applyPresetKeys(switches, getPreset(preset), *this);
}

void ViewOptions::write(IniFile& ini, const std::string& section) const {
    const auto flag = [&](const char* key, bool value) { ini.set(section, key, value ? "1" : "0"); };
    for (const auto& each : switches) flag(each.key, this->*each.value);
    flag("renderTrueMagHeading", renderTrueMagHeading);
    flag("renderTrueAirspeed", renderTrueAirspeed);
}

ViewSetup ViewSetup::read(const IniFile& ini, const std::string& section) {
    const auto flag = [&](const char* key) { return ini.getFlag(section, key); };
    ViewSetup setup;
    setup.useSkyBox = flag("useSkyBox");
    setup.renderSpeedBar = flag("renderSpeedBar");
    setup.renderAltBar = flag("renderAltBar");
    setup.renderVSpeedBar = flag("renderVSpeedBar");
    setup.renderTrackBar = flag("renderTrackBar");
    setup.renderBank = flag("renderBank");
    setup.options.renderTrueMagHeading = flag("renderTrueMagHeading");
    setup.options.renderTrueAirspeed = flag("renderTrueAirspeed");
    setup.pfdVertRatio = ini.getDouble(section, "pfdVertRatio");
    setup.speedRange = ini.getInt(section, "speedRange");
    setup.altRange = ini.getInt(section, "altRange");
    setup.vSpeedRange = ini.getInt(section, "vSpeedRange");
    setup.trackRange = ini.getInt(section, "trackRange");
    for (const auto& each : switches) setup.options.*each.value = flag(each.key);
    return setup;
}
