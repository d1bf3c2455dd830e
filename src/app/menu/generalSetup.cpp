#include "app/menu/generalSetup.h"

#include <algorithm>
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
#include "shell/system/generalSettings.h"
#include "shell/system/loadFont.h"
#include "terrain/TerrainManager.h"

/// The names of all fonts, as a list to choose from.
static std::string getFonts(const Context& context) {
    IniFile table;
    readIniWithAssetSupport(*context.device->getFileSystem(), context.getPath("media/sdff/fonts.ini"), table);
    std::string names;
    for (const auto& [name, keys] : table.getSections())
        if (!name.empty()) names += (names.empty() ? "" : ";") + name;
    return names;
}

static bool areForOtherPanels(const IniFile& settings, const IniFile& former,
                              const std::vector<GeneralSetting>& rows) {
    return std::ranges::any_of(rows, [&](const GeneralSetting& row) {
        return row.effect == GeneralSetting::NewPanels &&
               settings.get("", row.key) != former.get("", row.key, row.getFirstChoice());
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
    const std::vector<GeneralSetting> rows = getGeneralSettings(getFonts(context));

    const bool accepting = panels.isAcceptMessagesEnabled();
    panels.setAcceptMessagesEnabled(false);
    const bool confirmed =
        IniEditor(context, "", {rows.begin(), rows.end()}, "GeneralSetup.hti").run(settings);
    panels.setAcceptMessagesEnabled(accepting);
    if (!confirmed) return;

    const bool saved = settings.save(path);
    if (!saved) panels.tellOfLostChanges();
    if (getScreenMode(settings) != getScreenMode(former))
        context.systemManager->setScreenModePreference(getScreenMode(settings));
    applyGeneralSettings(context, settings);
    // Where nothing can be saved, the file may not say what is shown.
    if (!saved || areForOtherPanels(settings, former, rows)) panels.reload(settings);
}

void applyGeneralSettings(Context& context, const IniFile& settings) {
    context.unitConverter->readDefaultUnitsFromIni(settings, "");
    context.loadSettingFromIni(settings);
    context.inputSystem->loadInputSettingsFromIni(settings);
    context.sensorManager->loadGeneralSettings(settings);
    context.panelManager->loadGeneralSettings(settings);
    if (context.terrainManager) context.terrainManager->calculateSuitableGridSizeForUnit();
}
