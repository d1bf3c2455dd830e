/*
 * Shows a form with two number fields, a pair of check boxes for the side and a row of buttons,
 * all placed by the size of the screen at construction. run() fills in a proposal and waits;
 * getPattern() reads the elements afterwards.
 */
#include "procedures/holding/HoldingDialog.h"

#include <cmath>

#include "foundation/text/strings.h"
#include "gui/EditType.h"
#include "gui/toolkit/StaticText.h"
#include "shell/Context.h"

using namespace irr;
using namespace gui;

HoldingDialog::HoldingDialog(Context& context) : SetupDialog(context) {
    addFields();
    addButtons();
}

void HoldingDialog::addFields() {
    constexpr s32 gap = 5;
    IGUIEnvironment& gui = *context.device->getGUIEnvironment();
    const s32 width = context.getScreenWidth(), height = context.getRecommendedButtonHeight();
    // Centres three rows and their two gaps. With a height of 600 and rows of 40 the block is 130
    // high, so the rows begin at 235, 280 and 325.
    const s32 quarter = width / 4, firstTop = context.getScreenHeight() / 2 - (3 * height + 2 * gap) / 2;
    const auto place = [&](int row, s32 left, s32 right) {
        const s32 top = firstTop + row * (height + gap);
        return core::recti(left, top, right, top + height);
    };
    // The columns meet at the middle with a gap on either side. With a width of 800 the left one
    // ends at 395 and the right one spans 405 to 595.
    const auto leftOfMiddle = [&](int row, s32 left) { return place(row, left, 2 * quarter - gap); };
    const auto rightOfMiddle = [&](int row) {
        return place(row, 2 * quarter + gap, quarter + width / 2 - gap);
    };
    const auto addField = [&](int row, const wchar_t* label, EditType type) {
        addText(gui, label, leftOfMiddle(row, width / 8), window.get())
            ->setTextAlignment(EGUIA_LOWERRIGHT, EGUIA_CENTER);
        return gui.addEditBox(L"", rightOfMiddle(row), true, window.get(), type);
    };

    courseBox_ = addField(0, L"Holding Course [°]: ", INT_EDIT);
    legLengthBox_ = addField(1, L"Leg Length [NM]: ", DOUBLE_EDIT);
    // The ticks set here are only a start; run() replaces them with those of the proposal.
    rightOrLeft_ = {gui.addCheckBox(true, leftOfMiddle(2, quarter), window.get(), -1, L"Right Turns"),
                    gui.addCheckBox(false, rightOfMiddle(2), window.get(), -1, L"Left Turns")};
}

void HoldingDialog::addButtons() {
    constexpr s32 margin = 10;
    const s32 width = context.getScreenWidth(), bottom = context.getScreenHeight() - margin;
    // Buttons reach a 36th of the width beyond the lines that cut it into ninths. With a width of
    // 900, "Back" spans 10 to 225, "Help" 275 to 425, "Insert" 475 to 625 and "Add Directly" 675
    // to 890, which leaves 50 between neighbours.
    const auto leftAt = [=](int ninths) { return ninths * width / 9 - width / 36; };
    const auto rightAt = [=](int ninths) { return ninths * width / 9 + width / 36; };
    const auto add = [&](const wchar_t* caption, s32 left, s32 right) {
        const core::recti place(left, bottom - context.getRecommendedButtonHeight(), right, bottom);
        return context.device->getGUIEnvironment()->addButton(place, window.get(), -1, caption);
    };

    Buttons buttons;
    buttons.back = add(L"Back", margin, rightAt(2));
    buttons.help = add(L"Help", leftAt(3), rightAt(4));
    buttons.insert = add(L"Insert", leftAt(5), rightAt(6));
    buttons.addDirectly = add(L"Add Directly", leftAt(7), width - margin);
    setButtons(buttons);
}

SetupDialog::Result HoldingDialog::run(const HoldingPattern& proposal) {
    // Cut off rather than rounded, so that 359.7 becomes 359 and not 360.
    courseBox_->setText(std::to_wstring(std::lround(std::trunc(proposal.holdingCourse))).c_str());
    legLengthBox_->setText(convertToWString(proposal.legLength).c_str());
    rightOrLeft_.select(proposal.rightTurns);
    return waitForAnswer("Holdings.hti");
}

// Reads the elements as they are now, whatever the answer was. A box that doesn't begin with a
// number counts as 0.
HoldingPattern HoldingDialog::getPattern() const {
    return {readNumber(*courseBox_), readNumber(*legLengthBox_), rightOrLeft_.isFirst()};
}
