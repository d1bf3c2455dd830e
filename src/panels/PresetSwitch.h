#pragma once

#include <array>
#include <cstddef>

#include "foundation/Member.h"
#include "foundation/text/IniFile.h"
#include "panels/IPanel.h"

/// An option of a panel that presets switch on or off. Each kind of panel has a table of them.
template <class Options>
struct PresetSwitch {
    const char* key;  // in the panel's section of the layout
    Member<Options, bool> value;
    std::array<bool, 4> presets;  // glider, VFR, low IFR, high IFR
    const char* whenMissing = "0";
};

/// What the preset gives all switches of the table, by their keys. Empty for IPanel::Default.
template <class Options, std::size_t count>
IniFile::Section getPresetKeys(const PresetSwitch<Options> (&table)[count],
                               IPanel::OptimizedSettings preset) {
    IniFile::Section keys;
    if (preset < IPanel::Glider || preset > IPanel::HighIFR) return keys;
    for (const auto& each : table) keys[each.key] = each.presets[preset - IPanel::Glider] ? "1" : "0";
    return keys;
}

/// Sets the switches that have one of the keys, and leaves the others as they are.
template <class Options, std::size_t count>
void applyPresetKeys(const PresetSwitch<Options> (&table)[count], const IniFile::Section& keys,
                     Options& options) {
    for (const auto& each : table)
        if (const auto key = keys.find(each.key); key != keys.end()) options.*each.value = key->second == "1";
}
