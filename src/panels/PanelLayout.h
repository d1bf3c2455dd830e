#pragma once

#include <any>
#include <memory>
#include <vector>

#include "panels/IPanelFactory.h"

/// The panels of one screen orientation, which lie on pages. Their order is that of the configuration: later
/// ones lie over earlier ones. Rectangles are pixels of the window.
class PanelLayout {
public:
    struct Place {
        std::unique_ptr<IPanel> panel;
        irr::core::recti area;
        int page;
        int section;  // the panel's settings are in "P" and this number
        std::vector<irr::core::recti> overlaps =
            {};  // later panels of the page that cover a part of this one
    };

    /// The factories by their `FactoryIndex`, null for one that there isn't.
    using Factories = std::vector<std::unique_ptr<IPanelFactory>>;

    /// Makes the panels that the configuration has for the orientation. `area` is what the menu leaves free.
    void load(const IniFile& ini, const Factories& factories, const irr::core::recti& area, bool portrait);
    /// What the pilot has chosen on the panels stays for those that are loaded next.
    void clear();

    const std::vector<Place>& getPlaces() const { return places_; }
    /// Null for a panel of another layout.
    const Place* find(const IPanel* panel) const;

    /// At least 1. Pages that only the other orientation uses count as well.
    int getPageCount() const { return pageCount_; }

private:
    /// Of a panel that is gone.
    struct Choices {
        const IPanelFactory* factory;
        int page;
        std::any value;
    };

    void takeChoices(const Place& place);
    void findOverlaps();

    std::vector<Choices> choices_;
    std::vector<Place> places_;
    int pageCount_ = 1;
};

/// Who makes the panel of that section. Null for a number that nobody registered.
IPanelFactory* findPanelFactory(const PanelLayout::Factories& factories, const IniFile& ini, int panel);

/// Writes the keys of a preset into the sections of all panels. They look the same without the preset then.
void writePreset(IniFile& ini, const PanelLayout::Factories& factories, IPanel::OptimizedSettings settings);
