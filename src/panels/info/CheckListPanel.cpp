/*
 * The chosen aircraft decides which checklists are listed, and the chosen checklist decides which
 * items are shown, so a refill always runs in that order: fillCheckListBox ends by calling
 * fillCheckListViewBox. Since long names are wrapped over several rows, checkListOfRow_ translates
 * a row into a checklist index, and code here must not use a row number as an index. The widgets
 * start hidden and unplaced; render lays them out when the area changes and shows them. Changes to
 * the lists go through save, which writes the aircraft and refills both boxes.
 */
#include "panels/info/CheckListPanel.h"

#include <algorithm>
#include <limits>
#include <sstream>

#include "aircraft/AircraftManager.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "gui/comboBox.h"
#include "gui/emptyHint.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;
using namespace gui;
using core::recti;

// Stands in until the first render, when layOut gives the widgets their real places.
static const recti unplaced(0, 0, 1, 1);

// emptyHint_ is built from *itemList_, so itemList_ has to be declared before it: members are
// initialised in the order of their declaration.
CheckListPanel::CheckListPanel(Context& context)
    : context_(context),
      gui_(*context.device->getGUIEnvironment()),
      checkListLabel_(addText(gui_, L"Checklist: ", unplaced)),
      aircraftLabel_(addText(gui_, L"for aircraft: ", unplaced)),
      aircraftBox_(addIndentedComboBox(gui_, unplaced)),
      helpButton_(gui_.addButton(unplaced, nullptr, -1, L"Help")),
      checkListList_(gui_.addListBox(unplaced, nullptr, -1, true)),
      newButton_(gui_.addButton(unplaced, nullptr, -1, L"New")),
      editButton_(gui_.addButton(unplaced, nullptr, -1, L"Edit")),
      removeButton_(gui_.addButton(unplaced, nullptr, -1, L"Remove")),
      itemList_(gui_.addListBox(unplaced, nullptr, -1, true)),
      emptyHint_(addEmptyHint(gui_, *itemList_, L"No checklists yet. Tap New to write one.")) {
    checkListLabel_->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    aircraftLabel_->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    setVisible(false);

    const AircraftManager& aircrafts = *context.aircraftManager;
    for (int i = 0; i < aircrafts.getAircraftCount(); ++i)
        aircraftBox_->addItem(convertUtf8ToWString(aircrafts.getAircraft(i)->Name).c_str());
    aircraftBox_->setSelected(aircrafts.getCurrentAircraftIndex());
    fillCheckListBox();
}

CheckListPanel::~CheckListPanel() {
    for (IGUIElement* widget : getWidgets()) removeWithFocus(gui_, *widget);
}

// emptyHint_ is left out because it sits on the item list; its visibility is set in
// fillCheckListViewBox.
std::array<IGUIElement*, 9> CheckListPanel::getWidgets() const {
    return {checkListLabel_, aircraftLabel_, aircraftBox_,  helpButton_, checkListList_,
            newButton_,      editButton_,    removeButton_, itemList_};
}

void CheckListPanel::setVisible(bool visible) {
    if (!visible) removal_.withdraw();  // it asks about what is selected here
    for (IGUIElement* widget : getWidgets()) {
        widget->setVisible(visible);
        // Other panels ignore fingers while an element has the focus.
        if (!visible && findGUIElement(widget, gui_.getFocus())) gui_.setFocus(nullptr);
    }
    // This must follow the loop, which has just made the buttons visible. Without an aircraft
    // there is nothing they could act on.
    if (aircraftBox_->getSelected() < 0)
        for (IGUIButton* button : {newButton_, editButton_, removeButton_}) button->setVisible(false);
}

void CheckListPanel::render(const recti& area) {
    context_.device->getVideoDriver()->draw2DRectangle(context_.skin->getBackgroundColor(), area);
    if (area != panelRect_) {
        panelRect_ = area;
        layOut();
    }
    // Repeated at every drawing, since a page change or a hidden interface turns the widgets off
    // without touching panelRect_.
    setVisible(true);
    enableChanges();
}

void CheckListPanel::enableChanges() {
    const bool isEnabled = !context_.aircraftManager->isSetupVisible();
    const Aircraft* const aircraft = getAircraft();
    // The rows were filled for shownAircraft_. If the setup window has since put another name at
    // this index, a tap would fetch items that don't belong to the rows, so the list is locked.
    checkListList_->setEnabled(isEnabled || (aircraft && aircraft->Name == shownAircraft_));
    aircraftBox_->setEnabled(isEnabled);
    newButton_->setEnabled(isEnabled);
    for (IGUIButton* button : {editButton_, removeButton_})
        button->setEnabled(isEnabled && getSelectedCheckList() >= 0);
}

void CheckListPanel::layOut() {
    const auto [left, top] = panelRect_.UpperLeftCorner;
    const auto [right, bottom] = panelRect_.LowerRightCorner;
    const s32 row = context_.getRecommendedButtonHeight();
    // Counts from the panel's left edge: with left at 100 and a width of 400, quarters(3) is 400.
    const auto quarters = [this](int count) {
        return static_cast<s32>(panelRect_.UpperLeftCorner.X + 0.25 * count * panelRect_.getWidth());
    };
    const auto place = [](IGUIElement* widget, const recti& area) { widget->setRelativePosition(area); };

    place(checkListLabel_, {left + 1, top + 1, quarters(1), top + row + 1});
    place(aircraftLabel_, {quarters(1), top + 1, quarters(2), top + row + 1});
    place(aircraftBox_, {quarters(2), top + 1, quarters(3), top + row + 1});
    place(helpButton_, {quarters(3) + 10, top + 2, right - 1, top + row + 2});

    // The left column is stacked from the bottom with gaps of 5. With rows of 40 and bottom at
    // 600, the list ends at 465, New spans 470 to 510, Edit 515 to 555 and Remove 560 to 599.
    place(checkListList_, {left + 1, top + row + 5, quarters(1), bottom - 3 * row - 15});
    place(newButton_, {left + 1, bottom - 3 * row - 10, quarters(1), bottom - 2 * row - 10});
    place(editButton_, {left + 1, bottom - 2 * row - 5, quarters(1), bottom - row - 5});
    place(removeButton_, {left + 1, bottom - row, quarters(1), bottom - 1});

    place(itemList_, {quarters(1) + 5, top + row + 5, right - 1, bottom - 1});
    for (IGUIListBox* list : {checkListList_, itemList_}) engine::fitListBox(*list, row);
    // The selection is read before the call clears the rows, so the same checklist stays chosen
    // although its row may have moved. Both lists must have been placed by now, as wrapping
    // measures them.
    fillCheckListBox(getSelectedCheckList());  // for the new widths
}

// The lists

Aircraft* CheckListPanel::getAircraft() const {
    return context_.aircraftManager->getAircraft(aircraftBox_->getSelected());
}

int CheckListPanel::getSelectedCheckList() const {
    const s32 row = checkListList_->getSelected();
    return row >= 0 && row < std::ssize(checkListOfRow_) ? checkListOfRow_[static_cast<std::size_t>(row)]
                                                         : -1;
}

/// The items follow.
void CheckListPanel::fillCheckListBox(int selected) {
    fitSelectedText(gui_, *aircraftBox_);
    checkListList_->clear();
    checkListOfRow_.clear();
    // enableChanges compares this name later, so it has to be renewed with every refill.
    shownAircraft_ = getAircraft() ? getAircraft()->Name : "";
    if (Aircraft* const aircraft = getAircraft())
        for (int i = 0; i < aircraft->getCheckListCount(); ++i) {
            addWrapped(*checkListList_, aircraft->getCheckList(i)->name);
            // Gives all rows just added the index i. If the first name takes two rows and the
            // second one, the result is {0, 0, 1}.
            checkListOfRow_.resize(checkListList_->getItemCount(), i);
        }
    // Picks the first row of the wanted checklist: with {0, 0, 1}, index 1 selects row 2. An index
    // without rows yields the number of rows, which getSelectedCheckList reports as -1.
    checkListList_->setSelected(
        static_cast<s32>(std::ranges::find(checkListOfRow_, selected) - checkListOfRow_.begin()));
    // Irrlicht sends no event for a selection made by code, so the items must be filled here.
    fillCheckListViewBox();
}

void CheckListPanel::fillCheckListViewBox() {
    itemList_->clear();
    Aircraft* const aircraft = getAircraft();
    const CheckList* const list = aircraft ? aircraft->getCheckList(getSelectedCheckList()) : nullptr;
    // Shown only for an aircraft that has no checklists, not when no aircraft is chosen.
    emptyHint_->setVisible(aircraft && aircraft->getCheckListCount() == 0);
    if (!list) return;
    for (const std::string& item : list->items) addWrapped(*itemList_, item);
    itemList_->setSelected(0);
}

/// What is too long for a row goes on in indented ones: the list would cut it off without a sign.
void CheckListPanel::addWrapped(IGUIListBox& list, const std::string& text) {
    const std::wstring item = convertUtf8ToWString(text);
    const IGUISkin& skin = *gui_.getSkin();
    const IGUIFont& font = *skin.getFont();
    const std::wstring indent = L"    ";
    // The indent is taken off for the first line too, so that every continuation fits behind it:
    // 300 less a scrollbar of 20 and an indent of 16 leaves 264.
    const s32 width = list.getRelativePosition().getWidth() - skin.getSize(EGDS_SCROLLBAR_SIZE) -
                      static_cast<s32>(font.getDimension(indent.c_str()).Width);
    const core::dimension2di place(width, std::numeric_limits<s32>::max());
    // The constructor fills lists that are still one pixel wide. There the text goes in unwrapped,
    // and layOut fills them again.
    std::wistringstream lines(width > 0 ? makeFittingText(item, place, font, true) : item);
    std::wstring line;
    // Outside the loop, so that an empty text still adds a row and a checklist without a name can
    // be chosen.
    std::getline(lines, line);
    list.addItem(line.c_str());
    while (std::getline(lines, line)) list.addItem((indent + line).c_str());
}

// Events

bool CheckListPanel::processEvent(const SEvent& event) {
    // Only mouse input within the area drawn last returns false; a GUI event returns true even if
    // it was handled.
    if (event.EventType == EET_MOUSE_INPUT_EVENT)
        return !panelRect_.isPointInside({event.MouseInput.X, event.MouseInput.Y});
    if (event.EventType == EET_GUI_EVENT) handle(event.GUIEvent);
    return true;
}

void CheckListPanel::handle(const SEvent::SGUIEvent& event) {
    switch (event.EventType) {
        case EGET_BUTTON_CLICKED:
            OnButtonClicked(event.Caller);
            break;
        case EGET_LISTBOX_CHANGED:
            if (event.Caller == checkListList_) fillCheckListViewBox();
            break;
        case EGET_COMBO_BOX_CHANGED:
            // The default argument chooses the new aircraft's first checklist.
            if (event.Caller == aircraftBox_) fillCheckListBox();
            break;
        default:
            break;
    }
}

void CheckListPanel::OnButtonClicked(const IGUIElement* button) {
    if (button == newButton_)
        createCheckList();
    else if (button == editButton_)
        editCheckList();
    else if (button == helpButton_)
        context_.showHelpPage("Checklists.hti");
    else if (button == removeButton_)
        removal_.ask(*context_.device, {L"Do you really want to delete the selected Checklist?"},
                     [this] { removeCheckList(); });
}

void CheckListPanel::createCheckList() {
    Aircraft* const aircraft = getAircraft();
    if (!aircraft) return;
    // The editor works on an existing index, so the list is created beforehand and taken out again
    // if editing isn't accepted. The boxes were not refilled in between and still match.
    const int index = aircraft->createCheckList();
    if (aircraft->editCheckList(context_, index))
        save();
    else
        aircraft->removeCheckList(index);
}

void CheckListPanel::editCheckList() {
    Aircraft* const aircraft = getAircraft();
    if (aircraft && aircraft->editCheckList(context_, getSelectedCheckList())) save();
}

void CheckListPanel::removeCheckList() {
    Aircraft* const aircraft = getAircraft();
    // Runs from the callback given to removal_, so the selection is that at the time of the
    // answer.
    if (!aircraft || getSelectedCheckList() < 0) return;
    aircraft->removeCheckList(getSelectedCheckList());
    save();
}

void CheckListPanel::save() {
    if (!context_.aircraftManager->saveAircrafts()) context_.panelManager->tellOfLostChanges();
    // Needed even when saving failed, because the aircraft in memory has changed. It chooses the
    // first checklist again.
    fillCheckListBox();
}

bool CheckListPanelFactory::setup(IniFile& ini, const std::string& section) {
    ini.set(section, "SensorCount", "0");
    return true;
}
