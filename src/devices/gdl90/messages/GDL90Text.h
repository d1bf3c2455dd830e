#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <string_view>

#include "foundation/files/ByteReader.h"

/// A text of a message, which allocates nothing. In the message a zero byte or spaces fill it up to its size.
template <std::size_t size>
class GDL90Text {
public:
    void readFromRaw(ByteReader& message) {
        std::string_view text = message.text(size);
        text = text.substr(0, text.find('\0'));
        text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
        text = text.substr(0, text.find_last_not_of(' ') + 1);
        std::ranges::copy(text, characters_.begin());
        length_ = text.size();
    }

    std::string_view get() const { return {characters_.data(), length_}; }

private:
    std::array<char, size> characters_ = {};
    std::size_t length_ = 0;
};
