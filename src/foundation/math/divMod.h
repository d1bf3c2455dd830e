#pragma once

#include <cstdint>

/// Quotient of unsigned numbers. A denominator of 0 gives 0 and leaves the remainder alone; `remainder` may
/// be null.
std::uint64_t divMod(std::uint64_t numerator, std::uint64_t denominator, std::uint64_t* remainder);

/// Truncates towards zero; the remainder is that of the magnitudes, so never negative.
std::int64_t divMod(std::int64_t numerator, std::int64_t denominator, std::int64_t* remainder);
