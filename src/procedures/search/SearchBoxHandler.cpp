#include "procedures/search/SearchBoxHandler.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <map>

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/EditType.h"
#include "gui/keyboard/typing.h"
#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"
#include "procedures/ownAircraft.h"
#include "procedures/search/elementSearch.h"
#include "shell/Context.h"
#include "terrain/TerrainManager.h"

using namespace irr;
using namespace gui;

constexpr char recentText[] = "---RECENT---";
constexpr char nearestText[] = "---NRST---";
constexpr char closedText[] = "Closed: ";  // in front, where a narrow list doesn't cut it off
constexpr wchar_t noPositionText[] = L"Error: No position available.";

void focusTargetBox(IrrlichtDevice& device, IGUIElement* element) {
    device.getGUIEnvironment()->setFocus(element);
    typeKey(device, 0, KEY_END);
    typeKey(device, L'a', KEY_KEY_A, true);
}

IChartElement* SearchBoxHandler::getElement(int id) const {
    return context_.chart && id != noChartElement ? context_.chart->getChartElement(id) : nullptr;
}

std::optional<ChartPosition> SearchBoxHandler::getOwnPosition() const {
    return findOwnPosition(*context_.sensorManager);
}

void SearchBoxHandler::init(const IChartElement* element, int id, const Widgets& widgets,
                            bool keepProcedureRow) {
    widgets_ = widgets;
    resultIds_.clear();
    if (widgets_.results) widgets_.results->clear();
    if (widgets_.ownPosition) widgets_.ownPosition->setChecked(false);
    enableSearch(true);
    showInfo(nullptr);

    const IProcedure& current = *context_.procedureManager->getCurrentProcedure();
    if (!element && current.getLocationType() == IProcedure::LOCATION_CHART_ELEMENT) {
        id = current.getLocationChartIndex();
        element = getElement(id);
    }
    std::wstring text = L"Location identifier/name";
    if (element) {
        const bool keepsRow = keepProcedureRow || id == rememberedDestination_;
        constexpr int lastRow = -1;
        rememberedRow_ = !widgets_.procedures ? 0 : keepsRow ? widgets_.procedures->getSelected() : lastRow;
        std::printf("oldSelected: %i, tidx: %i, oldElement: %i\n", rememberedRow_, id,
                    rememberedDestination_);
        rememberedDestination_ = id;
        if (element->getTrieInsertionNameCount() > 0)
            text = convertUtf8ToWString(element->getTrieInsertionName(0));
    } else {
        rememberedRow_ = 0;
        rememberedDestination_ = noChartElement;
    }

    clearOffers();
    if (widgets_.edit) {
        widgets_.edit->setText(text.c_str());
        widgets_.edit->setID(DESTINATION_EDIT);
        focusTargetBox(*context_.device, widgets_.edit);
    }
    calculateDestination(element ? std::optional(id) : std::nullopt);
    calculateProcedures();
}

void SearchBoxHandler::enableSearch(bool enabled) const {
    for (IGUIElement* widget : std::initializer_list<IGUIElement*>{widgets_.edit, widgets_.results})
        if (widget) widget->setEnabled(enabled);
}

bool SearchBoxHandler::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT || !event.GUIEvent.Caller) return false;
    const auto is = [&gui = event.GUIEvent](EGUI_EVENT_TYPE type, const IGUIElement* widget) {
        return gui.EventType == type && gui.Caller == widget;
    };
    if (is(EGET_EDITBOX_CHANGED, widgets_.edit)) calculateDestination();
    if (is(EGET_LISTBOX_CHANGED, widgets_.results)) calculateProcedures();
    if (is(EGET_CHECKBOX_CHANGED, widgets_.ownPosition)) {
        enableSearch(!isAtOwnPosition());
        if (!isAtOwnPosition() && widgets_.edit) focusTargetBox(*context_.device, widgets_.edit);
        calculateProcedures();
    }
    if (is(EGET_BUTTON_CLICKED, widgets_.recent)) search(recentText);
    if (is(EGET_BUTTON_CLICKED, widgets_.nearest)) search(nearestText);
    if (is(EGET_BUTTON_CLICKED, widgets_.direct)) return addDirect(false);
    if (is(EGET_BUTTON_CLICKED, widgets_.intermediate)) return addDirect(true);
    return false;
}

bool SearchBoxHandler::addDirect(bool whereShortest) const {
    ProcedureManager& plan = *context_.procedureManager;
    IProcedureFactory* const factory = plan.findProcedureFactorybyType(IProcedure::TYPE_DIRECT);
    const int id = getSelectedChartElement();
    if (!factory || !getElement(id)) return false;
    plan.insert(std::make_unique<DirectProcedure>(context_.chart, id, factory), whereShortest);
    return true;
}

void SearchBoxHandler::finish() {
    const int id = getSelectedChartElement();
    if (const IChartElement* const element = getElement(id))
        context_.procedureManager->getRecentList().add(id, element);
}

// The list of elements

int SearchBoxHandler::getSelectedChartElement() const {
    const int row = widgets_.results ? widgets_.results->getSelected() : -1;
    return row >= 0 && row < std::ssize(resultIds_) ? resultIds_[row] : noChartElement;
}

void SearchBoxHandler::search(const char* text) {
    if (widgets_.edit) widgets_.edit->setText(convertUtf8ToWString(text).c_str());
    calculateDestination();
}

/// Nobody glides up to a glacier. None counts as higher on the ground, or while the altitudes are unknown.
/// The field that he has just left may seem to be.
std::function<bool(const AirportElement&)> SearchBoxHandler::isHigherThanHeFlies() const {
    const std::optional<double> altitude = findOwnAltitude(*context_.sensorManager);
    const std::optional<ChartPosition> position = getOwnPosition();
    if (!altitude || !position || !context_.procedureManager->mayBeFlying())
        return [](const AirportElement&) { return false; };
    constexpr std::chrono::milliseconds longestWait(300);  // for all of them together
    return [altitude = *altitude, position = *position, terrain = context_.terrainManager,
            until = std::chrono::steady_clock::now() + longestWait](const AirportElement& airport) {
        constexpr double hereMetres = metresPerNauticalMile, wrongByMetres = 100;
        const bool isHere = calcDistance2(position, airport.position) < hereMetres;
        const double highest = altitude + (isHere ? wrongByMetres : 0);
        if (airport.elevationFt != AirportElement::unknownElevation)
            return airport.elevationFt * metresPerFoot > highest;
        return terrain && terrain->findElevation(airport.position, until) > highest;
    };
}

std::vector<int> SearchBoxHandler::findIds(const std::string& text, std::optional<int> givenId) const {
    if (!context_.chart) return {};
    const std::optional<ChartPosition> position = getOwnPosition();
    if (text == nearestText)
        return position ? findNearestAirports(*context_.chart, *position, isHigherThanHeFlies())
                        : std::vector<int>();
    if (text == recentText) return context_.procedureManager->getRecentList().findIn(*context_.chart);
    if (givenId) return {*givenId};
    return findElementsByName(*context_.chart, text, position);
}

void SearchBoxHandler::calculateDestination(std::optional<int> givenId) {
    if (!widgets_.edit || !widgets_.results) return;
    const std::string text =
        convertStringToUpper(stripSpaces(convertWStringToUtf8String(widgets_.edit->getText())));
    if (text.empty()) return;

    IGUIListBox& results = *widgets_.results;
    results.clear();
    resultIds_.clear();
    clearOffers();
    int selected = 0;
    for (const int id : findIds(text, givenId)) {
        const IChartElement* element = getElement(id);
        if (!element) continue;
        if (id == givenId) selected = static_cast<int>(resultIds_.size());
        resultIds_.push_back(id);
        const auto* airport = elementCast<AirportElement>(element);
        const std::string label = element->getIndicatedLabel(true, *context_.unitConverter);
        results.addItem(convertUtf8ToWString((airport && airport->closed ? closedText : "") + label).c_str());
    }
    if (text == nearestText && !getOwnPosition()) results.addItem(noPositionText);
    if (resultIds_.empty()) return;
    results.setSelected(selected);
    calculateProcedures();
}

// The list of procedures

const IndicatedProcedure* SearchBoxHandler::getSelectedProcedure() const {
    const int row = widgets_.procedures ? widgets_.procedures->getSelected() : -1;
    return row >= 0 && row < std::ssize(offers_) ? &offers_[row] : nullptr;
}

void SearchBoxHandler::renderPreview(const core::recti& area) const {
    const IChartElement* const destination =
        isAtOwnPosition() ? nullptr : getElement(getSelectedChartElement());
    showInfo(destination);
    for (IGUIButton* button : {widgets_.direct, widgets_.intermediate})
        if (button) button->setEnabled(destination);
    const IndicatedProcedure* offer = getSelectedProcedure();
    if (offer && !isAtOwnPosition()) offer->factory->renderPreview(offer, area);
}

void SearchBoxHandler::clearOffers() {
    offers_.clear();
    if (widgets_.procedures) widgets_.procedures->clear();
}

void SearchBoxHandler::showInfo(const IChartElement* destination) const {
    if (!widgets_.info) return;
    std::string distance = "n/A", bearing = "n/A";
    if (const auto from = getOwnPosition(); from && destination) {
        const ChartPosition to = destination->getPosition();
        distance = roundToString(calcDistance2(*from, to) / metresPerNauticalMile, 1);
        bearing = std::to_string(std::lround(calcBearing2(*from, to)));
    }
    const std::wstring text =
        convertUtf8ToWString("Distance [NM]: " + distance + "\nBearing [°]: " + bearing);
    if (text != widgets_.info->getText()) widgets_.info->setText(text.c_str());
}

/// In the order of their texts, but "Direct" last. Without a destination they are for the aircraft's
/// position.
void SearchBoxHandler::collectOffers(std::optional<int> destination) {
    const ProcedureManager& manager = *context_.procedureManager;
    std::map<std::pair<bool, std::string>, IndicatedProcedure> ordered;
    for (int i = 0; i < manager.getProcedureFactoryCount(); ++i) {
        IChartElement* const element = getElement(destination.value_or(noChartElement));
        for (const IndicatedProcedure& offer :
             manager.getProcedureFactory(i)->getPossibleProcedures(element, destination.value_or(0)))
            ordered[{offer.text == "Direct", offer.text}] = offer;
    }
    for (auto& [order, offer] : ordered) offers_.push_back(std::move(offer));
}

void SearchBoxHandler::calculateProcedures() {
    if (!widgets_.procedures) return;
    IGUIListBox& list = *widgets_.procedures;
    clearOffers();
    const int destination = getSelectedChartElement();
    if (isAtOwnPosition()) {
        showInfo(nullptr);
        if (!getOwnPosition()) {
            list.addItem(noPositionText);
            return;
        }
        collectOffers(std::nullopt);
    } else {
        const IChartElement* element = getElement(destination);
        if (!element) return;
        showInfo(element);
        collectOffers(destination);
    }
    if (offers_.empty()) return;

    for (const IndicatedProcedure& offer : offers_) list.addItem(convertUtf8ToWString(offer.text).c_str());
    const int lastRow = static_cast<int>(offers_.size()) - 1;
    if (rememberedRow_ < 0 || rememberedRow_ > lastRow || rememberedDestination_ != destination)
        rememberedRow_ = lastRow;
    rememberedDestination_ = destination;
    list.setSelected(rememberedRow_);
}
