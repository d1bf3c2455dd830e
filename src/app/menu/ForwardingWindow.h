#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/menu/MenuWindow.h"
#include "gui/Question.h"

/// Lists the forwarders, which record the flight or send it to other displays, and lets the pilot add, pause
/// and remove them.
class ForwardingWindow {
public:
    using Action = std::function<void()>;

    explicit ForwardingWindow(Context& context) : context_(context) {}

    void open();
    void close();

    /// What the clicked button does, which may wait for the user; empty for any other event.
    Action processEvent(const irr::SEvent& event) const;

private:
    struct Button {
        irr::gui::IGUIButton* element;
        Action action;
    };

    irr::gui::IGUIButton* addButton(const std::wstring& caption, const irr::core::recti& cell, Action action);
    void fillList() const;
    void add(std::size_t factoryPosition);
    void askToRemove();
    void setPause(bool pause) const;
    void showHelp();

    Context& context_;
    std::optional<MenuWindow> window_;
    Question removal_;

    // Children of the window
    irr::gui::IGUIListBox* list_ = nullptr;
    irr::gui::IGUIStaticText* emptyHint_ = nullptr;
    std::vector<Button> buttons_;
    std::vector<irr::gui::IGUIButton*> needForwarder_;  // disabled while the list is empty
};
