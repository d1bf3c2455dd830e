/*
 * Holds one set of general values and copies it into each procedure it is given. The ground speed
 * is kept together with the cruising speed that held when it was set, and gives way once the
 * current aircraft has another. The dialog shows the same values and is made anew when the screen
 * changes.
 */
#include "procedures/GeneralProcedureFactory.h"

#include "aircraft/AircraftManager.h"
#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "foundation/geo/units.h"
#include "shell/Context.h"

GeneralProcedureFactory::GeneralProcedureFactory(Context& context)
    : context(context), dialog_(std::make_unique<GeneralSettingsDialog>(context, values_)) {
    // Needs dialog_, which the initialisers have made by now, to show the values.
    setGeneralStandardValues();
}

int GeneralProcedureFactory::getCruisingKnots() const {
    const AircraftManager& aircrafts = *context.aircraftManager;
    const Aircraft* aircraft = aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex());
    // Without an aircraft, or with a negative Vno, the default of GeneralValues counts.
    return aircraft && aircraft->Vno >= 0 ? aircraft->Vno : GeneralValues().groundSpeedKnots;
}

int GeneralProcedureFactory::getGroundSpeedKnots() const {
    const int cruisingKnots = getCruisingKnots();
    // With 90 set in an aircraft of 110, 90 holds until one of 140 is flown, which gives 140.
    // Nothing is overwritten here, so a return to 110 brings back the 90.
    return cruisingKnots == formerCruisingKnots_ ? values_.groundSpeedKnots : cruisingKnots;
}

void GeneralProcedureFactory::setGeneralStandardValues() {
    values_ = {};
    values_.groundSpeedKnots = formerCruisingKnots_ = getCruisingKnots();
    dialog_->showValues();
}

bool GeneralProcedureFactory::generalDialog() {
    // This has to come before the next line, which replaces the former cruising speed that
    // getGroundSpeedKnots() compares with. The other way round, the speed set for the previous
    // aircraft would stay.
    values_.groundSpeedKnots = getGroundSpeedKnots();
    formerCruisingKnots_ = getCruisingKnots();
    dialog_->showValues();
    return dialog_->run();
}

void GeneralProcedureFactory::writeGeneralValues(IProcedure* procedure) const {
    procedure->targetTurnRate = values_.turnRate;
    procedure->targetGroundSpeed = getGroundSpeedKnots();
    procedure->positionTolerance = values_.positionToleranceFt * metresPerFoot;
    procedure->altitudeTolerance = values_.altitudeToleranceFt * metresPerFoot;
    procedure->checkAltitude = true;
    procedure->checkCourse = true;
    procedure->checkGroundSpeed = false;
}

bool GeneralProcedureFactory::isFix(const IChartElement& element) {
    const IChartElement::Type type = element.getType();
    return type == IChartElement::WAYPOINT || type == IChartElement::NDB || type == IChartElement::VOR;
}

void GeneralProcedureFactory::renderPreview(const IndicatedProcedure* offer, irr::core::recti rectangle) {
    // A missing chart, element or renderer just leaves the preview empty.
    const IChartElement* element =
        context.chart ? context.chart->getChartElement(offer->chartIndex) : nullptr;
    if (!element) return;
    if (IChartElementRenderer* renderer = context.getChartElementRenderer(element->getType()))
        renderer->renderSketch(*element, rectangle);
}

void GeneralProcedureFactory::OnScreenChanged() {
    // The values live in the factory, so they outlast the old dialog.
    dialog_ = std::make_unique<GeneralSettingsDialog>(context, values_);
}
