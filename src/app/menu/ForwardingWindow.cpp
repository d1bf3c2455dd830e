/*
 * Lists SensorManager's forwarders and changes them through buttons that are paired with their
 * actions in buttons_. open() builds the window anew and fillList() copies the current state into
 * it, so it has to run after each change. processEvent() returns the action of a clicked button
 * without running it. Adding a forwarder and showing help close the window for the time being and
 * open a fresh one afterwards.
 */
#include "app/menu/ForwardingWindow.h"

#include <algorithm>

#include "foundation/text/utf8.h"
#include "graphics/fonts/textLayout.h"
#include "gui/emptyHint.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"

using namespace irr;
using namespace gui;

void ForwardingWindow::open() {
    // Row 0 is the title, rows 1 to 4 are the list, row 5 has the Add buttons and rows 6 and 7 the
    // others, hence addRow + 3 = 8 rows.
    constexpr int listRows = 4, addRow = 1 + listRows;
    constexpr double third = 1.0 / 3;
    const MenuWindow& window = window_.emplace(context_, 18, addRow + 3, MenuWindow::Place::Middle);
    window.addText(L"Forwarding", window.getCell(0, 0, 1));
    list_ = context_.device->getGUIEnvironment()->addListBox(window.getCell(1, 0, 1, listRows),
                                                             &window.getElement(), -1, true);
    list_->setItemHeight(context_.getRecommendedButtonHeight());
    emptyHint_ = addEmptyHint(*context_.device->getGUIEnvironment(), *list_,
                              L"Nothing is forwarded yet. Tap one of the Add buttons to record your "
                              L"flight or to send it to other devices.");

    // The entries of an earlier window point to elements that went with it.
    buttons_.clear();
    const SensorManager& sensors = *context_.sensorManager;
    const std::size_t factories = sensors.getForwarderFactoryCount();
    for (std::size_t i = 0; i < factories; ++i) {
        // The Add buttons share one row equally: with four factories the third begins at 0.5 and
        // ends at 0.75.
        const double width = 1.0 / static_cast<double>(factories), left = static_cast<double>(i) * width;
        addButton(L"Add " + convertUtf8ToWString(sensors.getForwarderFactory(i).getName()),
                  window.getCell(addRow, left, left + width), [this, i] { add(i); });
    }
    needForwarder_ = {
        addButton(L"Remove", window.getCell(addRow + 1, 0, third), [this] { askToRemove(); }),
        addButton(L"Pause all", window.getCell(addRow + 1, third, 2 * third), [this] { setPause(true); }),
        addButton(L"Resume all", window.getCell(addRow + 1, 2 * third, 1), [this] { setPause(false); })};
    addButton(L"Help", window.getCell(addRow + 2, 0, third), [this] { showHelp(); });
    buttons_.push_back(
        {window.addCloseButton(window.getCell(addRow + 2, 2 * third, 1)), [this] { close(); }});
    // Comes last, as it uses the list, the hint and the buttons in needForwarder_.
    fillList();
}

IGUIButton* ForwardingWindow::addButton(const std::wstring& caption, const core::recti& cell, Action action) {
    buttons_.push_back({window_->addButton(caption.c_str(), cell), std::move(action)});
    return buttons_.back().element;
}

/// The selection stays; without one it is the newest forwarder.
void ForwardingWindow::fillList() const {
    const SensorManager& sensors = *context_.sensorManager;
    const IGUISkin& skin = *context_.device->getGUIEnvironment()->getSkin();
    const s32 width = list_->getRelativePosition().getWidth() - 2 * skin.getSize(EGDS_SCROLLBAR_SIZE);
    // Read before clear(), which drops the selection.
    const s32 selected = list_->getSelected(), count = static_cast<s32>(sensors.getSensorForwarderCount());
    list_->clear();
    for (s32 i = 0; i < count; ++i) {
        const ISensorForwarder& forwarder = sensors.getSensorForwarder(i);
        // A forwarder that has failed is shown as stopped even if it is paused as well.
        const wchar_t* const state = forwarder.fail()       ? L" (stopped)"
                                     : forwarder.isPaused() ? L" (paused)"
                                                            : L"";
        const std::wstring row = convertUtf8ToWString(forwarder.getName()) + state;
        // The state is at the end of the row, so shortening a long name in the middle keeps it
        // readable.
        list_->addItem(leaveOutMiddle(row, *skin.getFont(), width).c_str());
    }
    // Removing the last of three leaves selected at 2 and count at 2, so row 1 is selected. With
    // no forwarders both branches give -1, which is no selection.
    list_->setSelected(selected < 0 ? count - 1 : std::min(selected, count - 1));
    emptyHint_->setVisible(count == 0);
    for (IGUIButton* const button : needForwarder_) button->setEnabled(count > 0);
}

void ForwardingWindow::close() {
    // The answer to the question would fill a list that is gone with the window.
    removal_.withdraw();
    window_.reset();
}

ForwardingWindow::Action ForwardingWindow::processEvent(const SEvent& event) const {
    const IGUIElement* const clicked = window_ ? window_->takeClick(event) : nullptr;
    if (!clicked) return {};
    const auto button = std::ranges::find(buttons_, clicked, &Button::element);
    // Returns a copy of the action. add() and showHelp() call open(), which clears buttons_, and
    // would destroy their own function while it runs if it were taken from there.
    return button == buttons_.end() ? Action() : button->action;
}

void ForwardingWindow::add(std::size_t factoryPosition) {
    close();
    SensorManager& sensors = *context_.sensorManager;
    ISensorForwarderFactory& factory = sensors.getForwarderFactory(factoryPosition);
    if (factory.setup()) {
        std::unique_ptr<ISensorForwarder> forwarder = factory.Create();
        forwarder->setPause(false);
        sensors.addSensorForwarder(factoryPosition, std::move(forwarder));
    }
    // Opens again also when the setup was cancelled. The new list has no selection yet, so
    // fillList() selects the forwarder that was just added.
    open();
}

void ForwardingWindow::askToRemove() {
    if (list_->getSelected() < 0) return;
    const auto position = static_cast<std::size_t>(list_->getSelected());
    removal_.ask(*context_.device,
                 {L"Do you really want to remove the selected forwarder?", L"Remove", L"Cancel"},
                 [this, position] {
                     SensorManager& sensors = *context_.sensorManager;
                     // The number of forwarders may have shrunk while the question was open, and
                     // the position may lie behind the last one.
                     if (position >= sensors.getSensorForwarderCount()) return;
                     sensors.deleteSensorForwarder(position);
                     fillList();
                 });
}

void ForwardingWindow::setPause(bool pause) const {
    context_.sensorManager->setAllForwarderPause(pause);
    // The rows name the state of each forwarder, so they have to be written again.
    fillList();
}

void ForwardingWindow::showHelp() {
    close();
    context_.showHelpPage("Forwarding.hti");
    open();
}
