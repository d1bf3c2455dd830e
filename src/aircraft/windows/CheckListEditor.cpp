/*
 * Lays out a window over the whole screen once, in the constructor; run then fills it, waits for a
 * button and reads it back. The items travel as one text, which show joins with line breaks and
 * read splits at them. The caller's list is written to only after OK.
 */
#include "aircraft/windows/CheckListEditor.h"

#include <algorithm>
#include <cmath>

#include "aircraft/CheckList.h"
#include "aircraft/windows/aircraftPhrases.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/EditType.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

constexpr s32 margin = 10;  // pixels

// Reckons with five rows of keys that take at most half the screen, each at most one and a half
// buttons high. With a screen of 800 and buttons of 40, a key gets min(80, 60) = 60, so the
// keyboard begins at 800 - 300 = 500.
static s32 getKeyboardTop(s32 screenHeight, s32 buttonHeight) {
    constexpr int rows = 5;
    const double keyHeight = std::min(screenHeight * 0.5 / rows, 1.5 * buttonHeight);
    return static_cast<s32>(std::lround(screenHeight - rows * keyHeight));
}

CheckListEditor::CheckListEditor(Context& context)
    : context_(context),
      window_(hold(context.device->getGUIEnvironment()->addWindow(
          {0, 0, context.getScreenWidth(), context.getScreenHeight()}))) {
    IGUIEnvironment& gui = *context.device->getGUIEnvironment();
    IGUIWindow* const window = window_.get();
    makeBare(*window);

    const s32 width = context.getScreenWidth(), height = context.getScreenHeight();
    const s32 row = context.getRecommendedButtonHeight(), right = width - margin;
    const auto addLabel = [&](const wchar_t* phrase, core::recti place, EGUI_ALIGNMENT alignment) {
        addText(gui, getAircraftPhrase(phrase).c_str(), place, window)
            ->setTextAlignment(alignment, EGUIA_CENTER);
    };
    addLabel(L"Aircraft::CHECKLIST_NAME", {margin, margin, width / 3, margin + row}, EGUIA_LOWERRIGHT);
    name_ = gui.addEditBox(L"", {width / 3, margin, right, margin + row}, true, window, STRING_EDIT);
    addLabel(L"Aircraft::CHECKLIST_TITLE", {margin, row + 15, right, 2 * row + 15}, EGUIA_CENTER);
    // With the same 800 and 40, the items reach from 100 to 495, just above the keyboard.
    items_ = gui.addEditBox(L"", {margin, 2 * (row + margin), right, getKeyboardTop(height, row) - 5}, true,
                            window, MULTILINE_STRING_EDIT);
    items_->setMultiLine(true);
    items_->setTextAlignment(EGUIA_UPPERLEFT, EGUIA_UPPERLEFT);

    // These stand at the bottom edge, from 750 to 790 in that example, so within the keyboard's
    // space.
    const auto addButton = [&](const wchar_t* phrase, s32 seventh) {
        return gui.addButton(
            {seventh * width / 7, height - margin - row, (seventh + 1) * width / 7, height - margin}, window,
            -1, getAircraftPhrase(phrase).c_str());
    };
    cancel_ = addButton(L"CANCEL", 1);
    help_ = addButton(L"HELP", 3);
    ok_ = addButton(L"OK", 5);
}

// The window's parent holds a reference too, so releasing `window_` alone would leave the window
// on the screen.
CheckListEditor::~CheckListEditor() { removeWithFocus(*context_.device->getGUIEnvironment(), *window_); }

bool CheckListEditor::run(CheckList& list) {
    show(list);
    const IGUIElement* answer = nullptr;
    const auto findAnswer = [&](const SEvent& event) {
        const IGUIElement* const caller = getClickedButton(event);
        if (!caller) return;
        // A click on something else leaves `answer` null, and the loop goes on.
        if (caller == cancel_ || caller == help_ || caller == ok_) answer = caller;
    };
    runModalLoop(context_, {.isOpen = [&] { return !answer; }, .processEvent = findAnswer});

    // Help ends the editing as Cancel does: what has been typed is not taken over, and the result
    // is false.
    if (answer == help_) context_.showHelpPage("Checklists.hti");
    if (answer == ok_) list = read();
    return answer == ok_;
}

void CheckListEditor::show(const CheckList& list) {
    std::string lines;
    for (const std::string& item : list.items) lines += item + '\n';
    name_->setText(convertUtf8ToWString(list.name).c_str());
    items_->setText(convertUtf8ToWString(lines).c_str());
    context_.eventReceiver->setBackButton(cancel_);
    context_.device->getGUIEnvironment()->setFocus(window_.get());
}

CheckList CheckListEditor::read() const {
    CheckList list{convertWStringToUtf8String(name_->getText()),
                   parseSeparatedString(convertWStringToUtf8String(items_->getText()), '\n')};
    // Drops empty lines, such as one behind the line break with which show ends the last item.
    // Otherwise a list could grow by an empty item each time it is confirmed.
    std::erase(list.items, "");
    return list;
}
