#pragma once

#include <string>

/// A name in UTF-8 with fewer than 16 bytes stays whole. A longer one ends with the last word that fits, or
/// after about five letters.
std::string shortenName(const std::string& name);

/// With a blank between them, unless there is no identifier.
std::string joinIdentifierAndName(const std::string& identifier, const std::string& name);
