/*
 * Draws one frame in two steps and passes events down to the panels. Render() draws the menu and
 * the panels of the current page, or lets the manual cover both, and notes areas that messages
 * should avoid. RenderAfterGUI() then places the message line with these areas in mind and draws
 * the instruments last. An event takes the way from top to bottom until somebody keeps it, with
 * touchedPanel_ tying a finger to the panel that took its press. News about charts, weather and
 * procedures goes through tellPanels() to the panels of all pages. Calls that run panel code are
 * bracketed by beginPanelWork() and endPanelWork(), so that the layout isn't replaced beneath
 * them.
 */
#include "panels/PanelManager.h"

#include <algorithm>
#include <iostream>

#include "charts/IChart.h"
#include "foundation/clock.h"
#include "foundation/text/ConstantLanguagePhrases.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/Question.h"
#include "gui/guiUtilities.h"
#include "gui/markup/AMLBox.h"
#include "net/web/serverSettings.h"
#include "panels/HelpManual.h"
#include "panels/OverlayInstruments.h"
#include "panels/WeatherDialog.h"
#include "panels/info/details/DetailsPanel.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/input/InputSystem.h"
#include "shell/modalLoop.h"
#include "terrain/TerrainManager.h"
#include "weather/FISDataManager.h"
#include "weather/sources/FISWebSource.h"
#include "weather/stations.h"

using namespace irr;

PanelManager::PanelManager(Context& context, Surroundings surroundings)
    : context_(context),
      surroundings_(std::move(surroundings)),
      device_(*context.device),
      driver_(*device_.getVideoDriver()),
      fisDataManager_(context.fisDataManager),
      weatherDialog_(std::make_unique<WeatherDialog>(context)),
      chart_(context.chart),
      terrainManager_(context.terrainManager),
      standardProgress_(device_),
      renderTargets_(driver_),
      manual_(std::make_unique<HelpManual>(context)),
      overlays_(std::make_unique<OverlayInstruments>(context)),
      messageLine_(context) {
    // Waits for the constructor's body, when all members exist: the callbacks given away there
    // reach weatherDialog_ and, through tellPanels(), layout_.
    makeWeatherManager();
}

// The layout goes while all members are still alive, because panels give back their render targets
// and may use other services as they are deleted.
PanelManager::~PanelManager() { deleteLayout(); }

void PanelManager::makeWeatherManager() {
    // Looks up the chart at the time of the call instead of capturing it, so a chart that is
    // loaded or exchanged later is used without making the manager anew. Without a chart no
    // station is found.
    const auto findStation = [this](const std::string& identifier) {
        return context_.chart ? getExactEleIdx(*context_.chart, identifier) : noStation;
    };
    fisDataManager_.make(
        std::make_unique<FISWebSource>(
            [this] { return getServerSetting(context_.getPath(serverSettingsFile), "weather"); }),
        FISDataManager::Surroundings{
            .findStation = findStation,
            .OnDataChanged = [this](bool newReport) { OnFISDataChanged(newReport); },
            .OnRequestEnded = [this](const char* error) { weatherDialog_->OnRequestEnded(error); }});
}

// Each frame

void PanelManager::Render() {
    // A panel or the menu may ask for a new layout while it is being drawn. The count makes that
    // wait until endPanelWork(), since the loops below still hold pointers to panels.
    beginPanelWork();
    if (context_.terrainManager) context_.terrainManager->Update();
    if (isManualVisible()) {  // it covers all
        manual_->keepClearOf(overlays_->getCoveredArea(true));
    } else {
        if (menu_) menu_->render();
        renderPanels();
    }
    // Still inside the panel work: the update can call back to the panels through
    // OnFISDataChanged(), and one of them might want a reload in answer.
    context_.fisDataManager->update(getSecs());
    endPanelWork();
}

// With a full screen panel set, the other panels of its page count as unseen. They stay in the
// layout and still get events that come from no finger, see offerToPanels().
bool PanelManager::isSeen(const PanelLayout::Place& place) const {
    return place.page == currentPage_ && (!fullScreenPanel_ || place.panel.get() == fullScreenPanel_);
}

// The queue is filled before anything is drawn. A panel that calls setFullScreenPanel() while
// rendering therefore changes the next frame and not the rest of this one. Panels without any area
// are left out.
void PanelManager::renderPanels() {
    const core::recti fullScreen(0, 0, context_.getScreenWidth(),
                                 context_.getScreenHeight() - context_.getRecommendedButtonHeight());
    renderQueue_.clear();
    for (const PanelLayout::Place& place : layout_.getPlaces()) {
        if (!isSeen(place)) continue;
        const core::recti& area = fullScreenPanel_ ? fullScreen : place.area;
        if (area.getWidth() > 0 && area.getHeight() > 0) renderQueue_.push_back({place.panel.get(), area});
    }
    for (const PanelQueueElement& element : renderQueue_) {
        element.panel->render(element.area);
        // The whole panel is then marked as a value, so that messages cover it only for want of
        // other room.
        if (!element.panel->hasRoomForMessages()) keepReadable(element.area);
    }

    int pass = 1;
    const auto isDone = [&pass](const PanelQueueElement& element) {
        return element.panel->renderOnTop(pass, element.area);
    };
    while (!std::ranges::all_of(renderQueue_, isDone)) ++pass;
}

// Moves the rectangle from viewport to window pixels: with a viewport that starts at (100, 50),
// (10, 10)-(30, 30) becomes (110, 60)-(130, 80). What lies outside the viewport is cut off, and
// nothing is reported when no area is left.
void PanelManager::keepInSight(core::recti aircraft) {
    const core::recti viewport = context_.device->getVideoDriver()->getViewPort();
    aircraft += viewport.UpperLeftCorner;
    aircraft.clipAgainst(viewport);
    if (aircraft.getWidth() > 0 && aircraft.getHeight() > 0) messageLine_.keepInSight(aircraft);
}

void PanelManager::RenderAfterGUI() {
    // Messages end above the menu and, in landscape, one button height higher. With the panel area
    // ending at 540 and buttons of 60 the limit is 480; a download indication at 450 lowers it to
    // 450.
    const int menuTop = context_.getPanelArea().LowerRightCorner.Y;
    const int spare = context_.isPortrait() ? 0 : context_.getRecommendedButtonHeight();
    // Has to come before the message line is rendered, which needs the places of the instruments
    // in this frame. While blockForManualExit() waits, the instruments are neither drawn nor asked
    // for events, so they take no room either.
    if (!waitsForManual_)
        overlays_->forEachPlace(isManualVisible(), [this](const auto& place) { keepMessagesOff(place); });
    core::recti room(0, 0, context_.getScreenWidth(),
                     std::min(surroundings_.getDownloadIndicationY(), menuTop - spare));
    if (context_.inputSystem) room.clipAgainst(context_.inputSystem->getFreeArea());
    messageLine_.render(room, getMilliSecs());
    if (!waitsForManual_) overlays_->render(isManualVisible());
}

void PanelManager::processEvent(const SEvent& event) {
    beginPanelWork();
    routeEvent(event);
    endPanelWork();
}

/// From what lies on top down to the panels, until somebody keeps the event.
void PanelManager::routeEvent(const SEvent& event) {
    // The pointer is cleared before the panel is told, so nothing that the panel sets off can
    // still find it as the touched one.
    if (event.EventType == EET_USER_EVENT && event.UserEvent.UserData1 == EventReceiver::FingerLost) {
        if (IPanel* const panel = std::exchange(touchedPanel_, nullptr)) panel->OnFingerLost();
        return;
    }
    if (Question::takeAnswer(event)) return;
    // The details page sees the event even if the message line or an instrument keeps it
    // afterwards. As long as the page is open, the return below the menu stops everything from
    // reaching the panels.
    if (detailsPage_) detailsPage_->processEvent(event);
    if (!messageLine_.processEvent(event)) return;
    if (!waitsForManual_ && !overlays_->processEvent(event, isManualVisible())) return;
    manual_->processEvent(event);
    if ((menu_ && !menu_->processEvent(event)) || detailsPage_) return;

    // Moves and the release go to the panel that kept the press, wherever the finger is now. If no
    // panel did, they are dropped while the button is down, so a drag begun on the menu doesn't
    // end up in a map. Mouse events without a pressed button, such as hovering, go on to the
    // panels.
    if (event.EventType == EET_MOUSE_INPUT_EVENT && event.MouseInput.Event != EMIE_LMOUSE_PRESSED_DOWN) {
        const bool isLifted = event.MouseInput.Event == EMIE_LMOUSE_LEFT_UP;
        IPanel* const panel = isLifted ? std::exchange(touchedPanel_, nullptr) : touchedPanel_;
        if (panel) panel->processEvent(event);
        if (panel || isLifted || event.MouseInput.isLeftPressed()) return;
    }
    offerToPanels(event);
}

// Asks in reverse order of drawing, so that the uppermost of overlapping panels comes first. False
// from a panel means that it has kept the event. Fingers reach only seen panels and none while
// locked; other events reach all panels of the page.
void PanelManager::offerToPanels(const SEvent& event) {
    const bool isMouse = event.EventType == EET_MOUSE_INPUT_EVENT;
    const bool isFinger = isMouse || engine::asTouch(event);
    if (locked_ && isFinger) return;
    const bool isPress = isMouse && event.MouseInput.Event == EMIE_LMOUSE_PRESSED_DOWN;
    const int page = currentPage_;  // a panel may turn it
    const auto& places = layout_.getPlaces();
    for (auto place = places.rbegin(); place != places.rend(); ++place) {
        if (place->page != page || (isFinger && !isSeen(*place))) continue;
        if (isPress) touchedPanel_ = place->panel.get();  // already now: it may open a dialog and wait
        if (!place->panel->processEvent(event)) return;
    }
    // No panel kept the press, so the last one asked must not receive the moves that follow.
    if (isPress) touchedPanel_ = nullptr;
    weatherDialog_->processEvent(event);
}

bool PanelManager::isGUICovered(core::position2di place) const {
    return messageLine_.covers(place) || (!waitsForManual_ && overlays_->cover(place, isManualVisible()));
}

// Pages

int PanelManager::getPage(int offset) const {
    const int count = layout_.getPageCount();
    // The second remainder is for negative offsets, for which C++ gives a negative result: on page
    // 0 of 3, offset -1 gives -1, then 2, the last page. Needs a page count above 0.
    return ((currentPage_ + offset) % count + count) % count;
}

void PanelManager::turnPages(int count) {
    standardProgress_.nextStep();
    // Set before the panels are told, so that getCurrentPage() already gives them the new page.
    // The panels of all pages hear of it, also those that have just disappeared.
    currentPage_ = getPage(count);
    clearNonMessageYArea();
    fullScreenPanel_ = touchedPanel_ = nullptr;
    tellPanels(&IPanel::OnPageChange);
}

void PanelManager::renderPagePreview(const core::recti& target, int offset) const {
    const int page = getPage(offset);
    // The factor 1 as a double avoids an integer division, which would give 0 for any target
    // smaller than the screen. With a screen 1000 wide and a target 200 wide at 50, column 500
    // lands at 50 + 500 * 0.2 = 150. Neighbours that share an edge share it in the picture too, as
    // equal corners are rounded equally.
    const double scaleX = double{1} * target.getWidth() / context_.getScreenWidth();
    const double scaleY = double{1} * target.getHeight() / context_.getScreenHeight();
    const auto scale = [&](core::position2di corner) {
        return core::position2di(static_cast<s32>(target.UpperLeftCorner.X + corner.X * scaleX),
                                 static_cast<s32>(target.UpperLeftCorner.Y + corner.Y * scaleY));
    };
    for (const PanelLayout::Place& place : layout_.getPlaces())
        if (place.page == page)
            place.panel->getFactory()->renderPreview(
                {scale(place.area.UpperLeftCorner), scale(place.area.LowerRightCorner)});
}

// Leaving full screen only forgets the panel and the touch. Entering it also hides the elements of
// all panels, the chosen one included, and frees the rows that were reserved for the former
// arrangement.
void PanelManager::setFullScreenPanel(IPanel* panel) {
    fullScreenPanel_ = panel;
    touchedPanel_ = nullptr;
    if (!panel) return;
    hideAllPanelGUI();
    clearNonMessageYArea();
}

// Told to all panels

void PanelManager::OnChartChanged() {
    context_.procedureManager->OnChartChanged();  // panels ask it for its targets
    tellPanels(&IPanel::OnChartChanged);
    context_.fisDataManager->OnChartChanged();
}

// These also reach the details page while it is open, although it isn't in the layout:
// tellPanels() adds it at the end.
void PanelManager::OnChartStyleChanged() { tellPanels(&IPanel::OnChartStyleChanged); }
void PanelManager::OnFISDataChanged(bool newReport) { tellPanels(&IPanel::OnFISDataChanged, newReport); }
void PanelManager::OnProcedureNodesDelete() { tellPanels(&IPanel::OnProcedureNodesDelete); }
void PanelManager::OnProcedureMeshExchanged() { tellPanels(&IPanel::OnProcedureMeshExchanged); }
void PanelManager::hideAllPanelGUI() { tellPanels(&IPanel::OnHideGUI); }

void PanelManager::OnProcedureChanged() {
    tellPanels(&IPanel::OnProcedureChanged);
    if (menu_) menu_->OnProcedureChanged();
}

void PanelManager::OnSensorChanged() {
    if (menu_) menu_->OnSensorChanged();
}

void PanelManager::applyOptimizedSettings(IPanel::OptimizedSettings settings) {
    tellPanels(&IPanel::applyOptimizedSettings, settings);
}

// Goes over the layout directly and not through tellPanels(), so an open details page doesn't get
// these events.
void PanelManager::emitPanelEvent(const std::string& event, const IPanel::EventParameters& parameters,
                                  bool currentPageOnly) {
    for (const PanelLayout::Place& place : layout_.getPlaces())
        if (!currentPageOnly || place.page == currentPage_) place.panel->processPanelEvent(event, parameters);
}

// The message line

void PanelManager::setMessage(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs) {
    messageLine_.getMessages().set(owner, std::move(text), level, timeoutMs, getMilliSecs());
}

void PanelManager::setMessage(const void* owner, const std::string& utf8Text, MESSAGECOLOR level,
                              int timeoutMs) {
    setMessage(owner, convertUtf8ToWString(utf8Text), level, timeoutMs);
}

// Takes no owner, unlike the other two, so there is nothing by which removeMessage() could name
// this text.
void PanelManager::setMessage(const std::wstring& text, video::SColor background, video::SColor textColor,
                              int durationMs, bool closeLine) {
    messageLine_.show(text, background, textColor, durationMs, closeLine, getMilliSecs());
}

// Help

void PanelManager::gotoManualPage(const std::string& page) { manual_->gotoPage(page); }
void PanelManager::setManualVisible() { manual_->show(); }
bool PanelManager::isManualVisible() const { return manual_->isVisible(); }

void PanelManager::blockForManualExit() {
    // Remembered rather than assumed, so that a caller who had already turned messages off finds
    // them off afterwards.
    const bool accepting = isAcceptMessagesEnabled();
    setAcceptMessagesEnabled(false);
    waitsForManual_ = true;
    // An empty area gives the manual the whole screen, because the instruments it otherwise avoids
    // aren't drawn while waitsForManual_ is set.
    manual_->keepClearOf({});
    runModalLoop(context_, {.isOpen = [this] { return isManualVisible(); }, .background = 0xFF000000});
    waitsForManual_ = false;
    setAcceptMessagesEnabled(accepting);
}

void PanelManager::gotoAMLManualPage(const std::string& page) {
    static const ConstantLanguagePhrases defaultPhrases{{L"OK", L"OK"}};
    const LanguageManager& languages = *context_.languageManager;
    const AMLOptions options{
        .aggregateId = looks::Clear,
        .scrollBarId = looks::PaperScrollBar,
        .linkId = context_.skin->getButtonStyle("lightNormal"),
        .language = languages.getLanguageDirectoryName(languages.getCurrentLanguageIndex()),
        .textColor = video::SColor(0xFF000000)};
    const std::wstring caption = languages.getPhrases()->getPhrase(L"OK", &defaultPhrases);
    (new AMLBox(context_, looks::Paper, options, caption))
        ->gotoFile(context_.getPath("media/amlDoc/" + page));
    std::cout << "goto aml: " << page << '\n';
}

void PanelManager::showDetails(int chartElementIndex) {
    hideAllPanelGUI();
    // The page lives on this function's stack and detailsPage_ holds just one, so a second call
    // from within the loop is refused. The panels' elements have been hidden by then even if no
    // page opens.
    if (!menu_ || detailsPage_ || !context_.chart->getChartElement(chartElementIndex)) return;
    DetailsPanel page(context_, true);
    page.setChartElement(false, *context_.chart->getChartElement(chartElementIndex), chartElementIndex);

    const int width = context_.getScreenWidth(), height = context_.getScreenHeight();
    // Two squares side by side at the lower right, each a sixth of the width. For 1200 x 800 with
    // buttons of 60, the rows are 525 to 725, the attitude indicator takes columns 995 to 1195 and
    // the compass 795 to 995.
    const int bottom = height - context_.getRecommendedButtonHeight() - 15, top = bottom - width / 6;
    const core::recti attitude(width - width / 6 - 5, top, width - 5, bottom);
    const core::recti compass(width - width / 3 - 5, top, attitude.UpperLeftCorner.X, bottom);
    setAttitudeIndicatorOverlay(true, &attitude);
    setCompassOverlay(true, &compass);
    // The modal loop runs frames and events inside this call. Counting it as panel work keeps the
    // menu and the layout from being replaced until the page is gone from detailsPage_ and the
    // overlays are off.
    beginPanelWork();
    setMenuHidden(&page, true);
    detailsPage_ = &page;
    runModalLoop(context_, {.isOpen = [&page] { return !page.getBackPressedState(); },
                            .renderBehind =
                                [&] {
                                    page.render({0, 0, width, height});
                                    page.keepClearOf(overlays_->getCoveredArea(false));
                                }});
    // Must happen before the function returns, as tellPanels() and routeEvent() would otherwise
    // use a page that no longer exists.
    detailsPage_ = nullptr;
    setMenuHidden(&page, false);
    setAttitudeIndicatorOverlay(false, nullptr);
    setCompassOverlay(false, nullptr);
    endPanelWork();
}

void PanelManager::OnMustFreeMemory() {
    if (context_.chart) context_.chart->OnMustFreeMemory();
    if (context_.terrainManager) context_.terrainManager->OnMustFreeMemory();
    gotoManualPage("index.hti");
}

// Instruments over a dialog

void PanelManager::setAttitudeIndicatorOverlay(bool on, const core::recti* place) {
    overlays_->setAttitudeIndicator(on, place);
}

void PanelManager::setCompassOverlay(bool on, const core::recti* place) { overlays_->setCompass(on, place); }

// Services for panels

void PanelManager::setMenuHidden(const void* owner, bool hidden) {
    // Owners are collected in a set, so the menu returns only when the last of them lets go, and
    // hiding twice needs just one release. They are remembered even while there is no menu.
    if (hidden)
        menuHiders_.insert(owner);
    else
        menuHiders_.erase(owner);
    if (menu_) menu_->setVisible(menuHiders_.empty());
}

int PanelManager::getYOverlapFreeBoundaries(int& top, int& bottom, const IPanel* panel, int x) const {
    const PanelLayout::Place* place = layout_.find(panel);
    // For a panel outside the layout both boundaries stay as the caller has set them, so they need
    // values beforehand.
    if (!place) return top;
    top = place->area.UpperLeftCorner.Y;
    bottom = place->area.LowerRightCorner.Y;
    // Starts as an inverted range, which stays so if nothing covers the column; then the whole
    // height is free and its top is returned. Several covers are merged into one: in rows 0 to
    // 100, covers at 20 to 30 and 50 to 60 count as 20 to 60. Below are 40 rows, above 20, so top
    // becomes 60. The gap between them isn't offered.
    int coverTop = bottom, coverBottom = top;
    for (const core::recti& cover : place->overlaps) {
        if (x < cover.UpperLeftCorner.X || x > cover.LowerRightCorner.X) continue;
        coverTop = std::min(coverTop, cover.UpperLeftCorner.Y);
        coverBottom = std::max(coverBottom, cover.LowerRightCorner.Y);
    }
    if (coverTop >= coverBottom) return coverBottom;
    if (bottom - coverBottom >= coverTop - top)
        top = coverBottom;
    else
        bottom = coverTop;
    return coverBottom;
}

void PanelManager::drawPanelSeperator(const core::recti& area, video::SColor colour) const {
    const core::recti free = context_.getPanelArea();
    const core::position2di upperLeft = area.UpperLeftCorner, lowerRight = area.LowerRightCorner;
    const core::position2di upperRight(lowerRight.X, upperLeft.Y), lowerLeft(upperLeft.X, lowerRight.Y);
    if (upperLeft.X > 0) driver_.draw2DLine(upperLeft, lowerLeft, colour);
    // The last column is the width less one: on a screen of 800, a panel ending at 799 or 800 gets
    // no line. Top and bottom are compared with the panel area instead, where the bands of the
    // menu begin.
    if (lowerRight.X < context_.getScreenWidth() - 1) driver_.draw2DLine(upperRight, lowerRight, colour);
    if (upperLeft.Y > free.UpperLeftCorner.Y) driver_.draw2DLine(upperLeft, upperRight, colour);
    if (lowerRight.Y < free.LowerRightCorner.Y) driver_.draw2DLine(lowerLeft, lowerRight, colour);
}

void PanelManager::setInterestingPoint(const ChartPosition* position) {
    if (position)
        interestingPoint_ = *position;
    else
        interestingPoint_.reset();
}

// Points into this object and not to what the setter was given. The next position set overwrites
// what it points to, and null ends it, so it shouldn't be kept.
const ChartPosition* PanelManager::getInterestingPoint() const {
    return interestingPoint_ ? &*interestingPoint_ : nullptr;
}
