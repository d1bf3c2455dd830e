#pragma once

#include <string>

#include "weather/reports/decodedLines.h"

/// English, in UTF-8. Each group's sentence ends with a line feed.
std::string toPlainLanguage(const DecodedLine& line);
