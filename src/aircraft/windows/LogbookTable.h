#pragma once

#include <functional>
#include <string>

#include "aircraft/LogbookManager.h"
#include "gui/toolkit/AggregateGUIElement.h"

/// The flights in rows between a header and their sums. It is wider than its place and scrolls both ways.
/// Flights that come or go later need a new table.
class LogbookTable : public AggregateGUIElement {
public:
    /// Called while the table is drawn, so it must not remove it.
    using LongTapCallback = std::function<void(int row, LogbookManager::Column column)>;

    /// Shows the newest flights.
    LogbookTable(irr::gui::IGUIEnvironment* environment, irr::gui::IGUIElement* parent,
                 const irr::core::recti& rectangle, const LogbookManager::Entries& entries,
                 LongTapCallback onLongTap);

    // Rows count from 0, in the order of the keys.

    int getRowCount() const { return static_cast<int>(rows_->getSubElementCount()); }
    /// -1 when there is none.
    int getSelectedRow() const { return rows_->getSingleSelected(); }
    const std::string& getKey(int row) const;
    /// After texts of its flight have changed. The sums follow.
    void refreshRow(int row);

    const irr::gui::IGUIElement* getHelpButton() const { return helpButton_; }

private:
    class GUILine;

    AggregateGUIElement* newHeader() const;
    void fillFooter();
    void fill(GUILine& line);
    IAggregatableGUIElement* newCell(const std::wstring& text, float space, bool centerV) const;

    const LogbookManager::Entries& entries_;
    const LongTapCallback onLongTap_;
    AggregateGUIElement* const rows_;
    AggregateGUIElement* const footer_;
    irr::gui::IGUIElement* helpButton_ = nullptr;
};
