#include "procedures/approach/ApproachProcedureFactory.h"

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "procedures/approach/FinalApproach.h"
#include "procedures/approach/TrafficPatternApproach.h"
#include "procedures/procedureRecord.h"
#include "shell/Context.h"

ApproachProcedureFactory::ApproachProcedureFactory(Context& context)
    : GeneralProcedureFactory(context),
      profiles_(makeApproachProfiles()),
      preview_(context),
      dialog_(std::in_place, context, profiles_) {}

void ApproachProcedureFactory::OnScreenChanged() {
    GeneralProcedureFactory::OnScreenChanged();
    dialog_.emplace(context, profiles_);
}

bool ApproachProcedureFactory::areProceduresPossible(IChartElement* element) const {
    return elementCast<AirportElement>(element) != nullptr;
}

std::vector<IndicatedProcedure> ApproachProcedureFactory::getPossibleProcedures(IChartElement* element,
                                                                                int chartIndex) {
    const AirportElement* const airport = elementCast<AirportElement>(element);
    if (!airport || airport->elevationFt == AirportElement::unknownElevation) return {};
    std::vector<IndicatedProcedure> offers;
    for (int index = 0; index < std::ssize(airport->runways); ++index) {
        for (const bool isEnd0 : {true, false}) {
            const std::string designator = getRunwayEndLabel(airport->runways[index], isEnd0);
            offers.push_back({.text = "RWY " + designator + " Approach", .factory = this});
            AppRunway::of(chartIndex, *airport, index, isEnd0).writeToOffer(offers.back());
        }
    }
    return offers;
}

void ApproachProcedureFactory::renderPreview(const IndicatedProcedure* offer, irr::core::recti rectangle) {
    GeneralProcedureFactory::renderPreview(offer, rectangle);
    if (!context.chart) return;
    const auto* airport = elementCast<AirportElement>(context.chart->getChartElement(offer->chartIndex));
    if (const std::optional<AppRunway> end = airport ? AppRunway::fromOffer(*offer, *airport) : std::nullopt)
        preview_.render(*airport, *end, rectangle);
}

IProcedureFactory::SetupResult ApproachProcedureFactory::setup(IndicatedProcedure& offer,
                                                               IChartElement* element) {
    const AirportElement* const airport = elementCast<AirportElement>(element);
    const std::optional<AppRunway> end = airport ? AppRunway::fromOffer(offer, *airport) : std::nullopt;
    if (!end) return Cancelled;
    runway_ = *end;
    setGeneralStandardValues();
    return dialog_->run(airport->elevationFt);
}

std::unique_ptr<IProcedure> ApproachProcedureFactory::Create() {
    return dialog_->getProfile().create(context, runway_, dialog_->getDescent(), this);
}

std::unique_ptr<IProcedure> ApproachProcedureFactory::CreateFromIni(IChart*, const IniFile* file,
                                                                    const std::string& section,
                                                                    unsigned index) {
    const std::string appId = ProcedureReader(*file, section, index).getText("appId");
    if (appId == FinalApproach::appId)
        return std::make_unique<FinalApproach>(context, file, section, index, this);
    if (appId == TrafficPatternApproach::appId)
        return std::make_unique<TrafficPatternApproach>(context, file, section, index, this);
    return nullptr;
}
