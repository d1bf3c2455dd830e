#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/geo/ChartPosition.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

/// Writes an element's fields into one section of its ini file. Fractions keep six significant digits.
/// KeyReader has the same operations, so a kind lists its keys once.
class KeyWriter {
public:
    explicit KeyWriter(IniFile& ini, std::string section = {}) : ini_(ini), section_(std::move(section)) {}

    KeyWriter inSection(std::string section) const { return KeyWriter(ini_, std::move(section)); }

    template <class Value>
    void operator()(std::string_view key, const Value& value) const {
        if constexpr (std::is_convertible_v<Value, std::string_view>)
            ini_.set(section_, key, std::string(value));
        else if constexpr (std::is_enum_v<Value>)
            (*this)(key, static_cast<int>(value));
        else
            ini_.set(section_, key, convertToString(+value));  // bytes and flags as numbers
    }
    void flag(std::string_view key, bool value) const { (*this)(key, value); }
    void position(const ChartPosition& position, const std::string& prefix = {}) const {
        (*this)(prefix + "Long", position.longitude);
        (*this)(prefix + "Lat", position.latitude);
    }
    void optionalPosition(const std::string& suffix, const ChartPosition& position,
                          std::uint8_t present) const {
        optional("Long" + suffix, position.longitude, present);
        optional("Lat" + suffix, position.latitude, present);
    }
    /// An empty text stands for an absent value.
    void optional(std::string_view key, const auto& value, std::uint8_t present) const {
        present ? (*this)(key, value) : (*this)(key, "");
    }
    template <class Item>
    void count(std::string_view key, const std::vector<Item>& items) const {
        (*this)(key, items.size());
    }

private:
    IniFile& ini_;
    std::string section_;
};
