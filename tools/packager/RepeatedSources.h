#pragma once

#include <compare>
#include <cstddef>
#include <string>
#include <vector>

/// Finds sources that hold much the same, such as last year's airspace beside this year's: the map would show
/// each field twice.
class RepeatedSources {
public:
    /// What is added from now on stands in this one.
    void begin(const std::string& path) { paths_.push_back(path); }
    /// An element or a row of a table, by what the next edition leaves as it is.
    void add(const std::string& entry);

    /// A line for each two that share more than half of the smaller one's entries. Countries share a few at
    /// their border.
    std::string describe();

private:
    struct Entry {
        std::size_t digest, source;
        auto operator<=>(const Entry&) const = default;
    };

    std::vector<std::string> paths_;
    std::vector<Entry> entries_;
};
