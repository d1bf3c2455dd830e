/*
 * Makes direct-to procedures for chart elements and from saved records. An offer carries this
 * factory, through which the caller then calls setup() and Create(), in that order.
 */
#include "procedures/direct/DirectProcedureFactory.h"

#include "charts/IChartElement.h"
#include "procedures/direct/DirectProcedure.h"
#include "shell/Context.h"

// A null element is refused, so nothing is offered for a bare position.
bool DirectProcedureFactory::areProceduresPossible(IChartElement* element) const {
    return element && (isFix(*element) || element->getType() == IChartElement::AIRPORT);
}

std::vector<IndicatedProcedure> DirectProcedureFactory::getPossibleProcedures(IChartElement* element,
                                                                              int chartIndex) {
    if (!areProceduresPossible(element)) return {};
    return {{chartIndex, "Direct", this}};
}

// Opens no dialog and so never cancels. It only notes the index, as Create() gets no arguments.
IProcedureFactory::SetupResult DirectProcedureFactory::setup(IndicatedProcedure& offer, IChartElement*) {
    chartIndex_ = offer.chartIndex;
    return InsertAfterCurrent;
}

std::unique_ptr<IProcedure> DirectProcedureFactory::Create() {
    return std::make_unique<DirectProcedure>(context.chart, chartIndex_, this);
}

std::unique_ptr<IProcedure> DirectProcedureFactory::CreateFromIni(IChart* chart, const IniFile* file,
                                                                  const std::string& section,
                                                                  unsigned index) {
    return std::make_unique<DirectProcedure>(chart, file, section, index, this);
}
