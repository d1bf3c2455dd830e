/*
 * Taps the four step buttons of a number box and compares its text, its value and the number of
 * messages to the dialog. Buttons keep the value within the range and tell the parent only of a
 * change, whereas text and values set from code are taken as they are. The parent may set or even
 * remove the box while it is being told. The last test follows the layout when the box is widened.
 */
#include "gui/toolkit/NumberEditBox.h"

#include <algorithm>
#include <climits>

#include "gui/ToolkitWindow.h"

using namespace irr;
using namespace gui;

class NumberBoxes : public ToolkitWindow {
protected:
    NumberEditBox* add(const NumberEditBox::Range& range, s32 value) {
        return addNumberEditBox(*gui, dialog, {100, 100, 400, 140}, 40, range, value);
    }
    /// How often the dialog was told meanwhile.
    auto click(IGUIButton* button) {
        // Leaves out what earlier taps have caused.
        messages.clear();
        tap(button);
        return std::ranges::count(messages, EGET_NUMBER_CHANGED, &Message::type);
    }
};

TEST_F(NumberBoxes, AreSetWithButtons) {
    // The limits of s32, at which adding or subtracting a step would overflow.
    constexpr s32 least = INT_MIN, most = INT_MAX;
    // Least and greatest value, then the small and the large step.
    const NumberEditBox::Range count{0, 50, 1, 5}, altitude{-2000, 30000, 100, 1000},
        any{least, most, 1, most};
    const struct {
        NumberEditBox::Range range;
        s32 before;
        IGUIButton* (NumberEditBox::*button)() const;
        const wchar_t* shown;
        int told;
    } cases[] = {
        {count, 48, &NumberEditBox::getLargeIncrementButton, L"50", 1},
        {count, 50, &NumberEditBox::getIncrementButton, L"50", 0},
        {count, 3, &NumberEditBox::getLargeDecrementButton, L"0", 1},
        {count, 100, &NumberEditBox::getIncrementButton, L"50", 1},
        {altitude, -1900, &NumberEditBox::getDecrementButton, L"-2000", 1},
        {any, most - 1, &NumberEditBox::getLargeIncrementButton, L"2147483647", 1},
        {any, least, &NumberEditBox::getDecrementButton, L"-2147483648", 0},
    };
    for (const auto& c : cases) {
        NumberEditBox* box = add(c.range, c.before);
        // 48 + 5 is cut to 50 and told, while 50 + 1 stays at 50 and is not. A value of 100 from
        // outside comes back to 50 even when it is to be increased, and that is a change. With a
        // step as large as s32 allows, the sum has to be limited before it overflows.
        EXPECT_EQ(click((box->*c.button)()), c.told) << c.shown;
        EXPECT_STREQ(box->getText(), c.shown);
        EXPECT_EQ(std::to_wstring(box->getValue()), c.shown);
        box->remove();
    }
}

TEST_F(NumberBoxes, TakeAnyTextAsANumber) {
    NumberEditBox* box = add({0, 50, 1, 5}, 7);
    // Reads the number at the beginning and ignores the rest. No number counts as 0, and one too
    // small for s32 as the least there is. The text itself isn't corrected.
    for (const auto& [text, value] : {std::pair(L"12 NM", 12), {L"none", 0}, {L" -99999999999", INT_MIN}}) {
        box->setText(text);
        EXPECT_STREQ(box->getText(), text);
        EXPECT_EQ(box->getValue(), value);
    }
}

TEST_F(NumberBoxes, LeaveTheLastWordToTheirParent) {
    NumberEditBox* box = add({0, 50, 1, 5}, 7);
    // Runs while the button is still handling its tap. The 1000 must survive, so the box may not
    // write its own 8 afterwards, nor cut what setValue is given.
    onMessage = [&](const Message& message) {
        if (message.type == EGET_NUMBER_CHANGED) box->setValue(1000);
    };
    click(box->getIncrementButton());
    EXPECT_STREQ(box->getText(), L"1000");
    onMessage = [&](const Message& message) {
        if (message.type == EGET_NUMBER_CHANGED) box->remove();
    };
    click(box->getDecrementButton());
    EXPECT_EQ(box->getParent(), nullptr);
}

TEST_F(NumberBoxes, KeepTheirButtonsSquare) {
    NumberEditBox* box = add({0, 50, 1, 5}, 7);
    // The parts are measured from the right edge, so widening the box by 50 moves them by 50 and
    // leaves their sizes alone: 140 for the text, 40 by 40 for a button.
    const auto check = [box](s32 right) {
        EXPECT_EQ(box->getStaticText()->getAbsolutePosition(),
                  core::recti(right - 220, 100, right - 80, 140));
        EXPECT_EQ(box->getLargeIncrementButton()->getAbsolutePosition(),
                  core::recti(right - 40, 100, right, 140));
        EXPECT_EQ(box->getDecrementButton()->getAbsolutePosition(),
                  core::recti(right - 260, 100, right - 220, 140));
    };
    check(400);
    box->setRelativePosition(core::recti(100, 100, 450, 140));
    check(450);
}
