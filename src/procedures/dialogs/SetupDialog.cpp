/*
 * Carries the question and answer part of the dialogs that set up one procedure. A derived class
 * creates its elements and registers its buttons with setButtons(); waitForAnswer() then runs the
 * modal loop until one of them yields a result. Other GUI events go to the derived class.
 */
#include "procedures/dialogs/SetupDialog.h"

#include <algorithm>
#include <optional>

#include "foundation/text/strings.h"
#include "graphics/engine.h"
#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "procedures/procedureRecord.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

void SetupDialog::setButtons(const Buttons& buttons) {
    buttons_ = buttons;
    buttons.back->setID(looks::Cancellation);
    for (IGUIElement* button : {buttons.addDirectly, buttons.insert}) button->setID(looks::Confirmation);
}

void SetupDialog::fitRows(IGUIListBox& list) const {
    // Needs setButtons() to have run, since the height is taken from one of its buttons.
    const s32 buttonHeight = buttons_.addDirectly->getRelativePosition().getHeight();
    engine::fitListBox(list, std::max(buttonHeight, context.getRecommendedButtonHeight()));
}

SetupDialog::Result SetupDialog::waitForAnswer(const std::string& helpPage) {
    // Empty as long as the dialog is open; setting it ends the loop.
    std::optional<Result> result;
    const auto dispatch = [&](const SEvent& event) {
        // GUIEvent below is a union member that is valid for this type of event only.
        if (event.EventType != EET_GUI_EVENT) return;
        const IGUIElement* const button = getClickedButton(event);
        if (button == buttons_.back) {
            result = Result::Cancelled;
        } else if (button == buttons_.help) {
            context.showHelpPage(helpPage);
            window.show(buttons_.back);
        } else if (button == buttons_.addDirectly || button == buttons_.insert) {
            // Refused answers leave the result empty, so the user can correct them.
            if (!takeAnswers()) return;
            result = button == buttons_.insert ? Result::InsertShortest : Result::InsertAfterCurrent;
        } else {
            processEvent(event.GUIEvent);
        }
    };
    window.show(buttons_.back);
    runModalLoop(context, {.isOpen = [&] { return !result; }, .processEvent = dispatch});
    window.hide();
    // The loop can also end without an answer, which counts as cancelled.
    return result.value_or(Result::Cancelled);
}

double SetupDialog::readNumber(const IGUIEditBox& box) {
    return keepUsable(convertWStringTo<double>(box.getText()));
}

void SetupDialog::Alternative::select(bool isFirst) const {
    first->setChecked(isFirst);
    second->setChecked(!isFirst);
}

void SetupDialog::Alternative::processEvent(const SEvent::SGUIEvent& event) const {
    // A tap on the box that is ticked already clears it; select() ticks it again, so exactly one
    // stays ticked.
    if (event.EventType == EGET_CHECKBOX_CHANGED && (event.Caller == first || event.Caller == second))
        select(event.Caller == first);
}
