/*
 * Reads and writes an aircraft as one section of an ini file and manages its checklists. The table
 * of numbers drives both directions, so they agree on the keys. A checklist takes two keys, such
 * as L0.Name for its name and L0 for its items with a separator between them, and ListCount tells
 * how many to read. Lists are addressed by their index, which shifts when an earlier one is
 * removed.
 */
#include "aircraft/Aircraft.h"

#include <algorithm>
#include <utility>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

namespace {

constexpr char itemSeparator = '|';
constexpr int mostCheckLists = 1000;  // a damaged number must not fill the memory

// A whole number is saved only if it's listed here. The texts are the keys in existing files:
// after a change, the old values would no longer be found.
constexpr std::pair<const char*, int Aircraft::*> numbers[] = {
    {"Vso", &Aircraft::Vso}, {"Vs", &Aircraft::Vs},   {"Vfe", &Aircraft::Vfe},
    {"Vno", &Aircraft::Vno}, {"Vne", &Aircraft::Vne}, {"Vsse", &Aircraft::Vsse},
    {"Vbe", &Aircraft::Vbe}, {"Vbg", &Aircraft::Vbg}, {"icaoAddress", &Aircraft::icaoAddress},
};

std::vector<std::string> splitItems(const std::string& text) {
    return parseSeparatedString(text + itemSeparator, itemSeparator);  // keeps an empty last item
}

std::string joinItems(const std::vector<std::string>& items) {
    std::string text;
    for (const std::string& item : items) {
        // Compares addresses, not texts: {"a", "a"} has to become "a|a", although the second item
        // equals the first.
        if (&item != &items.front()) text += itemSeparator;
        text += item;
    }
    return text;
}

}  // namespace

void Aircraft::readFromIni(const IniFile& ini, const std::string& section) {
    const auto get = [&](const std::string& key) -> const std::string& { return ini.get(section, key); };
    Name = get("Name");
    for (const auto& [key, number] : numbers) this->*number = ini.getInt(section, key);
    inverseGlideRatio = ini.getDouble(section, "inverseGlideRatio");
    callsign = get("callsign");

    // The object may have been filled before, and reading replaces its lists.
    checkLists_.clear();
    // A negative count passes the limit, but the loop then doesn't run.
    const int count = std::min(ini.getInt(section, "ListCount"), mostCheckLists);
    for (int i = 0; i < count; ++i) {
        const std::string key = "L" + std::to_string(i);
        checkLists_.push_back({get(key + ".Name"), splitItems(get(key))});
    }
}

void Aircraft::writeToIni(IniFile& ini, const std::string& section) const {
    ini.set(section, "Name", Name);
    for (const auto& [key, number] : numbers) ini.set(section, key, std::to_string(this->*number));
    ini.set(section, "inverseGlideRatio", convertToString(inverseGlideRatio));
    ini.set(section, "callsign", callsign);

    ini.set(section, "ListCount", std::to_string(checkLists_.size()));
    // Numbered without gaps from 0, as readFromIni() expects. Keys of lists beyond the new count
    // may remain in the section; ListCount keeps them from being read.
    for (std::size_t i = 0; i < checkLists_.size(); ++i) {
        const std::string key = "L" + std::to_string(i);
        ini.set(section, key + ".Name", checkLists_[i].name);
        ini.set(section, key, joinItems(checkLists_[i].items));
    }
}

CheckList* Aircraft::getCheckList(int index) { return isCheckList(index) ? &checkLists_[index] : nullptr; }

int Aircraft::createCheckList() {
    checkLists_.emplace_back();
    return getCheckListCount() - 1;
}

void Aircraft::removeCheckList(int index) {
    if (isCheckList(index)) checkLists_.erase(checkLists_.begin() + index);
}

void Aircraft::mergeCheckLists(const Aircraft& other) {
    // The search covers lists added a moment ago, so of two with the same name in `other` only the
    // first comes over. An existing list keeps its items, even if the other's differ.
    for (const CheckList& list : other.checkLists_)
        if (std::ranges::find(checkLists_, list.name, &CheckList::name) == checkLists_.end())
            checkLists_.push_back(list);
}
