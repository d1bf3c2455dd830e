#include "shell/system/LocationDialog.h"

#include <algorithm>

#include "foundation/text/numberFormats.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"

using namespace irr;

static core::recti getInside(const gui::IGUIWindow& window) {
    constexpr s32 border = 10;
    const core::recti place = window.getRelativePosition();
    return {border, border, place.getWidth() - 2 * border, place.getHeight() - 2 * border};
}

LocationDialog::LocationDialog(IrrlichtDevice& device, const IniFile& layout,
                               const std::vector<MountPoint>& places)
    : device_(device),
      places_(places),
      window_(addWindowForRatio(*device.getGUIEnvironment(), layout,
                                getScreenArea(*device.getGUIEnvironment()), false, nullptr, -1)),
      layout_(*device.getGUIEnvironment(), layout, getInside(*window_), window_, false),
      okButton_(layout_.getElement("okButton")),
      rows_{findRow("log"), findRow("terrain"), findRow("image"), findRow("chart")} {
    window_->setDraggable(false);
    device.getGUIEnvironment()->setFocus(window_);
    if (!isComplete()) return;
    for (const Row& row : rows_) {
        for (const MountPoint& place : places_) row.box->addItem(convertUtf8ToWString(place.name).c_str());
        row.box->setSelected(0);
        showFreeSpace(row);
    }
}

LocationDialog::~LocationDialog() { window_->remove(); }

LocationDialog::Row LocationDialog::findRow(const std::string& name) const {
    gui::IGUIElement* box = layout_.getElement(name + "Box");
    const bool isBox = box && box->getType() == gui::EGUIET_COMBO_BOX;
    return {isBox ? static_cast<gui::IGUIComboBox*>(box) : nullptr, layout_.getElement(name + "FreeText")};
}

bool LocationDialog::isComplete() const {
    return okButton_ && std::ranges::all_of(rows_, [](const Row& row) { return row.box && row.freeSpace; });
}

void LocationDialog::deselect() {
    for (const Row& row : rows_) {
        row.box->setSelected(-1);
        showFreeSpace(row);
    }
}

void LocationDialog::setQuestion(const std::wstring& question) {
    if (gui::IGUIElement* text = layout_.getElement("driveText")) text->setText(question.c_str());
}

void LocationDialog::select(const Choice& places) {
    const std::string* const wanted[] = {&places.logs, &places.terrain, &places.images, &places.charts};
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        const auto place = std::ranges::find(places_, *wanted[i], &MountPoint::path);
        if (place == places_.end()) continue;
        rows_[i].box->setSelected(static_cast<s32>(place - places_.begin()));
        showFreeSpace(rows_[i]);
    }
}

const MountPoint& LocationDialog::getPlace(const Row& row) const {
    return places_[std::max(row.box->getSelected(), 0)];
}

void LocationDialog::showFreeSpace(const Row& row) const {
    const MountPoint& place = getPlace(row);
    const bool isKnown = row.box->getSelected() >= 0 && place.total > 0;
    if (!isKnown) return row.freeSpace->setText(L"");
    const std::string text = getHumanReadableSpace(static_cast<double>(place.free)) + " free of " +
                             getHumanReadableSpace(static_cast<double>(place.total));
    row.freeSpace->setText(convertUtf8ToWString(text).c_str());
}

bool LocationDialog::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return false;
    if (event.GUIEvent.EventType == gui::EGET_COMBO_BOX_CHANGED)
        for (const Row& row : rows_)
            if (event.GUIEvent.Caller == row.box) showFreeSpace(row);
    if (getClickedButton(event) != okButton_) return false;
    if (std::ranges::all_of(rows_, [](const Row& row) { return row.box->getSelected() >= 0; })) return true;
    showMessageBox(device_, L"Please select a location.");
    return false;
}

void LocationDialog::takeChoiceFrom(const LocationDialog& other) {
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        rows_[i].box->setSelected(other.rows_[i].box->getSelected());
        showFreeSpace(rows_[i]);
    }
}

LocationDialog::Choice LocationDialog::getChoice() const {
    return {getPlace(rows_[0]).path, getPlace(rows_[1]).path, getPlace(rows_[2]).path,
            getPlace(rows_[3]).path};
}
