/*
 * Shows an input window, waits for OK, Cancel or Enter, and hands the text to a callback once. The
 * dialog is the parent around that window, so the events of the field and the buttons climb up to
 * OnEvent(), which leads to answer(). That empties the callback, calls it and removes the dialog,
 * so whoever made it must not use it afterwards.
 */
#include "gui/dialogs/EditBoxDialog.h"

#include <cmath>
#include <utility>

#include "foundation/Counted.h"
#include "gui/EditType.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/EmptyGUIElement.h"

using namespace irr;
using namespace gui;

/// A modal window keeps the focus. Now a finger beside it takes that from the field, and with it the
/// keyboard, which may cover the buttons.
static void addBackdrop(IGUIEnvironment& environment, IGUIWindow& window) {
    const core::dimension2di screen(environment.getVideoDriver()->getScreenSize());
    IGUIElement* modalScreen = window.getParent();
    // As the newest child it lies over the window and would take its taps, hence the
    // bringToFront() after it.
    new EmptyGUIElement(&environment, {.parent = modalScreen, .rectangle = {{0, 0}, screen}});
    modalScreen->bringToFront(&window);
}

EditBoxDialog::EditBoxDialog(ResultFunction onResult, IrrlichtDevice& device, const EditBoxOptions& options)
    : IGUIElement(EGUIET_ELEMENT, device.getGUIEnvironment(), device.getGUIEnvironment()->getRootGUIElement(),
                  -1, getScreenArea(*device.getGUIEnvironment())),
      onResult_(std::move(onResult)),
      input_(addInputWindow(*Environment, this, options)) {
    if (options.modal) addBackdrop(*Environment, *input_.window);
    Environment->setFocus(input_.editBox);
    drop();  // the parent has a reference
}

void EditBoxDialog::enableMultLineEditing(float factor) {
    input_.editBox->setMultiLine(true);
    input_.editBox->setWordWrap(true);
    input_.editBox->setTextAlignment(EGUIA_UPPERLEFT, EGUIA_UPPERLEFT);
    input_.editBox->setID(MULTILINE_STRING_EDIT);

    const s32 height = input_.editBox->getRelativePosition().getHeight();
    // A field 40 high with factor 3 grows by 80; the window's lower edge and both buttons move
    // down by the same 80. The factor refers to the current height, so a second call multiplies
    // again.
    const auto growth = static_cast<s32>(std::lround(height * (factor - 1.0)));
    const auto grow = [growth](IGUIElement* element) {
        core::recti place = element->getRelativePosition();
        place.LowerRightCorner.Y += growth;
        element->setRelativePosition(place);
    };
    grow(input_.window);
    grow(input_.editBox);
    input_.okButton->move({0, growth});
    input_.cancelButton->move({0, growth});
    keepAboveKeyboard(*Environment, input_);
}

bool EditBoxDialog::OnEvent(const SEvent& event) {
    const auto self = hold(this);
    // The parents hear the event first; one that they take gives no answer here.
    if (IGUIElement::OnEvent(event)) return true;
    if (!Parent || event.EventType != EET_GUI_EVENT) return false;  // the event may have closed the owner

    const IGUIElement* caller = event.GUIEvent.Caller;
    if (event.GUIEvent.EventType == EGET_BUTTON_CLICKED &&
        (caller == input_.okButton || caller == input_.cancelButton)) {
        answer(caller == input_.okButton);
        return true;
    }
    if (event.GUIEvent.EventType == EGET_EDITBOX_ENTER && caller == input_.editBox &&
        !input_.editBox->isMultiLineEnabled())
        answer(true);
    return false;
}

void EditBoxDialog::answer(bool ok) {
    // Emptied before the call, so a second answer given while the callback runs ends at the check
    // below.
    const ResultFunction onResult = std::exchange(onResult_, nullptr);
    if (!onResult) return;
    setVisible(false);
    onResult(this, input_.editBox->getText(), ok);
    // Comes after the callback, because the text that it reads belongs to the edit box. The
    // reference held in OnEvent() keeps the dialog alive until that returns.
    removeWithFocus(*Environment, *this);
}
