#include "procedures/intercept/InterceptProcedureFactory.h"

#include "procedures/intercept/InterceptProcedure.h"
#include "shell/Context.h"

InterceptProcedureFactory::InterceptProcedureFactory(Context& context)
    : GeneralProcedureFactory(context), dialog_(std::in_place, context) {}

void InterceptProcedureFactory::OnScreenChanged() {
    GeneralProcedureFactory::OnScreenChanged();
    dialog_.emplace(context);
}

std::vector<IndicatedProcedure> InterceptProcedureFactory::getPossibleProcedures(IChartElement* element,
                                                                                 int chartIndex) {
    if (!areProceduresPossible(element)) return {};
    return {{chartIndex, "Intercept Airway/Radial", this}};
}

IProcedureFactory::SetupResult InterceptProcedureFactory::setup(IndicatedProcedure& offer, IChartElement*) {
    setGeneralStandardValues();
    chartIndex_ = offer.chartIndex;
    return dialog_->run(chartIndex_);
}

std::unique_ptr<IProcedure> InterceptProcedureFactory::Create() {
    return std::make_unique<InterceptProcedure>(context.chart, chartIndex_, dialog_->getLine(), this);
}

std::unique_ptr<IProcedure> InterceptProcedureFactory::CreateFromIni(IChart* chart, const IniFile* file,
                                                                     const std::string& section,
                                                                     unsigned index) {
    return std::make_unique<InterceptProcedure>(chart, file, section, index, this);
}
