/*
 * Splits each phrase at its placeholders when it is stored, so that a lookup only has to join the
 * parts with the arguments. Both constructors fill the table through insertPhrase(), where a later
 * phrase replaces an earlier one with the same key. For a missing key both forms of getPhrase()
 * ask the fallback, and give it no further fallback.
 */
#include "foundation/text/ConstantLanguagePhrases.h"

#include "foundation/text/UnicodeCfgParser.h"

ConstantLanguagePhrases::ConstantLanguagePhrases(
    std::initializer_list<std::pair<std::wstring_view, std::wstring_view>> phrases) {
    for (const auto& [key, phrase] : phrases) insertPhrase(key, phrase);
}

ConstantLanguagePhrases::ConstantLanguagePhrases(irr::io::IFileSystem* fileSystem, const std::string& path) {
    UnicodeCfgParser parser(2);
    parser.parseFromUTF8File(fileSystem, path);
    for (const auto& line : parser.getResult()) insertPhrase(line[0], line[1]);
}

void ConstantLanguagePhrases::insertPhrase(std::wstring_view key, std::wstring_view phrase) {
    // Even an empty phrase has one part, which back() here and front() in getPhrase() rely on.
    Parts parts(1);
    for (std::size_t i = 0; i < phrase.size(); ++i) {
        // A percent sign at the very end stays as text. Behind any other, a character but 's'
        // stands for itself: "100%% of %s" becomes the parts "100% of " and "".
        const bool isEscape = phrase[i] == L'%' && i + 1 < phrase.size();
        if (isEscape) ++i;
        if (isEscape && phrase[i] == L's')
            parts.emplace_back();
        else
            parts.back() += phrase[i];
    }
    phrases_[std::wstring(key)] = std::move(parts);
}

std::wstring ConstantLanguagePhrases::getPhrase(const std::wstring& key,
                                                const ILanguagePhrases* fallback) const {
    const auto found = phrases_.find(key);
    if (found != phrases_.end()) return found->second.front();
    return fallback ? fallback->getPhrase(key, nullptr) : key;
}

std::wstring ConstantLanguagePhrases::getPhrase(const std::wstring& key,
                                                const std::vector<std::wstring>& arguments,
                                                const ILanguagePhrases* fallback) const {
    const auto found = phrases_.find(key);
    if (found == phrases_.end()) return fallback ? fallback->getPhrase(key, arguments, nullptr) : key;
    std::wstring text;
    auto argument = arguments.begin();
    // When the arguments run out, the remaining places stay empty. The parts "a" and "b" with the
    // arguments "1", "2" and "3" give "a1b2"; the third is dropped.
    for (const std::wstring& part : found->second) {
        text += part;
        if (argument != arguments.end()) text += *argument++;  // a surplus one goes to the end
    }
    return text;
}
