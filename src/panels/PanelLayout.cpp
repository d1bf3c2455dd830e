#include "panels/PanelLayout.h"

#include <algorithm>

#include "foundation/text/IniFile.h"
#include "panels/layoutSections.h"

using namespace irr;

/// The place within `area` that the section tells in fractions.
static core::recti readArea(const IniFile& ini, const std::string& section, const core::recti& area) {
    const auto place = [&](const char* key, int start, int length) {
        const double fraction = ini.getDouble(section, key);
        return static_cast<int>(start + length * std::clamp(fraction, -10.0, 10.0));
    };
    const core::position2di corner = area.UpperLeftCorner;
    const core::dimension2di size = area.getSize();
    return {place("ViewPortSX", corner.X, size.Width), place("ViewPortSY", corner.Y, size.Height),
            place("ViewPortTX", corner.X, size.Width), place("ViewPortTY", corner.Y, size.Height)};
}

IPanelFactory* findPanelFactory(const PanelLayout::Factories& factories, const IniFile& ini, int panel) {
    const auto index = static_cast<std::size_t>(ini.getInt(getPanelSection(panel), "FactoryIndex"));
    return index < factories.size() ? factories[index].get() : nullptr;
}

void writePreset(IniFile& ini, const PanelLayout::Factories& factories, IPanel::OptimizedSettings settings) {
    const int count = getPanelCount(ini);
    for (int panel = 0; panel < count; ++panel) {
        const std::string section = getPanelSection(panel);
        const IPanelFactory* const factory = findPanelFactory(factories, ini, panel);
        if (!factory || !ini.isSectionAvailable(section)) continue;
        for (const auto& [key, value] : factory->getPreset(settings)) ini.set(section, key, value);
    }
}

void PanelLayout::clear() {
    if (!places_.empty()) choices_.clear();
    for (const Place& place : places_)
        choices_.push_back({place.panel->getFactory(), place.page, place.panel->getChoices()});
    places_.clear();
}

/// Places change with the screen and when the user moves a panel. Those of a kind keep their order.
void PanelLayout::takeChoices(const Place& place) {
    const auto former = std::ranges::find_if(choices_, [&place](const Choices& each) {
        return each.factory == place.panel->getFactory() && each.page == place.page;
    });
    if (former == choices_.end()) return;
    if (former->value.has_value()) place.panel->setChoices(former->value);
    choices_.erase(former);
}

void PanelLayout::load(const IniFile& ini, const Factories& factories, const core::recti& area,
                       bool portrait) {
    clear();
    pageCount_ = 1;
    const int panelCount = getPanelCount(ini);
    for (int i = 0; i < panelCount; ++i) {
        const std::string section = getPanelSection(i);
        if (!ini.isSectionAvailable(section)) continue;
        const int page = getPage(ini, i);
        pageCount_ = std::max(pageCount_, page + 1);
        if (ini.getFlag(section, "Portrait") != portrait) continue;

        IPanelFactory* const factory = findPanelFactory(factories, ini, i);
        if (!factory) continue;
        factory->loadSetupFromIni(ini, section);
        places_.push_back({factory->Create(), readArea(ini, section, area), page, i});
        takeChoices(places_.back());
    }
    findOverlaps();
}

static bool intersect(const core::recti& a, const core::recti& b) {
    return a.UpperLeftCorner.Y < b.LowerRightCorner.Y && b.UpperLeftCorner.Y < a.LowerRightCorner.Y &&
           a.UpperLeftCorner.X < b.LowerRightCorner.X && b.UpperLeftCorner.X < a.LowerRightCorner.X;
}

void PanelLayout::findOverlaps() {
    for (auto lower = places_.begin(); lower != places_.end(); ++lower)
        for (auto upper = lower + 1; upper != places_.end(); ++upper)
            if (lower->page == upper->page && intersect(lower->area, upper->area))
                lower->overlaps.push_back(upper->area);
}

const PanelLayout::Place* PanelLayout::find(const IPanel* panel) const {
    const auto place = std::ranges::find(places_, panel, [](const Place& it) { return it.panel.get(); });
    return place == places_.end() ? nullptr : &*place;
}
