#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "charts/Frequency.h"
#include "foundation/files/ByteReader.h"
#include "foundation/geo/ChartPosition.h"

/// Reads what RecordWriter writes. The byte reader fails when the record ends early, when a count reaches
/// beyond it, and when a position isn't on earth.
class RecordReader {
public:
    explicit RecordReader(ByteReader& bytes) : bytes_(bytes) {}

    void operator()(auto&... fields) { (read(fields), ...); }
    void latitudeFirst(ChartPosition& position);
    void optional(ChartPosition& position, std::uint8_t& present);
    template <class Value>
    void byte(Value& value) {
        value = static_cast<Value>(bytes_.little<std::uint8_t>());
    }

private:
    template <class Field>
    void read(Field& field) {
        if constexpr (std::is_enum_v<Field>)
            field = static_cast<Field>(bytes_.little<std::underlying_type_t<Field>>());
        else if constexpr (std::is_arithmetic_v<Field>)
            field = bytes_.little<Field>();
        else
            field.read(*this);
    }
    template <class Item>
    void read(std::vector<Item>& items) {
        const std::size_t count = readCount();
        items.clear();
        items.reserve(std::min(count, bytes_.left() / sizeof(Item)));  // the count may be damaged
        while (items.size() < count && bytes_.ok()) read(items.emplace_back());
    }
    void read(std::string& text) { text = bytes_.text(readCount()); }
    void read(ChartPosition& position);
    void read(Frequency& frequency) { (*this)(frequency.megahertz, frequency.thousandths); }
    /// Leaves out groups without a frequency.
    void read(FrequencyMap& groups);
    std::size_t readCount() { return bytes_.little<std::uint32_t>(); }

    void check(ChartPosition& position);

    ByteReader& bytes_;
};
