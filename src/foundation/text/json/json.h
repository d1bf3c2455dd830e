#pragma once

#include <string>
#include <string_view>

#include "foundation/text/json/IRPCValue.h"

// Compact JSON text. `escapeControl` writes the control characters inside strings as \u00xx, as the standard
// asks; without it they stay as they are.

/// Doubles get 6 significant digits; those that JSON can't express become strings, such as "nan".
std::string convertRPCValueToJSONString(const IRPCValue& value, bool escapeControl);

std::string escapeAndQuoteJSONString(std::string_view text, bool escapeControl);
