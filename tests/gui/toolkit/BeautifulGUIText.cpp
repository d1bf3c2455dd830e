/*
 * Measures labels by the pixels they leave on a blue dialog. A test adds a label in a fixed place,
 * lets findInk draw a frame and return the bounds of what isn't blue, and compares these with the
 * place or with the bounds of another label. Labels stay on the dialog until the test ends, so one
 * that would disturb the next measurement has to be hidden.
 */
#include "gui/toolkit/BeautifulGUIText.h"

#include "gui/ToolkitWindow.h"

using namespace irr;
using namespace gui;

class Label : public ToolkitWindow {
protected:
    BeautifulGUIText* add(const wchar_t* text, TextOptions look = {}) {
        return new BeautifulGUIText(gui, text, look, {.parent = dialog, .rectangle = place});
    }

    /// What is not the blue ground.
    core::recti findInk() {
        frame();
        // Starts inside out, so that the first pixel found sets all four sides. If there is none,
        // the width stays at 100 - 300 = -200, which is how an empty label is recognised.
        core::recti ink(place.LowerRightCorner, place.UpperLeftCorner);
        for (s32 y = place.UpperLeftCorner.Y; y < place.LowerRightCorner.Y; ++y)
            for (s32 x = place.UpperLeftCorner.X; x < place.LowerRightCorner.X; ++x)
                if (!isNear(window.pixel(x, y), 0xFF0000FF)) {
                    ink.UpperLeftCorner.X = std::min(ink.UpperLeftCorner.X, x);
                    ink.UpperLeftCorner.Y = std::min(ink.UpperLeftCorner.Y, y);
                    ink.LowerRightCorner.X = std::max(ink.LowerRightCorner.X, x);
                    ink.LowerRightCorner.Y = std::max(ink.LowerRightCorner.Y, y);
                }
        return ink;
    }

    const core::recti place{100, 100, 300, 160};
};

TEST_F(Label, ShowsItsText) {
    BeautifulGUIText* label = add(nullptr);
    EXPECT_LT(findInk().getWidth(), 0);
    label->setText(L"HHH");
    const core::recti three = findInk();
    label->setText(L"HHHHHH");
    // Six letters have five gaps and twice three letters only four, hence the tolerance.
    EXPECT_NEAR(findInk().getWidth(), 2 * three.getWidth(), 4);
}

TEST_F(Label, CanStandInTheMiddle) {
    add(L"HHH\nH", {.centerH = true, .centerV = true});
    const core::recti ink = findInk();
    EXPECT_NEAR(ink.getCenter().X, place.getCenter().X, 2);
    EXPECT_NEAR(ink.getCenter().Y, place.getCenter().Y, 4);
}

TEST_F(Label, IsDrawnAtItsScale) {
    const core::recti small = (add(L"H"), findInk());
    // The comma makes sure that the label exists before the frame is drawn. The small one is still
    // there, but the large one reaches beyond it.
    const core::recti large = (add(L"H", {.scale = 2}), findInk());
    EXPECT_NEAR(large.getHeight(), 2 * small.getHeight(), 2);
    // The font is shared through the skin, so drawing at another scale must leave its default as
    // it was.
    EXPECT_EQ(static_cast<FlexibleFont*>(skin->getFont())->getDefaultScale(), core::vector2df(0.25f, 0.25f));
}

TEST_F(Label, FollowsTheSkinUnlessItHasAColor) {
    // The bar of a capital I, ten times as large
    const auto colorOf = [&](BeautifulGUIText* label) {
        const core::recti ink = findInk();
        const video::SColor color = window.pixel(ink.getCenter().X, ink.getCenter().Y);
        // Keeps this label out of the ink of the next.
        label->setVisible(false);
        return color;
    };
    BeautifulGUIText* standard = add(L"I", {.scale = 4});
    setAllBeautifulTextStandardColor(0xFF00FF00);
    EXPECT_TRUE(isNear(colorOf(standard), 0xFF00FF00));
    BeautifulGUIText* red = add(L"I", {.color = 0xFFFF0000, .scale = 4});
    // Set again after the red label was made, since the call reaches existing texts.
    setAllBeautifulTextStandardColor(0xFF00FF00);
    EXPECT_TRUE(isNear(colorOf(red), 0xFFFF0000));
}

TEST_F(Label, DoesWithAnyFont) {
    add(L"HHH");
    // Irrlicht's own font is a plain bitmap font, so the label can't count on a FlexibleFont.
    skin->setFont(gui->getBuiltInFont());
    EXPECT_GT(findInk().getWidth(), 0);
}
