#include "gui/dialogs/inputWindow.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/rects.h"
#include "graphics/skin/looks.h"
#include "gui/EditType.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"

using namespace irr;
using namespace gui;
using core::recti;

/// Wide enough for a thumb also on an upright screen.
static recti getPlace(core::dimension2di screen) {
    const s32 side = screen.Width < screen.Height ? screen.Width / 20 : screen.Width / 4;
    return makeXic({side, screen.Height / 20, screen.Width - side, screen.Height / 2}, 16 / 9.f);
}

InputWindow addInputWindow(IGUIEnvironment& environment, IGUIElement* parent, const EditBoxOptions& options) {
    const recti place = getPlace(core::dimension2di(environment.getVideoDriver()->getScreenSize()));
    IGUIWindow* window = environment.addWindow(place, options.modal, L"", parent);
    makeBare(*window);
    window->setNotClipped(true);

    // In sixteenths of the window
    const auto part = [&place](double left, double top, double right, double bottom) {
        const auto x = [&](double position) { return std::lround(position * place.getWidth() / 16); };
        const auto y = [&](double position) { return std::lround(position * place.getHeight() / 16); };
        return recti(x(left), y(top), x(right), y(bottom));
    };
    InputWindow result{
        window, addText(environment, options.title.c_str(), part(1, 1, 15, 5), window),
        environment.addEditBox(options.text.c_str(), part(1, 7, 15, 10), true, window, STRING_EDIT),
        environment.addButton(part(10, 12, 15, 15), window, looks::Confirmation, options.ok.c_str()),
        environment.addButton(part(1, 12, 6, 15), window, looks::Cancellation, options.cancel.c_str())};
    result.title->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    if (options.password) result.editBox->setPasswordBox(true, options.passwordCharacter);
    moveCursorToEnd(*result.editBox);
    keepAboveKeyboard(environment, result);
    return result;
}

void keepAboveKeyboard(const IGUIEnvironment& environment, const InputWindow& input) {
    // It takes up to half of the screen, and repeats a single line in a bar on its top.
    const s32 screenHeight = getScreenArea(environment).getHeight();
    const s32 row = screenHeight / 2 - (input.editBox->isMultiLineEnabled() ? 0 : screenHeight / 12);
    core::recti place = input.window->getRelativePosition();
    if (place.LowerRightCorner.Y <= row) return;
    const s32 formerHeight = place.getHeight(), height = std::min(formerHeight, row);
    place.UpperLeftCorner.Y = row - height;
    place.LowerRightCorner.Y = row;
    input.window->setRelativePosition(place);
    for (IGUIElement* child : input.window->getChildren()) {
        core::recti part = child->getRelativePosition();
        for (s32* y : {&part.UpperLeftCorner.Y, &part.LowerRightCorner.Y}) *y = *y * height / formerHeight;
        child->setRelativePosition(part);
    }
}

IGUIWindow* addInputDialog(IGUIEnvironment* environment, const wchar_t* title, const wchar_t* prompt,
                           const wchar_t* defaultText, bool modal, bool withCancel, int editId, int okId,
                           int cancelId) {
    const std::wstring question = *title ? std::wstring(title) + L"\n" + prompt : prompt;
    const InputWindow input = addInputWindow(
        *environment, nullptr, {.title = question, .ok = L"Ok", .text = defaultText, .modal = modal});
    input.editBox->setID(editId);
    input.okButton->setID(okId);
    input.cancelButton->setID(cancelId);
    if (!withCancel) input.cancelButton->remove();
    return input.window;
}
