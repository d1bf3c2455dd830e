/*
 * Opens an input dialog with two buttons and another with one, and checks that a tapped button
 * sends a click with its own id to the window's events. The caller reads the text field by its id
 * and ends the dialog itself.
 */
#include "gui/dialogs/inputWindow.h"

#include "support/AppWindow.h"

using namespace irr;
using namespace gui;

class InputDialogs : public AppWindow {};

TEST_F(InputDialogs, LeaveEventsAndTheEndToTheirOwner) {
    IGUIElement* root = window.gui.getRootGUIElement();
    IGUIWindow* dialog =
        addInputDialog(&window.gui, L"", L"Name of the log file:", L"Logfile", true, true, 1000, 1001, 1002);
    frame();
    EXPECT_STREQ(root->getElementFromId(1000, true)->getText(), L"Logfile");
    for (const int id : {1001, 1002}) {
        events.clear();
        tap(root->getElementFromId(id, true));
        const bool clicked = std::ranges::any_of(events, [id](const SEvent& event) {
            return event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_BUTTON_CLICKED &&
                   event.GUIEvent.Caller->getID() == id;
        });
        EXPECT_TRUE(clicked);
    }
    // Both buttons have been tapped by now and the dialog is still in the tree, so removing it is
    // up to the caller.
    EXPECT_TRUE(root->isMyChild(dialog));
    dialog->remove();
    EXPECT_TRUE(root->getChildren().empty());

    addInputDialog(&window.gui, L"", L"Glide ratio:", L"0", true, false, 1000, 1001, 1002);
    EXPECT_TRUE(root->getElementFromId(1001, true));
    EXPECT_FALSE(root->getElementFromId(1002, true));
}
