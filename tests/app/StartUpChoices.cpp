/*
 * Checks how the window's size, full screen, mipmaps and the choice of OpenGL are derived, first
 * from the words of a command line and then from settings together with the size of the desktop.
 */
#include "app/StartUpChoices.h"

#include <gtest/gtest.h>

#include <vector>

#include "foundation/text/IniFile.h"

using Size = irr::core::dimension2du;

TEST(StartUpChoices, ComeFromTheCommandLine) {
    const auto choose = [](std::vector<const char*> words) { return StartUpChoices::fromArguments(words); };
    const auto window = choose({"800", "480"});
    ASSERT_TRUE(window);
    EXPECT_EQ(window->size, Size(800, 480));
    EXPECT_FALSE(window->fullscreen);
    EXPECT_TRUE(window->mipmaps);
    EXPECT_FALSE(window->desktopOpenGL);
    EXPECT_TRUE(choose({"800", "480", "1"})->fullscreen);
    EXPECT_FALSE(choose({"800", "480", "0"})->fullscreen);
    // Words that are no usable number still give a result, with 0 in place of the size. Too few or
    // too many words give none.
    EXPECT_EQ(choose({"wide", "-5"})->size, Size(0, 0)) << "opens no window";
    EXPECT_FALSE(choose({"800"}));
    EXPECT_FALSE(choose({"800", "480", "1", "1"}));
}

TEST(StartUpChoices, ComeFromTheSettings) {
    // Without full screen the width is 90% of the desktop's and the height 9/16 of that, rounded
    // down: 1080 gives 972 and 546.75, so 546. The last row shows that "true", "false" and "GL"
    // leave the defaults in force.
    const struct {
        const char* text;
        Size desktop, size;
        bool fullscreen, mipmaps, desktopOpenGL;
    } cases[] = {
        {"", {1920, 1080}, {1728, 972}, false, true, false},
        {"", {1280, 1024}, {1152, 648}, false, true, false},
        {"", {1080, 1920}, {972, 546}, false, true, false},
        {"fullscreen = yes\nmipmaps = no\ndriver = gl\n", {1280, 1024}, {1280, 1024}, true, false, true},
        {"fullscreen = true\nmipmaps = false\ndriver = GL\n", {1280, 1024}, {1152, 648}, false, true, false},
    };
    for (const auto& c : cases) {
        IniFile settings;
        settings.setFromString(c.text);
        const StartUpChoices choices = StartUpChoices::fromSettings(settings, c.desktop);
        EXPECT_EQ(choices.size, c.size) << c.text;
        EXPECT_EQ(choices.fullscreen, c.fullscreen) << c.text;
        EXPECT_EQ(choices.mipmaps, c.mipmaps) << c.text;
        EXPECT_EQ(choices.desktopOpenGL, c.desktopOpenGL) << c.text;
    }
}
