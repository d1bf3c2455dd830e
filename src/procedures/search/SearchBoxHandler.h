#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "charts/chartElementId.h"
#include "procedures/IProcedureFactory.h"

class AirportElement;
class Context;

/// Search as you type: fills a dialog's lists with the chart elements that match a text, and with the
/// procedures offered for the selected one. The dialog calls init() when it opens, hands on every event, and
/// calls finish() after a choice. Nothing but init() may be called once the widgets are gone.
class SearchBoxHandler {
public:
    /// The dialog's. Each may be null, which leaves out what it does.
    struct Widgets {
        irr::gui::IGUIEditBox* edit = nullptr;
        irr::gui::IGUIListBox* results = nullptr;
        irr::gui::IGUIStaticText* info = nullptr;       // distance and bearing, in two lines
        irr::gui::IGUICheckBox* ownPosition = nullptr;  // procedures at the aircraft instead of a search
        irr::gui::IGUIButton* recent = nullptr;
        irr::gui::IGUIButton* nearest = nullptr;
        irr::gui::IGUIButton* direct = nullptr;  // a direct-to after the current leg
        irr::gui::IGUIListBox* procedures = nullptr;
        irr::gui::IGUIButton* intermediate = nullptr;  // one where the plan becomes shortest
    };

    explicit SearchBoxHandler(Context& context) : context_(context) {}

    /// Shows the element; without one the current leg's target, if it has one. The selected procedure's row
    /// stays for the same element as last time, or when asked for.
    void init(const IChartElement* element, int id, const Widgets& widgets, bool keepProcedureRow);
    /// True when it has added a direct-to to the plan.
    bool processEvent(const irr::SEvent& event);
    /// Puts the selected element on top of the recent list.
    void finish();

    /// `noChartElement` when there is none.
    int getSelectedChartElement() const;
    /// Null when there is none. Valid until the next event.
    const IndicatedProcedure* getSelectedProcedure() const;
    void renderPreview(const irr::core::recti& area) const;

    /// Lists what the edit box asks for, or else just the given element.
    void calculateDestination(std::optional<int> givenId = std::nullopt);
    void calculateProcedures();

private:
    IChartElement* getElement(int id) const;
    std::optional<ChartPosition> getOwnPosition() const;
    bool isAtOwnPosition() const { return widgets_.ownPosition && widgets_.ownPosition->isChecked(); }

    void enableSearch(bool enabled) const;
    void search(const char* text);
    std::function<bool(const AirportElement&)> isHigherThanHeFlies() const;
    std::vector<int> findIds(const std::string& text, std::optional<int> givenId) const;
    bool addDirect(bool whereShortest) const;
    void clearOffers();
    void showInfo(const IChartElement* destination) const;
    void collectOffers(std::optional<int> destination);

    Context& context_;
    Widgets widgets_;
    std::vector<int> resultIds_;  // one for each row
    std::vector<IndicatedProcedure> offers_;
    int rememberedRow_ = 0;  // of the procedure list
    int rememberedDestination_ = noChartElement;
};

/// Gives an edit box the focus and selects its text, so that typing replaces it.
void focusTargetBox(irr::IrrlichtDevice& device, irr::gui::IGUIElement* element);
