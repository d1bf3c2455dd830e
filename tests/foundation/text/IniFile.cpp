/*
 * Exercises IniFile as a sorted store of sections, keys and values that reads, changes and writes
 * INI text. Most checks compare toString with an exact text, which pins down order, blank lines
 * and escapes together. Round trips through random and damaged texts then require that whatever
 * was read can be written and read again without a change.
 */
#include "foundation/text/IniFile.h"

#include <gtest/gtest.h>

#include <climits>
#include <random>
#include <tuple>

#include "support/TemporaryFolder.h"

namespace {

IniFile parse(std::string_view text) {
    IniFile ini;
    ini.setFromString(text);
    return ini;
}

}  // namespace

TEST(IniFile, WritesWhatItRead) {
    // Sections and keys come out in byte order, so P10 stands before P2, and a section that
    // appears twice is merged with the later value winning. The last line may lack a line break
    // but not its equals sign. Written values are escaped: the backslash is doubled and = becomes
    // \2, so C:\data=1 turns into C:\\data\21.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", ""},
        {"a = 1\n[S]\nb = x\\ y", "a = 1\n\n[S]\nb = x\\ y\n\n"},
        {"[P2]\nb=1\n[P10]\na=2\n[P2]\na=3\nb=4\n", "[P10]\na = 2\n\n[P2]\na = 3\nb = 4\n\n"},
        {"path = C:\\data=1\r\n", "path = C:\\\\data\\21\n\n"},
        {"a = 1\nlast", "a = 1\n\n"},
        {"\xEF\xBB\xBF[S]\na = 1\n", "[S]\na = 1\n\n"},  // a byte order mark
        {"[empty]\n", ""},
    };
    for (const auto& [text, written] : cases) EXPECT_EQ(parse(text).toString(), written) << text;
}

TEST(IniFile, AnswersDefaultsForWhatIsMissing) {
    IniFile ini = parse("a = 1\n[S]\nb =\n");
    const std::string other = "other";
    EXPECT_EQ(ini.get("", "a", other), "1");
    // A key with an empty value is present, so the default does not replace it.
    EXPECT_EQ(ini.get("S", "b", other), "");
    // The answer is a reference to the caller's default itself, so the default has to live as long
    // as the answer is used.
    EXPECT_EQ(&ini.get("S", "c", other), &other);
    EXPECT_EQ(ini.get("T", "a", "text"), "text");
    EXPECT_EQ(ini.get("T", "a"), "");
    EXPECT_EQ(ini.getInt("S", "c"), 0);
    EXPECT_TRUE(ini.getSection("T").empty());
    EXPECT_TRUE(ini.isAvailable("S", "b"));
    EXPECT_FALSE(ini.isAvailable("S", "a"));
    // The lookups in T above must not have created the section.
    EXPECT_FALSE(ini.isSectionAvailable("T"));
}

TEST(IniFile, AnswersNumbersAndFlags) {
    // Numbers are read from the start of the text and the rest is ignored. Whole numbers lose
    // their fraction and stop at INT_MAX. The flag agrees with the whole number, which is why 0.5
    // and yes are both false.
    const std::tuple<const char*, int, double, bool> cases[] = {
        {"", 0, 0, false},
        {"0", 0, 0, false},
        {"1", 1, 1, true},
        {" -2.5 m", -2, -2.5, true},
        {"0.5", 0, 0.5, false},
        {"yes", 0, 0, false},
        {"99999999999", INT_MAX, 99999999999, true},
    };
    for (const auto& [text, whole, number, flag] : cases) {
        IniFile ini;
        ini.set("S", "a", text);
        EXPECT_EQ(ini.getInt("S", "a"), whole) << text;
        EXPECT_EQ(ini.getDouble("S", "a"), number) << text;
        EXPECT_EQ(ini.getFlag("S", "a"), flag) << text;
    }
}

TEST(IniFile, AddsAText) {
    IniFile ini = parse("a = 1\nb = 2\n[S]\nc = 3\n");
    // A second text is added to what is there: b is replaced, while a and c stay.
    ini.setFromString("b = 4\n[T]\nd = 5\n");
    EXPECT_EQ(ini.toString(), "a = 1\nb = 4\n\n[S]\nc = 3\n\n[T]\nd = 5\n\n");
}

TEST(IniFile, MovesAndRemovesSections) {
    IniFile ini = parse("[A]\na = 1\n[B]\nb = 2\n");
    ini.moveSection("A", "B");
    // The moved section replaces its target, so b is gone.
    EXPECT_EQ(ini.toString(), "[B]\na = 1\n\n");
    // Moving a section onto itself must not lose it, as removing the target first would.
    ini.moveSection("B", "B");
    EXPECT_EQ(ini.get("B", "a"), "1");
    // A missing source counts as an empty one and empties the target.
    ini.moveSection("missing", "B");
    EXPECT_EQ(ini.toString(), "[B]\n\n");
    ini.setSection("B", {{"c", "3"}});
    ini.removeSection("missing");
    EXPECT_EQ(ini.toString(), "[B]\nc = 3\n\n");
    ini.removeSection("B");
    EXPECT_FALSE(ini.isSectionAvailable("B"));
}

TEST(IniFile, IteratesOverAllSections) {
    IniFile ini = parse("b = 2\na = 1\n[S]\nc = 3\n");
    // An empty section that was set directly is visited, unlike one that was only read from a
    // text.
    ini.setSection("Empty", {});
    std::string seen;
    const auto place = ini.createNewIterator();
    for (; place->isSectionAvail(); place->gotoNextSection()) {
        seen += "[" + place->getCurrentSection() + "]";
        for (; place->isValueAvail(); place->gotoNextValue())
            seen += place->getCurrentKey() + place->getCurrentValue();
    }
    EXPECT_EQ(seen, "[]a1b2[Empty][S]c3");
    // Stepping beyond the last section must be harmless and leave no value to read.
    place->gotoNextSection();
    EXPECT_FALSE(place->isValueAvail());
    EXPECT_FALSE(IniFile().createNewIterator()->isSectionAvail());
}

TEST(IniFile, SavesAndLoadsEveryText) {
    const TemporaryFolder folder;
    std::mt19937 random(1);
    const auto text = [&random](int shortest) {
        // Contains the characters that need escapes and those that form escape codes, so that a
        // text such as \0 has to survive as itself. The last byte is half of a UTF-8 character.
        constexpr std::string_view alphabet = " \t\r\n#;[]=\\012tnrab\xC3";
        std::string result(shortest + random() % 6, '\0');
        for (char& c : result) c = alphabet[random() % alphabet.size()];
        return result;
    };
    IniFile ini;
    // Section names of at most two characters meet often, which mixes new and existing sections.
    // Keys have at least one character because empty ones are not written.
    for (int i = 0; i < 20000; ++i) ini.set(text(0).substr(0, 2), text(1), text(0));
    ASSERT_TRUE(ini.save(folder.path("a.ini")));
    EXPECT_TRUE(IniFile(folder.path("a.ini")).getSections() == ini.getSections());
}

TEST(IniFile, SkipsEmptyKeysWhenWriting) {
    IniFile ini;
    ini.set("S", "", "lost");
    ini.set("S", "a", "1");
    EXPECT_EQ(ini.toString(), "[S]\na = 1\n\n");
}

TEST(IniFile, SaysWhenItCannotSaveOrLoad) {
    const TemporaryFolder folder;
    // Saving does not create missing folders. A missing file, or a folder in place of a file,
    // loads as no sections.
    EXPECT_FALSE(parse("a = 1").save(folder.path("missing/a.ini")));
    EXPECT_TRUE(IniFile(folder.path("missing.ini")).getSections().empty());
    EXPECT_TRUE(IniFile(folder.path()).getSections().empty());
}

// Whatever a damaged file reads as, it must read the same once it has been saved.
TEST(IniFile, ReadsDamagedTexts) {
    std::string text = "major = 3\nname = a\\ b\n# note\n";
    for (int i = 0; i < 20; ++i)
        text += "[P" + std::to_string(i) + "]\r\npath = C:\\\\data\\2\nx\\ y = -1.5\n\n";

    std::mt19937 random(1);
    for (int i = 0; i < 5000; ++i) {
        std::string damaged = text;
        // Up to eight errors remove at most 19 bytes each, 152 in all, from a text of over 700. It
        // therefore never becomes empty, which the remainder by its size relies on.
        for (int errors = 1 + random() % 8; errors > 0; --errors) {
            const std::size_t at = random() % damaged.size();
            switch (random() % 3) {
                case 0:
                    damaged[at] = static_cast<char>(random());
                    break;
                case 1:
                    damaged.erase(at, random() % 20);
                    break;
                case 2:
                    damaged.insert(at, damaged.substr(random() % damaged.size(), random() % 20));
                    break;
            }
        }
        const IniFile ini = parse(damaged);
        // The damaged text itself need not come back, only the sections that were read from it.
        ASSERT_TRUE(parse(ini.toString()).getSections() == ini.getSections()) << damaged;
    }
}
