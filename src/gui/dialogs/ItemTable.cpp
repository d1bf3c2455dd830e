#include "gui/dialogs/ItemTable.h"

#include <algorithm>

#include "foundation/Counted.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/IItemSelectIconSource.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/BeautifulGUIImage.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/EmptyGUIElement.h"

using namespace irr;
using namespace gui;
using Item = IItemOrganizer::Item;

constexpr float rowSpacing = 1.25f;  // row heights from one row to the next

/// Stays empty until it comes into sight: few rows of a large folder ever do.
class ItemTable::ItemRow : public AggregateGUIElement {
public:
    ItemRow(const ItemTable& table, const Item& item, float space)
        : AggregateGUIElement(table.Environment, Strip::Row,
                              {.space = space, .activable = true, .id = table.look_.rowId}),
          item(item),
          table_(table) {}

    void draw() override {
        if (getSubElementCount() == 0 && AbsoluteClippingRect.getArea() > 0) table_.fillRow(*this);
        AggregateGUIElement::draw();
    }

    const Item& item;

private:
    const ItemTable& table_;
};

ItemTable::ItemTable(IGUIEnvironment* environment, IGUIElement* parent, const core::recti& rectangle,
                     const IItemOrganizer& organizer, const std::regex& filter, const Look& look)
    : AggregateGUIElement(environment, Strip::Column,
                          {.id = look.stripId, .parent = parent, .rectangle = rectangle}),
      organizer_(organizer),
      filter_(filter),
      look_(look),
      iconWidth_(getWidth(look.rowHeight)) {
    list();
}

float ItemTable::getWidth(int pixels) const {
    return static_cast<float>(pixels) / static_cast<float>(AbsoluteRect.getWidth());
}

void ItemTable::list() {
    clear();
    const auto items = organizer_.ls(sortColumn_, ascending_);
    measureColumns(items);
    addHeader();

    const auto height = static_cast<float>(AbsoluteRect.getHeight());
    const auto rowHeight = static_cast<float>(look_.rowHeight);
    rows_ = new AggregateGUIElement(Environment, Strip::ScrollingColumn,
                                    {.space = 1 - rowSpacing * rowHeight / height, .id = look_.listId});
    addSubElement(rows_);
    for (const Item* item : items)
        if (item->isFolder || std::regex_match(item->name, filter_))
            rows_->addSubElement(new ItemRow(*this, *item, rowSpacing * rowHeight / (height - rowHeight)));
    Environment->setFocus(rows_);
}

void ItemTable::measureColumns(const std::vector<const Item*>& items) {
    const IGUIFont& font = *Environment->getSkin()->getFont();
    const std::vector<std::wstring>& labels = organizer_.getItemFieldLabels();
    const auto count = static_cast<float>(labels.size());
    const float maxWidth = std::max((1 - iconWidth_) / count, 0.1f);
    float rest = 1 - iconWidth_;
    columnWidths_.clear();
    for (std::size_t column = 0; column < labels.size(); ++column) {
        const auto measure = [&](const std::wstring& text) {
            return getWidth(static_cast<int>(font.getDimension(text.c_str()).Width)) + 0.1f / count;
        };
        float width = measure(labels[column]);
        for (auto item = items.begin(); item != items.end() && width < maxWidth; ++item)
            width = std::max(width, measure((*item)->fieldTexts[column]));
        columnWidths_.push_back(std::min(width, maxWidth));
        rest -= columnWidths_.back();
    }
    columnWidths_[0] += rest;
}

void ItemTable::addHeader() {
    auto* header = new AggregateGUIElement(Environment, Strip::Row,
                                           {.space = rowSpacing * static_cast<float>(look_.rowHeight) /
                                                     static_cast<float>(AbsoluteRect.getHeight()),
                                            .id = look_.listId});
    addSubElement(header);
    headers_.clear();
    for (unsigned column = 0; column < columnWidths_.size(); ++column) {
        const float width = columnWidths_[column] + (column == 0 ? iconWidth_ : 0);
        const float arrowWidth = column == sortColumn_ ? 0.0325f / width : 0;
        const float margin = column == sortColumn_ ? 0.05f : 0;
        auto* button = new BeautifulGUIButton(Environment, Strip::Row, {.space = width});
        button->addSubElement(
            new BeautifulGUIText(Environment, organizer_.getItemFieldLabels()[column].c_str(),
                                 {.centerH = true, .centerV = true}, {.space = 1 - margin - arrowWidth}));
        if (column == sortColumn_) {
            const IItemSelectIconSource& icons = look_.icons;
            button->addSubElement(new BeautifulGUIImage(
                Environment, look_.drawer, ascending_ ? icons.getAscendingIcon() : icons.getDescendingIcon(),
                {.space = arrowWidth, .maintainAspectRatio = true}));
            button->addSubElement(new EmptyGUIElement(Environment, {.space = margin}));
        }
        header->addSubElement(button);
        headers_.push_back(button);
    }
}

/// What is too wide for its column gets two smaller lines.
BeautifulGUIText* ItemTable::newCell(std::wstring text, float width, bool center) const {
    constexpr float smaller = 0.8f;
    const IGUIFont& font = *Environment->getSkin()->getFont();
    const float pixels = width * static_cast<float>(AbsoluteRect.getWidth());
    const bool fits = static_cast<float>(font.getDimension(text.c_str()).Width) <= pixels;
    if (!fits) {
        text = makeWordWrappedText(text, static_cast<u32>(pixels / smaller), font, false, true);
        text.resize(std::min(text.size(), text.find(L'\n', text.find(L'\n') + 1)));
    }
    return new BeautifulGUIText(Environment, text.c_str(),
                                {.centerH = center, .centerV = true, .scale = fits ? 1 : smaller},
                                {.space = width});
}

void ItemTable::fillRow(ItemRow& row) const {
    constexpr float gap = 0.01f;
    const IItemSelectIconSource& icons = look_.icons;
    row.addSubElement(new BeautifulGUIImage(Environment, look_.drawer,
                                            row.item.isFolder ? icons.getFolderIcon() : icons.getItemIcon(),
                                            {.space = iconWidth_, .maintainAspectRatio = true}));
    row.addSubElement(new EmptyGUIElement(Environment, {.space = gap}));
    row.addSubElement(newCell(row.item.fieldTexts[0], columnWidths_[0] - gap, false));
    for (std::size_t column = 1; column < columnWidths_.size(); ++column)
        row.addSubElement(newCell(row.item.fieldTexts[column], columnWidths_[column], true));
}

void ItemTable::refresh() {
    list();
    SEvent event = engine::zeroEvent(EET_GUI_EVENT);
    event.GUIEvent.Caller = rows_;
    event.GUIEvent.EventType = EGET_LISTBOX_CHANGED;
    if (Parent) Parent->OnEvent(event);
}

const Item* ItemTable::getSelected() const {
    IAggregatableGUIElement* row = nullptr;
    rows_->getSingleSelected(&row);
    return row ? &static_cast<ItemRow*>(row)->item : nullptr;
}

void ItemTable::clearSelection() {
    IAggregatableGUIElement* row = nullptr;
    if (rows_->getSingleSelected(&row) >= 0) row->setActive(false, true);
}

bool ItemTable::OnEvent(const SEvent& event) {
    const auto self = hold(this);  // whoever hears of the selection may remove the table
    if (getClickedButton(event)) {
        const auto header = std::ranges::find(headers_, event.GUIEvent.Caller);
        if (header != headers_.end()) {
            const auto column = static_cast<unsigned>(header - headers_.begin());
            ascending_ = column != sortColumn_ || !ascending_;
            sortColumn_ = column;
            refresh();
            return true;
        }
    }
    return AggregateGUIElement::OnEvent(event);
}
