#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

/// Puts numbers and bytes one behind the other: what ByteReader takes apart. The type of each number has to
/// be named, since it decides the layout: writer.big<std::uint16_t>(port).
class ByteWriter {
public:
    /// The lowest byte first. Integers can be cut to their low bytes: little<std::int32_t, 3>(value).
    template <class Number, std::size_t size = sizeof(Number)>
    constexpr void little(std::type_identity_t<Number> value) {
        const std::uint64_t bits = toBits<Number, size>(value);
        for (std::size_t i = 0; i < size; ++i) bytes_ += static_cast<char>(bits >> 8 * i);
    }

    /// The highest byte first.
    template <class Number, std::size_t size = sizeof(Number)>
    constexpr void big(std::type_identity_t<Number> value) {
        const std::uint64_t bits = toBits<Number, size>(value);
        for (std::size_t i = size; i > 0; --i) bytes_ += static_cast<char>(bits >> 8 * (i - 1));
    }

    constexpr void bytes(std::span<const std::uint8_t> run) { bytes_.append(run.begin(), run.end()); }
    constexpr void text(std::string_view run) { bytes_ += run; }

    /// Starts anew in the same memory.
    constexpr void clear() { bytes_.clear(); }
    constexpr void reserve(std::size_t size) { bytes_.reserve(size); }

    constexpr const std::string& getBytes() const& { return bytes_; }
    constexpr std::string getBytes() && { return std::move(bytes_); }

private:
    template <class Number, std::size_t size>
    static constexpr std::uint64_t toBits(Number value) {
        static_assert(std::is_arithmetic_v<Number> && size >= 1 && size <= sizeof(Number) && size <= 8);
        if constexpr (std::is_floating_point_v<Number>) {
            static_assert(size == sizeof(Number));
            return std::bit_cast<std::conditional_t<size == 4, std::uint32_t, std::uint64_t>>(value);
        } else {
            return static_cast<std::uint64_t>(value);
        }
    }

    std::string bytes_;
};
