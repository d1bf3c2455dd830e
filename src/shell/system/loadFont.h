#pragma once

#include <string>

class DataLocations;
class FlexibleFont;
class FlexibleFontManager;

/// Loads a font by the name that settings know it by; null when there is none. Tells of the file that
/// should have had it.
FlexibleFont* LoadFFont(const DataLocations& locations, FlexibleFontManager& fonts, const std::string& name);

/// For a message that has the screen to itself: makes the skin's font as large as the text may be there.
void setFontFor(const std::wstring& message, const DataLocations& locations, FlexibleFontManager& fonts);
