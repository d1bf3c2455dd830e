/*
 * Makes elements findable by name. insertInTrie() enters each name of an element in several
 * spellings under one id, and findInTrie() tries the letter cases of a typed text against that
 * index. listWords() supplies further names from the parts of a longer one.
 */
#include "charts/elementNames.h"

#include <set>
#include <string>

#include "charts/IChartElement.h"
#include "charts/Trie.h"
#include "foundation/text/letterCase.h"
#include "foundation/text/plainSpelling.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

std::vector<std::string> listWords(std::string_view name) {
    // The search below compares single bytes, and the dash has three in UTF-8, so it is turned
    // into a hyphen first. The view refers to this string, which must outlive it.
    const std::string joined = replaceString(name, "–", "-");
    std::string_view text = joined;
    constexpr std::string_view separators = " \t#&'()*+,-./:;<=>[\\]_{|}~";
    std::vector<std::string> words;
    std::size_t end = text.find_first_of(separators);
    if (end == text.npos) return words;
    for (; end != text.npos; end = text.find_first_of(separators)) {
        // Adjacent separators give an empty piece, which is dropped here: "St. Gallen" yields "St"
        // and "Gallen".
        if (end >= 2) words.emplace_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    if (!text.empty()) words.emplace_back(text);
    return words;
}

void insertInTrie(Trie& names, const IChartElement& element, int id) {
    const int count = element.getTrieInsertionNameCount();
    for (int i = 0; i < count; ++i) {
        const std::string name = element.getTrieInsertionName(i);
        names.insert(convertStringToUpper(name), id);
        for (const std::string& spelling : listPlainSpellings(name)) names.insert(spelling, id);
    }
}

std::vector<int> findInTrie(const Trie& names, std::string_view text, int limit) {
    // Grows all possible spellings letter by letter, starting from the empty one.
    std::vector<std::string> spellings{""};
    for (const wchar_t letter : convertUtf8ToWString(text)) {
        std::vector<std::string> longer;
        // The set removes equal forms, so a digit is tried once. Dropping what isn't a prefix in
        // the index keeps the list from doubling with each letter; if none is left, the result is
        // empty.
        for (const wchar_t form : std::set{letter, toUpperCase(letter), toLowerCase(letter)})
            for (const std::string& spelling : spellings)
                if (std::string next = spelling + convertWStringToUtf8String({&form, 1});
                    names.isPrefix(next))
                    longer.push_back(std::move(next));
        spellings = std::move(longer);
    }
    std::vector<int> ids;
    for (const std::string& spelling : spellings) {
        const std::vector<int> matching = names.getMatching(spelling, limit);
        ids.insert(ids.end(), matching.begin(), matching.end());
    }
    return ids;
}
