/*
 * Runs LanguageManager on a temporary folder with a list of languages, a phrase file for German
 * only and a settings file. Each start builds a new manager on the same settings, as a new run of
 * the program would, so a stored choice can be seen to last. The phrase YES tells which language
 * is in use, with an English fallback for those without phrases.
 */
#include "foundation/text/LanguageManager.h"

#include <gtest/gtest.h>

#include <memory>

#include "foundation/irrlicht.h"
#include "support/TemporaryFolder.h"

class Languages : public testing::Test {
protected:
    Languages() {
        writeBytes(folder.path("languages.cfg"), "en,English;\nde,Deutsch;\n\xC3\xA9s,Espa\xC3\xB1ol;\n");
        std::filesystem::create_directory(folder.path("de"));
        writeBytes(folder.path("de/phrases.bla"), "YES,Ja;");
        // A decoy: a manager that looked for phrases under an empty folder name would find this
        // file and answer its text.
        writeBytes(folder.path("phrases.bla"), "YES,of no language;");
    }

    LanguageManager start(unsigned defaultIndex = 0) {
        return {*device->getFileSystem(), folder.path(), settings, defaultIndex};
    }

    // Yes means that the current language has no phrase of its own, and Ja that the German file
    // was read.
    static std::wstring yes(const LanguageManager& languages) {
        static const ConstantLanguagePhrases english{{L"YES", L"Yes"}};
        return languages.getPhrases()->getPhrase(L"YES", &english);
    }

    // The folder comes first because the path of the settings is made from it, and it is removed
    // last.
    const TemporaryFolder folder;
    const std::string settings = folder.path("language.ini");
    const std::unique_ptr<irr::IrrlichtDevice, void (*)(irr::IrrlichtDevice*)> device{
        irr::createDevice(irr::video::EDT_NULL), [](irr::IrrlichtDevice* closed) { closed->drop(); }};
};

TEST_F(Languages, AreListedWithTheirFolders) {
    const LanguageManager languages = start();
    ASSERT_EQ(languages.getLanguageCount(), 3u);
    EXPECT_EQ(languages.getLanguageName(2), L"Espa\u00F1ol");
    EXPECT_EQ(languages.getLanguageDirectoryName(2), "\xC3\xA9s");
    // An index behind the last language gives empty names instead of failing.
    EXPECT_EQ(languages.getLanguageName(3), L"");
    EXPECT_EQ(languages.getLanguageDirectoryName(3), "");
}

TEST_F(Languages, AChoiceLastsUntilTheNextStart) {
    LanguageManager languages = start();
    EXPECT_EQ(yes(languages), L"Yes");
    // Choosing the current language or one that does not exist returns false and must not write
    // the settings.
    EXPECT_FALSE(languages.changeLanguage(0));
    EXPECT_FALSE(languages.changeLanguage(3));
    EXPECT_FALSE(std::filesystem::exists(settings));

    EXPECT_TRUE(languages.changeLanguage(1));
    EXPECT_EQ(languages.getCurrentLanguageIndex(), 1u);
    EXPECT_EQ(yes(languages), L"Ja");
    EXPECT_EQ(IniFile(settings).get("", "langIndex"), "1");

    // A second manager, given 0 as its default, finds the stored 1 and starts in German.
    EXPECT_EQ(yes(start()), L"Ja");
    EXPECT_TRUE(languages.changeLanguage(0));
    EXPECT_EQ(yes(languages), L"Yes");
}

TEST_F(Languages, TheFirstOneStandsInForAnUnknownChoice) {
    // Without a settings file the default index counts. A stored index that is out of range or no
    // number leads to the first language instead, although the default is 1.
    EXPECT_EQ(yes(start(1)), L"Ja");
    for (const char* index : {"3", "-1", "99999999999", "x", ""}) {
        writeBytes(settings, "langIndex = " + std::string(index) + "\n");
        EXPECT_EQ(start(1).getCurrentLanguageIndex(), 0u) << index;
    }
}

TEST_F(Languages, MayBeMissing) {
    std::filesystem::remove(folder.path("languages.cfg"));
    LanguageManager languages = start(1);
    // With no list there is no current language either, so names are empty and phrases come from
    // the fallback, not from the decoy.
    EXPECT_EQ(languages.getLanguageCount(), 0u);
    EXPECT_EQ(languages.getLanguageDirectoryName(languages.getCurrentLanguageIndex()), "");
    EXPECT_EQ(yes(languages), L"Yes");
    EXPECT_FALSE(languages.changeLanguage(1));
}

TEST_F(Languages, InstalledOnesAreEnglishAndGerman) {
    // Reads the real language folder but keeps the settings in the temporary one, so the sources
    // stay unchanged. With no fallback, the last check can only be met by the German phrases
    // themselves, since a missing one would answer its key.
    LanguageManager languages(*device->getFileSystem(), AURILON_SOURCE "/media/GUI/lang", settings, 0);
    EXPECT_EQ(languages.getLanguageName(0), L"English");
    EXPECT_EQ(yes(languages), L"Yes");
    ASSERT_TRUE(languages.changeLanguage(1));
    // Becomes part of a settings description, where a bare comma would end the label.
    EXPECT_EQ(languages.getPhrases()->getPhrase(L"Aircraft::VNE", nullptr),
              L"Vne (zul\u00E4ssige H\u00F6chstgeschwindigkeit\\, roter Strich) [kt]:");
}
