#include "foundation/math/divMod.h"

std::uint64_t divMod(std::uint64_t numerator, std::uint64_t denominator, std::uint64_t* remainder) {
    if (denominator == 0) return 0;
    if (remainder) *remainder = numerator % denominator;
    return numerator / denominator;
}

std::int64_t divMod(std::int64_t numerator, std::int64_t denominator, std::int64_t* remainder) {
    const auto magnitude = [](std::int64_t value) {
        return value < 0 ? 0 - static_cast<std::uint64_t>(value) : static_cast<std::uint64_t>(value);
    };
    std::uint64_t rest = 0;
    const std::uint64_t quotient = divMod(magnitude(numerator), magnitude(denominator), &rest);
    if (remainder && denominator != 0) *remainder = static_cast<std::int64_t>(rest);
    return static_cast<std::int64_t>((numerator < 0) != (denominator < 0) ? 0 - quotient : quotient);
}
