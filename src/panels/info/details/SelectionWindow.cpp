/*
 * Runs the dialog in which the user either follows the current destination or searches for a chart
 * element. The constructor makes all widgets once, and from then on they are only shown and
 * hidden. After show(), events pass through processEvent() to the dialog's buttons and the search
 * box. It returns a choice only when "Ok" has confirmed a valid one.
 */
#include "panels/info/details/SelectionWindow.h"

#include "charts/IChart.h"
#include "graphics/engine.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/EditType.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"

using namespace irr;
using namespace gui;

SelectionWindow::SelectionWindow(Context& context)
    : context_(context), gui_(*context.device->getGUIEnvironment()), searchBox_(context) {
    const int row = context.getRecommendedButtonHeight(), width = context.getRecommendedDialogWidth();
    const core::position2di middle(context.getScreenWidth() / 2, context.getScreenHeight() / 2);
    // Half the size of the window. With rows of 40 it is 8 * 45 = 360 high; the last buttons end
    // at 8 * 40 + 30 = 350, which leaves the same margin of 10 as at the top.
    const core::position2di half((width + 20) / 2, 8 * (row + 5) / 2);
    window_ = gui_.addWindow({middle - half, middle + half});
    makeBare(*window_);
    window_->setVisible(false);

    const int left = 10, right = width + 10;
    const auto leftHalf = [&](int top) { return core::recti(left, top, width / 2 + 5, top + row); };
    const auto rightHalf = [&](int top) { return core::recti(width / 2 + 15, top, right, top + row); };
    destinationCheckBox_ =
        gui_.addCheckBox(true, {left, 10, right, row + 10}, window_, -1, L"current destination");
    search_.edit =
        gui_.addEditBox(L"", {left, row + 15, right, 2 * row + 15}, true, window_, DESTINATION_EDIT);
    search_.results = gui_.addListBox({left, 2 * row + 20, right, 6 * row + 20}, window_, -1, true);
    engine::fitListBox(*search_.results, row);
    search_.recent = gui_.addButton(leftHalf(6 * row + 25), window_, -1, L"Recent");
    search_.nearest = gui_.addButton(rightHalf(6 * row + 25), window_, -1, L"Nrst");
    cancelButton_ = gui_.addButton(leftHalf(7 * row + 30), window_, looks::Cancellation, L"Cancel");
    okButton_ = gui_.addButton(rightHalf(7 * row + 30), window_, looks::Confirmation, L"Ok");
}

// The other widgets are children of the window and go with it.
SelectionWindow::~SelectionWindow() { removeWithFocus(gui_, *window_); }

void SelectionWindow::show(bool followDestination, int shownElementId) {
    window_->setVisible(true);
    context_.eventReceiver->setBackButton(cancelButton_);
    const IChartElement* const shown =
        context_.chart ? context_.chart->getChartElement(shownElementId) : nullptr;
    searchBox_.init(shown, shownElementId, search_, true);
    // Follows init(), so that the state of the check box has the last word on whether the search
    // is visible.
    setSearchBoxEnabled(!followDestination);
    destinationCheckBox_->setChecked(followDestination);
    if (followDestination) gui_.setFocus(window_);  // no keyboard for a hidden edit box
}

void SelectionWindow::hide() {
    window_->setVisible(false);
    // Focus is dropped only if it lies within this window, so hiding doesn't disturb a widget
    // elsewhere.
    if (findGUIElement(window_, gui_.getFocus())) gui_.setFocus(nullptr);
}

void SelectionWindow::setSearchBoxEnabled(bool enabled) {
    for (IGUIElement* widget :
         std::initializer_list<IGUIElement*>{search_.edit, search_.results, search_.recent, search_.nearest})
        widget->setVisible(enabled);
}

std::optional<SelectionWindow::Choice> SelectionWindow::processEvent(const SEvent& event) {
    if (!window_->isVisible() || event.EventType != EET_GUI_EVENT) return {};
    const auto is = [&gui = event.GUIEvent](EGUI_EVENT_TYPE type, const IGUIElement* widget) {
        return gui.EventType == type && gui.Caller == widget;
    };
    if (is(EGET_BUTTON_CLICKED, okButton_)) return confirm();
    // Doesn't return: the search box gets this event too, and the empty result tells the caller
    // that nothing was chosen.
    if (is(EGET_BUTTON_CLICKED, cancelButton_)) hide();
    if (is(EGET_CHECKBOX_CHANGED, destinationCheckBox_))
        setSearchBoxEnabled(!destinationCheckBox_->isChecked());
    searchBox_.processEvent(event);
    return {};
}

std::optional<SelectionWindow::Choice> SelectionWindow::confirm() {
    const Choice choice{destinationCheckBox_->isChecked(), searchBox_.getSelectedChartElement()};
    const bool exists = context_.chart && context_.chart->getChartElement(choice.chosenElementId);
    // Following the destination needs no selected element. Otherwise the index has to exist in the
    // present chart, and on failure the window stays open for another try.
    if (!exists && !choice.followDestination) {
        showMessageBox(*context_.device, L"Error: No ChartElement selected.");
        return {};
    }
    hide();
    searchBox_.finish();
    return choice;
}
