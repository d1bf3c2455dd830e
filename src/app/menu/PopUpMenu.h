#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Counted.h"

/// A list of things to do that pops up in the middle of the screen. It goes away with a tap on one of them or
/// beside the list.
class PopUpMenu {
public:
    struct Row {
        std::wstring caption;
        std::function<void()> action;
    };

    explicit PopUpMenu(irr::IrrlichtDevice& device) : device_(device) {}
    ~PopUpMenu() { close(); }
    PopUpMenu(const PopUpMenu&) = delete;
    PopUpMenu& operator=(const PopUpMenu&) = delete;

    void open(const std::wstring& title, std::vector<Row> rows);
    void close();

    /// What the tapped row does, once the pop-up is closed; empty for an event that taps none.
    std::function<void()> processEvent(const irr::SEvent& event);

private:
    irr::IrrlichtDevice& device_;
    Counted<irr::gui::IGUIWindow> window_;  // null while it is closed
    std::vector<irr::gui::IGUIButton*> buttons_;
    std::vector<Row> rows_;
};
