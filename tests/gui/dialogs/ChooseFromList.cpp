/*
 * Checks the layout, scrolling and dismissal of a dialog that offers a column of choices. The
 * tests create it through open, which hands over buttons to be filled with one button per caption.
 * They then measure the places of dialog and buttons, or drag and tap with the finger and look at
 * what has moved or gone.
 */
#include "gui/dialogs/ChooseFromList.h"

#include "gui/ToolkitWindow.h"

using namespace irr;
using namespace gui;

class Choices : public ToolkitWindow {
protected:
    static constexpr int strip = 4, item = 0;

    IGUIWindow* open(const std::vector<std::wstring>& captions, const std::wstring& title,
                     bool cancelOutside) {
        // One -1 for each caption, so that both vectors have the same length.
        return createChooseFromListDialog(window.device, buttons, std::vector<int>(captions.size(), -1),
                                          captions, title, strip, item, true, cancelOutside);
    }

    IGUIElement* find(const std::wstring& text, IGUIElement* root) {
        if (root->getText() == text) return root;
        for (IGUIElement* child : root->getChildren())
            if (IGUIElement* found = find(text, child)) return found;
        return nullptr;
    }

    std::vector<IGUIButton*> buttons;
};

TEST_F(Choices, FormAColumnInTheMiddle) {
    const IGUIWindow* dialog = open({L"One", L"Two", L"Three"}, L"A title wider than all choices", false);
    frame();
    const core::recti place = dialog->getAbsolutePosition();
    EXPECT_EQ(place.getHeight(), 166);
    // Halving lets an even width and the odd one above it agree: 300 and 301 both give 150.
    EXPECT_EQ(place.getWidth() / 2,
              (s32(skin->getFont()->getDimension(L"A title wider than all choices").Width) + 24) / 2);
    EXPECT_EQ(place.getCenter(), core::position2di(400, 240));
    ASSERT_EQ(buttons.size(), 3u);
    const auto* list = dynamic_cast<AggregateGUIElement*>(buttons[0]->getParent()->getParent());
    EXPECT_EQ(list->getScrollStepSize(), 0);
    // Where the title is taken to end: 6 + 31 = 37 pixels below the dialog's top. The first gap is
    // measured from here, later ones from the row before.
    s32 bottom = place.UpperLeftCorner.Y + 6 + 31;
    for (const IGUIButton* button : buttons) {
        const core::recti row = button->getAbsolutePosition();
        EXPECT_NEAR(row.getHeight(), 31, 1);
        // Allows a gap of 0 to 12 pixels, so rows may touch but not overlap.
        EXPECT_NEAR(row.UpperLeftCorner.Y - bottom, 6, 6);
        bottom = row.LowerRightCorner.Y;
    }
    EXPECT_LT(bottom, place.LowerRightCorner.Y);
}

TEST_F(Choices, AreAllWithinReach) {
    // Twenty rows of 31 pixels need 620, more than the window's 480, so the last ones start out of
    // sight.
    const IGUIWindow* dialog = open(std::vector<std::wstring>(20, L"Choice"), L"Title", false);
    frame();
    EXPECT_EQ(dialog->getAbsolutePosition().getHeight(), 480);
    EXPECT_NEAR(buttons.back()->getAbsolutePosition().getHeight(), 31, 1);
    EXPECT_GT(buttons.back()->getAbsolutePosition().LowerRightCorner.Y, 480);
    // One drag spans 300 pixels; two can scroll by up to 600.
    for (int drags = 0; drags < 2; ++drags) {
        press({400, 300});
        for (s32 y = 300; y >= 0; y -= 20) move({400, y});
        frame();
        lift({400, 0});
    }
    frame();
    EXPECT_LE(buttons.back()->getAbsolutePosition().LowerRightCorner.Y, 480);
}

TEST_F(Choices, GoAwayWithATapBeside) {
    const IGUIElement* dialog = open({L"One"}, L"Title", true);
    const core::recti inner = (*dialog->getChildren().begin())->getAbsolutePosition();
    // Searches from the root rather than asking dialog, which may be gone by then.
    const auto isOpen = [&] { return find(L"Title", window.gui.getRootGUIElement()) != nullptr; };
    struct Listener : IEventReceiver {
        bool OnEvent(const SEvent& event) override {
            if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_MESSAGEBOX_NO)
                cancelled = event.GUIEvent.Caller;
            return false;
        }
        const IGUIElement* cancelled = nullptr;
    } listener;
    window.device.setEventReceiver(&listener);

    press({1, 1});
    // The corner still counts as inside, one pixel to its right doesn't. Both presses are at the
    // same place outside, so it is the release that decides.
    lift(inner.LowerRightCorner);
    EXPECT_TRUE(isOpen());
    press({1, 1});
    lift(inner.LowerRightCorner + core::vector2di(1, 0));
    EXPECT_FALSE(isOpen());
    // Compares addresses only, as the dialog may no longer exist.
    EXPECT_EQ(listener.cancelled, dialog);
    EXPECT_EQ(window.gui.getFocus(), nullptr);
}
