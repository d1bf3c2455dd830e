#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/Member.h"

/// What a pilot takes to another device, each item as the text that its manager exports. An empty item isn't
/// there.
struct UserData {
    std::string logbook, flightPlans, aircrafts;

    struct Item {
        const char* name;  // in the file and on the server
        Member<UserData, std::string> text;
    };
    static constexpr Item items[] = {{"export.logbook", &UserData::logbook},
                                     {"export.flightplans", &UserData::flightPlans},
                                     {"export.aircrafts", &UserData::aircrafts}};

    std::string toFile() const;
    /// Nothing when the text is cut off anywhere, or that of another kind of file.
    static std::optional<UserData> fromFile(std::string_view text);

    /// Empties the items that don't hold what they should: replacing anything by them would only delete it.
    void dropUnusableItems();

    bool operator==(const UserData&) const = default;
};
