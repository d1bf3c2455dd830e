#pragma once

#include <optional>
#include <string>
#include <vector>

#include "gui/settings/IniEntry.h"

/// A key of data/config.ini that the pilot changes in Setup, General Setup. A file that is older than the key
/// lacks it: whoever uses it reads an empty text then, and the form shows the default.
struct GeneralSetting : IniEntry {
    enum Effect { SamePanels, NewPanels };

    Effect effect;                           // of a change: whether panels and menu are made anew
    std::optional<std::string> delivered{};  // with a new installation, which may lack the key, too
};

/// In the order of the form, which offers these fonts, as in "Roboto;Ubuntu".
std::vector<GeneralSetting> getGeneralSettings(const std::string& fonts = {});
