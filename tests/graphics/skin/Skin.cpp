/*
 * Checks what the skin answers when it is asked for settings: colours by mode, sizes by screen,
 * and button styles and boxes by name. Changing the mode updates the colours, the text colour kept
 * outside the skin and the registered extensions; a new screen size takes effect through
 * OnScreenChanged.
 */
#include "graphics/skin/Skin.h"

#include "graphics/skin/SkinWindow.h"

using namespace irr;
using namespace gui;
using video::SColor;

class SkinSettings : public SkinWindow {};

TEST_F(SkinSettings, ChangesAllColorsWithTheMode) {
    const struct {
        const char* name;
        u32 background, text, list, edit;
    } cases[] = {{"Light", 0xFFD5D6DD, 0xFF000000, 0xFFF5F5FF, 0xFFA8AE94},
                 {"light", 0xFF40465B, 0xFFFFFFFF, 0xFF545C78, 0xFF545C78},  // no mode, so dark
                 {"Light", 0xFFD5D6DD, 0xFF000000, 0xFFF5F5FF, 0xFFA8AE94},
                 {"Dark", 0xFF40465B, 0xFFFFFFFF, 0xFF545C78, 0xFF545C78}};
    // The cases build on each other: the unknown name follows a light mode, so it has to switch
    // back to dark and not just keep what was set.
    for (const auto& c : cases) {
        skin->setMode(c.name);
        EXPECT_EQ(skin->getBackgroundColor(), SColor(c.background));
        EXPECT_EQ(skin->getColor("bg"), SColor(c.background));
        EXPECT_EQ(skin->getColor("sea"), SColor(c.list));
        EXPECT_EQ(skin->getColor(EGDC_EDITABLE), SColor(c.edit));
        EXPECT_EQ(skin->getColor(EGDC_BUTTON_TEXT), SColor(c.text));
        EXPECT_EQ(textColor, SColor(c.text));
    }
    EXPECT_STREQ(Skin::getModeName(Skin::Light), L"Light");
}

TEST_F(SkinSettings, ReplacesTheLooksOfAMode) {
    // Id 6 is a strip in a colour of its own.
    const auto color = [&] {
        // The extension is fetched anew for each drawing, because a change of mode may replace it
        // and leave an older pointer dangling.
        auto* strip =
            static_cast<AggregateSkinExtension*>(skin->getExtension(aggregatableSkinExtensionName, 6));
        draw([&] { strip->drawSunkenPane(nullptr, {100, 100, 200, 200}, nullptr); });
        return window.pixel(150, 150);
    };
    EXPECT_TRUE(isNear(color(), 0xFF2B4055));
    skin->setMode(Skin::Light);
    EXPECT_TRUE(isNear(color(), 0xFF9DB5CD));
    for (unsigned id = 0; id <= 11; ++id)
        EXPECT_TRUE(skin->getExtension(aggregatableSkinExtensionName, id)) << id;
}

TEST_F(SkinSettings, MakesControlsAsLargeAsTheScreenAllows) {
    const struct {
        core::dimension2du screen;
        s32 buttonWidth, buttonHeight, checkBox, textWidths[2], textHeights[2];
    } cases[] = {{{800, 480}, 78, 30, 18, {100, 400}, {60, 240}},
                 {{1280, 720}, 121, 47, 28, {160, 640}, {90, 360}}};
    // The limits for message texts are an eighth and a half of the screen: 800 / 8 = 100 and 800 /
    // 2 = 400 in width, 480 / 8 = 60 and 480 / 2 = 240 in height.
    for (const auto& c : cases) {
        window.resize(c.screen);
        skin->OnScreenChanged();
        EXPECT_EQ(skin->getSize(EGDS_BUTTON_WIDTH), c.buttonWidth);
        EXPECT_EQ(skin->getSize(EGDS_BUTTON_HEIGHT), c.buttonHeight);
        EXPECT_EQ(skin->getSize(EGDS_CHECK_BOX_WIDTH), c.checkBox);
        EXPECT_EQ(skin->getSize(EGDS_MESSAGE_BOX_MIN_TEXT_WIDTH), c.textWidths[0]);
        EXPECT_EQ(skin->getSize(EGDS_MESSAGE_BOX_MAX_TEXT_WIDTH), c.textWidths[1]);
        EXPECT_EQ(skin->getSize(EGDS_MESSAGE_BOX_MIN_TEXT_HEIGHT), c.textHeights[0]);
        EXPECT_EQ(skin->getSize(EGDS_MESSAGE_BOX_MAX_TEXT_HEIGHT), c.textHeights[1]);
    }
}

TEST_F(SkinSettings, FindsStylesAndBoxesByName) {
    const std::pair<const char*, int> styles[] = {
        {"blueVis", 0},       {"confirmation", 3},        {"cancellation", 7},
        {"yellowVis", 15},    {"yellowRow", 16},          {"stdNormal", 26},
        {"upNormal", 37},     {"intermediateNormal", 49}, {"renameTransparent", 56},
        {"Confirmation", -1},
    };
    // Buttons carry this index as their id, which is how the skin finds their style when it draws
    // them. Names are case-sensitive, and an unknown one gives -1.
    for (const auto& [name, index] : styles) EXPECT_EQ(skin->getButtonStyle(name), index) << name;

    // Styles and boxes have separate names: this one is a style, so there is no box for it.
    EXPECT_EQ(skin->getButtonTexture("confirmation"), nullptr);
    const core::recti box(0, 0, 200, 60);
    EXPECT_EQ(skin->getButtonTexture("bNormal")->getCornerSize(box), 10);
    EXPECT_EQ(skin->getButtonTexture("sunkenPane")->getCornerSize(box), 5);
}
