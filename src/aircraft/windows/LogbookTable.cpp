/*
 * Shows the entries in a table that scrolls sideways as a whole, while its rows also scroll up and
 * down between header and footer. The constructor gives each entry a GUILine that knows only its
 * row and key; drawing the line has fill make its cells from the entries. The entries are referred
 * to and not copied, so they have to outlive the table. New texts appear after refreshRow, but
 * added or removed entries need a new table.
 */
#include "aircraft/windows/LogbookTable.h"

#include "aircraft/durations.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/looks.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/EmptyGUIElement.h"

using namespace irr;
using namespace gui;
using enum LogbookManager::Column;

// Shares of a row's width
constexpr float numberSpace = 0.03f;
constexpr std::array<float, columnCount> fieldSpaces = {0.087f, 0.087f, 0.087f, 0.1f,  0.1f, 0.1f,
                                                        0.1f,   0.08f,  0.08f,  0.08f, 0.1f};

// Wider than its place, so the pilot scrolls sideways to see all columns.
constexpr float tableWidth = 2.8f;  // times that of its place
// Header and footer take 0.1 each and the eight rows 0.8, which fills the height exactly.
constexpr float lineHeight = 0.1f;  // of the table's
constexpr int rowsInSight = 8;
constexpr double longTapSecs = 0.5;

/// Has cells only while it is in sight, so that thousands of flights cost little more than eight.
class LogbookTable::GUILine : public AggregateGUIElement {
public:
    GUILine(LogbookTable& table, int row, std::string key)
        : AggregateGUIElement(table.Environment, Strip::Row,
                              {.space = 1.f / rowsInSight,
                               .activable = true,
                               .id = row % 2 == 0 ? looks::ActiveLight : looks::ActiveDark}),
          row(row),
          key(std::move(key)),
          table_(table) {}

    void draw() override {
        // An empty clipping rectangle means that the line is scrolled out of sight. A line without
        // cells gets them here, just before it is drawn, which is also how refreshRow gets its new
        // texts.
        const bool isInSight = AbsoluteClippingRect.getArea() > 0, isFilled = getSubElementCount() > 0;
        if (isInSight && !isFilled) table_.fill(*this);
        // A finger that scrolls reaches the table through the cell that it was put on.
        if (!isInSight && isFilled && !isMyChild(Environment->getFocus())) clear();
        AggregateGUIElement::draw();
    }

    const int row;
    // A copy, so it can be used even after the entry is gone from the logbook.
    const std::string key;

private:
    LogbookTable& table_;
};

LogbookTable::LogbookTable(IGUIEnvironment* environment, IGUIElement* parent, const core::recti& rectangle,
                           const LogbookManager::Entries& entries, LongTapCallback onLongTap)
    : AggregateGUIElement(environment, Strip::ScrollingRow,
                          {.id = looks::ActivePane, .parent = parent, .rectangle = rectangle}),
      entries_(entries),
      onLongTap_(std::move(onLongTap)),
      rows_(new AggregateGUIElement(environment, Strip::ScrollingColumn,
                                    {.space = rowsInSight * lineHeight, .id = looks::Clear})),
      footer_(new AggregateGUIElement(environment, Strip::Row, {.space = lineHeight, .id = looks::Clear})) {
    fillFooter();
    addSubElement(new AggregateGUIElement(environment, Strip::Column,
                                          {.space = tableWidth, .id = looks::Clear},
                                          {newHeader(), rows_, footer_}));
    // The count is taken before the line is added, so the first line becomes row 0.
    for (const auto& [key, entry] : entries) rows_->addSubElement(new GUILine(*this, getRowCount(), key));
    updateAbsolutePosition();
    rows_->setScrollPosition(1, false);
}

// `row` has to be from 0 to below getRowCount(); it isn't checked. The cast holds because `rows_`
// gets nothing but GUILines. The reference is valid as long as the table.
const std::string& LogbookTable::getKey(int row) const {
    return static_cast<const GUILine*>(rows_->getSubElement(row))->key;
}

// Only empties the line; the next draw fills it from the entries. The footer follows because the
// sums may have changed.
void LogbookTable::refreshRow(int row) {
    static_cast<GUILine*>(rows_->getSubElement(row))->clear();
    fillFooter();
}

AggregateGUIElement* LogbookTable::newHeader() const {
    auto* header =
        new AggregateGUIElement(Environment, Strip::Row, {.space = lineHeight, .id = looks::Clear});
    // Keeps the place above the row numbers free.
    header->addSubElement(new EmptyGUIElement(Environment, {.space = numberSpace}));
    for (int column = 0; column < columnCount; ++column)
        header->addSubElement(newCell(LogbookManager::labels[column], fieldSpaces[column], true));
    return header;
}

// `time` starts empty, which addTimeFields counts as 0, and a text that is no duration leaves the
// sum as it is. So "01:30:00", "x" and "00:45:00" give "02:15:00".
void LogbookTable::fillFooter() {
    std::string time;
    std::int64_t landings = 0;
    for (const auto& [key, entry] : entries_) {
        time = addTimeFields(time, entry[TOTAL_TIME]);
        landings += convertStringTo<int>(entry[LANDINGS]);
    }
    const auto addSum = [this](LogbookManager::Column column, const std::string& sum) {
        footer_->addSubElement(newCell(convertStringToWString(sum), fieldSpaces[column], true));
    };
    IAggregatableGUIElement* const help = addAggregatableButton(Environment, L"Help", numberSpace, -1);
    // Each call makes another help button, so the pointer has to follow: LogbookElement compares
    // clicks with it.
    helpButton_ = getFirstGUIElementChild(help);
    footer_->clear();
    footer_->addSubElement(help);
    // 0.561 is the width of the first six columns, 3 * 0.087 + 3 * 0.1, and the next cell is as
    // wide as the seventh. The sums therefore begin at the eighth.
    footer_->addSubElement(newCell(L" Long tap on fields to edit. Scroll to view all fields.", 0.561f, true));
    footer_->addSubElement(newCell(L" Sums:", 0.1f, true));
    addSum(TOTAL_TIME, time);
    addSum(TOTAL_HOURS, convertTimeToDecimalHours(time));
    addSum(LANDINGS, entries_.empty() ? "" : std::to_string(landings));
    addSum(REMARKS, "");
}

void LogbookTable::fill(GUILine& line) {
    const auto entry = entries_.find(line.key);
    // The entry may have got another key since; the line then stays empty.
    if (entry == entries_.end()) return;
    line.addSubElement(newCell(L" #" + std::to_wstring(line.row + 1), numberSpace, false));
    for (int i = 0; i < columnCount; ++i) {
        const auto column = static_cast<LogbookManager::Column>(i);
        // A space behind each line break indents the further lines of a text like its first.
        const std::wstring text = convertUtf8ToWString(replaceString(entry->second[column], "\n", "\n "));
        IAggregatableGUIElement* const cell = newCell(L" " + text + L" ", fieldSpaces[column], false);
        // Row and column are copied into the callback, which runs long after this loop has ended.
        cell->setLongTapCallback(
            [this, row = line.row, column](IAggregatableGUIElement*) { onLongTap_(row, column); },
            longTapSecs);
        line.addSubElement(cell);
    }
}

IAggregatableGUIElement* LogbookTable::newCell(const std::wstring& text, float space, bool centerV) const {
    return new BeautifulGUIText(Environment, text.c_str(), {.centerV = centerV}, {.space = space});
}
