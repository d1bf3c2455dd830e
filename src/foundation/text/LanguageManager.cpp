/*
 * Reads the list of languages, keeps the chosen index in a settings file and loads the phrases
 * that go with it. The constructor settles list and choice; changeLanguage() later stores a new
 * index and replaces the phrases. translate() reaches them through the global lmgr, and makes do
 * with the English table when that is null.
 */
#include "foundation/text/LanguageManager.h"

#include "foundation/text/UnicodeCfgParser.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

LanguageManager* lmgr = nullptr;

// Members are initialised in the order of their declaration, so directory_ has to be declared
// before languages_, and both languages_ and settings_ before the body uses them; current_ also
// needs settings_ before it.
LanguageManager::LanguageManager(irr::io::IFileSystem& fileSystem, const std::string& directory,
                                 const std::string& settingsPath, unsigned defaultIndex)
    : fileSystem_(fileSystem),
      directory_(appendMissingPathDelimeter(directory)),
      settingsPath_(settingsPath),
      settings_(settingsPath),
      languages_(readLanguages(fileSystem, directory_ + "languages.cfg")),
      current_(convertStringTo<unsigned>(settings_.get("", "langIndex", convertToString(defaultIndex)))),
      phrases_{} {
    // An index beyond the list falls back to the first language. readPhrases() may use current_
    // only after this, so phrases_ starts empty.
    if (current_ >= languages_.size()) current_ = 0;
    phrases_ = readPhrases();
}

std::vector<LanguageManager::LanguageDef> LanguageManager::readLanguages(irr::io::IFileSystem& fileSystem,
                                                                         const std::string& path) {
    UnicodeCfgParser parser(2);
    parser.parseFromUTF8File(&fileSystem, path);
    std::vector<LanguageDef> languages;
    // The first column is the directory, turned into UTF-8 for the path; the second is the name
    // and stays wide.
    for (const auto& line : parser.getResult())
        languages.push_back({convertWStringToUtf8String(line[0]), line[1]});
    return languages;
}

ConstantLanguagePhrases LanguageManager::readPhrases() const {
    // With an empty list current_ is 0, which is no index into it.
    if (languages_.empty()) return {};
    return {&fileSystem_, directory_ + languages_[current_].directory + "/phrases.bla"};
}

std::wstring LanguageManager::getLanguageName(unsigned index) const {
    return index < languages_.size() ? languages_[index].name : L"";
}

std::string LanguageManager::getLanguageDirectoryName(unsigned index) const {
    return index < languages_.size() ? languages_[index].directory : "";
}

bool LanguageManager::changeLanguage(unsigned index) {
    // False for the current language too, so true means that the phrases were read anew.
    if (index == current_ || index >= languages_.size()) return false;
    current_ = index;
    settings_.set("", "langIndex", convertToString(index));
    std::ignore = settings_.save(settingsPath_);  // else it lasts until the program ends
    // Must follow the change of current_, by which readPhrases() finds the directory.
    phrases_ = readPhrases();
    return true;
}

std::wstring translate(const std::wstring& key, const ILanguagePhrases& english,
                       const std::vector<std::wstring>& arguments) {
    // Without a manager the English table is its own fallback, so a key that it lacks is looked up
    // there twice.
    const ILanguagePhrases& phrases = lmgr ? *lmgr->getPhrases() : english;
    return phrases.getPhrase(key, arguments, &english);
}
