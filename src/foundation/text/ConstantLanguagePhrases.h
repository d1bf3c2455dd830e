#pragma once

#include <initializer_list>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "foundation/text/ILanguagePhrases.h"

namespace irr::io {
class IFileSystem;
}

/// A table that is filled once. "%s" in a phrase is the place of an argument, "%%" a percent sign.
class ConstantLanguagePhrases : public ILanguagePhrases {
public:
    /// Pairs of key and phrase.
    ConstantLanguagePhrases(std::initializer_list<std::pair<std::wstring_view, std::wstring_view>> phrases);
    /// Lines of "key,phrase;" as UnicodeCfgParser reads them. Empty when there is no such file.
    ConstantLanguagePhrases(irr::io::IFileSystem* fileSystem, const std::string& path);

    void insertPhrase(std::wstring_view key, std::wstring_view phrase);

    std::wstring getPhrase(const std::wstring& key, const ILanguagePhrases* fallback) const override;
    std::wstring getPhrase(const std::wstring& key, const std::vector<std::wstring>& arguments,
                           const ILanguagePhrases* fallback) const override;

private:
    /// The texts around the placeholders: always one more than there are placeholders.
    using Parts = std::vector<std::wstring>;

    std::unordered_map<std::wstring, Parts> phrases_;
};
