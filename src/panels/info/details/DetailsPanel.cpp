/*
 * Fills and places the widgets that describe one chart element, be it the destination or the
 * user's choice. findElementToShow() turns choice_ into shownElementId_, and fillWidgets() writes
 * label, frequencies and description for that id. Weather is merely marked as outdated through
 * weatherDirty_ and written by the next render(), which also lays everything out anew when its
 * area has changed. Clicks arrive in processEvent(), which serves the buttons and takes over what
 * the selection window returns.
 */
#include "panels/info/details/DetailsPanel.h"

#include <algorithm>
#include <iostream>
#include <utility>

#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "gui/hypertext/CHyperTextElement.h"
#include "panels/info/details/frequencyLines.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "weather/FISDataManager.h"

using namespace irr;
using namespace gui;

namespace {

// The pages for no destination and for no weather
constexpr char htiString[] =
    R"(\S0\0\0\0\1\\T"No destination selected. )"
    R"(Additional informations about your current procedure's destination can be viewed here."\n\n)";
constexpr char htiString2[] = R"(\S0\0\0\0\1\\T"No weather available."\n\n)";
constexpr wchar_t noElementLabel[] = L"Select ChartElement";

// Widgets are made before the panel knows its area. layOut() gives them their real places.
const core::recti unplaced(0, 0, 10, 10);

}  // namespace

DetailsPanel::DetailsPanel(Context& context, bool modal)
    : context_(context),
      gui_(*context.device->getGUIEnvironment()),
      selectButton_(gui_.addButton(unplaced, nullptr, -1, noElementLabel)),
      mapsButton_(gui_.addButton(unplaced, nullptr, -1, L"Maps")),
      helpButton_(gui_.addButton(unplaced, nullptr, -1, L"Help")),
      frequencyList_(gui_.addListBox(unplaced)),
      descriptionPage_(new CHyperTextElement(*context.device, unplaced, htiString, nullptr)),
      weatherPage_(new CHyperTextElement(*context.device, unplaced, htiString2, nullptr)),
      procedureButton_(modal ? gui_.addButton(unplaced, nullptr, context.skin->getButtonStyle("procNormal"))
                             : nullptr),
      closeButton_(modal ? gui_.addButton(unplaced, nullptr, looks::Confirmation, L"Ok") : nullptr),
      selectionWindow_(context) {
    // The empty place sets just the side margins. Then the widgets are hidden until the first
    // render(), and a destination that the flight plan already has is looked up.
    keepClearOf({});
    OnHideGUI();
    OnProcedureChanged();
}

DetailsPanel::~DetailsPanel() {
    // The widgets belong to the root of the user interface and would otherwise outlive the panel.
    for (IGUIElement* widget : getWidgets())
        if (widget) removeWithFocus(gui_, *widget);
}

// Showing, hiding, removal and the handling of clicks all go through this list, so a new widget
// has to be added here. Two entries are null in a panel that isn't modal.
std::array<IGUIElement*, 8> DetailsPanel::getWidgets() const {
    return {selectButton_,  procedureButton_, helpButton_,  mapsButton_,
            frequencyList_, descriptionPage_, weatherPage_, closeButton_};
}

// Drawing

void DetailsPanel::render(const core::recti& area) {
    gui_.getVideoDriver()->draw2DRectangle(context_.skin->getBackgroundColor(), area);
    if (area != area_) {
        area_ = area;
        // Comes before fillWidgets(), because showLabel() cuts the label to the present width of
        // its button.
        layOut();
        for (CHyperTextElement* page : {descriptionPage_, weatherPage_})
            page->setFlexibleFont(context_.getFlexibleFont());
        fillWidgets();  // lines are broken for the widths
    }
    // Stands after the refill above, which sets the flag, so that the weather appears in the same
    // frame. However many changes came since the last frame, the page is composed once.
    if (std::exchange(weatherDirty_, false)) showWeather();
    const IChartElement* const element = getShownElement();
    // Shows everything first, then the next lines take back what has no content. The sketch comes
    // last because its place depends on whether the list is visible.
    setVisible(true);
    frequencyList_->setVisible(frequencyList_->getItemCount() > 0);
    mapsButton_->setVisible(element != nullptr);
    if (element) renderSketch(*element);
}

void DetailsPanel::layOut() {
    const int width = context_.getRecommendedButtonWidth(), height = context_.getRecommendedButtonHeight();
    const int left = area_.UpperLeftCorner.X, top = area_.UpperLeftCorner.Y;
    const int right = area_.LowerRightCorner.X, bottom = area_.LowerRightCorner.Y;
    const int middle = left + area_.getWidth() / 2;
    const auto inTopRow = [&](int from, int to) { return core::recti(from, top + 5, to, top + 5 + height); };
    const auto inBottomRow = [&](int from, int to) {
        return core::recti(from, bottom - height - 5, to, bottom - 5);
    };

    // With an area from 0 to 800 and buttons 100 wide, the top row holds the selection from 5 to
    // 580, "Maps" from 585 to 690 and the corner from 695 to 795.
    const core::recti corner = inTopRow(right - width - 5, right - 5);
    selectButton_->setRelativePosition(inTopRow(left + 5, right - 2 * width - 20));
    mapsButton_->setRelativePosition(inTopRow(right - 2 * width - 15, right - width - 10));
    // "Help" has the corner to itself until the procedure button needs it, then moves to the
    // bottom left.
    helpButton_->setRelativePosition(proceduresPossible_ ? inBottomRow(left, left + width + 10) : corner);
    if (procedureButton_) procedureButton_->setRelativePosition(corner);

    const int pagesTop = top + area_.getHeight() / 2 + height + 10;
    // Leaves a row free for "Ok", which only the modal panel has.
    const int pagesBottom = closeButton_ ? bottom - height - 10 : bottom - 5;
    frequencyList_->setRelativePosition(core::recti(left, top + height + 10, middle, pagesTop - 5));
    descriptionPage_->setRelativePosition(core::recti(left, pagesTop, middle, pagesBottom));
    weatherPage_->setRelativePosition(core::recti(middle, pagesTop, right, pagesBottom));

    const int halfDialog = context_.getRecommendedDialogWidth() / 2;
    if (closeButton_)
        closeButton_->setRelativePosition(inBottomRow(middle - halfDialog, middle + halfDialog));
}

void DetailsPanel::keepClearOf(const core::recti& place) {
    const s32 side = context_.skin->getSize(EGDS_TEXT_DISTANCE_X);
    CHyperTextElement::Margins margins{.left = side, .right = side};
    descriptionPage_->setMargins(margins);
    // Reaches from the upper left corner of the place to the lower right corner of the page. If
    // these are 600, 500 and 800, 600, the margin grows by 100 at the bottom in portrait, or else
    // by 200 at the right. layOut() doesn't repeat this, so the margin holds for the page's
    // position at the time of the call.
    const core::vector2di covered =
        weatherPage_->getAbsolutePosition().LowerRightCorner - place.UpperLeftCorner;
    if (place.getArea() > 0 && context_.isPortrait())
        margins.bottom += covered.Y;
    else if (place.getArea() > 0)
        margins.right += covered.X;
    weatherPage_->setMargins(margins);
}

void DetailsPanel::setVisible(bool visible) {
    for (IGUIElement* widget : getWidgets())
        if (widget) widget->setVisible(visible);
    // Overrides the loop above, which has just shown this button with the others.
    if (procedureButton_) procedureButton_->setVisible(visible && proceduresPossible_);
}

/// Beside the frequencies, or in their place too.
void DetailsPanel::renderSketch(const IChartElement& element) const {
    core::recti place = frequencyList_->getRelativePosition();
    // With a visible list the sketch starts at the list's right edge, otherwise it takes the full
    // width at the same height.
    if (frequencyList_->isVisible()) place.UpperLeftCorner.X = place.LowerRightCorner.X;
    place.LowerRightCorner.X = area_.LowerRightCorner.X;
    IChartElementRenderer* const renderer = context_.getChartElementRenderer(element.getType());
    if (renderer && place.getArea() > 0) renderer->renderSketch(element, place);
}

void DetailsPanel::OnHideGUI() {
    setVisible(false);
    selectionWindow_.hide();
}

// What is shown

void DetailsPanel::OnChartChanged() {
    // An index chosen in the old chart means nothing in the new one. The widgets are filled even
    // if the id stays the same, as it may now stand for another element.
    choice_ = {};
    shownElementId_ = findElementToShow();
    fillWidgets();
}

void DetailsPanel::OnProcedureChanged() {
    weatherDirty_ = true;
    const int id = findElementToShow();
    // The weather is refreshed in any case, but the rest is left alone for the same id, so the
    // description isn't set again while someone reads it.
    if (id == shownElementId_) return;
    shownElementId_ = id;
    fillWidgets();
}

// The element passed in is only logged. What is shown is fetched from the chart by chartIndex, so
// both have to mean the same element.
void DetailsPanel::setChartElement(bool backPressedState, const IChartElement& element, int chartIndex) {
    std::cout << element.createDescriptionString() << '\n';
    element.print();
    backPressedState_ = backPressedState;
    choice_ = {.followDestination = false, .chosenElementId = chartIndex};
    shownElementId_ = chartIndex;
    fillWidgets();  // also for the same id as last time: the chart may have changed since
}

/// The destination is the next target on the way that is an element of the chart.
int DetailsPanel::findElementToShow() const {
    if (!choice_.followDestination) return choice_.chosenElementId;
    const ProcedureManager& plan = *context_.procedureManager;
    // Starts at the plan's current iterator, so earlier legs don't count, and passes over legs
    // whose location isn't an element of the chart.
    for (auto leg = plan.getProcedureIterator(); leg != plan.getProcedures().end(); ++leg)
        if ((*leg)->getLocationType() == IProcedure::LOCATION_CHART_ELEMENT)
            return (*leg)->getLocationChartIndex();
    return noChartElement;
}

IChartElement* DetailsPanel::getShownElement() const {
    if (!context_.chart || shownElementId_ == noChartElement) return nullptr;
    // Fetched by id at each call, so that no pointer is kept that a change of chart could leave
    // dangling.
    return context_.chart->getChartElement(shownElementId_);
}

void DetailsPanel::fillWidgets() {
    weatherDirty_ = true;
    frequencyList_->clear();
    IChartElement* const element = getShownElement();
    if (element) {
        showLabel(*element);
        showFrequencies(*element);
        descriptionPage_->setHTI(element->createHTI(*context_.unitConverter));
    } else {
        selectButton_->setText(noElementLabel);
        descriptionPage_->setHTI(htiString);
    }
    // Stays false without the button, which keeps "Help" in the corner of a panel that isn't
    // modal.
    proceduresPossible_ = procedureButton_ && element && areProceduresPossible(*element);
    layOut();  // "Help" makes way for the procedure button
}

/// As many words as fit into one line.
void DetailsPanel::showLabel(const IChartElement& element) {
    std::wstring label = convertUtf8ToWString(element.getIndicatedLabel(true, *context_.unitConverter));
    // Removes the label's own line breaks, so that the first one found below comes from the
    // wrapping. If there is none, the whole label fits and substr takes all of it.
    std::ranges::replace(label, L'\n', L' ');
    const auto width = static_cast<u32>(selectButton_->getRelativePosition().getWidth());
    label = makeWordWrappedText(label, width, *context_.skin->getFont(), true, true);
    selectButton_->setText(label.substr(0, label.find(L'\n')).c_str());
}

void DetailsPanel::showFrequencies(const IChartElement& element) {
    // The list has one height for all its rows. It starts at a button's height, grows to the
    // tallest that either group asks for, and is applied once both are in.
    auto itemHeight = static_cast<unsigned>(context_.getRecommendedButtonHeight());
    const auto add = [&](const std::wstring& heading, const FrequencyMap& groups) {
        // No heading without entries. An element with no frequencies leaves the list empty, and
        // render() hides it.
        if (groups.empty()) return;
        constexpr std::size_t ruleLength = 64;
        frequencyList_->addItem((heading + std::wstring(ruleLength, L'-')).c_str());
        itemHeight = std::max(itemHeight, addFrequenciesToListbox(context_, groups, *frequencyList_));
    };
    add(L"COM FREQUENCIES ", element.getComFrequencies());
    add(L"NAV FREQUENCIES ", element.getNavFrequencies());
    engine::fitListBox(*frequencyList_, static_cast<s32>(itemHeight));
}

void DetailsPanel::showWeather() {
    const std::string reports =
        calcHTITranslation(context_.fisDataManager->getCachedFISData(shownElementId_), true, true, false);
    const std::string page = reports.empty() ? htiString2 : R"(\R)" + reports + R"(\n)";
    // News of other airports must not scroll the page back under the reader.
    if (std::exchange(shownWeather_, page) != page) weatherPage_->setHTI(page);
}

bool DetailsPanel::areProceduresPossible(IChartElement& element) const {
    const ProcedureManager& plan = *context_.procedureManager;
    // One factory that accepts the element is enough.
    for (int i = 0; i < plan.getProcedureFactoryCount(); ++i)
        if (plan.getProcedureFactory(i)->areProceduresPossible(&element)) return true;
    return false;
}

// What the user does

bool DetailsPanel::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return true;
    if (event.GUIEvent.EventType == EGET_BUTTON_CLICKED && event.GUIEvent.Caller) {
        // Returns at once, so that the click which opens the window isn't handed on to it below.
        if (event.GUIEvent.Caller == selectButton_) {
            selectionWindow_.show(choice_.followDestination, shownElementId_);
            return false;
        }
        OnButtonClicked(event.GUIEvent.Caller);
    }
    if (const std::optional<SelectionWindow::Choice> choice = selectionWindow_.processEvent(event)) {
        choice_ = *choice;
        // Works for a new choice as well: it finds the id anew and refills the widgets only if
        // that differs.
        OnProcedureChanged();
    }
    return true;
}

void DetailsPanel::OnButtonClicked(const IGUIElement* button) {
    // Clicks on foreign buttons arrive here too and must not take the focus away. The button must
    // not be null, since it would then equal the buttons that a panel without "Ok" lacks.
    if (std::ranges::count(getWidgets(), button) == 0) return;
    gui_.setFocus(nullptr);  // maps ignore fingers while a button has it
    if (button == helpButton_) context_.showHelpPage("Details.hti");
    if (button == mapsButton_) gotoMaps();
    if (button == closeButton_) leave();
    if (button == procedureButton_) {
        // The page is left and hidden before the new procedure starts. Hiding keeps
        // shownElementId_, so the element can still be fetched afterwards.
        leave();
        OnHideGUI();
        context_.procedureManager->newProcedure(getShownElement(), shownElementId_, true);
    }
}

void DetailsPanel::gotoMaps() {
    constexpr int messageMs = 5000;
    context_.screen->setMessage(this, L"Going to maps...", IScreen::GREY, messageMs);
    if (const IChartElement* element = getShownElement()) context_.gotoLocationApp(element->getPosition());
}
