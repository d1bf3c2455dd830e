#include "updates/UserData.h"

#include <algorithm>

#include "aircraft/LogbookManager.h"
#include "foundation/text/IniFile.h"

static IniFile parse(std::string_view text) {
    IniFile ini;
    ini.setFromString(text);
    return ini;
}

std::string UserData::toFile() const {
    IniFile ini;
    for (const Item& item : items) ini.set("", item.name, this->*item.text);
    return ini.toString();
}

std::optional<UserData> UserData::fromFile(std::string_view text) {
    // Each item is a line. A byte 0, as after a power cut, would hide the rest.
    if (!text.ends_with('\n') || text.find('\0') != text.npos) return {};
    const IniFile ini = parse(text);
    UserData data;
    for (const Item& item : items) {
        if (!ini.isAvailable("", item.name)) return {};
        data.*item.text = ini.get("", item.name);
    }
    return data;
}

void UserData::dropUnusableItems() {
    if (!LogbookManager::isLogbook(logbook)) logbook.clear();
    const auto isNamed = [](const auto& section) { return !section.first.empty(); };
    if (std::ranges::none_of(parse(flightPlans).getSections(), isNamed)) flightPlans.clear();
    if (parse(aircrafts).getInt("", "aircraftCount") <= 0) aircrafts.clear();
}
