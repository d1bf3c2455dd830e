#include "app/menu/PopUpMenu.h"

#include <algorithm>
#include <utility>

#include "graphics/skin/looks.h"
#include "gui/dialogs/ChooseFromList.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/input/ShortcutManager.h"

using namespace irr;

PopUpMenu::PopUpMenu(Context& context) : context_(context) {}

void PopUpMenu::open(const std::wstring& title, std::vector<Row> rows) {
    close();
    rows_ = std::move(rows);
    std::vector<std::wstring> captions;
    for (const Row& row : rows_) captions.push_back(row.caption);
    window_ = hold(createChooseFromListDialog(*context_.device, buttons_, std::vector<int>(rows_.size(), -1),
                                              captions, title, looks::Clear, looks::Element, true, true));
    // Unseen, for Escape and the back key.
    cancel_ = context_.device->getGUIEnvironment()->addButton({}, window_.get());
    context_.shortcutManager->addShortcut({KEY_ESCAPE}, *cancel_);
    context_.eventReceiver->setBackButton(cancel_);
}

void PopUpMenu::close() {
    if (!window_) return;
    removeWithFocus(*context_.device->getGUIEnvironment(), *window_);
    window_.reset();
    buttons_.clear();
}

std::function<void()> PopUpMenu::processEvent(const SEvent& event) {
    if (!window_ || event.EventType != EET_GUI_EVENT) return {};
    const gui::IGUIElement* caller = event.GUIEvent.Caller;
    if (event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_NO && caller == window_.get()) close();
    if (event.GUIEvent.EventType == gui::EGET_BUTTON_CLICKED && caller == cancel_) close();
    const auto button = std::ranges::find(buttons_, caller);
    if (event.GUIEvent.EventType != gui::EGET_BUTTON_CLICKED || button == buttons_.end()) return {};
    const auto action = rows_[static_cast<std::size_t>(button - buttons_.begin())].action;
    close();
    return action;
}
