/*
 * Builds a small window in the middle of the screen and turns its events into changes of the
 * AircraftManager. Clicks go from processEvent to OnButtonClicked, while a choice in the list goes
 * straight to the manager. The list and the manager share their indexes, so fillList has to follow
 * whatever adds, removes or renames an aircraft. Only OK and Cancel give a state other than Open.
 */
#include "aircraft/windows/AircraftSetupWindow.h"

#include "aircraft/AircraftManager.h"
#include "aircraft/windows/aircraftPhrases.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/comboBox.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"

using namespace irr;
using namespace gui;

AircraftSetupWindow::AircraftSetupWindow(Context& context, AircraftManager& aircrafts)
    : context_(context), gui_(*context.device->getGUIEnvironment()), aircrafts_(aircrafts) {
    initScreenRelated();
}

AircraftSetupWindow::~AircraftSetupWindow() { removeWithFocus(gui_, *window_); }

// Can run again while the window is there: the old one is removed first, and then each pointer to
// a control is set anew. Pointers kept from before the call are of no use after it.
void AircraftSetupWindow::initScreenRelated() {
    constexpr s32 margin = 10;
    const s32 buttonWidth = context_.getRecommendedButtonWidth(), row = context_.getRecommendedButtonHeight();
    const s32 width = 4 * buttonWidth, height = 4 * row;
    const core::position2di corner(context_.getScreenWidth() / 2 - width / 2,
                                   context_.getScreenHeight() / 2 - height / 2);
    deletion_.withdraw();  // the list may be another one now
    if (window_) removeWithFocus(gui_, *window_);
    window_ = hold(gui_.addWindow({corner, core::dimension2di(width, height)}));
    removeTitleBar(*window_);

    addText(gui_, getAircraftPhrase(L"AircraftManager::CURRENT").c_str(),
            {margin, margin, width / 2 - margin / 2, margin + row}, window_.get())
        ->setTextAlignment(EGUIA_LOWERRIGHT, EGUIA_CENTER);
    list_ = addIndentedComboBox(gui_, {width / 2, margin, width - margin, margin + row}, window_.get());
    fillList();

    // Gives a button one seventh of the width and a 28th more on both sides. In a window 700 wide,
    // the sevenths 1, 3 and 5 become 75 to 225, 275 to 425 and 475 to 625, which leaves gaps of
    // 50.
    const auto addButton = [&](const wchar_t* phrase, s32 seventh, s32 top, s32 bottom, int style = -1) {
        return gui_.addButton(
            {seventh * width / 7 - width / 28, top, (seventh + 1) * width / 7 + width / 28, bottom},
            window_.get(), style, getAircraftPhrase(phrase).c_str());
    };
    s32 top = height / 2 - row / 2, bottom = height / 2 + row / 2;
    delete_ = addButton(L"DELETE", 1, top, bottom);
    edit_ = addButton(L"EDIT", 3, top, bottom);
    new_ = addButton(L"NEW", 5, top, bottom);
    bottom = height - margin;
    top = bottom - row;
    cancel_ = addButton(L"CANCEL", 1, top, bottom, looks::Cancellation);
    help_ = addButton(L"HELP", 3, top, bottom);
    ok_ = addButton(L"OK", 5, top, bottom, looks::Confirmation);

    context_.eventReceiver->setBackButton(cancel_);
    gui_.setFocus(window_.get());
}

void AircraftSetupWindow::fillList() {
    list_->clear();
    for (int i = 0; i < aircrafts_.getAircraftCount(); ++i)
        list_->addItem(convertUtf8ToWString(aircrafts_.getAircraft(i)->Name).c_str());
    const int current = aircrafts_.getCurrentAircraftIndex();
    // Without a current aircraft nothing is selected, and the methods that use the selection then
    // get -1.
    list_->setSelected(aircrafts_.getAircraft(current) ? current : -1);
    fitSelectedText(gui_, *list_);
}

AircraftSetupWindow::State AircraftSetupWindow::processEvent(const SEvent& event) {
    // Claimed again with each event, because another window may have set its own button meanwhile,
    // as CheckListEditor does.
    context_.eventReceiver->setBackButton(cancel_);
    if (event.EventType != EET_GUI_EVENT || !event.GUIEvent.Caller) return State::Open;
    const IGUIElement* const caller = event.GUIEvent.Caller;
    const EGUI_EVENT_TYPE type = event.GUIEvent.EventType;

    if (type == EGET_BUTTON_CLICKED) return OnButtonClicked(caller);
    if (type == EGET_COMBO_BOX_CHANGED && caller == list_) {
        aircrafts_.setCurrentAircraftIndex(list_->getSelected());
        fitSelectedText(gui_, *list_);
    }
    return State::Open;
}

AircraftSetupWindow::State AircraftSetupWindow::OnButtonClicked(const IGUIElement* button) {
    if (button == ok_) return State::Confirmed;
    if (button == cancel_) return State::Cancelled;
    if (button == delete_)
        askToDelete();
    else if (button == edit_)
        editSelected();
    else if (button == new_)
        createAircraft();
    else if (button == help_)
        context_.showHelpPage("AircraftData.hti");
    return State::Open;
}

// One aircraft has to remain, so with fewer than two there is a message instead of the question.
// Otherwise the deletion waits in the callback for a Yes.
void AircraftSetupWindow::askToDelete() {
    if (aircrafts_.getAircraftCount() < 2) {
        showMessageBox(*context_.device, getAircraftPhrase(L"AircraftManager::ERROR_DELETE"));
        return;
    }
    deletion_.ask(*context_.device,
                  {getAircraftPhrase(L"AircraftManager::CONFIRM_DELETE"),
                   getAircraftPhrase(L"AircraftManager::YES"), getAircraftPhrase(L"AircraftManager::NO")},
                  [this] { deleteSelected(); });
}

// Reads the selection when the answer comes, not when the question is asked. The list is then
// filled again, since the indexes behind the removed aircraft have changed.
void AircraftSetupWindow::deleteSelected() {
    aircrafts_.removeAircraft(list_->getSelected());
    fillList();
}

// Without a selected aircraft nothing happens. The list is filled again because the name may be
// another one now.
void AircraftSetupWindow::editSelected() {
    Aircraft* const aircraft = aircrafts_.getAircraft(list_->getSelected());
    if (aircraft && aircraft->edit(context_)) fillList();
}

// The new aircraft belongs to this method until the pilot confirms it. After a cancellation it is
// destroyed here, and the manager never hears of it.
void AircraftSetupWindow::createAircraft() {
    auto aircraft = std::make_unique<Aircraft>();
    if (!aircraft->edit(context_)) return;
    aircrafts_.addAircraft(std::move(aircraft));
    fillList();
}
