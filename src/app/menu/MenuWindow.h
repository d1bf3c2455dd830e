#pragma once

#include "foundation/Counted.h"

class Context;

/// An open window of the menu, laid out in rows of the height of a button. Messages keep clear of it, and its
/// Close button answers to Escape and the back key.
class MenuWindow {
public:
    enum class Place { Middle, Bottom };  // of what the menu's buttons leave free

    /// As wide as `columns` squares of a row's height, as far as the screen allows.
    MenuWindow(Context& context, int columns, int rows, Place place);
    ~MenuWindow();
    MenuWindow(const MenuWindow&) = delete;
    MenuWindow& operator=(const MenuWindow&) = delete;

    irr::gui::IGUIWindow& getElement() const { return *window_; }

    /// The place in the window of a part of rows. `from` and `to` are shares of the width.
    irr::core::recti getCell(int row, double from, double to, int rowCount = 1) const;

    // Children of the window
    irr::gui::IGUIStaticText* addText(const wchar_t* text, const irr::core::recti& cell) const;
    irr::gui::IGUIButton* addButton(const wchar_t* caption, const irr::core::recti& cell) const;
    irr::gui::IGUIButton* addCloseButton(const irr::core::recti& cell) const;

    /// The window's button that the event has clicked, or null.
    const irr::gui::IGUIElement* takeClick(const irr::SEvent& event) const;

private:
    Context& context_;
    irr::gui::IGUIEnvironment& gui_;
    const irr::s32 rowHeight_;
    const irr::s32 margin_;
    Counted<irr::gui::IGUIWindow> window_;
};
