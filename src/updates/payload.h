#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// A text on its way to and from the server: a zlib stream in base64.

constexpr std::size_t longestPayloadText = 16 << 20;

/// Nothing when the text is too long.
std::optional<std::string> packPayload(std::string_view text);

/// Nothing when the payload is damaged or cut off, or its text too long.
std::optional<std::string> unpackPayload(std::string_view payload);
