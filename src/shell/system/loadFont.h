#pragma once

#include <string>

class DataLocations;
class FlexibleFont;
class FlexibleFontManager;
class IniFile;

/// Loads a font by the name that settings know it by; null when there is none. Tells of the file that
/// should have had it.
FlexibleFont* LoadFFont(const DataLocations& locations, FlexibleFontManager& fonts, const std::string& name);

/// The user's font size, in steps from the normal one. With any of them the menu can be read.
inline constexpr int smallestFontOffset = -5, largestFontOffset = 4;
int readFontOffset(const IniFile& settings);

/// For a message that has the screen to itself: makes the skin's font as large as the text may be there.
void setFontFor(const std::wstring& message, const DataLocations& locations, FlexibleFontManager& fonts);
