#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "charts/Frequency.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/geo/ChartPosition.h"

/// Writes the fields of an element's record in a package: little-endian, each as wide as its type, texts and
/// lists behind an int32 count. RecordReader has the same operations, so a kind lists its fields once.
class RecordWriter {
public:
    explicit RecordWriter(ByteWriter& bytes) : bytes_(bytes) {}
    /// Begins the record of an element of that type.
    RecordWriter(ByteWriter& bytes, std::int32_t type) : bytes_(bytes) { write(type); }

    /// Positions have their longitude first.
    void operator()(const auto&... fields) { (write(fields), ...); }
    void latitudeFirst(const ChartPosition& position) { (*this)(position.latitude, position.longitude); }
    /// A position, then the byte that says whether it counts.
    void optional(const ChartPosition& position, std::uint8_t present) { (*this)(position, present); }
    /// Only the low 8 bits.
    void byte(auto value) { write(static_cast<std::uint8_t>(value)); }

private:
    template <class Field>
    void write(const Field& field) {
        if constexpr (std::is_enum_v<Field>)
            bytes_.little<std::underlying_type_t<Field>>(field);
        else if constexpr (std::is_arithmetic_v<Field>)
            bytes_.little<Field>(field);
        else
            field.write(*this);
    }
    template <class Item>
    void write(const std::vector<Item>& items) {
        writeCount(items.size());
        for (const Item& item : items) write(item);
    }
    void write(const std::string& text) {
        writeCount(text.size());
        bytes_.text(text);
    }
    void write(const ChartPosition& position) { (*this)(position.longitude, position.latitude); }
    void write(const Frequency& frequency) { (*this)(frequency.megahertz, frequency.thousandths); }
    void write(const FrequencyMap& groups) {
        writeCount(groups.size());
        for (const auto& [label, frequencies] : groups) (*this)(label, frequencies);
    }
    void writeCount(std::size_t count) { write(static_cast<std::uint32_t>(count)); }

    ByteWriter& bytes_;
};
