#pragma once

#include <string>
#include <string_view>

// Wide strings hold one code point in each character. What can't be converted becomes '?'.
// A character 0 ends the text.

std::wstring convertUtf8ToWString(std::string_view text);
std::string convertWStringToUtf8String(std::wstring_view text);
