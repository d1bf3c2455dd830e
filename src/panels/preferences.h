#pragma once

#include "foundation/text/IniFile.h"
#include "panels/IPanel.h"

class Context;

// What the user flies by and how charts look, chosen once and kept in data/preferences.ini.

/// All answers, as keys of a settings profile. Empty before the first ones.
IniFile::Section getPreferences(const Context& context);
/// Takes answers over, from the next layout on.
void setPreferences(Context& context, const IniFile::Section& answers);

IPanel::OptimizedSettings getProfilePreference(const Context& context);
/// Remembers other settings than those in use, and applies them from the next layout on.
void setProfilePreference(Context& context, IPanel::OptimizedSettings settings);

/// Stores the options of all panels and ends the preset, so that they hold. With `forAllOfKind` those of the
/// panel's name get its options, and the layout is replaced once the panels have returned from their events.
void saveAsCustomProfile(Context& context, IPanel& panel, bool forAllOfKind);

/// Gives the chosen settings to all panels, which start with their own. Then, unless `applyOnly`, waits for
/// the user to choose; with `onlyWhenUnset` only if that has never happened. The first choice leaves a page
/// of first steps on the screen.
void startPreferenceDialog(Context& context, bool onlyWhenUnset, bool applyOnly);
