#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>

/// Takes numbers and bytes from a buffer that may be short or hostile. Whatever reaches past its end gives 0
/// or nothing, and so does everything after that: a caller reads a whole record and checks ok() once.
class ByteReader {
public:
    constexpr explicit ByteReader(std::span<const std::uint8_t> buffer) : rest_(buffer) {}
    explicit ByteReader(std::string_view buffer)
        : rest_(reinterpret_cast<const std::uint8_t*>(buffer.data()), buffer.size()) {}

    /// The next number, its lowest byte first. Integers may take fewer bytes than their type has:
    /// little<std::int32_t, 3>() reads 24 bits with their sign.
    template <class Number, std::size_t size = sizeof(Number)>
    constexpr Number little() {
        return number<Number, size, false>();
    }

    /// The same with the highest byte first.
    template <class Number, std::size_t size = sizeof(Number)>
    constexpr Number big() {
        return number<Number, size, true>();
    }

    /// The next `count` bytes, as a view into the buffer.
    constexpr std::span<const std::uint8_t> bytes(std::size_t count) {
        if (count > rest_.size()) {
            fail();
            return {};
        }
        const auto taken = rest_.first(count);
        rest_ = rest_.subspan(count);
        return taken;
    }
    std::string_view text(std::size_t count) {
        const auto taken = bytes(count);
        return {reinterpret_cast<const char*>(taken.data()), taken.size()};
    }

    /// How many bytes are still to be read; 0 after a failure.
    constexpr std::size_t left() const { return rest_.size(); }

    constexpr bool ok() const { return ok_; }

    /// For a caller who finds that the bytes make no sense.
    constexpr void fail() {
        rest_ = {};
        ok_ = false;
    }

private:
    template <class Number, std::size_t size, bool highestFirst>
    constexpr Number number();

    std::span<const std::uint8_t> rest_;
    bool ok_ = true;
};

template <class Number, std::size_t size, bool highestFirst>
constexpr Number ByteReader::number() {
    static_assert(std::is_arithmetic_v<Number> && size >= 1 && size <= sizeof(Number) && size <= 8);
    const auto source = bytes(size);
    if (source.empty()) return 0;
    std::uint64_t value = 0;
    for (std::size_t i = 0; i < size; ++i) {
        value |= std::uint64_t{source[i]} << 8 * (highestFirst ? size - 1 - i : i);
    }
    if constexpr (std::is_floating_point_v<Number>) {
        static_assert(size == sizeof(Number));
        using Bits = std::conditional_t<size == 4, std::uint32_t, std::uint64_t>;
        return std::bit_cast<Number>(static_cast<Bits>(value));
    } else if constexpr (std::is_signed_v<Number>) {
        constexpr int unused = 64 - 8 * static_cast<int>(size);
        return static_cast<Number>(static_cast<std::int64_t>(value << unused) >> unused);
    } else {
        return static_cast<Number>(value);
    }
}
