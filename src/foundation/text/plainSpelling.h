#pragma once

#include <string>
#include <string_view>
#include <vector>

/// How a Latin text is typed without accents, in upper case: FURTH and FUERTH for Fürth. Nothing for a text
/// that has none.
std::vector<std::string> listPlainSpellings(std::string_view utf8);
