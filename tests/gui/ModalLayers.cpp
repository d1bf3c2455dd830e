/*
 * Checks which window lies in front, and which can be reached, while message boxes and dialogs are
 * open. The windows fill the screen, so a look at its middle tells which one is on top.
 * findFront() first has the layers put in order, as a frame would, and a test that raises a window
 * must call it before the order is right again.
 */
#include "gui/ModalLayers.h"

#include "gui/CMBox.h"
#include "support/TestWindow.h"

using namespace irr;
using namespace gui;

class ModalLayersTest : public testing::Test {
protected:
    IGUIWindow* addWindow() { return window.gui.addWindow({0, 0, 800, 480}); }
    /// The root's child that is seen in the middle of the screen.
    const IGUIElement* findFront() {
        layers.keepInFront();
        const IGUIElement* root = window.gui.getRootGUIElement();
        const IGUIElement* element = window.gui.getRootGUIElement()->getElementFromPoint({400, 240});
        // Climbs from the innermost element to the root's child that holds it. With nothing at the
        // point but the root, the root itself is returned.
        while (element && element->getParent() && element->getParent() != root)
            element = element->getParent();
        return element;
    }
    CMBox* ask() { return new CMBox(window.device, L"Really?", 0.75f, 0.75f, L"Yes", L"No"); }

    TestWindow window{{800, 480}};
    ModalLayers layers{window.gui};
};

TEST_F(ModalLayersTest, KeepQuestionsOverWindowsThatGetTheFocus) {
    IGUIWindow* const page = addWindow();
    IGUIButton* const button = window.gui.addButton({0, 0, 50, 50}, page);
    CMBox* const question = ask();
    EXPECT_EQ(findFront(), question);
    EXPECT_FALSE(layers.canReach(*button));

    window.gui.getRootGUIElement()->bringToFront(page);
    EXPECT_EQ(findFront(), question);
    IGUIWindow* const later = addWindow();
    EXPECT_EQ(findFront(), question) << "nothing else could be tapped";
    EXPECT_TRUE(isUnderModalScreen(*later));

    CMBox* const second = ask();
    EXPECT_EQ(findFront(), second);
    window.gui.getRootGUIElement()->bringToFront(question);
    EXPECT_EQ(findFront(), second);
    second->OnPositive();
    EXPECT_EQ(findFront(), question);
    question->OnPositive();
    EXPECT_EQ(findFront(), later);
    EXPECT_TRUE(layers.canReach(*button));
    EXPECT_EQ(layers.getTop(), 0u);
}

TEST_F(ModalLayersTest, KeepADialogOverWhatWasThereBefore) {
    IGUIWindow* const menu = addWindow();
    // Windows seen before beginDialog() count as older than the dialog, those added later as its
    // own. The menu must therefore be known to the layers by now.
    findFront();  // the last frame before the dialog opens
    IGUIWindow* const dialog = addWindow();
    layers.beginDialog();
    window.gui.setFocus(menu);
    window.gui.getRootGUIElement()->bringToFront(menu);
    EXPECT_EQ(findFront(), dialog);
    EXPECT_FALSE(layers.canReach(*menu));
    EXPECT_TRUE(layers.canReach(*dialog));

    IGUIWindow* const part = addWindow();
    EXPECT_EQ(findFront(), part) << "the dialog's own";
    // A frame passes while the menu is hidden. It must still count as older when it is shown
    // again.
    menu->setVisible(false);
    findFront();
    menu->setVisible(true);
    window.gui.getRootGUIElement()->bringToFront(menu);
    EXPECT_EQ(findFront(), part);

    dialog->remove();
    part->remove();
    layers.endDialog();
    EXPECT_EQ(findFront(), menu);
    EXPECT_EQ(layers.getTop(), 0u);
}
