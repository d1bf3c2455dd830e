#pragma once

// For the sources of the element kinds: all that moves their fields into and out of records and ini files.

#include <algorithm>
#include <span>
#include <string_view>

#include "charts/elements/base/KeyReader.h"
#include "charts/elements/base/KeyWriter.h"
#include "charts/elements/base/RecordReader.h"
#include "charts/elements/base/RecordWriter.h"

/// The value whose place in the table the word has.
template <class Value>
Value findWord(std::span<const std::string_view> words, std::string_view word, Value otherwise) {
    const auto found = std::ranges::find(words, word);
    return found == words.end() ? otherwise : static_cast<Value>(found - words.begin());
}

/// Records may hold numbers that the table doesn't.
inline std::string_view getWord(std::span<const std::string_view> words, int value,
                                std::string_view otherwise = {}) {
    return static_cast<std::size_t>(value) < words.size() ? words[value] : otherwise;
}
