#include "app/menu/OwnElementsWindow.h"

#include <algorithm>

#include "charts/IChart.h"
#include "charts/IChartElementFactory.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/skin/looks.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"
#include "shell/input/ShortcutManager.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

OwnElementsWindow::OwnElementsWindow(Context& context, IChart& chart)
    : context_(context),
      chart_(chart),
      layout_(context, "ownElements"),
      list_(layout_.get<IGUIListBox>("lelements")),
      new_(layout_.get<IGUIButton>("bnew")),
      change_(layout_.get<IGUIButton>("bchange")),
      delete_(layout_.get<IGUIButton>("bdelete")),
      close_(layout_.get<IGUIButton>("bclose")),
      hint_(layout_.get<IGUIStaticText>("tempty")),
      popUp_(context) {
    engine::fitListBox(list_, close_.getRelativePosition().getHeight());
    close_.setID(looks::Cancellation);
    context.shortcutManager->addShortcut({KEY_ESCAPE}, close_);
}

void OwnElementsWindow::run() {
    if (layout_.isDamaged()) return;
    fillList(0);
    show();
    runModalLoop(context_, {.isOpen = [this] { return isOpen_; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); }});
    context_.eventReceiver->setBackButton(nullptr);
}

/// Editors and pop-ups take the back key for themselves.
void OwnElementsWindow::show() {
    layout_.getWindow().setVisible(true);
    context_.eventReceiver->setBackButton(&close_);
}

void OwnElementsWindow::fillList(int selectedRow) {
    const int count = chart_.getCustomElementCount();
    list_.clear();
    for (int id = -1; id >= -count; --id) {
        const IChartElement* element = chart_.getChartElement(id);
        std::string label =
            element ? element->getIndicatedLabel(true, *context_.unitConverter) : "(unreadable)";
        std::ranges::replace(label, '\n', ' ');
        list_.addItem(convertUtf8ToWString(label).c_str());
    }
    list_.setSelected(std::min(selectedRow, count - 1));
    list_.setVisible(count > 0);
    hint_.setVisible(count == 0);
    change_.setEnabled(count > 0);
    delete_.setEnabled(count > 0);
}

void OwnElementsWindow::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return;
    if (popUp_.isOpen()) {
        if (const auto action = popUp_.processEvent(event)) action();
        if (!popUp_.isOpen()) show();
    } else if (event.GUIEvent.EventType == EGET_BUTTON_CLICKED) {
        OnButtonClicked(event.GUIEvent.Caller);
    }
}

void OwnElementsWindow::OnButtonClicked(const IGUIElement* button) {
    if (button == &close_) isOpen_ = false;
    if (button == &new_) chooseKind();
    if (list_.getSelected() < 0) return;
    if (button == &change_) changeSelected();
    if (button == &delete_) askToDelete();
}

void OwnElementsWindow::chooseKind() {
    std::vector<PopUpMenu::Row> rows;
    for (const IChartElementFactory* factory : context_.getChartElementFactories())
        rows.push_back({factory->getName(), [this, factory] { edit(*factory, true, 0); }});
    popUp_.open(L"New element", std::move(rows));
}

void OwnElementsWindow::changeSelected() {
    if (const IChartElement* element = chart_.getChartElement(getSelectedId()))
        edit(*chart_.getChartElementFactory(element->getType()), false, getSelectedId());
}

void OwnElementsWindow::edit(const IChartElementFactory& factory, bool isNew, int id) {
    const int formerCount = chart_.getCustomElementCount();
    layout_.getWindow().setVisible(false);
    factory.edit(context_, chart_, isNew, id, nullptr);
    show();
    fillList(chart_.getCustomElementCount() > formerCount ? formerCount : list_.getSelected());
}

void OwnElementsWindow::askToDelete() {
    deletion_.ask(*context_.device, {L"Delete this element?", L"Yes, delete it", L"Cancel"},
                  [this] { deleteSelected(); });
}

void OwnElementsWindow::deleteSelected() {
    const int id = getSelectedId(), lastId = -chart_.getCustomElementCount();
    if (chart_.deleteCustomChartElement(id)) {
        context_.procedureManager->OnCustomElementDeleted(id, lastId);
        context_.screen->OnChartChanged();
    }
    fillList(list_.getSelected());
}
