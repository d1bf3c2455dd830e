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
    bool generalDialog() { return dialog_->run(); }
    /// The speed is the current aircraft's cruising speed.
    void setGeneralStandardValues();

protected:
    /// A waypoint, an NDB or a VOR.
    static bool isFix(const IChartElement& element);
    int getGroundSpeedKnots() const { return values_.groundSpeedKnots; }

    Context& context;

private:
    GeneralValues values_;
    std::unique_ptr<GeneralSettingsDialog> dialog_;
};
