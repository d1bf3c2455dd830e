#pragma once

#include <string>

class DataLocations;
class FlexibleFont;
class FlexibleFontManager;

/// Loads a font by the name that settings know it by; null when there is none. Tells of the file that
/// should have had it.
FlexibleFont* LoadFFont(const DataLocations& locations, FlexibleFontManager& fonts, const std::string& name);
