#pragma once

#include <string>
#include <string_view>

// Upper and lower case in any alphabet, the same under every locale: for names. Identifiers and the names
// that packages store are in upper case from A to Z only, see convertStringToUpper().

wchar_t toUpperCase(wchar_t letter);
wchar_t toLowerCase(wchar_t letter);

/// FÜRTH for Fürth.
std::string convertNameToUpper(std::string_view utf8);
