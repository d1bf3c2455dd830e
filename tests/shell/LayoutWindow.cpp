/*
 * Checks how a layout file becomes a window with placed elements, and what remains usable when the
 * file is broken. Each case writes its own layout into the program's home and opens it by name. A
 * damaged layout still returns elements that can be called, tells the user once and logs the
 * file's path.
 */
#include "shell/LayoutWindow.h"

#include <filesystem>

#include "support/RunningProgram.h"

using namespace irr;

class Layouts : public RunningProgram {
protected:
    /// The installed media stay what they are.
    void install(const std::string& text) {
        // Removing a link leaves its target alone, while writing through it would change the
        // shared media.
        if (std::filesystem::is_symlink(home.path("media"))) std::filesystem::remove(home.path("media"));
        std::filesystem::create_directories(home.path("media/GUI"));
        writeBytes(home.path("media/GUI/own.gui"), text);
    }

    const std::string whole =
        "EleCount = 2\nRatio = 2\n[E0]\nType = EditBox\nId = name\nRect = 0,0,1,0.5\n"
        "[E1]\nType = SpecialRectangle\nId = sketch\nRect = 0,0.5,1,1\n";
};

TEST_F(Layouts, NameTheirFileWhenTheyAreDamaged) {
    install(whole);
    {
        const LayoutWindow layout(context, "own", {.keepRatio = true});
        // On 800 by 480, ratio 2 gives a height of 800 / 2 = 400 and a margin of (480 - 400) / 2 =
        // 40. The upper half thus spans 40 to 240.
        EXPECT_EQ(layout.get<gui::IGUIEditBox>("name").getAbsolutePosition(), core::recti(0, 40, 800, 240));
        EXPECT_EQ(layout.getSpecialRectangle("sketch"), core::recti(0, 240, 800, 440));
        EXPECT_FALSE(layout.isDamaged());
        layout.get<gui::IGUIListBox>("name").addItem(L"It is of another kind");
        EXPECT_TRUE(layout.isDamaged());
        tapText(L"OK");
    }
    // An empty file, one that breaks off inside the first Type value, and one without the Rect
    // line of its last element.
    for (const std::string& text : {std::string(), whole.substr(0, 40), whole.substr(0, whole.size() - 18)}) {
        install(text);
        const LayoutWindow layout(context, "own", {.keepRatio = true, .modal = true});
        layout.get<gui::IGUIComboBox>("other").addItem(L"Nobody sees it");
        EXPECT_TRUE(layout.isDamaged());
        EXPECT_FALSE(layout.getWindow().isVisible());
        tapText(L"OK");
        EXPECT_FALSE(findText(L"OK")) << "It is told once";
    }
    EXPECT_NE(readBytes(context.getPath("Logs/log.txt")).find("media/GUI/own.gui"), std::string::npos);
}
