#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <tuple>
#include <type_traits>

#include "foundation/files/ByteReader.h"
#include "sensors/records/ISensorData.h"
#include "sensors/records/plausibility.h"

// Images are little-endian and have no gaps. Flags and enumerations take one byte.

template <class Value>
void writeField(ByteWriter& image, const Value& value) {
    if constexpr (std::is_enum_v<Value> || std::is_same_v<Value, bool>) {
        image.little<std::uint8_t>(static_cast<std::uint8_t>(value));
    } else {
        image.little<Value>(value);
    }
}

template <class Value, std::size_t count>
void writeField(ByteWriter& image, const std::array<Value, count>& values) {
    for (const Value& value : values) writeField(image, value);
}

template <class Value>
void readField(ByteReader& image, Value& value) {
    if constexpr (std::is_enum_v<Value> || std::is_same_v<Value, bool>) {
        value = static_cast<Value>(image.little<std::uint8_t>());
    } else {
        value = image.little<Value>();
    }
}

template <class Value, std::size_t count>
void readField(ByteReader& image, std::array<Value, count>& values) {
    for (Value& value : values) readField(image, value);
}

// The fields that std::tie() has put in a row.

template <class... Field>
void writeFields(ByteWriter& image, const std::tuple<Field&...>& fields) {
    std::apply([&](const auto&... field) { (writeField(image, field), ...); }, fields);
}

template <class... Field>
void readFields(ByteReader& image, const std::tuple<Field&...>& fields) {
    std::apply([&](auto&... field) { (readField(image, field), ...); }, fields);
}

template <class Value>
bool isPlausible(const Value& value) {
    if constexpr (std::is_floating_point_v<Value>) return areMeasurements(value);
    return true;
}

template <class Value, std::size_t count>
bool isPlausible(const std::array<Value, count>& values) {
    return std::ranges::all_of(values, [](const Value& value) { return isPlausible(value); });
}

/// A record whose image always has the same fields: those that Record::fields() ties together.
template <class Record>
class SensorRecord : public ISensorData {
public:
    std::optional<std::uint32_t> getTimeStamp() const override {
        const auto& self = static_cast<const Record&>(*this);
        if constexpr (requires { self.timeStamp; }) return self.timeStamp;
        return {};
    }

    [[nodiscard]] bool deserialize(std::string_view image) override {
        Record received = record();
        ByteReader reader(image);
        readFields(reader, received.fields());
        if (!reader.ok() || !received.canBeMeasured()) return false;
        record() = received;
        return true;
    }

    /// Records that know more about their values have a rule of their own.
    bool canBeMeasured() {
        return std::apply([](const auto&... field) { return (isPlausible(field) && ...); },
                          record().fields());
    }

protected:
    void write(ByteWriter& image) override { writeFields(image, record().fields()); }

private:
    Record& record() { return static_cast<Record&>(*this); }
};
