#pragma once

#include <string>
#include <vector>

#include "foundation/text/ConstantLanguagePhrases.h"
#include "foundation/text/IniFile.h"

/// The installed languages, and the phrases of the one that the user chose. The directory holds a folder for
/// each and their list, "languages.cfg"; the folder's "phrases.bla" holds what is translated. Whoever shows a
/// text has it in English as well, so the folder of English needs no phrases. Main thread only.
class LanguageManager {
public:
    /// The settings file keeps the user's choice; the default index counts until there is one.
    LanguageManager(irr::io::IFileSystem& fileSystem, const std::string& directory,
                    const std::string& settingsPath, unsigned defaultIndex);

    /// Texts made earlier keep their language; the pointer stays good.
    const ILanguagePhrases* getPhrases() const { return &phrases_; }

    // A language's index is its line in the list.

    unsigned getLanguageCount() const { return static_cast<unsigned>(languages_.size()); }
    /// In the language itself. Empty for an index that there isn't.
    std::wstring getLanguageName(unsigned index) const;
    /// The language's folder, which also names its pages and manuals. Empty for an index that there isn't.
    std::string getLanguageDirectoryName(unsigned index) const;

    unsigned getCurrentLanguageIndex() const { return current_; }
    /// False when nothing changed: the language is in use already, or there is none of that index.
    bool changeLanguage(unsigned index);

private:
    struct LanguageDef {
        std::string directory;
        std::wstring name;
    };
    static std::vector<LanguageDef> readLanguages(irr::io::IFileSystem& fileSystem, const std::string& path);
    ConstantLanguagePhrases readPhrases() const;

    irr::io::IFileSystem& fileSystem_;
    const std::string directory_;  // ends with '/'
    const std::string settingsPath_;
    IniFile settings_;
    const std::vector<LanguageDef> languages_;
    unsigned current_;
    ConstantLanguagePhrases phrases_;
};

/// The application's one, set by its context; null before and after.
extern LanguageManager* lmgr;

/// The phrase in the user's language, else the one of `english`. Each "%s" in it takes an argument.
std::wstring translate(const std::wstring& key, const ILanguagePhrases& english,
                       const std::vector<std::wstring>& arguments = {});
