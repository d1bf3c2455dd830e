#include "shell/system/generalSettings.h"

#include "foundation/text/UnitConverter.h"
#include "shell/system/loadFont.h"

using enum IniEntry::ValueType;
using enum GeneralSetting::Effect;

static std::string listFontSizes() {
    std::string sizes;
    for (int offset = smallestFontOffset; offset <= largestFontOffset; ++offset)
        sizes += (sizes.empty() ? "" : ";") + std::to_string(offset);
    return sizes;
}

std::vector<GeneralSetting> getGeneralSettings(const std::string& fonts) {
    std::vector<GeneralSetting> settings;
    for (const IniEntry& unit : IniEntry::parse(units::UnitConverter::getIniEditorCfg()))
        settings.push_back({unit, NewPanels, unit.getFirstChoice()});
    const std::vector<GeneralSetting> others{
        {"skinMode", L"Colors:", "Dark;Light", ONE_OF, NewPanels},
        {"screenMode", L"Screen Orientation:", "Auto;Landscape;Portrait;Dynamic", ONE_OF, SamePanels, "Auto"},
        {"terrainDetailLevel", L"Terrain Detail Level:", "LOW;MEDIUM;HIGH", ONE_OF, NewPanels, "HIGH"},
        {"font", L"Font:", fonts, ONE_OF, NewPanels, "Ubuntu (Regular)"},
        {"fontOffset", L"Font Size (0=normal):", listFontSizes(), ONE_OF, NewPanels, "0"},
        {"trafficWarningAlitude", L"Altitude Difference for Traffic Warning [feet]:", "10000", INT,
         SamePanels, "10000"},
        {"enableTrafficWarnings", L"Enable Traffic Warnings", "1", BOOLEAN, SamePanels, "1"},
        {"deriveVerticalSpeedFromPressure", L"Derive vertical speed from pressure sensor if available", "0",
         BOOLEAN, SamePanels},
        {"preLandingReminder", L"Reminder before Landing:", "", STRING, SamePanels, ""},
        {"blacklist", L"Irrelevant Airspaces:", "", STRING, NewPanels,
         "AMA, PROTECT, FIR, O, DO, OTHER, UIR, E, CTA, AOR, AOR-S, MVA, MVA-S, MRVA, ZONE"},
        {"messagesDisabled", L"Disable Messages", "0", BOOLEAN, SamePanels, "0"},
        {"drawFPS", L"Show the Frame Rate", "0", BOOLEAN, SamePanels, "0"},
        {"useColoredButtons", L"Use colored Buttons in the Menu", "0", BOOLEAN, NewPanels, "0"},
        {"inputColor", L"Color of input devices", "0,255,0,160", COLOR_RGBA, SamePanels, "200,200,200,255"},
    };
    settings.insert(settings.end(), others.begin(), others.end());
    return settings;
}
