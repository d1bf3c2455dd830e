/*
 * Copies the configuration file to and from profiles, with the user's preferences as an extra
 * section that exists only in the profile. save() adds that section, and load() takes it out again
 * before the rest becomes the configuration. The methods check and write first and apply
 * afterwards, so an error message means that the running settings are as before. The class keeps
 * nothing but the context and can be copied freely.
 */
#include "app/menu/LoadSaveSettingsDialog.h"

#include "foundation/text/IniFile.h"
#include "foundation/text/LanguageManager.h"
#include "gui/CMBox.h"
#include "gui/dialogs/ItemSelectElement.h"
#include "panels/preferences.h"
#include "shell/Context.h"
#include "shell/prompts.h"
#include "shell/system/SystemManager.h"
#include "shell/system/defaultSettings.h"

/// The section of a profile with what the user has answered to the questions of the first start.
constexpr char answers[] = "preferences";

// The keys are the class name and the short name that getPhrase() is called with, so a new phrase
// needs both parts here.
static const ConstantLanguagePhrases defaultPhrases{
    {L"LoadSaveSettingsDialog::TITLE", L"Settings Profiles"},
    {L"LoadSaveSettingsDialog::SAVE", L"Save"},
    {L"LoadSaveSettingsDialog::LOAD", L"Load"},
    {L"LoadSaveSettingsDialog::RESET", L"Reset to defaults"},
    {L"LoadSaveSettingsDialog::CANCEL", L"Cancel"},
    {L"LoadSaveSettingsDialog::SAVE_TITLE", L"Save your settings as"},
    {L"LoadSaveSettingsDialog::LOAD_TITLE", L"Load settings"},
    {L"LoadSaveSettingsDialog::CONFIRM_RESET",
     L"Do you really want to reset all settings, panels and sensors to their defaults?"},
    {L"LoadSaveSettingsDialog::OWN_FOLDER", L"Error: This folder is for the program's own files."},
    {L"LoadSaveSettingsDialog::WRONG_FILE", L"Error: This file holds no settings of this version."},
    {L"LoadSaveSettingsDialog::WRITE_ERROR", L"Error: The settings couldn't be written."},
};

std::wstring LoadSaveSettingsDialog::getPhrase(const wchar_t* name) {
    return translate(std::wstring(L"LoadSaveSettingsDialog::") + name, defaultPhrases);
}

void LoadSaveSettingsDialog::showError(const wchar_t* phrase) const {
    showMessageBox(*context_.device, getPhrase(phrase));
}

std::string LoadSaveSettingsDialog::chooseFile(bool save) const {
    // A cancelled dialog becomes an empty path, on which save() and load() return without a
    // message.
    return askForFile(context_, {.title = getPhrase(save ? L"SAVE_TITLE" : L"LOAD_TITLE"),
                                 .save = save,
                                 .startPath = context_.getPath("Logs/profile.ini"),
                                 .ending = ".ini",
                                 .phrases = lmgr->getPhrases(),
                                 .width = 0.98f,
                                 .height = 0.98f})
        .value_or("");
}

void LoadSaveSettingsDialog::save() const {
    const std::string path = chooseFile(true);
    if (path.empty()) return;
    // A profile must not overwrite a file that the program itself works with.
    if (context_.systemManager->isOwnSetting(path)) return showError(L"OWN_FOLDER");
    // Begins with the configuration as it is on disk and adds the preferences to this copy alone.
    IniFile profile(context_.getPath("data/config.ini"));
    profile.setSection(answers, getPreferences(context_));
    if (!profile.save(path)) showError(L"WRITE_ERROR");
}

void LoadSaveSettingsDialog::load() const {
    const std::string path = chooseFile(false);
    if (path.empty()) return;
    IniFile profile(path);
    // Tested before anything is written, so a wrong file leaves the configuration untouched.
    if (!isWholeConfig(profile) || !isCurrent(profile)) return showError(L"WRONG_FILE");
    // A copy, because the section is removed from the profile in the next step.
    const IniFile::Section preferences = profile.getSection(answers);
    profile.removeSection(answers);
    // Written before anything is applied; if that fails, the program goes on with its old settings
    // and preferences.
    if (!profile.save(context_.getPath("data/config.ini"))) return showError(L"WRITE_ERROR");
    if (!preferences.empty()) setPreferences(context_, preferences);  // older profiles have none
    context_.reloadAllSettings(profile, false);
}

void LoadSaveSettingsDialog::reset() const {
    // As in load(), the file comes first, and the reload happens only if it could be written.
    if (!context_.systemManager->writeStandardConfig()) return showError(L"WRITE_ERROR");
    context_.reloadAllSettings(getStandardConfig(), true);
}
