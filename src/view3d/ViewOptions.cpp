#include "view3d/ViewOptions.h"

#include <array>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

namespace {

struct Switch {
    const char* key;
    bool ViewSwitches::*value;
    std::array<bool, 4> presets;  // glider, VFR, low IFR, high IFR
};

constexpr Switch switches[] = {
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

}  // namespace

void ViewSwitches::applyPreset(IPanel::OptimizedSettings preset) {
    if (preset < IPanel::Glider || preset > IPanel::HighIFR) return;
    for (const Switch& each : switches) this->*each.value = each.presets[preset - IPanel::Glider];
}

IniFile::Section ViewSwitches::getPreset(IPanel::OptimizedSettings preset) {
    IniFile::Section keys;
    if (preset < IPanel::Glider || preset > IPanel::HighIFR) return keys;
    for (const Switch& each : switches) keys[each.key] = each.presets[preset - IPanel::Glider] ? "1" : "0";
    return keys;
}

void ViewOptions::write(IniFile& ini, const std::string& section) const {
    const auto flag = [&](const char* key, bool value) { ini.set(section, key, value ? "1" : "0"); };
    for (const Switch& each : switches) flag(each.key, this->*each.value);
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
    for (const Switch& each : switches) setup.options.*each.value = number(each.key) != 0;
    return setup;
}
