/*
 * Shows a modal window for turn rate, ground speed and two tolerances, and writes valid input into
 * the values while the user types. The constructor creates the boxes and buttons and fills in the
 * present values, so that run only has to show the window and handle events. Each change of a box
 * goes through takeValue to takeNumber. Back and Finish both end the loop and differ only in the
 * result of run.
 */
#include "procedures/dialogs/GeneralSettingsDialog.h"

#include <optional>
#include <type_traits>

#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/looks.h"
#include "gui/EditType.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

constexpr s32 gap = 10;

GeneralSettingsDialog::GeneralSettingsDialog(Context& context, GeneralValues& values)
    : context_(context), values_(values), window_(context) {
    // The boxes have to exist before showValues writes into them.
    addFields();
    addButtons();
    showValues();
}

void GeneralSettingsDialog::addFields() {
    IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    const s32 width = context_.getScreenWidth(), height = context_.getRecommendedButtonHeight();
    // Only the left edge is moved in by the gap, so areas that share a border still stand apart.
    // With a width of 1200 and a height of 40, row 2 reaches from 200 + 10 + 100 = 310 down to
    // 350.
    const auto place = [&](int row, s32 left, s32 right) {
        const s32 top = width / 6 + gap + row * (height + gap);  // below the instruments
        return core::recti(left + gap, top, right, top + height);
    };
    const auto addText = [&](const wchar_t* text, const core::recti& area, EGUI_ALIGNMENT alignment) {
        IGUIStaticText* element = ::addText(gui, text, area, window_.get());
        element->setTextAlignment(alignment, EGUIA_CENTER);
        return element;
    };
    const auto addField = [&](const wchar_t* label, EditType type, int row, s32 left, s32 middle, s32 right) {
        addText(label, place(row, left, middle), EGUIA_LOWERRIGHT);
        return gui.addEditBox(L"", place(row, middle, right), true, window_.get(), type);
    };

    IGUIStaticText* title =
        addText(L"General Settings (default values should be applicable for the most cases): ",
                place(0, 0, width - gap), EGUIA_CENTER);
    if (context_.isPortrait()) {  // too long for one line, so it goes beside the instruments
        // The lower edge is the same as that of row 0, so the taller title does not reach into row
        // 1.
        title->setRelativePosition(core::recti(gap, gap, width - width / 3 - gap, width / 6 + gap + height));
    }
    // A high screen needs all its width for the labels.
    const s32 wide = context_.isPortrait() ? 2 * width : width;
    // Two thirds of this is the right edge of the tolerance row. On a portrait width of 800 it is
    // 1180, and the last box ends at 786, just inside the screen. In landscape the row ends at two
    // thirds of the width.
    const s32 widest = context_.isPortrait() ? width * 3 / 2 - 2 * gap : width;
    turnRate_ = addField(L"Target TurnRate [°/s]:", DOUBLE_EDIT, 1, 0, wide / 4, wide / 2 - gap);
    groundSpeed_ = addField(L"approx. GS [Kts]:", INT_EDIT, 2, 0, wide / 4, wide / 2 - gap);
    addText(L"Tolerances: ", place(3, 0, wide / 4), EGUIA_UPPERLEFT);
    // Both tolerances share row 4, and the second label starts where the first box ends.
    positionTolerance_ = addField(L"Pos. [feet]:", INT_EDIT, 4, 0, widest / 6, widest / 3);
    altitudeTolerance_ = addField(L"Alt. [feet]:", INT_EDIT, 4, widest / 3, widest / 2, 4 * widest / 6);
}

void GeneralSettingsDialog::addButtons() {
    const s32 width = context_.getScreenWidth(), bottom = context_.getScreenHeight() - gap;
    const auto add = [&](const wchar_t* caption, int seventh, int style) {
        // Buttons in the sevenths 1, 3 and 5 leave equal spaces between them and at both sides: on
        // a width of 700 they cover 100 to 200, 300 to 400 and 500 to 600.
        const core::recti place(seventh * width / 7, bottom - context_.getRecommendedButtonHeight(),
                                (seventh + 1) * width / 7, bottom);
        // The style travels as the id of the button. Help passes -1, the toolkit's default id.
        return context_.device->getGUIEnvironment()->addButton(place, window_.get(), style, caption);
    };
    back_ = add(L"Back", 1, looks::Cancellation);
    help_ = add(L"Help", 3, -1);
    finish_ = add(L"Finish", 5, looks::Confirmation);
}

void GeneralSettingsDialog::showValues() const {
    turnRate_->setText(convertToWString(values_.turnRate).c_str());
    groundSpeed_->setText(convertToWString(values_.groundSpeedKnots).c_str());
    positionTolerance_->setText(convertToWString(values_.positionToleranceFt).c_str());
    altitudeTolerance_->setText(convertToWString(values_.altitudeToleranceFt).c_str());
}

/// A text that is no number, nor the beginning of one, gives way to the value.
template <class Number>
static void takeNumber(IGUIEditBox& box, Number& value) {
    // The test comes before the conversion, so the value changes only for a text that passes. The
    // type of the value decides which test applies.
    const std::string text = convertWStringToUtf8String(box.getText());
    if (std::is_integral_v<Number> ? isAnInteger(text) : isADouble(text))
        value = convertStringTo<Number>(text);
    else
        box.setText(convertToWString(value).c_str());
}

// Finds the value by comparing the box that sent the event with each of the four. Any other
// element changes nothing.
void GeneralSettingsDialog::takeValue(const IGUIElement* box) {
    if (box == turnRate_) takeNumber(*turnRate_, values_.turnRate);
    if (box == groundSpeed_) takeNumber(*groundSpeed_, values_.groundSpeedKnots);
    if (box == positionTolerance_) takeNumber(*positionTolerance_, values_.positionToleranceFt);
    if (box == altitudeTolerance_) takeNumber(*altitudeTolerance_, values_.altitudeToleranceFt);
}

bool GeneralSettingsDialog::run() {
    // Empty as long as the dialog is open. Back sets it to false and Finish to true, and either
    // one ends the loop.
    std::optional<bool> finished;
    const auto processEvent = [&](const SEvent& event) {
        // Values are taken with each change, so nothing is left to read from the boxes when a
        // button closes the dialog.
        if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_EDITBOX_CHANGED)
            takeValue(event.GUIEvent.Caller);
        const IGUIElement* const button = getClickedButton(event);
        if (button == back_ || button == finish_) finished = button == finish_;
        // Help leaves `finished` empty, so the loop goes on, and the window is shown again just as
        // at the start.
        if (button == help_) {
            context_.showHelpPage("GeneralProcedureSettings.hti");
            window_.show(back_);
        }
    };
    window_.show(back_);
    runModalLoop(context_, {.isOpen = [&] { return !finished; }, .processEvent = processEvent});
    window_.hide();
    // If the loop ends without either button, the result is the same as for Back.
    return finished.value_or(false);
}
