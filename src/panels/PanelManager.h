#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "panels/MessageLine.h"
#include "panels/PanelLayout.h"
#include "panels/RenderTargetPool.h"
#include "panels/StdProgressCallback.h"
#include "shell/IMenu.h"
#include "shell/IScreen.h"
#include "shell/Published.h"

class FISDataManager;
class FlexibleFont;
class HelpManual;
class IChart;
class OverlayInstruments;
class TerrainManager;
class WeatherDialog;

/// Owns the screen: pages of panels between the bands of the main menu, and the message line over all. Every
/// event comes here first. Main thread only.
///
/// What replaces the layout deletes its panels and the menu. Asked for by one of them, from inside its
/// processEvent() or render(), it waits until they all are back.
class PanelManager final : public IScreen {
public:
    /// What shares the screen with the panels and stands above them.
    struct Surroundings {
        std::function<std::unique_ptr<IMenu>(bool coloredButtons)> makeMenu;
        /// Messages stay above this row.
        std::function<int()> getDownloadIndicationY;
    };

    PanelManager(Context& context, Surroundings surroundings);
    ~PanelManager() override;
    PanelManager(const PanelManager&) = delete;
    PanelManager& operator=(const PanelManager&) = delete;

    // The layout, from data/config.ini

    /// `index` is what configurations know the factory by. A panel whose factory is missing isn't shown.
    void addPanelFactory(unsigned index, std::unique_ptr<IPanelFactory> factory);

    void loadFontSettingsFromIni(const IniFile& ini);
    /// Makes the panels for the screen as it is. At startup the user may be asked for preferences, and
    /// `progress` is told; later it is null.
    void loadPanelSettingsFromIni(const IniFile& ini, IProgressCallback* progress, bool startup,
                                  bool loadFonts);
    void unload();
    /// Takes over what needs no other panels.
    void loadGeneralSettings(const IniFile& ini);
    /// Makes the panels anew, so that they take up what has changed around them. The page stays.
    void reload(const IniFile& ini);
    /// Makes all anew for another screen or another configuration. The page stays if there still is one.
    void OnScreenChanged(const IniFile& ini);

    // Changes to data/config.ini

    /// Lets the user build the pages. True when the layout is replaced, and with it the menu.
    bool selectPanelSettings();

    /// Keys and their values; an empty value also means a missing key.
    using Conditions = std::vector<std::pair<std::string, std::string>>;
    /// Stores the options of all panels. Then calls `change` for each section of the file that meets the
    /// conditions, as those of a kind of panel do, and reloads the layout if wanted. False when they
    /// couldn't be stored; the user has been told then.
    bool applyToConfiguration(const Conditions& conditions,
                              const std::function<void(IniFile&, const std::string& section)>& change,
                              bool reload);
    /// Only stores the options.
    bool applyToConfiguration();
    /// Ends the settings that the user has chosen for his kind of flying. What they show on all panels, also
    /// on those for the other way to hold the screen, are their own options from then on.
    void endPreset();
    /// For all whose settings couldn't be written.
    void tellOfLostChanges();

    // Each frame

    /// Draws menu and panels; the user interface comes next.
    void Render();
    void RenderAfterGUI() override;
    void processEvent(const irr::SEvent& event) override;
    void setLock(bool locked) override { locked_ = locked; }
    /// Whether a message or an instrument lies over the user interface there.
    bool isGUICovered(irr::core::position2di place) const;

    // Pages, from 0 on

    int getCurrentPage() const { return currentPage_; }
    void nextPage() { turnPages(1); }
    void previousPage() { turnPages(-1); }
    /// Draws a small picture of the page `offset` pages from here.
    void renderPagePreview(const irr::core::recti& target, int offset) const;

    /// Shows one panel alone until null or another page is set.
    void setFullScreenPanel(IPanel* panel);
    IPanel* getFullScreenPanel() const { return fullScreenPanel_; }

    // Told to all panels, see IPanel

    void OnChartChanged() override;
    void OnChartStyleChanged() override;
    void OnProcedureChanged() override;
    void OnFISDataChanged(bool newReport) override;
    void OnProcedureNodesDelete() override;
    void OnProcedureMeshExchanged() override;
    void hideAllPanelGUI() override;
    void applyOptimizedSettings(IPanel::OptimizedSettings settings);
    void emitPanelEvent(const std::string& event, const IPanel::EventParameters& parameters,
                        bool currentPageOnly);

    /// Told to the menu alone.
    void OnSensorChanged();

    // The message line, see MessageLine and TimedMessages

    void setMessage(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs) override;
    void setMessage(const void* owner, const std::string& utf8Text, MESSAGECOLOR level, int timeoutMs);
    void setMessage(const std::wstring& text, irr::video::SColor background, irr::video::SColor textColor,
                    int durationMs, bool closeLine);
    void removeMessage(const void* owner) override { messageLine_.getMessages().remove(owner); }
    void setAcceptMessagesEnabled(bool enabled) override { messageLine_.setAccepting(enabled); }
    bool isAcceptMessagesEnabled() const override { return messageLine_.getMessages().isAccepting(); }
    void updateNonMessageYArea(int top, int bottom) override { messageLine_.reserveRows(top, bottom); }
    void clearNonMessageYArea() override { messageLine_.freeRows(); }
    // Where a panel draws something in this frame that messages keep clear of, in pixels of the window

    void keepMessagesOff(const irr::core::recti& control) {
        messageLine_.keepClearOf(control, OccupiedArea::Button);
    }
    /// Messages cover it only when there is no other room.
    void keepReadable(const irr::core::recti& value) { messageLine_.keepClearOf(value, OccupiedArea::Value); }
    /// The same for what moves, but in pixels of the current viewport. See MessageLine.
    void keepInSight(irr::core::recti aircraft);

    // Help

    /// Turns the manual to a page of media/doc, without showing it.
    void gotoManualPage(const std::string& page);
    void setManualVisible();
    bool isManualVisible() const;
    /// Waits until the user closes the manual, or the screen changes. Only warnings lie over it meanwhile.
    void blockForManualExit();
    void gotoAMLManualPage(const std::string& page) override;

    /// Shows the details page of a chart element until the user leaves it, or the screen changes.
    void showDetails(int chartElementIndex);

    WeatherDialog& getWeatherDialog() { return *weatherDialog_; }

    void OnMustFreeMemory() override;

    // Instruments over a dialog, until it takes them off: see OverlayInstruments

    void setAttitudeIndicatorOverlay(bool on, const irr::core::recti* place) override;
    void setCompassOverlay(bool on, const irr::core::recti* place) override;

    // Services for panels

    IMenu* getMenu() const override { return menu_.get(); }
    void setMenuHidden(const void* owner, bool hidden) override;
    FlexibleFont* getFlexibleFont() const override { return font_; }
    RenderTargetPool& getRenderTargets() { return renderTargets_; }
    IProgressCallback* getStandardLoadingCallback() { return &standardProgress_; }
    /// 0 low, 1 medium, 2 high.
    int getTerrainDetailLevel() const { return terrainDetailLevel_; }
    bool isIrrelevantAirspace(const std::string& name) const { return irrelevantAirspaces_.contains(name); }
    bool isFrameRateShown() const { return showFrameRate_; }

    /// The rows in which no other panel covers `panel` at column `x`: above or below what covers it there,
    /// whichever is more. Returns where the covered rows end.
    int getYOverlapFreeBoundaries(int& top, int& bottom, const IPanel* panel, int x) const;
    /// Draws those edges of a panel that don't lie at the edge of the screen or at the menu.
    void drawPanelSeperator(const irr::core::recti& area, irr::video::SColor colour) const;

    void setInterestingPoint(const ChartPosition* position) override;
    const ChartPosition* getInterestingPoint() const;

    /// Whether maps shall take no finger's move for a change of the flight plan.
    void setAccidentalChangeLock(bool locked) { accidentalChangeLock_ = locked; }
    bool isAccidentalChangeLocked() const { return accidentalChangeLock_; }

private:
    struct PanelQueueElement {
        IPanel* panel;
        irr::core::recti area;
    };

    void makeWeatherManager();
    void fitScreen();
    void makeLayout(const IniFile& ini, IProgressCallback& progress, bool startup, bool loadFonts);
    void makeMenuAndPanels(const IniFile& ini);
    void loadChart(bool startup, IProgressCallback& progress);
    void forgetChartElementIds();
    void deleteLayout();
    bool saveConfiguration(const IniFile& ini);

    void renderPanels();
    bool isSeen(const PanelLayout::Place& place) const;
    void routeEvent(const irr::SEvent& event);
    void offerToPanels(const irr::SEvent& event);
    void turnPages(int count);
    int getPage(int offset) const;
    /// After the panels were made anew; there may be less pages.
    void returnToPage(int page);

    /// Does the work now, or when the panels have come back from what they are doing.
    void whenPanelsRest(std::function<void()> work);
    void beginPanelWork() { ++panelWork_; }
    void endPanelWork();

    template <class... Parameters, class... Arguments>
    void tellPanels(void (IPanel::*what)(Parameters...), const Arguments&... arguments) {
        for (const PanelLayout::Place& place : layout_.getPlaces()) (place.panel.get()->*what)(arguments...);
        if (detailsPage_) (detailsPage_->*what)(arguments...);
    }

    Context& context_;
    Surroundings surroundings_;
    irr::IrrlichtDevice& device_;
    irr::video::IVideoDriver& driver_;
    Published<FISDataManager> fisDataManager_;
    std::unique_ptr<WeatherDialog> weatherDialog_;
    // From the first layout on
    Published<IChart> chart_;
    Published<TerrainManager> terrainManager_;
    StdProgressCallback standardProgress_;
    RenderTargetPool renderTargets_;  // outlives the panels, which give back what they have
    FlexibleFont* font_ = nullptr;    // the font manager's

    PanelLayout::Factories factories_;
    std::unique_ptr<IMenu> menu_;  // null while there is no layout
    std::set<const void*> menuHiders_;
    PanelLayout layout_;
    bool layoutLoaded_ = false;  // since the program's start
    bool layoutStored_ = true;   // its sections are those of the file
    int currentPage_ = 0;
    IPanel* fullScreenPanel_ = nullptr;
    IPanel* touchedPanel_ = nullptr;              // has kept the press of the finger that is down
    IPanel* detailsPage_ = nullptr;               // while showDetails() runs
    std::vector<PanelQueueElement> renderQueue_;  // kept for its storage

    int panelWork_ = 0;  // calls of processEvent() and Render() that have not returned
    std::vector<std::function<void()>> postponed_;

    std::unique_ptr<HelpManual> manual_;
    bool waitsForManual_ = false;  // which then is all that is seen
    std::unique_ptr<OverlayInstruments> overlays_;
    MessageLine messageLine_;

    std::set<std::string, std::less<>> irrelevantAirspaces_;
    int terrainDetailLevel_ = 0;
    bool showFrameRate_ = false;

    std::optional<ChartPosition> interestingPoint_;
    bool accidentalChangeLock_ = false;
    bool locked_ = false;
};
