#pragma once

#include <array>

#include "panels/NoSetupGUIPanelFactory.h"
#include "panels/info/details/SelectionWindow.h"

class CHyperTextElement;
class IChartElement;

/// What is known of one chart element: label, frequencies, sketch, description and weather. The element is
/// the destination of the flight plan until the user chooses another.
class DetailsPanel final : public IPanel {
public:
    /// The modal one is the panel manager's details page. It has "Ok", and a button for procedures.
    DetailsPanel(Context& context, bool modal);
    ~DetailsPanel() override;

    std::string getName() const override { return "Details"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;
    void OnPageChange() override { OnHideGUI(); }
    void OnHideGUI() override;
    void OnChartChanged() override;
    void OnProcedureChanged() override;
    void OnFISDataChanged(bool) override { weatherDirty_ = true; }

    /// Shows that element, whatever the destination is.
    void setChartElement(bool backPressedState, const IChartElement& element, int chartIndex);
    /// The weather is written beside or above what lies over the lower right corner. Empty for nothing.
    void keepClearOf(const irr::core::recti& place);
    /// Whether the details page has been left.
    bool getBackPressedState() const { return backPressedState_; }
    void leave() { backPressedState_ = true; }

private:
    /// Some may be null.
    std::array<irr::gui::IGUIElement*, 8> getWidgets() const;
    void layOut();
    /// All but the selection window.
    void setVisible(bool visible);
    void renderSketch(const IChartElement& element) const;

    int findElementToShow() const;
    IChartElement* getShownElement() const;
    void fillWidgets();
    void showLabel(const IChartElement& element);
    void showFrequencies(const IChartElement& element);
    void showWeather();
    bool areProceduresPossible(IChartElement& element) const;

    void OnButtonClicked(const irr::gui::IGUIElement* button);
    void gotoMaps();

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;

    // Children of the user interface's root
    irr::gui::IGUIButton* const selectButton_;
    irr::gui::IGUIButton* const mapsButton_;
    irr::gui::IGUIButton* const helpButton_;
    irr::gui::IGUIListBox* const frequencyList_;
    CHyperTextElement* const descriptionPage_;
    CHyperTextElement* const weatherPage_;
    irr::gui::IGUIButton* const procedureButton_;  // null unless modal, like the next
    irr::gui::IGUIButton* const closeButton_;

    SelectionWindow selectionWindow_;
    SelectionWindow::Choice choice_;
    int shownElementId_ = noChartElement;
    bool weatherDirty_ = false;
    std::string shownWeather_;  // the text of its page
    bool proceduresPossible_ = false;
    bool backPressedState_ = true;
    irr::core::recti area_;  // where it was drawn last
};

class DetailsPanelFactory final : public NoSetupGUIPanelFactory {
public:
    explicit DetailsPanelFactory(Context& context)
        : NoSetupGUIPanelFactory(context, "media/detailsPreview.png", "Details") {}

private:
    std::unique_ptr<IPanel> createPanel() override { return std::make_unique<DetailsPanel>(context_, false); }
};
