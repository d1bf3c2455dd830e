#include "app/menu/generalSetup.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "foundation/files/assets.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "graphics/skin/Skin.h"
#include "panels/PanelManager.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"
#include "shell/input/InputSystem.h"
#include "shell/system/SystemManager.h"
#include "shell/system/loadFont.h"
#include "terrain/TerrainManager.h"

using enum IniEntry::ValueType;

/// The names of all fonts, as a list to choose from.
static std::string getFonts(const Context& context) {
    IniFile table;
    readIniWithAssetSupport(*context.device->getFileSystem(), context.getPath("media/sdff/fonts.ini"), table);
    std::string names;
    for (const auto& [name, keys] : table.getSections())
        if (!name.empty()) names += (names.empty() ? "" : ";") + name;
    return names;
}

static std::string listFontSizes() {
    std::string sizes;
    for (int offset = smallestFontOffset; offset <= largestFontOffset; ++offset)
        sizes += (sizes.empty() ? "" : ";") + std::to_string(offset);
    return sizes;
}

static std::vector<IniEntry> getEntries(const Context& context) {
    std::vector<IniEntry> entries = IniEntry::parse(units::UnitConverter::getIniEditorCfg());
    const std::vector<IniEntry> others{
        {"skinMode", L"Colors:", "Dark;Light", ONE_OF},
        {"screenMode", L"Screen Orientation:", "Auto;Landscape;Portrait;Dynamic", ONE_OF},
        {"terrainDetailLevel", L"Terrain Detail Level:", "LOW;MEDIUM;HIGH", ONE_OF},
        {"font", L"Font:", getFonts(context), ONE_OF},
        {"fontOffset", L"Font Size (0=normal):", listFontSizes(), ONE_OF},
        {"trafficWarningAlitude", L"Altitude Difference for Traffic Warning [feet]:", "10000", INT},
        {"enableTrafficWarnings", L"Enable Traffic Warnings", "1", BOOLEAN},
        {"deriveVerticalSpeedFromPressure", L"Derive vertical speed from pressure sensor if available", "0",
         BOOLEAN},
        {"preLandingReminder", L"Reminder before Landing:", "", STRING},
        {"blacklist", L"Irrelevant Airspaces:", "", STRING},
        {"messagesDisabled", L"Disable Messages", "0", BOOLEAN},
        {"drawFPS", L"Show the Frame Rate", "0", BOOLEAN},
        {"useColoredButtons", L"Use colored Buttons in the Menu", "0", BOOLEAN},
        {"inputColor", L"Color of input devices", "0,255,0,160", COLOR_RGBA},
    };
    entries.insert(entries.end(), others.begin(), others.end());
    return entries;
}

/// Whether panels and menu have to be made anew.
static bool areForOtherPanels(const IniFile& settings, const IniFile& former,
                              const std::vector<IniEntry>& entries) {
    constexpr std::string_view goWithAnyPanels[] = {"screenMode",
                                                    "trafficWarningAlitude",
                                                    "enableTrafficWarnings",
                                                    "deriveVerticalSpeedFromPressure",
                                                    "messagesDisabled",
                                                    "preLandingReminder",
                                                    "drawFPS",
                                                    "inputColor"};
    return std::ranges::any_of(entries, [&](const IniEntry& entry) {
        const std::string firstChoice = entry.byDefault.substr(0, entry.byDefault.find(';'));
        return std::ranges::count(goWithAnyPanels, entry.key) == 0 &&
               settings.get("", entry.key) != former.get("", entry.key, firstChoice);
    });
}

static SystemManager::ScreenModePreference getScreenMode(const IniFile& settings) {
    const std::string& mode = settings.get("", "screenMode");
    return mode == "Landscape"  ? SystemManager::Landscape
           : mode == "Portrait" ? SystemManager::Portrait
           : mode == "Dynamic"  ? SystemManager::Dynamic
                                : SystemManager::Automatic;
}

void runGeneralSetup(Context& context) {
    PanelManager& panels = *context.panelManager;
    const std::string path = context.getPath("data/config.ini");
    IniFile settings(path);
    // Ok stores the first choice where there was none. Here that isn't what is in force.
    if (!settings.isAvailable("", "TEMPERATURE")) settings.set("", "TEMPERATURE", "Fahrenheit");
    settings.set("", "fontOffset", std::to_string(readFontOffset(settings)));
    const IniFile former = settings;
    const std::vector<IniEntry> entries = getEntries(context);

    const bool accepting = panels.isAcceptMessagesEnabled();
    panels.setAcceptMessagesEnabled(false);
    const bool confirmed = IniEditor(context, "", entries, "GeneralSetup.hti").run(settings);
    panels.setAcceptMessagesEnabled(accepting);
    if (!confirmed) return;

    const bool saved = settings.save(path);
    if (!saved) panels.tellOfLostChanges();
    if (getScreenMode(settings) != getScreenMode(former))
        context.systemManager->setScreenModePreference(getScreenMode(settings));
    applyGeneralSettings(context, settings);
    // Where nothing can be saved, the file may not say what is shown.
    if (!saved || areForOtherPanels(settings, former, entries)) panels.reload(settings);
}

void applyGeneralSettings(Context& context, const IniFile& settings) {
    context.unitConverter->readDefaultUnitsFromIni(settings, "");
    context.loadSettingFromIni(settings);
    context.inputSystem->loadInputSettingsFromIni(settings);
    context.sensorManager->loadGeneralSettings(settings);
    context.panelManager->loadGeneralSettings(settings);
    if (context.terrainManager) context.terrainManager->calculateSuitableGridSizeForUnit();
}
