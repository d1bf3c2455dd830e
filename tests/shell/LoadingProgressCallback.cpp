/*
 * Checks the screen that is shown while the program loads: the places of its parts, the wrapping
 * of its hints and the pixels it draws. Layout, cover and wrap are tested by their results alone.
 * The drawing test builds its own textures, advances the progress and reads colors back from the
 * window.
 */
#include "shell/LoadingProgressCallback.h"

#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "support/TestWindow.h"

using namespace irr;
using core::recti;
using Screen = LoadingProgressCallback;

TEST(LoadingScreen, FitsEveryScreen) {
    const Screen::Layout wide({1920, 1080});
    // The logo is twice as wide as high and as large as fits: 1920 / 2 = 960 leaves (1080 - 960) /
    // 2 = 60 above and below. On 2000 by 500 the height is the limit, which gives 1000 by 500.
    EXPECT_EQ(wide.logo, recti(0, 60, 1920, 1020));
    EXPECT_EQ(wide.bar, recti(480, 945, 1440, 978));
    EXPECT_EQ(wide.hints, recti(0, 712, 1920, 945));
    EXPECT_EQ(Screen::Layout({600, 1024}).logo, recti(0, 362, 600, 662));
    EXPECT_EQ(Screen::Layout({2000, 500}).logo, recti(500, 0, 1500, 500));

    // Covering takes the larger scale and lets the rest hang over evenly: max(1920 / 1000, 1080 /
    // 500) = 2.16 makes the width 2160, so 120 are cut off at each side.
    EXPECT_EQ(Screen::cover({1920, 1080}, {1000, 500}), recti(-120, 0, 2040, 1080));
    EXPECT_EQ(Screen::cover({600, 1024}, {300, 300}), recti(-212, 0, 812, 1024));
}

class LoadingScreenWithFont : public testing::Test {
protected:
    LoadingScreenWithFont() {
        fonts.addFontLoader(std::make_unique<BMFontLoader>(fonts));
        font = fonts.getFont(AURILON_HOME "/media/sdff/Roboto.fnt");
        font->setDefaultMaterialType(fonts.getSDFFMaterialType());
        font->setDefaultScale({0.5f, 0.5f});
        window.gui.getSkin()->setFont(font);
    }
    // This body runs before the members are destroyed, so the skin lets go of the font while its
    // manager still exists.
    ~LoadingScreenWithFont() override { window.gui.getSkin()->setFont(window.gui.getBuiltInFont()); }

    TestWindow window;
    FlexibleFontManager fonts{window.device};
    FlexibleFont* font = nullptr;
};

TEST_F(LoadingScreenWithFont, HalvesHintsThatAreTooWide) {
    using Lines = std::vector<std::wstring>;
    const auto width = [this](const wchar_t* text) { return font->getDimension(text).Width; };
    EXPECT_EQ(Screen::wrap({L"one two three"}, width(L"one two three"), *font), Lines{L"one two three"});
    EXPECT_EQ(Screen::wrap({L"one two three", L""}, width(L"one two"), *font),
              (Lines{L"one two", L"three", L""}));
    EXPECT_EQ(Screen::wrap({L"one two three"}, width(L"three"), *font), (Lines{L"one", L"two", L"three"}));
    // A leading blank is no place to break, so even a width of 1 leaves both lines whole.
    EXPECT_EQ(Screen::wrap({L"three", L" three"}, 1, *font), (Lines{L"three", L" three"}))
        << "no blank inside";
}

TEST_F(LoadingScreenWithFont, ShowsItsPartsAndAHintChosenByTheClock) {
    const Counted<video::IImage> image(window.driver.createImage(video::ECF_A8R8G8B8, {64, 32}));
    image->fill(0);
    // The logo is transparent but for one red row, so the photo shows through everywhere else.
    for (u32 x = 0; x < 64; ++x) image->setPixel(x, 10, {255, 255, 0, 0});
    video::ITexture* logo = window.driver.addTexture("logo", image.get());
    image->fill({255, 0, 100, 0});
    video::ITexture* photo = window.driver.addTexture("photo", image.get());

    Screen screen(window.device, logo, photo, 0.25f, 1000005);
    EXPECT_EQ(screen.getHint(), L"Hint: Calibrate for the gyroscope bias (error in gyroscope measurements).");
    screen.nextStep();
    screen.nextStep();
    EXPECT_TRUE(isNear(window.pixel(400, 20), {255, 0, 100, 0})) << "photo";
    // The logo covers y 40 to 440 in this window, and 10.5 / 32 is the middle of its red row.
    EXPECT_GT(window.pixel(400, 40 + 400 * 10.5 / 32).getRed(), 200u) << "logo";
    const auto bar = [&](s32 x) { return window.pixel(x, 427).getRed(); };
    // Two steps of 0.25 fill the bar up to x = 400. Beyond it lies the photo, which has no red.
    EXPECT_GT(bar(390), 150u) << "half done";
    EXPECT_LT(bar(410), 20u);
    int letters = 0;
    for (s32 y = 312; y < 420; ++y)
        for (s32 x = 0; x < 800; ++x) letters += window.pixel(x, y).getBlue() > 200;
    // Neither photo nor logo contains blue, so bright blue pixels can only come from the letters.
    EXPECT_GT(letters, 500) << "hints";

    Screen(window.device, logo, nullptr, 0.25f).nextStep();
    // Without a photo the background runs from one color at the top to another at the bottom. Both
    // probes lie outside the logo.
    EXPECT_TRUE(isNear(window.pixel(1, 0), 0xFF476C8C));
    EXPECT_TRUE(isNear(window.pixel(1, 479), 0xFF233445));

    const video::SColor before = window.pixel(1, 0);
    Screen(window.device, nullptr, photo, 0.25f).nextStep();
    EXPECT_EQ(window.pixel(1, 0), before) << "nothing without a logo";
    engine::removeTexture(window.driver, logo);
    engine::removeTexture(window.driver, photo);
}
