#pragma once

#include <string_view>

#include "foundation/irrlicht.h"

class IniFile;
struct IniEntry;

// Colours in ini documents: a key for each component.

/// Components that are not stored come from the default.
irr::video::SColor readColor(const IniFile& file, std::string_view section, const IniEntry& entry);

/// Stores all components, alpha included.
void writeColor(IniFile& file, std::string_view section, const IniEntry& entry, irr::video::SColor color);

/// Stores the default's components where the document has none.
void writeMissingComponents(IniFile& file, std::string_view section, const IniEntry& entry);
