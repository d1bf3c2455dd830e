#pragma once

#include "procedures/IProcedureFactory.h"
#include "procedures/dialogs/GeneralSettingsDialog.h"

class Context;

/// What the factories of all real procedures have in common: the general values that each new procedure gets,
/// their dialog, and the element's sketch as preview.
class GeneralProcedureFactory : public IProcedureFactory {
public:
    explicit GeneralProcedureFactory(Context& context);

    void writeGeneralValues(IProcedure* procedure) const override;
    void renderPreview(const IndicatedProcedure* offer, irr::core::recti rectangle) override;
    void OnScreenChanged() override;

    /// Lets the user change the general values, each of which counts at once. True after "Finish".
    bool generalDialog();
    /// The speed is the current aircraft's cruising speed.
    void setGeneralStandardValues();

protected:
    /// A waypoint, an NDB or a VOR.
    static bool isFix(const IChartElement& element);
    /// The user's, until he flies an aircraft of another cruising speed: then that.
    int getGroundSpeedKnots() const;

    Context& context;

private:
    int getCruisingKnots() const;  // the aircraft's

    GeneralValues values_;
    int formerCruisingKnots_ = 0;  // when the values were set
    std::unique_ptr<GeneralSettingsDialog> dialog_;
};
