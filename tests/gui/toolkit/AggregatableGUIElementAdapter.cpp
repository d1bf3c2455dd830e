/*
 * Checks the adapter that lets an ordinary GUI element take part in a strip. The adapter becomes
 * the parent of the element and receives its share of the strip, which it passes on to the
 * element. Helper functions create both at once, and dragging over such elements has to scroll the
 * strip instead of pressing them.
 */
#include "gui/toolkit/AggregatableGUIElementAdapter.h"

#include "gui/ToolkitWindow.h"

using namespace irr;
using namespace gui;

using Adapter = ToolkitWindow;

TEST_F(Adapter, GivesAnElementItsPlaceInAStrip) {
    IGUIButton* button = gui->addButton({1, 2, 3, 4}, dialog);
    auto* adapter = new AggregatableGUIElementAdapter(gui, button, {.space = 3});
    // The strip is 100 pixels wide and shared 1 to 3. The adapter without an element only takes up
    // the first 25, so the button runs from 10 + 25 = 35 to 110.
    auto* strip =
        new AggregateGUIElement(gui, Strip::Row, {.parent = dialog, .rectangle = {10, 10, 111, 61}},
                                {new AggregatableGUIElementAdapter(gui, nullptr, {.space = 1}), adapter});
    strip->updateAbsolutePosition();
    EXPECT_EQ(button->getParent(), adapter);
    EXPECT_EQ(button->getAbsolutePosition(), core::recti(35, 10, 110, 60));
    // With 200 pixels the shares are 50 and 150, and the button follows without waiting for a
    // frame.
    strip->setRelativePosition(core::recti(10, 10, 211, 61));
    EXPECT_EQ(button->getAbsolutePosition(), core::recti(60, 10, 210, 60));
}

TEST_F(Adapter, IsMadeWithItsElement) {
    const struct {
        AggregatableGUIElementAdapter* adapter;
        EGUI_ELEMENT_TYPE type;
        s32 id;
        const wchar_t* text;
    } cases[] = {
        {addAggregatableStaticText(gui, L"text", EGUIA_CENTER, EGUIA_CENTER, 0.5f), EGUIET_STATIC_TEXT, -1,
         L"text"},
        {addAggregatableButton(gui, L"Ok", 0.5f, 3), EGUIET_BUTTON, 3, L"Ok"},
        {addAggregatableEditBox(gui, L"EDDF", 0.5f, true, -3), EGUIET_EDIT_BOX, -3, L"EDDF"},
        {addAggregatableCheckBox(gui, L"Wind", true, 0.5f, 5), EGUIET_CHECK_BOX, 5, L"Wind"},
        {addAggregatableComboBox(gui, 0.5f, 6), EGUIET_COMBO_BOX, 6, L""},
    };
    for (const auto& c : cases) {
        const IGUIElement* element = getFirstGUIElementChild(c.adapter);
        ASSERT_TRUE(element);
        EXPECT_EQ(element->getType(), c.type);
        EXPECT_EQ(element->getID(), c.id);
        EXPECT_EQ(core::stringw(element->getText()), c.text);
        // The ID belongs to the element inside, while the adapter itself keeps 0.
        EXPECT_EQ(c.adapter->getID(), 0);
        EXPECT_EQ(c.adapter->getRecommendedSpace(), 0.5f);
    }
    EXPECT_EQ(getFirstGUIElementChild(nullptr), nullptr);
}

TEST_F(Adapter, LetsAFingerScrollAListOfButtons) {
    auto* list = new AggregateGUIElement(gui, Strip::ScrollingColumn,
                                         {.parent = dialog, .rectangle = {100, 100, 201, 301}});
    // Six buttons of a quarter each, 50 pixels in a list of 200, leave 100 pixels to scroll. The
    // finger comes down at 225, in the middle of the third one.
    for (int i = 0; i < 6; ++i) list->addSubElement(addAggregatableButton(gui, L"Ok", 0.25f, i));
    frame();
    const auto drag = [&](int way) {
        press({150, 225});
        for (const int moved : {way / 4, way / 2, way}) move({150, 225 + moved});
        lift({150, 225 + way});
        frame();
    };
    // A trembling of 4 pixels still presses the button.
    drag(4);
    EXPECT_EQ(messages.size(), 1u);
    drag(-20);  // stays on the button
    EXPECT_EQ(messages.size(), 1u);
    EXPECT_GT(list->getScrollPosition(), 0);
    // A scroll mustn't leave the buttons locked, so the next tap has to count again.
    tap({150, 225});
    EXPECT_EQ(messages.size(), 2u);
}
