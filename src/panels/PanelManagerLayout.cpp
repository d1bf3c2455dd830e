// How the panel manager makes, deletes and replaces what is on the screen.

#include <algorithm>
#include <cmath>
#include <iostream>
#include <utility>

#include "charts/ExtendedChart.h"
#include "foundation/Counted.h"
#include "foundation/files/Logger.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/skin/Skin.h"
#include "panels/HelpManual.h"
#include "panels/OverlayInstruments.h"
#include "panels/PanelManager.h"
#include "panels/WeatherDialog.h"
#include "panels/preferences.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/ResizeLock.h"
#include "shell/system/SystemManager.h"
#include "shell/system/loadFont.h"
#include "terrain/TerrainManager.h"

using namespace irr;

void PanelManager::addPanelFactory(unsigned index, std::unique_ptr<IPanelFactory> factory) {
    if (index >= factories_.size()) factories_.resize(index + 1);
    factories_[index] = std::move(factory);
}

void PanelManager::loadFontSettingsFromIni(const IniFile& ini) {
    FlexibleFont* font = LoadFFont(*context_.systemManager, *context_.fontManager, ini.get("", "font"));
    if (!font) return;  // the one in use is better than none

    constexpr double step = 1.1;
    const core::dimension2du button(context_.getRecommendedButtonWidth(),
                                    context_.getRecommendedButtonHeight());
    const auto scale = static_cast<f32>(font->calculateOptimalScale(L"O_O_O_O_", button) *
                                        std::pow(step, readFontOffset(ini)));
    font->setDefaultScale({scale, scale});
    context_.skin->setFont(font);
    manual_->setFont(font);
    FlexibleFont* former = std::exchange(font_, font);
    if (former && former != font) context_.fontManager->removeFont(former);
    messageLine_.OnFontChanged();
    device_.run();
}

void PanelManager::loadPanelSettingsFromIni(const IniFile& ini, IProgressCallback* progress, bool startup,
                                            bool loadFonts) {
    whenPanelsRest(
        [=, this] { makeLayout(ini, progress ? *progress : standardProgress_, startup, loadFonts); });
}

void PanelManager::unload() {
    whenPanelsRest([this] { deleteLayout(); });
}

void PanelManager::OnScreenChanged(const IniFile& ini) {
    // At once: a dialog that has asked for this may also ask for help.
    manual_ = std::make_unique<HelpManual>(context_);
    manual_->setFont(font_);
    whenPanelsRest([=, this] {
        const int page = currentPage_;
        if (layoutLoaded_) deleteLayout();
        fitScreen();
        if (layoutLoaded_)
            makeLayout(ini, standardProgress_, false, true);
        else
            loadFontSettingsFromIni(ini);
        returnToPage(page);
    });
}

void PanelManager::reload(const IniFile& ini) {
    whenPanelsRest([=, this] {
        const int page = currentPage_;
        deleteLayout();
        makeLayout(ini, standardProgress_, false, true);
        returnToPage(page);
    });
}

void PanelManager::returnToPage(int page) {
    if (page < layout_.getPageCount()) currentPage_ = page;
}

void PanelManager::whenPanelsRest(std::function<void()> work) {
    beginPanelWork();
    postponed_.push_back(std::move(work));
    endPanelWork();
}

void PanelManager::endPanelWork() {
    --panelWork_;
    while (panelWork_ == 0 && !postponed_.empty())
        for (const auto& work : std::exchange(postponed_, {})) work();
}

/// Forgets what belonged to the former screen.
void PanelManager::fitScreen() {
    clearNonMessageYArea();
    messageLine_.OnFontChanged();
    setAcceptMessagesEnabled(true);
    setInterestingPoint(nullptr);
    weatherDialog_->OnScreenChanged();
    overlays_ = std::make_unique<OverlayInstruments>(context_);
}

void PanelManager::makeLayout(const IniFile& ini, IProgressCallback& progress, bool startup, bool loadFonts) {
    const ResizeLock lock(context_);  // frames that run meanwhile must not begin another layout
    layoutLoaded_ = true;
    layoutStored_ = true;
    setInterestingPoint(nullptr);
    fullScreenPanel_ = nullptr;
    loadGeneralSettings(ini);
    if (loadFonts) loadFontSettingsFromIni(ini);
    progress.nextStep();
    if (!context_.chart) loadChart(startup, progress);
    if (!context_.terrainManager) {
        writeLog("new TerrainManager\n");
        terrainManager_.make(context_, context_.getPath("Terrain/"), startup, terrainDetailLevel_);
    }
    progress.nextStep();

    makeMenuAndPanels(ini);
    progress.nextStep();
    overlays_->load(context_);
    context_.procedureManager->renewProfile();  // after new terrain or settings, as all that is shown
    startPreferenceDialog(context_, true, !startup);
}

/// Windows that are open stay in front of the new buttons.
void PanelManager::makeMenuAndPanels(const IniFile& ini) {
    gui::IGUIElement& root = *device_.getGUIEnvironment()->getRootGUIElement();
    std::vector<Counted<gui::IGUIElement>> windows;
    for (gui::IGUIElement* child : root.getChildren()) windows.push_back(hold(child));
    menu_ = surroundings_.makeMenu(ini.getFlag("", "useColoredButtons"));
    menu_->setVisible(menuHiders_.empty());
    layout_.load(ini, factories_, context_.getPanelArea(), context_.isPortrait());
    for (const auto& window : windows) root.bringToFront(window.get());
}

void PanelManager::loadChart(bool startup, IProgressCallback& progress) {
    constexpr int cachedElements = 100000, cachedTextures = 80;
    chart_.make<ExtendedChart>(context_, startup, &progress, cachedElements, cachedTextures,
                               [this] { forgetChartElementIds(); });
    context_.procedureManager->getRecentList().identify(*context_.chart);
}

/// They are about to name other elements.
void PanelManager::forgetChartElementIds() { context_.procedureManager->OnChartIdsEnded(); }

void PanelManager::loadGeneralSettings(const IniFile& ini) {
    context_.skin->setMode(ini.get("", "skinMode"));

    irrelevantAirspaces_.clear();
    for (const std::string& name : parseSeparatedString(ini.get("", "blacklist"), ',')) {
        irrelevantAirspaces_.insert(stripSpaces(name));
        std::cout << "irrelevantAirspaces: " << name << '\n';
    }

    messageLine_.setDisabled(ini.getFlag("", "messagesDisabled"));
    showFrameRate_ = ini.getFlag("", "drawFPS");
    const std::string& detail = ini.get("", "terrainDetailLevel");
    terrainDetailLevel_ = detail == "HIGH" ? 2 : detail == "MEDIUM" ? 1 : 0;
}

void PanelManager::deleteLayout() {
    weatherDialog_->OnFontDelete();
    fullScreenPanel_ = touchedPanel_ = nullptr;
    interestingPoint_.reset();
    layout_.clear();
    menu_.reset();
    currentPage_ = 0;
    overlays_->unload();
    device_.run();
}
