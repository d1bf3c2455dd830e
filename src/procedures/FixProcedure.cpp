/*
 * Derives a leg's name from its target and leaves the wording to the subclass's makeName(). The
 * constructors here only set the target: makeName() is pure virtual and can't be called until the
 * subclass is being constructed.
 */
#include "procedures/FixProcedure.h"

#include "charts/IChart.h"
#include "foundation/text/UnitConverter.h"

FixProcedure::FixProcedure(IChart* chart, int chartIndex, IProcedureFactory* factory) : IProcedure(factory) {
    setTarget(chart, chartIndex);
}

FixProcedure::FixProcedure(ChartPosition position, IProcedureFactory* factory) : IProcedure(factory) {
    locationType = LOCATION_POSITION;
    locationPosition = position;
}

FixProcedure::FixProcedure(IChart* chart, const IniFile* file, const std::string& section, unsigned index,
                           IProcedureFactory* factory)
    : IProcedure(chart, factory, file, section, index) {}

void FixProcedure::recalculateName(IChart* chart) {
    // Without a chart the target can't be looked up, so the leg is named like one to a free
    // position.
    if (!chart || locationType != LOCATION_CHART_ELEMENT)
        name_ = makeName(std::nullopt);
    else if (const IChartElement* element = chart->getChartElement(locationChartIndex))
        name_ = makeName(element->getIndicatedLabel(false, units::UnitConverter(true)));
}
