#pragma once

#include <cstdint>
#include <span>
#include <string>

/// The text of a product in the format FISB_TEXT_DLAC: characters of 6 bits, with runs of blanks packed.
/// Control characters become blanks, line ends stay.
std::string decodeDlac(std::span<const std::uint8_t> data);
