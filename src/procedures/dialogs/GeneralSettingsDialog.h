#pragma once

#include "procedures/dialogs/ProcedureWindow.h"

/// What every new procedure of a factory is planned with.
struct GeneralValues {
    double turnRate = 2.5;  // degrees per second
    int groundSpeedKnots = 120;
    int positionToleranceFt = 50;
    int altitudeToleranceFt = 50;
};

/// Edits general values, which change with every key. Made for the screen as it is.
class GeneralSettingsDialog {
public:
    GeneralSettingsDialog(Context& context, GeneralValues& values);

    /// After somebody else has changed them.
    void showValues() const;
    /// Returns when the user is done; true when that was with "Finish".
    bool run();

private:
    void addFields();
    void addButtons();
    void takeValue(const irr::gui::IGUIElement* box);

    Context& context_;
    GeneralValues& values_;
    ProcedureWindow window_;

    // Children of the window
    irr::gui::IGUIEditBox *turnRate_, *groundSpeed_, *positionTolerance_, *altitudeTolerance_;
    irr::gui::IGUIButton *back_, *help_, *finish_;
};
