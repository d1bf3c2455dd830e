/*
 * Turns pairs of hexadecimal digits into bytes, so "01 ff" gives the two bytes 1 and 255.
 */
#pragma once

#include <charconv>
#include <string>
#include <string_view>

/// The bytes behind two digits each; spaces don't count.
inline std::string fromHex(std::string_view digits) {
    std::string bytes;
    // A single digit at the end is left out, as a pair needs two.
    for (std::size_t i = 0; i + 1 < digits.size();) {
        int byte = 0;
        if (digits[i] == ' ') {
            ++i;
        } else {
            std::from_chars(&digits[i], &digits[i] + 2, byte, 16);
            bytes += static_cast<char>(byte);
            i += 2;
        }
    }
    return bytes;
}
