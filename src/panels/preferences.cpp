/*
 * Keeps the settings preset and the chart style in a file that is read anew at each call instead
 * of being held in memory. startPreferenceDialog() applies what is stored, asks if it has to, then
 * saves and applies the new answers. setPreferences() and setProfilePreference() only write, so
 * the panels stay as they are for now. saveAsCustomProfile() leaves this file alone and stores the
 * panels' own options through the panel manager.
 */
#include "panels/preferences.h"

#include <algorithm>

#include "foundation/text/LanguageManager.h"
#include "graphics/skin/looks.h"
#include "gui/markup/AMLBox.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"
#include "shell/prompts.h"

constexpr char settingsKey[] = "settings", styleKey[] = "style";

static std::string getFile(const Context& context) { return context.getPath("data/preferences.ini"); }

static void save(Context& context, const IniFile& preferences) {
    // A failed write stops nothing: callers go on, and the panel manager is told.
    if (!preferences.save(getFile(context))) context.panelManager->tellOfLostChanges();
}

static int readAnswer(const IniFile& preferences, const char* key, int highest) {
    // Keeps a damaged number within the choices there are: a stored style of 7 counts as 2.
    return std::clamp(preferences.getInt("", key), 0, highest);
}

static IPanel::OptimizedSettings readPreset(const IniFile& preferences) {
    return static_cast<IPanel::OptimizedSettings>(readAnswer(preferences, settingsKey, IPanel::HighIFR));
}

static void apply(Context& context, const IniFile& preferences) {
    context.setStyle2D(readAnswer(preferences, styleKey, 2));
    context.panelManager->applyOptimizedSettings(readPreset(preferences));
}

static void showWelcomePage(Context& context) {
    const LanguageManager& languages = *context.languageManager;
    const std::string language = languages.getLanguageDirectoryName(languages.getCurrentLanguageIndex());
    (new AMLBox(context, looks::Clear, {.language = language}, L"OK"))
        ->gotoFile(context.getPath("media/welcome.aml"));
}

IniFile::Section getPreferences(const Context& context) { return IniFile(getFile(context)).getSection(""); }

void setPreferences(Context& context, const IniFile::Section& answers) {
    // Starts from nothing, so an answer that is missing from the section is dropped from the file.
    IniFile preferences;
    preferences.setSection("", answers);
    save(context, preferences);
}

IPanel::OptimizedSettings getProfilePreference(const Context& context) {
    return readPreset(IniFile(getFile(context)));
}

void setProfilePreference(Context& context, IPanel::OptimizedSettings settings) {
    // Reads the file first, so that the chart style survives the save.
    IniFile preferences(getFile(context));
    preferences.set("", settingsKey, std::to_string(settings));
    save(context, preferences);
}

void saveAsCustomProfile(Context& context, IPanel& panel, bool forAllOfKind) {
    PanelManager& panels = *context.panelManager;
    panels.endPreset();
    const auto giveOptions = [&panel](IniFile& ini, const std::string& section) {
        panel.applyCurrentConfiguration(ini, section);
    };
    const bool saved =
        forAllOfKind ? panels.applyToConfiguration({{"FactoryName", panel.getName()}}, giveOptions, true)
                     : panels.applyToConfiguration();
    if (saved)
        panels.setMessage(&panel, L"Changes successfully saved in \"Custom\" profile.", IScreen::GREY, 10000);
}

void startPreferenceDialog(Context& context, bool onlyWhenUnset, bool applyOnly) {
    IniFile preferences(getFile(context));
    // This key alone tells whether the user has chosen before. It is looked up before the new
    // answers are stored, because the welcome page at the end depends on it too.
    const bool isSet = preferences.isAvailable("", settingsKey);
    if (isSet) apply(context, preferences);
    if (applyOnly || (onlyWhenUnset && isSet)) return;

    // The positions of the choices are what is stored.
    const auto settings = startChooseFromListDialog(
        context, L"What do you fly?",
        {L"A bit of everything", L"Gliders", L"VFR", L"IFR, low airways", L"IFR, high airways"}, isSet);
    // Leaving either dialog without a choice stores nothing, not even the first answer.
    if (!settings) return;
    const auto style = startChooseFromListDialog(context, L"How shall charts look?",
                                                 {L"Dark", L"Light", L"Light, over map tiles"}, isSet);
    if (!style) return;
    // VFR, the third choice, is stored as 2 and cast to OptimizedSettings when read, so the list
    // has to keep the order of that enum.
    preferences.set("", settingsKey, std::to_string(*settings));
    preferences.set("", styleKey, std::to_string(*style));
    save(context, preferences);
    apply(context, preferences);
    if (!isSet) showWelcomePage(context);
}
