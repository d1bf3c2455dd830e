#pragma once

#include <string_view>

/// The text without the mark that some editors put at the start of a file.
constexpr std::string_view skipByteOrderMark(std::string_view text) {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    return text.substr(text.starts_with(mark) ? mark.size() : 0);
}
