/*
 * Checks the helpers that search the element tree and tell whether elements cover a point or a
 * rectangle, and the message shown on an otherwise black screen. The cover tests turn on edges and
 * visibility: rectangles that merely touch don't overlap, while a point on the border still counts
 * as inside. The last test reads the drawn pixels back.
 */
#include "gui/guiUtilities.h"

#include "support/TestWindow.h"

using namespace irr;
using core::recti;
using core::vector2di;

class GuiUtilities : public testing::Test {
protected:
    TestWindow window;
    gui::IGUIElement* const root = window.gui.getRootGUIElement();
};

TEST_F(GuiUtilities, FindAnElementByItsAddressAlone) {
    gui::IGUIElement* button = window.gui.addButton({0, 0, 10, 10}, window.gui.addWindow({0, 0, 50, 50}));
    EXPECT_TRUE(findGUIElement(root, root));
    EXPECT_TRUE(findGUIElement(root, button));
    EXPECT_FALSE(findGUIElement(button, root));
    button->remove();  // and deleted with that
    // The pointer dangles here, so the search may compare it with the addresses in the tree but
    // must not read through it.
    EXPECT_FALSE(findGUIElement(root, button));
    EXPECT_FALSE(findGUIElement(root, nullptr));
}

TEST_F(GuiUtilities, TellWhetherOneElementCoversAPlace) {
    gui::IGUIElement* dialog = window.gui.addWindow({0, 0, 400, 400});
    const gui::IGUIElement& button = *window.gui.addButton({100, 100, 200, 150}, dialog);
    EXPECT_TRUE(isOverlayedBySingleGUIElement(button, recti(190, 140, 300, 300)));
    EXPECT_FALSE(isOverlayedBySingleGUIElement(button, recti(200, 100, 300, 300))) << "touches the border";
    EXPECT_FALSE(isOverlayedBySingleGUIElement(button, recti(120, 120, 120, 130))) << "is empty";
    EXPECT_TRUE(isOverlayedBySingleGUIElement(button, vector2di(200, 150)));
    EXPECT_FALSE(isOverlayedBySingleGUIElement(button, vector2di(201, 150)));

    // The button itself stays visible; it stops covering anything because its parent is hidden.
    dialog->setVisible(false);
    EXPECT_FALSE(isOverlayedBySingleGUIElement(button, recti(190, 140, 300, 300)));
    EXPECT_FALSE(isOverlayedBySingleGUIElement(button, vector2di(150, 120)));
}

TEST_F(GuiUtilities, TellWhetherAnythingCoversAPlace) {
    gui::IGUIElement* dialog = window.gui.addWindow({0, 0, 200, 200});
    // Lets the button lie outside the dialog, which ends at 200, without being clipped away. The
    // search therefore has to look at children beyond their parent's rectangle.
    dialog->setNotClipped(true);
    window.gui.addButton({300, 300, 400, 350}, dialog);
    EXPECT_TRUE(isOverlayedByGUIElements(*root, recti(390, 340, 500, 500))) << "by the button";
    EXPECT_TRUE(isOverlayedByGUIElements(*root, vector2di(200, 200))) << "by the dialog";
    // The element the search starts from doesn't count, only what lies below it in the tree.
    EXPECT_FALSE(isOverlayedByGUIElements(*dialog, vector2di(150, 100))) << "the parent's own area";
    EXPECT_FALSE(isOverlayedByGUIElements(*root, recti(500, 300, 600, 400)));

    dialog->setVisible(false);
    EXPECT_FALSE(isOverlayedByGUIElements(*root, recti(390, 340, 500, 500)));
    EXPECT_FALSE(isOverlayedByGUIElements(*root, vector2di(200, 200)));
}

TEST_F(GuiUtilities, ShowAStateInTheMiddleOfABlackScreen) {
    EXPECT_TRUE(showState(window.device, L"Please wait..."));
    EXPECT_TRUE(isNear(window.pixel(5, 5), {255, 0, 0, 0}));
    // Starts inside out, so that the first bright pixel sets all four edges and later ones widen
    // them. If no pixel is bright, the width stays at -800 and the check below fails.
    recti text(800, 480, 0, 0);
    for (s32 y = 0; y < 480; ++y)
        for (s32 x = 0; x < 800; ++x)
            if (window.pixel(x, y).getRed() > 128) text.addInternalPoint(x, y);
    EXPECT_GT(text.getWidth(), 20);
    EXPECT_NEAR(text.getCenter().X, 400, 5);
    EXPECT_NEAR(text.getCenter().Y, 240, 5);
}
