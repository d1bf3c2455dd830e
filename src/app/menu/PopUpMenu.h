#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Counted.h"

class Context;

/// A list of things to do that pops up in the middle of the screen. It goes away with a tap on one of them or
/// beside the list, and with Escape or the back key.
class PopUpMenu {
public:
    struct Row {
        std::wstring caption;
        std::function<void()> action;
    };

    explicit PopUpMenu(Context& context);
    ~PopUpMenu() { close(); }
    PopUpMenu(const PopUpMenu&) = delete;
    PopUpMenu& operator=(const PopUpMenu&) = delete;

    void open(const std::wstring& title, std::vector<Row> rows);
    void close();
    bool isOpen() const { return window_ != nullptr; }

    /// What the tapped row does, once the pop-up is closed; empty for an event that taps none.
    std::function<void()> processEvent(const irr::SEvent& event);

private:
    Context& context_;
    Counted<irr::gui::IGUIWindow> window_;  // null while it is closed
    std::vector<irr::gui::IGUIButton*> buttons_;
    irr::gui::IGUIButton* cancel_ = nullptr;
    std::vector<Row> rows_;
};
