#include "view3d/ViewOptions.h"

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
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
    const auto number = [&](const char* key) { return convertStringTo<int>(ini.get(section, key)); };
    ViewSetup setup;
    setup.useSkyBox = number("useSkyBox") != 0;
    setup.renderSpeedBar = number("renderSpeedBar") != 0;
    setup.renderAltBar = number("renderAltBar") != 0;
    setup.renderVSpeedBar = number("renderVSpeedBar") != 0;
    setup.renderTrackBar = number("renderTrackBar") != 0;
    setup.renderBank = number("renderBank") != 0;
    setup.options.renderTrueMagHeading = number("renderTrueMagHeading") != 0;
    setup.options.renderTrueAirspeed = number("renderTrueAirspeed") != 0;
    setup.pfdVertRatio = convertStringTo<double>(ini.get(section, "pfdVertRatio"));
    setup.speedRange = number("speedRange");
    setup.altRange = number("altRange");
    setup.vSpeedRange = number("vSpeedRange");
    setup.trackRange = number("trackRange");
    for (const auto& each : switches) setup.options.*each.value = number(each.key) != 0;
    return setup;
}
