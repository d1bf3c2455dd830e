/*
 * Shows how phrases are looked up and filled, first from lists in the code and then from a file. A
 * lookup tries the phrases themselves, then the fallback if there is one, and finally answers the
 * key, so a missing translation stays visible. The null video driver supplies a file system
 * without opening a window.
 */
#include "foundation/text/ConstantLanguagePhrases.h"

#include <gtest/gtest.h>

#include <memory>

#include "foundation/irrlicht.h"
#include "support/TemporaryFolder.h"

TEST(ConstantLanguagePhrases, FillsPlaceholders) {
    // A phrase acts as pieces of text with one argument behind each. A%sB%sC has three pieces, so
    // a third argument lands at the end and a fourth is lost, while missing ones leave nothing.
    // The plain form is the first piece alone. An inserted %s is not filled again.
    const struct {
        const wchar_t* phrase;
        std::vector<std::wstring> arguments;
        const wchar_t *filled, *plain;
    } cases[] = {
        {L"Hello %s!", {L"World"}, L"Hello World!", L"Hello "},
        {L"Hello %s!", {}, L"Hello !", L"Hello "},
        {L"A%sB%sC", {L"x", L"y"}, L"AxByC", L"A"},
        {L"A%sB%sC", {L"x", L"y", L"z", L"lost"}, L"AxByCz", L"A"},
        {L"A%sB%sC", {L"x"}, L"AxBC", L"A"},
        {L"100%% %d%", {}, L"100% d%", L"100% d%"},
        {L"%s%s", {L"%s", L"y"}, L"%sy", L""},
        {L"", {}, L"", L""},
    };
    for (const auto& [phrase, arguments, filled, plain] : cases) {
        const ConstantLanguagePhrases phrases{{L"key", phrase}};
        EXPECT_EQ(phrases.getPhrase(L"key", arguments, nullptr), filled);
        EXPECT_EQ(phrases.getPhrase(L"key", nullptr), plain);
    }
}

TEST(ConstantLanguagePhrases, AsksTheFallbackThenAnswersTheKey) {
    // The key A is given twice and the later phrase wins.
    const ConstantLanguagePhrases german{{L"A", L"alt"}, {L"A", L"neu %s"}};
    const ConstantLanguagePhrases english{{L"A", L"new"}, {L"B", L"both %s"}};
    const std::vector<std::wstring> argument{L"x"};
    EXPECT_EQ(german.getPhrase(L"A", argument, &english), L"neu x");
    EXPECT_EQ(german.getPhrase(L"B", argument, &english), L"both x");
    // A phrase from the fallback is cut at its placeholder just like one of its own.
    EXPECT_EQ(german.getPhrase(L"B", &english), L"both ");
    EXPECT_EQ(german.getPhrase(L"C", argument, &english), L"C");
    EXPECT_EQ(german.getPhrase(L"B", nullptr), L"B");
}

TEST(ConstantLanguagePhrases, ReadsPhraseFiles) {
    const TemporaryFolder folder;
    // The file is UTF-8. A backslash keeps a comma or semicolon within the phrase, and \n stands
    // for a line break.
    writeBytes(folder.path("phrases.bla"), "Aircraft::A,Gr\xC3\xBC\xC3\x9F\\, %s\\;\\n;\nAircraft::B,b;\n");
    const std::unique_ptr<irr::IrrlichtDevice, void (*)(irr::IrrlichtDevice*)> device(
        irr::createDevice(irr::video::EDT_NULL), [](irr::IrrlichtDevice* closed) { closed->drop(); });

    const ConstantLanguagePhrases phrases(device->getFileSystem(), folder.path("phrases.bla"));
    EXPECT_EQ(phrases.getPhrase(L"Aircraft::A", {L"x"}, nullptr), L"Gr\u00FC\u00DF, x;\n");
    EXPECT_EQ(phrases.getPhrase(L"Aircraft::B", nullptr), L"b");
    // A file that cannot be read leaves no phrases, so the key comes back.
    const ConstantLanguagePhrases missing(device->getFileSystem(), folder.path("missing.bla"));
    EXPECT_EQ(missing.getPhrase(L"Aircraft::B", nullptr), L"Aircraft::B");
}
