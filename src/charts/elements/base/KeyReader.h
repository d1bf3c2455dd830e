#pragma once

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/geo/earth.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

/// Reads what KeyWriter writes, or the user. A missing key or one without a number gives 0 or an empty text,
/// but a position that isn't on earth: a wrong place is worse than none.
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
    void flag(std::string_view key, auto& value) const { value = ini_.getFlag(section_, key); }
    void position(ChartPosition& position, const std::string& prefix = {}) const {
        position = {getDegrees(prefix + "Long"), getDegrees(prefix + "Lat")};
    }
    void optionalPosition(const std::string& suffix, ChartPosition& position, std::uint8_t& present) const {
        position = {getDegrees("Long" + suffix), getDegrees("Lat" + suffix)};
        present = isOnEarth(position);
        if (!present) position = {};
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
        return std::min<std::size_t>(std::max(ini_.getInt(section_, key), 0), mostItems + maxMissingItems);
    }

    /// Not a number unless the whole text is one; only blanks may stand around it.
    double getDegrees(std::string_view key) const {
        constexpr char blanks[] = " \t";
        std::string_view text = getText(key);
        text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
        text = text.substr(0, text.find_last_not_of(blanks) + 1);
        if (text.starts_with('+')) text.remove_prefix(1);
        double degrees = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), degrees);
        const bool isNumber = error == std::errc() && end == text.data() + text.size();
        return isNumber ? degrees : std::numeric_limits<double>::quiet_NaN();
    }

private:
    const IniFile& ini_;
    std::string section_;
};
