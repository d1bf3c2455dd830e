#pragma once

#include <regex>

#include "gui/dialogs/IItemOrganizer.h"
#include "gui/toolkit/AggregateGUIElement.h"

class BeautifulGUIText;
class Drawer2D;
class IItemSelectIconSource;

/// The items of an organizer's folder in rows, below a header that sorts them by the column that was tapped.
/// Its parent gets EGET_LISTBOX_CHANGED whenever another item, or none, is selected.
class ItemTable : public AggregateGUIElement {
public:
    struct Look {
        Drawer2D& drawer;
        const IItemSelectIconSource& icons;
        int stripId, rowId, listId;
        int rowHeight;  // pixels
    };

    /// The filter has to match the whole name of an item that is no folder.
    ItemTable(irr::gui::IGUIEnvironment* environment, irr::gui::IGUIElement* parent,
              const irr::core::recti& rectangle, const IItemOrganizer& organizer, const std::regex& filter,
              const Look& look);

    /// Lists the organizer's folder as it is now.
    void refresh();

    /// Null when there is none.
    const IItemOrganizer::Item* getSelected() const;
    void clearSelection();

    bool OnEvent(const irr::SEvent& event) override;

private:
    class ItemRow;

    void list();
    void measureColumns(const std::vector<const IItemOrganizer::Item*>& items);
    void addHeader();
    void fillRow(ItemRow& row) const;
    BeautifulGUIText* newCell(std::wstring text, float width, bool center) const;
    float getWidth(int pixels) const;

    const IItemOrganizer& organizer_;
    const std::regex filter_;
    const Look look_;

    unsigned sortColumn_ = 0;
    bool ascending_ = true;

    // As shares of the width
    float iconWidth_;
    std::vector<float> columnWidths_;

    std::vector<const irr::gui::IGUIElement*> headers_;  // of the columns
    AggregateGUIElement* rows_ = nullptr;
};
