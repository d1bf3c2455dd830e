/*
 * Hashes each entry together with its source, then sorts by hash so that equal entries of
 * different sources stand side by side and can be counted for each pair.
 */
#include "packager/RepeatedSources.h"

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

void RepeatedSources::add(const std::string& entry) {
    // Needs a begin() before it, as the entry goes to the path added last.
    entries_.push_back({std::hash<std::string>()(entry), paths_.size() - 1});
}

std::string RepeatedSources::describe() {
    constexpr std::size_t fewest = 3;  // a file of one's own may hold a changed copy of a field or two
    std::ranges::sort(entries_);
    // An entry that a source repeats counts once, in its size as well as in what it shares.
    entries_.erase(std::ranges::unique(entries_).begin(), entries_.end());
    std::vector<std::size_t> sizes(paths_.size());
    std::map<std::pair<std::size_t, std::size_t>, std::size_t> common;  // by the places of two sources
    for (auto entry = entries_.begin(); entry != entries_.end(); ++entry) {
        ++sizes[entry->source];
        for (auto same = entry + 1; same != entries_.end() && same->digest == entry->digest; ++same)
            ++common[{entry->source, same->source}];
    }
    std::string lines;
    for (const auto& [pair, count] : common) {
        const auto& [one, other] = pair;
        // Of 5 and 9 entries, 3 common ones are enough, as 6 > 5. Of 6 and 9 they aren't.
        if (count >= fewest && 2 * count > std::min(sizes[one], sizes[other]))
            lines += (lines.empty() ? "" : "\n") + paths_[one] + " and " + paths_[other] +
                     " hold mostly the same. Keep only the newer one";
    }
    return lines;
}
