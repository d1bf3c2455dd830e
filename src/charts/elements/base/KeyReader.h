#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/geo/ChartPosition.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

/// Reads what KeyWriter writes. A missing key or one without a number gives 0 or an empty text.
class KeyReader {
public:
    explicit KeyReader(const IniFile& ini, std::string section = {})
        : ini_(ini), section_(std::move(section)) {}

    KeyReader inSection(std::string section) const { return KeyReader(ini_, std::move(section)); }
    const std::string& getText(std::string_view key) const { return ini_.get(section_, key); }

    /// 16-bit numbers saturate; bytes keep the low 8 bits.
    template <class Value>
    void operator()(std::string_view key, Value& value) const {
        const std::string& text = getText(key);
        if constexpr (std::is_same_v<Value, std::string>)
            value = text;
        else if constexpr (std::is_floating_point_v<Value> || sizeof(Value) > sizeof(int))
            value = convertStringTo<Value>(text);
        else if constexpr (sizeof(Value) == sizeof(std::int16_t))
            value = static_cast<Value>(std::clamp(convertStringTo<int>(text), INT16_MIN, INT16_MAX));
        else
            value = static_cast<Value>(convertStringTo<int>(text));
    }
    void flag(std::string_view key, auto& value) const { value = convertStringTo<int>(getText(key)) != 0; }
    void position(ChartPosition& position) const {
        (*this)("Long", position.longitude);
        (*this)("Lat", position.latitude);
    }
    void optional(std::string_view key, auto& value, std::uint8_t& present) const {
        (*this)(key, value);
        present = !getText(key).empty();
    }
    /// Makes the list that many new items.
    template <class Item>
    void count(std::string_view key, std::vector<Item>& items) const {
        items.assign(getCount(key), Item());
    }

    /// A negative count is 0. Items may lack their keys, but not so many that memory would run out.
    std::size_t getCount(std::string_view key) const {
        constexpr std::size_t maxMissingItems = 1000;
        const std::size_t mostItems = ini_.getSections().size() + ini_.getSection(section_).size();
        return std::min<std::size_t>(std::max(convertStringTo<int>(getText(key)), 0),
                                     mostItems + maxMissingItems);
    }

private:
    const IniFile& ini_;
    std::string section_;
};
