#pragma once

#include <string_view>

#include "foundation/irrlicht.h"

// What the attributes of a page mean. The default stands for an empty text, as that of a missing attribute.

/// "auto" is the default, too; what doesn't begin with a number is 0.
float getF32Value(std::string_view text, float defaultValue);

/// "yes" or "no"; anything else is the default.
bool getBooleanValue(std::string_view text, bool defaultValue);

/// Red, green, blue and alpha, such as "255, 128, 0". Those at the end may be left out and stay the
/// default's.
irr::video::SColor getColorValue(std::string_view text, irr::video::SColor defaultColor);
