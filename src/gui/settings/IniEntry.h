#pragma once

#include <string>
#include <string_view>
#include <vector>

/// A setting of a component, as its form shows it: one key in a section of an ini document.
struct IniEntry {
    /// How the user chooses the value. It is stored as text, and `byDefault` counts until then.
    enum ValueType {
        INT,
        DOUBLE,
        STRING,
        BOOLEAN,       ///< "1" or "0".
        NOT_EDITABLE,  ///< Always gets the default.
        ONE_OF,        ///< The default lists the choices, as in "NM;km". The first one counts.
        COLOR_RGB,     ///< As in "0,0,128". Stored under key.R, key.G and key.B.
        COLOR_RGBA,    ///< As in "0,0,128,255", with key.A.
    };

    std::string key;
    std::wstring label;
    std::string byDefault;
    ValueType type;

    /// Entries from a text such as L"port,Port:,4000,INT;unit,Unit:,NM\\;km,ONE_OF;": key, label, default and
    /// the name of a value type, which is NOT_EDITABLE if there is none of that name.
    static std::vector<IniEntry> parse(std::wstring_view description);

    /// The default of a ONE_OF with these choices.
    template <class Words>
    static std::string joinChoices(const Words& words) {
        std::string choices;
        for (const auto& word : words) choices.append(choices.empty() ? "" : ";").append(word);
        return choices;
    }

    /// What counts until the user has chosen.
    std::string getFirstChoice() const { return byDefault.substr(0, byDefault.find(';')); }

    /// What a user may have typed so far into the field of such a value.
    static bool isCorrectType(std::wstring_view text, ValueType type);
};
