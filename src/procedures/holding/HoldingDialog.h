#pragma once

#include "procedures/dialogs/SetupDialog.h"
#include "procedures/holding/HoldingPattern.h"

/// Asks for a holding's course, leg length and side.
class HoldingDialog final : public SetupDialog {
public:
    explicit HoldingDialog(Context& context);

    /// Opens with the proposal, its course in whole degrees.
    Result run(const HoldingPattern& proposal);
    /// What the dialog shows.
    HoldingPattern getPattern() const;

private:
    void addFields();
    void addButtons();
    void processEvent(const irr::SEvent::SGUIEvent& event) override { rightOrLeft_.processEvent(event); }

    // Children of the window
    irr::gui::IGUIEditBox *courseBox_, *legLengthBox_;
    Alternative rightOrLeft_;
};
