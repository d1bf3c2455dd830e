#pragma once

#include <string>
#include <vector>

/// Texts in the language of the user, by keys such as L"Aircraft::CHECKLIST_NAME". A key that this table
/// lacks is looked up in the fallback, which may be null; a key that nobody knows is its own text.
class ILanguagePhrases {
public:
    virtual ~ILanguagePhrases() = default;

    /// The text up to its first placeholder.
    virtual std::wstring getPhrase(const std::wstring& key, const ILanguagePhrases* fallback) const = 0;
    /// The arguments take the places of "%s" one after the other.
    virtual std::wstring getPhrase(const std::wstring& key, const std::vector<std::wstring>& arguments,
                                   const ILanguagePhrases* fallback) const = 0;
};
