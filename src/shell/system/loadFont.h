#pragma once

#include <string>

class DataLocations;
class FlexibleFont;
class FlexibleFontManager;

/// Loads a font by the name that settings know it by; null, and the user is told, when it can't be read.
FlexibleFont* LoadFFont(const DataLocations& locations, FlexibleFontManager& fonts, const std::string& name);
