#include "procedures/GeneralProcedureFactory.h"

#include "aircraft/AircraftManager.h"
#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "foundation/geo/units.h"
#include "shell/Context.h"

GeneralProcedureFactory::GeneralProcedureFactory(Context& context)
    : context(context), dialog_(std::make_unique<GeneralSettingsDialog>(context, values_)) {
    setGeneralStandardValues();
}

void GeneralProcedureFactory::setGeneralStandardValues() {
    values_ = {};
    const AircraftManager& aircrafts = *context.aircraftManager;
    const Aircraft* aircraft = aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex());
    if (aircraft && aircraft->Vno >= 0) values_.groundSpeedKnots = aircraft->Vno;
    dialog_->showValues();
}

void GeneralProcedureFactory::writeGeneralValues(IProcedure* procedure) const {
    procedure->targetTurnRate = values_.turnRate;
    procedure->targetGroundSpeed = values_.groundSpeedKnots;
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
    const IChartElement* element =
        context.chart ? context.chart->getChartElement(offer->chartIndex) : nullptr;
    if (!element) return;
    if (IChartElementRenderer* renderer = context.getChartElementRenderer(element->getType()))
        renderer->renderSketch(*element, rectangle);
}

void GeneralProcedureFactory::OnScreenChanged() {
    dialog_ = std::make_unique<GeneralSettingsDialog>(context, values_);
}
