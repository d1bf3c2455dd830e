#pragma once

#include <string>

class Context;

/// Profiles of settings: copies of the whole configuration and of the preferences, in files that the user
/// chooses.
class LoadSaveSettingsDialog {
public:
    explicit LoadSaveSettingsDialog(Context& context) : context_(context) {}

    // These wait for the user to choose a file, or to cancel.

    void save() const;
    /// Applies the profile, which replaces layout and sensors.
    void load() const;

    /// Applies what a new installation begins with. The user may choose the sensors.
    void reset() const;

    /// A text in the user's language.
    static std::wstring getPhrase(const wchar_t* name);

private:
    /// Empty when the user has chosen none.
    std::string chooseFile(bool save) const;
    void showError(const wchar_t* phrase) const;

    Context& context_;
};
