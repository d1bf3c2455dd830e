#pragma once

#include "gui/toolkit/NumberEditBox.h"
#include "procedures/approach/approachProfiles.h"
#include "procedures/dialogs/SetupDialog.h"

/// Asks for a profile and for distance and altitude of the final approach fix, and shows how steep that is.
class ApproachDialog final : public SetupDialog {
public:
    /// The profiles outlive it.
    ApproachDialog(Context& context, const ApproachProfiles& profiles);

    /// Opens with the first profile. Refuses an airport whose elevation is unknown.
    Result run(int elevationFt);

    // What the dialog shows
    const IApproachProfile& getProfile() const { return *profile_; }
    Descent getDescent() const;

private:
    NumberEditBox* addNumberBox(const char* place, const NumberEditBox::Range& range, int value);
    void processEvent(const irr::SEvent::SGUIEvent& event) override;
    void chooseProfile(int row);
    void proposeAltitude();
    void updateDescentRate();
    int calcDescentRate() const;
    void showDescentRate(int rate);

    const ApproachProfiles& profiles_;
    const IApproachProfile* profile_;
    int elevationFt_ = 0;
    int descentRate_ = 0;  // that the pilot wants, in feet per nautical mile

    // Children of the window
    irr::gui::IGUIListBox* profileList_;
    NumberEditBox *distanceBox_, *altitudeBox_;
    irr::gui::IGUIElement* descentRateText_;
};
