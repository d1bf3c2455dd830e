/*
 * Drives a button and a check box on one dialog with simulated fingers and compares what the
 * dialog is told with the single click expected of the button. The check box answers through its
 * callback and its state instead, so its taps must leave the message list as it was. Looks are
 * tested by reading pixels before, during and after a press, and lifetime by removing a control
 * from within its own click.
 */
#include "gui/toolkit/BeautifulGUIButton.h"

#include "gui/ToolkitWindow.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/BeautifulGUIText.h"

using namespace irr;
using namespace gui;

class Controls : public ToolkitWindow {
protected:
    BeautifulGUIButton* const button =
        new BeautifulGUIButton(gui, Strip::Row, {.parent = dialog, .rectangle = {100, 100, 200, 140}},
                               {new BeautifulGUIText(gui, L"Ok", {.centerH = true, .centerV = true}, {})});
    BeautifulCheckBox* const checkBox = new BeautifulCheckBox(
        gui, L"Wind", {.centerV = true}, {.parent = dialog, .rectangle = {100, 200, 200, 240}});
    // Has to stand below the button, as members are initialised in the order of their declaration
    // and this one copies the pointer.
    const std::vector<Message> click{{EGET_BUTTON_CLICKED, button, nullptr}};
};

TEST_F(Controls, ReactToTaps) {
    frame();
    tap(button);
    EXPECT_EQ(messages, click);
    EXPECT_TRUE(button->isMyChild(gui->getFocus()));  // it was the text that was tapped

    bool known = false;
    // Asks for the state inside the callback, so the tick has to change before the callback runs.
    checkBox->setOnClickCallback([&](IAggregatableGUIElement*) { known = checkBox->isChecked(); });
    tap(checkBox);
    EXPECT_TRUE(known);
    tap(checkBox);
    EXPECT_FALSE(checkBox->isChecked());
    EXPECT_EQ(messages, click);
}

TEST_F(Controls, IgnoreFingersWhileDisabledOrHidden) {
    const auto tapBoth = [&] {
        tapDirectly(button);
        tapDirectly(checkBox);
    };
    dialog->setVisible(false);
    tapBoth();
    dialog->setVisible(true);
    button->setEnabled(false);
    checkBox->setEnabled(false);
    tapBoth();
    EXPECT_TRUE(messages.empty());
    EXPECT_FALSE(checkBox->isChecked());

    button->setEnabled(true);
    tapBoth();
    EXPECT_EQ(messages, click);
}

TEST_F(Controls, ShowTheirState) {
    const auto colors = [&] {
        frame();
        // The first point is left of the centred text, the second four pixels inside the left edge
        // of the check box.
        return std::pair(window.pixel(110, 120), window.pixel(104, 220));
    };
    const auto resting = colors();
    press({110, 120});
    EXPECT_NE(colors().first, resting.first);
    lift({110, 120});
    press({110, 220});
    EXPECT_NE(colors().second, resting.second);
    lift({110, 220});
    EXPECT_NE(colors().second, resting.second);  // the tick
}

TEST_F(Controls, MayBeRemovedByTheirClick) {
    auto* other = new BeautifulGUIButton(gui, Strip::Row, {.parent = dialog, .rectangle = {0, 0, 50, 50}});
    other->setOnClickCallback([](IAggregatableGUIElement* tapped) { tapped->remove(); });
    tapDirectly(other);
    EXPECT_TRUE(messages.empty());

    onMessage = [](const Message& message) { message.caller->remove(); };
    tapDirectly(button);
    // The check box is left.
    EXPECT_EQ(dialog->getChildren().getSize(), 1u);
}
