#pragma once

#include <array>
#include <cstdint>

/// The three bytes that the area tree keeps beside an element's id, so that a map can judge the element
/// without loading it: its IChartElement::Type, then two bytes whose meaning depends on that type.
using ElementInfo = std::array<std::uint8_t, 3>;

/// 0 to 63, so not always an IChartElement::Type: an element that couldn't be read has 63.
constexpr int getElementType(const ElementInfo& info) { return info[0] & 0x3F; }
