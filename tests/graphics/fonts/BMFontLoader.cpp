/*
 * Reads BMFont descriptions, well-formed, odd and damaged, through BMFontLoader and checks the
 * resulting font data. Descriptions made up here go through load(), which calls a loader directly;
 * installed fonts come from the manager, which picks a loader and keeps the fonts. The last tests
 * look at the installed fonts themselves and would fail if one were regenerated with fewer letters
 * or other metrics.
 */
#include "graphics/fonts/BMFontLoader.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "graphics/fonts/FlexibleFontManager.h"
#include "support/TestWindow.h"
#include "support/corruption.h"

using namespace irr;

// A macro and not a constant, as the paths are joined from adjacent string literals.
#define FONTS AURILON_HOME "/media/sdff/"

class BMFonts : public testing::Test {
protected:
    BMFonts() { manager.addFontLoader(std::make_unique<BMFontLoader>(manager)); }

    /// A description that lies beside the installed fonts.
    Counted<FlexibleFont> load(std::string description) {
        // The file lies in memory, but its name puts it into the font folder, so that a page such
        // as Roboto.png is found there. The bytes belong to description, which outlives the file.
        const Counted<io::IReadFile> file(window.device.getFileSystem()->createMemoryReadFile(
            description.data(), static_cast<s32>(description.size()), FONTS "test.fnt"));
        return BMFontLoader(manager).loadFont(*file);
    }

    // Must stay before the manager, which is built from its device and has to be destroyed first.
    TestWindow window;
    FlexibleFontManager manager{window.device};
};

TEST_F(BMFonts, AreRead) {
    const std::string description =
        "info face=\"Two Words\" size=-32 bold=0\r\n"
        "common lineHeight=38 base=+30 scaleW=1\r\n"
        "page id=0 file=\"missing.png\"\n"
        "page id=1 file=Roboto.png\n"
        "chars count=3\n"
        "char id=65 x=1 y=1 width=1 height=1 xoffset=1 yoffset=1 xadvance=1\n"
        "char id=65 x=512 y=128 width=256 height=64 xoffset=-3 yoffset=+4 xadvance=-20 letter=\"A = 1\"\n"
        "\n"
        "Char id=66 xadvance=7\n"
        "char id=67 xadvance=99999999999 xoffset=-99999999999 x=5\"12\" xadvance=5x\n"
        "kerning first=65 second=86 amount=-1\n"
        "kerning first=65 second=86 amount=-2";
    // Each ending stops the text at a different awkward point: with or without a line break, after
    // a bare tag, after an unknown one, or in a character without further values.
    for (const std::string end : {"", "\n", " ", "\nchar", "\nfoo id=3 bar", "\nchar id=66"}) {
        const Counted<FlexibleFont> font = load(description + end);
        ASSERT_TRUE(font);
        const IFontLoader::Font& data = font->getFontDefintion();
        // Unsigned values take no sign, so size=-32, base=+30 and xadvance=-20 all become 0, while
        // the signed offsets accept both -3 and +4.
        EXPECT_EQ(data.size, 0u);
        EXPECT_EQ(data.lineHeight, 38u);
        EXPECT_EQ(data.base, 0u);
        // Page 0 cannot be loaded, so the texture comes from page 1.
        EXPECT_EQ(data.texture, window.driver.getTexture(FONTS "Roboto.png"));
        // The pair is listed twice and the later amount counts, as with the two entries for
        // character 65.
        EXPECT_EQ(data.kernings.at({L'A', L'V'}), -2);

        const IFontLoader::FontCharacter& a = data.characters.at(L'A');
        // Divided by the real texture's size, not by scaleW=1: 512 / 1024 is 0.5 and 128 / 512 is
        // 0.25; the far corner is 768 / 1024 and 192 / 512.
        EXPECT_EQ(a.texCoords, core::rectf(0.5f, 0.25f, 0.75f, 0.375f));
        EXPECT_EQ(a.width, 256u);
        EXPECT_EQ(a.height, 64u);
        EXPECT_EQ(a.xOffset, -3);
        EXPECT_EQ(a.yOffset, 4);
        EXPECT_EQ(a.xAdvance, 0u);

        const IFontLoader::FontCharacter& c = data.characters.at(L'C');
        // A number out of range stops at the limit of its type instead of wrapping round.
        EXPECT_EQ(c.xOffset, std::numeric_limits<s32>::min());
        EXPECT_EQ(c.x, 12u);
        EXPECT_EQ(c.xAdvance, 5u);
        // Tags are case-sensitive: "Char id=66" is passed over, so B exists only with the ending
        // that spells it in small letters.
        EXPECT_EQ(data.characters.count(L'B'), end == "\nchar id=66" ? 1u : 0u);
    }
}

TEST_F(BMFonts, WithoutAPageAreRefused) {
    const char* const descriptions[] = {
        "", "common lineHeight=38", "page file=missing.png", "page id=0", "page file=..", "\"", "page"};
    for (const char* description : descriptions) EXPECT_FALSE(load(description)) << description;

    // A folder with a font's extension gets as far as the loader, although it cannot be read as a
    // file.
    const std::string folder = testing::TempDir() + "folder.fnt";
    std::filesystem::create_directory(folder);
    for (const char* file : {folder.c_str(), FONTS "missing.fnt", FONTS "Roboto.png", ""})
        EXPECT_FALSE(manager.getFont(file)) << file;
    std::filesystem::remove(folder);
}

TEST_F(BMFonts, SurviveDamage) {
    std::ifstream file(FONTS "Roboto.fnt");
    const std::string whole((std::istreambuf_iterator<char>(file)), {});
    const std::string description = whole.substr(0, 3000) + "kerning first=65 second=86 amount=-2\n";
    window.device.getLogger()->setLogLevel(ELL_NONE);
    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    int loaded = 0;
    for (int i = 0; i < 300; ++i) {
        const Counted<FlexibleFont> font = load(corrupt(description, random));
        if (!font) continue;
        ++loaded;
        const wchar_t* const text = L"AV 123\n\t#!";
        font->getDimension(text);
        font->getCharacterFromPos(text, 50);
        scene::SMeshBuffer buffer;
        font->fillMeshBuffer(buffer, text, 4, true, video::SColor(0xFFFFFFFF));
        // Eight characters with four corners each, the space included; the line break and the tab
        // make no quad. The count holds even where the damage took a letter from the font.
        EXPECT_EQ(buffer.Vertices.size(), 32u);
    }
    window.device.getLogger()->setLogLevel(ELL_INFORMATION);
    // If nearly all descriptions were refused, the calls above would hardly have been tried.
    EXPECT_GT(loaded, 10);
}

TEST_F(BMFonts, AreKeptUntilRemoved) {
    FlexibleFont* const font = manager.getFont(FONTS "Roboto.fnt");
    ASSERT_TRUE(font);
    EXPECT_EQ(manager.getFont(FONTS "Roboto.fnt"), font);
    EXPECT_NE(manager.getFont(FONTS "Aurilon.fnt"), font);
    manager.removeFont(font);
    manager.removeFont(font);
    // The removed font has to stay alive, here and in the next line: callers may still hold the
    // plain pointer, and a new font at the same address would look like the old one.
    EXPECT_NE(manager.getFont(FONTS "Roboto.fnt"), font);
    EXPECT_GT(font->getDimension(L"still there").Width, 0u);

    const BMFontLoader loader(manager);
    EXPECT_TRUE(loader.isALoadableFileExtension("a.b/c.FNT"));
    EXPECT_FALSE(loader.isALoadableFileExtension("a.fnt.png"));
}

TEST_F(BMFonts, InstalledOnesHaveAllLettersOfEurope) {
    for (const char* name : {FONTS "Roboto.fnt", FONTS "Aurilon.fnt"}) {
        const FlexibleFont* const font = manager.getFont(name);
        ASSERT_TRUE(font) << name;
        std::wstring needed = L"\u20AC\u2013\u201C\u0219\u0416\u03A9";
        // Leaves out 0x7F to 0x9F, which are control characters.
        for (wchar_t character = 0x20; character < 0x180; ++character)
            if (character < 0x7F || character >= 0xA0) needed += character;
        for (const wchar_t character : needed) {
            EXPECT_TRUE(font->getFontDefintion().characters.contains(character))
                << name << ": " << int(character);
        }
        // Digits of equal width keep a changing number from jumping about.
        const u32 digit = font->getDimension(L"0").Width;
        for (const wchar_t* other : {L"1", L"4", L"7"}) EXPECT_EQ(font->getDimension(other).Width, digit);
    }
}

TEST_F(BMFonts, InstalledOnesHaveCapitalsInTheMiddleOfTheLine) {
    for (const char* name : {FONTS "Roboto.fnt", FONTS "Aurilon.fnt"}) {
        const FlexibleFont* const font = manager.getFont(name);
        ASSERT_TRUE(font) << name;
        const IFontLoader::Font& definition = font->getFontDefintion();
        const IFontLoader::FontCharacter& capital = definition.characters.at(L'H');
        EXPECT_NEAR(f32(capital.yOffset) + f32(capital.height) / 2, f32(definition.lineHeight) / 2, 1)
            << name;
    }
}
