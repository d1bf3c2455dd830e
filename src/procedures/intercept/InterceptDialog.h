#pragma once

#include <optional>
#include <vector>

#include "procedures/dialogs/SetupDialog.h"
#include "procedures/intercept/InterceptLine.h"

/// Asks for an airway or a radial of a fix, the direction in which it is flown, and the intercept angle.
class InterceptDialog final : public SetupDialog {
public:
    explicit InterceptDialog(Context& context);

    /// Always opens with the same defaults.
    Result run(int fixId);
    /// What the user has confirmed.
    const InterceptLine& getLine() const { return line_; }

private:
    /// What airway and radial each have of their own, all children of the window.
    struct Page {
        Alternative toOrFrom;
        irr::gui::IGUIEditBox* interceptOffset;
        std::vector<irr::gui::IGUIElement*> others;

        void setVisible(bool visible) const;
    };

    void setDefaults();
    void updateGuiVisibility() const;
    void listAirways(int fixId);

    void processEvent(const irr::SEvent::SGUIEvent& event) override;
    bool takeAnswers() override;
    std::optional<double> readAirwayCourse() const;

    Alternative airwayOrRadial_;
    irr::gui::IGUIListBox* airways_;
    irr::gui::IGUIStaticText* emptyHint_;  // on that list
    irr::gui::IGUIEditBox* radial_;
    Page airwayPage_, radialPage_;

    ChartPosition fix_;
    std::vector<int> airwayIds_;  // by row
    InterceptLine line_;
};
