/*
 * Builds a list window for one place: a row for the place itself, then one for each element found
 * there that can be loaded. The window starts hidden, and show() reveals it. Items remember which
 * buttons belong to which row, and a click is resolved by comparing its caller with them. From
 * there it leads to the details of an element, to the choice of procedures or straight into the
 * plan. Window and items are dropped together, so a null window_ means that there is nothing to
 * compare.
 */
#include "map2d/windows/LongTapMenu.h"

#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "foundation/math/rects.h"
#include "foundation/text/strings.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/ScrollBar.h"
#include "map2d/chart/selection.h"
#include "panels/PanelManager.h"
#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"
#include "shell/ResizeLock.h"

using namespace irr;

constexpr int margin = 10;
// Up to here the rows share the whole list, and the window shrinks with their number.
constexpr int elementsInFullWindow = 5;
constexpr int elementsWithoutScrollBar = 6;
constexpr float rowShare = 0.16f;  // of the list in a full window
constexpr float buttonShare = 0.15833333f;

void offerProcedures(Context& context, int element) {
    if (!context.chart) return;
    // Held until newProcedure() returns, thus for as long as the user is choosing.
    const ResizeLock lock(context);
    context.procedureManager->newProcedure(context.chart->getChartElement(element), element, true);
}

// The old menu goes first, as its items are cleared with it. The position must be stored before
// makeRows(), which searches there.
void LongTapMenu::askForDirect(ChartPosition position) {
    removeLongTapWin();
    position_ = position;
    const std::vector<Row> rows = makeRows();
    // The first row is the place, not an element.
    const int elementCount = static_cast<int>(rows.size()) - 1;
    AggregateGUIElement* const list = openWindow(elementCount);
    // Five elements make six rows of 1/6 each, which fill the list. Six elements make seven rows
    // of 0.16, together 112 per cent of it.
    const float share =
        elementCount <= elementsInFullWindow ? 1.0f / static_cast<float>(rows.size()) : rowShare;
    for (const Row& row : rows) addLongTapItem(*list, share, row);
    window_->updateAbsolutePosition();
}

/// Renderers hit nothing outside the panel as it lies north up. Track up, more than that is seen.
std::vector<int> LongTapMenu::findElements() const {
    MapView& view = scene_.view;
    if (view.getProjection().getBounds().contains(position_)) return findElementsAt(scene_, position_);
    // The search works on the scene's own view, so that is centred on the place for a moment,
    // without any pan, and recalculated. The copy then brings back everything, the calculated
    // values included. Nothing may return between the two, or the map would stay moved.
    const MapView shown = view;
    view.position = position_;
    view.settledOffset = view.dragOffset = PanOffset();
    view.calculateViewPortParameters();
    std::vector<int> ids = findElementsAt(scene_, position_);
    view = shown;
    return ids;
}

std::vector<LongTapMenu::Row> LongTapMenu::makeRows() const {
    const auto degrees = [](double value) { return convertStringToWString(roundToString(value, 5)); };
    std::vector<Row> rows{{L"Selected Position",
                           degrees(position_.longitude) + L"°E " + degrees(position_.latitude) + L"°N",
                           std::nullopt, true}};
    const ProcedureManager* const plan = scene_.context.procedureManager;
    for (const int id : findElements()) {
        const MapScene::Drawable drawable = scene_.load(id);
        if (!drawable) continue;
        const auto [title, subtitle] =
            drawable.renderer->getTitles(*drawable.element, *scene_.context.unitConverter);
        // Without a procedure manager an element can still be listed, but just with its info
        // button.
        rows.push_back({title, subtitle, id, plan && plan->areProceduresPossible(drawable.element)});
    }
    return rows;
}

/// Returns its empty list.
AggregateGUIElement* LongTapMenu::openWindow(int elementCount) {
    Context& context = scene_.context;
    gui::IGUIEnvironment* const gui = context.device->getGUIEnvironment();
    const auto [w, h] = scene_.sizes.screen;
    const int buttonWidth = context.getRecommendedButtonWidth(),
              buttonHeight = context.getRecommendedButtonHeight();
    // Height that the list can't have: margins above it, below it and below the button, and the
    // button itself.
    const int besideList = 3 * margin + buttonHeight;

    core::recti area = makeQuadratic(context.isPortrait() ? core::recti(0, 3 * h / 16, w, 13 * h / 16)
                                                          : core::recti(3 * w / 16, 0, 13 * w / 16, h));
    // Takes away the room of the missing rows, half at the top and half at the bottom. In an area
    // 1000 high with 100 beside the list, one element leaves four spare rows: 4 * 0.16 * 900 =
    // 576, so 288 go at each end and 424 remain.
    const int spareRows = std::max(elementsInFullWindow - elementCount, 0);
    const int inset = static_cast<int>(spareRows * 0.16 * (area.getHeight() - besideList)) / 2;
    area.UpperLeftCorner.Y += inset;
    area.LowerRightCorner.Y -= inset;
    window_ = hold(gui->addWindow(area));
    // It stays unseen while it is being filled; show() reveals it.
    window_->setVisible(false);
    makeBare(*window_);

    const int middle = area.getWidth() / 2, bottom = area.getHeight() - margin;
    close_ = gui->addButton({middle - buttonWidth, bottom - buttonHeight, middle + buttonWidth, bottom},
                            window_.get(), looks::Cancellation, L"Close");

    auto* const list =
        new AggregateGUIElement(gui, Strip::ScrollingColumn, {.space = 0.98f, .id = looks::Clear});
    AggregateGUIElement::Elements parts{list};
    // The bar comes with the seventh element. Its 0.02 and the list's 0.98 make up the full width.
    if (elementCount > elementsWithoutScrollBar) {
        auto* const bar = new ScrollBar(gui, Axis::Vertical, {.space = 0.02f, .id = looks::ScrollBar});
        bar->linkToScrollable(list);
        parts.push_back(bar);
    }
    // Relative to the window, as is the close button above.
    const core::recti listArea(margin, margin, area.getWidth() - margin,
                               margin + area.getHeight() - besideList);
    new AggregateGUIElement(gui, Strip::Row,
                            {.id = looks::Clear, .parent = window_.get(), .rectangle = listArea}, parts);
    return list;
}

void LongTapMenu::addLongTapItem(AggregateGUIElement& list, float share, const Row& row) {
    gui::IGUIEnvironment* const gui = scene_.context.device->getGUIEnvironment();
    AggregateGUIElement::Elements cells;
    // Gives the button inside the cell rather than the cell, since that is what a click names as
    // its caller.
    const auto addButton = [&](const wchar_t* caption, int style) {
        cells.push_back(addAggregatableButton(gui, caption, buttonShare, style));
        return getFirstGUIElementChild(cells.back());
    };
    LongTapMenuItem item{row.element};
    if (row.canFlyThere) {
        item.insert = addButton(L"Insert\nFix", -1);
        item.direct = addButton(
            L"", scene_.context.skin->getButtonStyle(row.element ? "proc2Normal" : "direct2Normal"));
    }
    if (row.element) item.info = addButton(L"Info", -1);

    // The text gets what the buttons leave: 1 - 3 * 0.15833333 = 0.525 beside three of them, about
    // 0.683 beside the two of the place. So the buttons are made first, and the text is then put
    // in front of them.
    const float textShare = 1 - buttonShare * static_cast<float>(cells.size());
    const auto addText = [&](const std::wstring& text) {
        return new BeautifulGUIText(gui, text.c_str(), {.centerV = true}, {});
    };
    cells.insert(cells.begin(),
                 new AggregateGUIElement(gui, Strip::Column, {.space = textShare, .id = looks::Clear},
                                         {addText(row.title), addText(row.subtitle)}));
    // Counted before this item is added: the first row is light, the second dark, and so on.
    const int look = items_.size() % 2 == 0 ? looks::ActiveLight : looks::ActiveDark;
    list.addSubElement(new AggregateGUIElement(gui, Strip::Row, {.space = share, .id = look}, cells));
    items_.push_back(item);
}

void LongTapMenu::show() {
    if (window_) window_->setVisible(true);
}

void LongTapMenu::makeRoom() {
    if (window_ && window_->isVisible()) removeLongTapWin();
}

void LongTapMenu::removeLongTapWin() {
    if (!window_) return;
    removeWithFocus(*scene_.context.device->getGUIEnvironment(), *window_);
    window_.reset();
    // The items point to buttons of the window that has just been removed.
    items_.clear();
}

void LongTapMenu::processLangTapGUIEvents(const SEvent::SGUIEvent& event) {
    if (!window_ || event.EventType != gui::EGET_BUTTON_CLICKED) return;
    if (event.Caller == close_) return removeLongTapWin();
    for (const LongTapMenuItem item : items_) {  // a copy: the actions close the menu
        if (event.Caller == item.info) return showDetails(*item.element);
        if (event.Caller != item.direct && event.Caller != item.insert) continue;
        // The window goes before the action starts. The event's caller is from here on only
        // compared, not used.
        removeLongTapWin();
        if (event.Caller == item.direct && item.element)
            return offerProcedures(scene_.context, *item.element);
        return addDirect(item.element, event.Caller == item.insert);
    }
}

void LongTapMenu::showDetails(int element) {
    // Hidden but not removed, so the next show() brings the same list back.
    window_->setVisible(false);
    scene_.context.panelManager->showDetails(element);
}

/// After the current leg, or where the route stays shortest.
void LongTapMenu::addDirect(std::optional<int> element, bool shortest) {
    ProcedureManager* const plan = scene_.context.procedureManager;
    IProcedureFactory* const factory =
        plan ? plan->findProcedureFactorybyType(IProcedure::TYPE_DIRECT) : nullptr;
    if (!factory) return;
    // An element is passed by its number in the chart, the bare place by its coordinates.
    // position_ is still valid here, as closing the menu leaves it alone.
    auto direct = element ? std::make_unique<DirectProcedure>(scene_.context.chart, *element, factory)
                          : std::make_unique<DirectProcedure>(position_, factory);
    plan->insert(std::move(direct), shortest);
}
