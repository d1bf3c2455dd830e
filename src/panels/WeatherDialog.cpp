/*
 * A search turns typed identifiers or the airports along the flight plan into shownStations_, and
 * handleRequestedIndices then asks for whatever reports are outdated. If a request is started, the
 * page shows a placeholder until OnRequestEnded arrives; otherwise it is built at once from the
 * cache. The layout is made on first use, kept while the dialog is merely closed, and dropped when
 * the screen changes. The station list outlives the layout, so a page can be built again in a new
 * window.
 */
#include "panels/WeatherDialog.h"

#include <iostream>

#include "charts/IChart.h"
#include "foundation/clock.h"
#include "foundation/geo/units.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "gui/hypertext/CHyperTextElement.h"
#include "gui/hypertext/hti.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "shell/prompts.h"
#include "weather/FISDataManager.h"

using namespace irr;
using namespace gui;

namespace {

constexpr char weatherIntroduction[] =
    "The weather along your FlightPlan/Route or for designated airports can be viewed here.";
constexpr char weatherDisclaimer[] =
    "\nThe displayed data depends on external sources. Pelmar Radezori does not gurantee completeness or "
    "reliability.";

// Only the text goes through makeHTIText; the codes around it are markup and have to stay
// unescaped.
std::string makeCenteredHTI(int sizeStep, std::string_view text) {
    return R"(\S)" + std::to_string(sizeStep) + R"(\255\255\255\1\)" + makeHTIText(text) + R"(\n)";
}

}  // namespace

// The window

void WeatherDialog::initScreenRelated() {
    // Closing only hides the window, so a second call finds the layout, and what was typed, still
    // there.
    if (layout_) return;
    layout_.emplace(context_, "weather");
    layout_->getWindow().setVisible(false);
    layout_->get("show").setVisible(false);
    layout_->get<IGUIButton>("close").setID(looks::Cancellation);
    // A layout that lacks one of these is found out before the menu is hidden.
    for (const char* id :
         {"searchFlightplan", "searchAirports", "corrEdit", "airportEdit", "metar", "taf", "decode"})
        layout_->get(id);
    page_ = new CHyperTextElement(*context_.device, layout_->getSpecialRectangle("htiRect"),
                                  makeCenteredHTI(0, weatherIntroduction), &layout_->getWindow());
    const s32 side = context_.skin->getSize(EGDS_TEXT_DISTANCE_X);
    page_->setMargins({.left = side, .right = side});
}

void WeatherDialog::OnShowWeatherDialog() {
    if (layout_ && layout_->isDamaged()) OnScreenChanged();  // so that the pilot is told again
    initScreenRelated();
    // Leaving before the menu is hidden matters: otherwise the pilot would have neither menu nor
    // dialog.
    if (layout_->isDamaged()) return;
    context_.screen->setMenuHidden(this, true);
    IGUIWindow& window = layout_->getWindow();
    window.setVisible(true);
    context_.device->getGUIEnvironment()->setFocus(&window);
    page_->setFlexibleFont(context_.getFlexibleFont());
}

void WeatherDialog::close() {
    context_.screen->setMenuHidden(this, false);
    layout_->getWindow().setVisible(false);
    context_.device->getGUIEnvironment()->setFocus(nullptr);  // maps ignore fingers while a button has it
}

void WeatherDialog::OnScreenChanged() {
    // The page belongs to the window that the next line destroys. OnFontDelete tests this pointer,
    // so it must not be left dangling.
    page_ = nullptr;
    layout_.reset();
    context_.screen->setMenuHidden(this, false);
}

void WeatherDialog::OnFontDelete() {
    if (page_) page_->setFlexibleFont(nullptr);
}

void WeatherDialog::tell(const std::wstring& message) const { showMessageBox(*context_.device, message); }

// The searches

void WeatherDialog::processEvent(const SEvent& event) {
    const IGUIElement* const button = getClickedButton(event);
    if (!layout_ || !button) return;
    // close() keeps layout_, so the lookups after it still have elements to compare with.
    if (button == &layout_->get("close")) close();
    if (button == &layout_->get("searchAirports")) searchAirports();
    if (button == &layout_->get("searchFlightplan")) searchFlightPlan();
}

void WeatherDialog::searchAirports() {
    const std::string text = convertWStringToUtf8String(layout_->get("airportEdit").getText());
    if (text.empty()) return tell(L"Error: No airport identifier provided.");
    // A second search during a request would replace the stations that OnRequestEnded is going to
    // show.
    if (isBusy()) return;
    shownStations_ = findTypedStations(*context_.chart, text);
    handleRequestedIndices();
}

void WeatherDialog::searchFlightPlan() {
    if (isBusy()) return;
    const std::vector<int> airports = context_.procedureManager->findAirportsInCorridor(
        readCorridorMetres(), false, false, false, false, false);
    // Returning before the list is cleared keeps the earlier stations, which still match the page
    // on display.
    if (airports.empty()) return tell(L"Error: No flightplan specified along airports.");
    shownStations_.clear();
    // Airports that the chart doesn't know are left out, as they have no name to search by.
    for (const int id : airports)
        if (const IChartElement* const airport = context_.chart->getChartElement(id))
            shownStations_.push_back({id, airport->getTrieInsertionName(0)});
    handleRequestedIndices();
}

double WeatherDialog::readCorridorMetres() const {
    constexpr int maxWidthNm = 100;
    IGUIElement& field = layout_->get("corrEdit");
    const double widthNm = convertWStringTo<double>(field.getText());
    // Typing 150 puts 100 into the field and returns 185200 m, so the pilot sees the width that
    // was really used.
    if (widthNm <= maxWidthNm) return widthNm * metresPerNauticalMile;
    field.setText(std::to_wstring(maxWidthNm).c_str());
    return maxWidthNm * metresPerNauticalMile;
}

bool WeatherDialog::isBusy() const {
    const bool busy = context_.fisDataManager->isRequestRunning();
    if (busy) tell(L"Weather receiving already in progress. Please wait...");
    return busy;
}

void WeatherDialog::handleRequestedIndices() {
    FISDataManager& weather = *context_.fisDataManager;
    // There are four outcomes: an error is shown together with whatever is cached, a started
    // request gets a placeholder, an empty list brings back the introduction, and stations that
    // need no request are shown immediately.
    if (!weather.requestOutdated(shownStations_, getSecs())) {
        OnRequestEnded(weather.getLastErrorMessage());
    } else if (weather.isRequestRunning()) {
        page_->setHTI(makeCenteredHTI(0, "Checking weather..."));
        showPleaseWait(*context_.device);
    } else if (shownStations_.empty()) {
        page_->setHTI(makeCenteredHTI(0, weatherIntroduction));
    } else {
        calcHTI();
    }
}

void WeatherDialog::OnRequestEnded(const char* error) {
    // The screen may have changed while the request ran, which removes the layout. calcHTI needs
    // the page and the tick boxes, so they are made again first, still hidden.
    initScreenRelated();
    calcHTI();  // after an error, too: what the receiver has picked up may be all there is in flight
    if (error) tellNews(context_, this, convertUtf8ToWString(error), true, layout_->getWindow().isVisible());
}

// The page

void WeatherDialog::calcHTI() {
    const std::string page = R"(\R)" + calcStationsHTI() + R"(\ )" + makeHTIText(weatherDisclaimer) + R"(\n)";
    std::cout << "resHti:\n" << page << '\n';
    page_->setHTI(page);
}

std::string WeatherDialog::calcStationsHTI() const {
    const auto isTicked = [this](const char* id) { return layout_->get<IGUICheckBox>(id).isChecked(); };
    // The boxes are read while the page is built, so a changed tick shows only after the next
    // search or finished request.
    const bool withMetar = isTicked("metar"), withTaf = isTicked("taf"), rawOnly = !isTicked("decode");

    std::string rows;
    // A backslash goes between rows but not before the first: rows "a" and "b" become "a\b".
    const auto addRow = [&rows](const std::string& row) { rows += rows.empty() ? row : '\\' + row; };
    bool found = false;
    for (const WeatherStation& station : shownStations_) {
        const CachedFISData* const entry = context_.fisDataManager->getCachedFISData(station.elementId);
        if (!entry || !entry->isAnyTranslatable()) continue;
        if (const IChartElement* const airport = context_.chart->getChartElement(station.elementId)) {
            addRow(makeCenteredHTI(2, airport->getIndicatedLabel(true, *context_.unitConverter) + '\n'));
            found = true;
        }
        const std::string reports = calcHTITranslation(entry, withMetar, withTaf, rawOnly);
        // An airport whose reports come out empty keeps its heading and gets a dash below it.
        addRow(reports.empty() ? makeHTIText("-") : reports);
    }
    // An empty station list ends up here as well, so the page always says something.
    if (!found) addRow(makeHTIText("No data found."));
    return rows;
}
