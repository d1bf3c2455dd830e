// What the program's sources name, the installation has.

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>

#include "foundation/Counted.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/utf8.h"
#include "support/TemporaryFolder.h"

namespace {

using Findings = std::map<std::string, std::string>;

/// The two groups of each match in the sources. Only lines with the word are searched, which is much faster.
Findings findInSources(const std::string& word, const std::string& pattern) {
    const std::regex expression(pattern);
    Findings found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(AURILON_SOURCE "/src")) {
        if (!entry.is_regular_file()) continue;
        const std::string text = readBytes(entry.path());
        for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at)) {
            // On the first line rfind finds no line break and returns npos. Adding 1 wraps that to
            // 0, the start of the text.
            const std::size_t start = text.rfind('\n', at) + 1;
            // Moving on to the end of the line means that a line with several hits is searched
            // once. After a last line without a break this is npos, which ends the loop.
            at = text.find('\n', at);
            // The line needs a variable of its own, because the regex iterator keeps pointing into
            // it.
            const std::string line = text.substr(start, at - start);
            // A pattern with a single group leaves the value empty. A name found again replaces
            // the earlier entry.
            for (std::sregex_iterator match(line.begin(), line.end(), expression), end; match != end; ++match)
                found[match->str(1)] = match->str(2);
        }
    }
    return found;
}

void expectInstalled(const Findings& names, const std::string& folder, const std::string& extension = "") {
    // A pattern that no longer fits the sources would find nothing, and the loop below would then
    // pass without checking a file.
    EXPECT_FALSE(names.empty());
    for (const auto& [name, unused] : names)
        EXPECT_TRUE(std::filesystem::exists(AURILON_HOME "/" + folder + name + extension)) << name;
}

/// Keys and English phrases of all tables of phrases in the sources.
Findings findPhrases() {
    // The key may contain colons, as in Aircraft::NAME. The phrase ends at the next quotation mark
    // and is kept as the source spells it, escapes included.
    const std::regex pair(R"re(\{L"([\w:]+)",\s*L"([^"]*)")re");
    Findings found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(AURILON_SOURCE "/src")) {
        if (entry.path().extension() != ".cpp") continue;
        const std::string text = readBytes(entry.path());
        const std::size_t begin = text.find("const ConstantLanguagePhrases ");
        if (begin == text.npos) continue;
        // The table ends at the first closing brace and semicolon at the end of a line. One table
        // is read from each file.
        const std::string table = text.substr(begin, text.find("};\n", begin) - begin);
        for (std::sregex_iterator match(table.begin(), table.end(), pair), end; match != end; ++match)
            found[match->str(1)] = match->str(2);
    }
    return found;
}

}  // namespace

TEST(NamedInCode, EveryHelpPageIsInstalled) {
    expectInstalled(findInSources(".hti\"", R"re("(\w+\.hti)")re"), "media/doc/");
}

TEST(NamedInCode, EveryPictureIsInstalled) {
    // These names already contain their folder and extension, so both are left empty. The calls
    // below name the bare picture, and the rest is added.
    expectInstalled(findInSources("\"media/", R"re("(media/[\w/]+\.\w+)")re"), "");
    expectInstalled(findInSources("Picture(\"", R"re(Picture\("(\w+)"\))re"), "media/", ".png");
    expectInstalled(findInSources("loadTexture(\"", R"re(loadTexture\("(\w+)"\))re"), "media/", ".png");
    expectInstalled(findInSources("Icon\"", R"re("(\w+Icon)")re"), "media/", ".png");
}

TEST(NamedInCode, EveryPhraseIsTranslated) {
    const Findings english = findPhrases();
    // Two keys known to exist show that the search did reach the tables, before anything is
    // concluded from them.
    ASSERT_TRUE(english.contains("Aircraft::NAME") && english.contains("Place::ROOT"));
    const Counted<irr::IrrlichtDevice> device(irr::createDevice(irr::video::EDT_NULL));
    // The language settings go into a folder of the test's own. It is declared before the manager
    // and so outlives it.
    const TemporaryFolder home;
    LanguageManager languages(*device->getFileSystem(), AURILON_HOME "/media/GUI/lang",
                              home.path("language.ini"), 0);
    ASSERT_GE(languages.getLanguageCount(), 2u);
    // The loop starts after language 0 and ends when changeLanguage refuses a number.
    for (unsigned language = 1; languages.changeLanguage(language); ++language) {
        for (const auto& [key, original] : english) {
            const std::wstring wideKey = convertUtf8ToWString(key);
            // The fallback phrase is empty, so a key without a translation shows up as an empty
            // phrase.
            const ConstantLanguagePhrases missing{{wideKey, L""}};
            const std::wstring phrase = languages.getPhrases()->getPhrase(wideKey, &missing);
            EXPECT_FALSE(phrase.empty()) << key;
            // Only the labels of settings forms have a backslash before their commas.
            if (phrase.find(L'\\') != phrase.npos) {
                // The original is source text, where a backslash is written twice. The literal
                // here therefore stands for two backslashes and a comma, while the loaded phrase
                // has a single one.
                EXPECT_NE(original.find("\\\\,"), original.npos) << key;
            }
        }
    }
}

TEST(WelcomePage, HasItsPictures) {
    const std::string page = readBytes(AURILON_HOME "/media/welcome.aml");
    const std::regex source(R"re(src="([^"]+)")re");
    // Only the keys are needed. Naming a key in the loop below creates its entry with an empty
    // value, and a picture used twice is checked once.
    Findings pictures;
    for (std::sregex_iterator match(page.begin(), page.end(), source), end; match != end; ++match)
        pictures[match->str(1)];
    expectInstalled(pictures, "media/");
}
