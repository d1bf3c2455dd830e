/*
 * Offers holdings at a fix or at the aircraft's own position and builds them. setup() decides
 * which of the two is meant, proposes a course, runs the dialog and stores the answers; Create()
 * turns them into a procedure. Holdings from saved records use none of these stored answers.
 */
#include "procedures/holding/HoldingProcedureFactory.h"

#include "charts/IChartElement.h"
#include "foundation/geo/geodesy.h"
#include "procedures/course/turns.h"
#include "procedures/holding/HoldingProcedure.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"
#include "shell/prompts.h"

HoldingProcedureFactory::HoldingProcedureFactory(Context& context)
    : GeneralProcedureFactory(context), dialog_(std::in_place, context) {}

// The dialog's elements are placed for one screen size, so a new dialog takes its place.
void HoldingProcedureFactory::OnScreenChanged() {
    GeneralProcedureFactory::OnScreenChanged();
    dialog_.emplace(context);
}

std::vector<IndicatedProcedure> HoldingProcedureFactory::getPossibleProcedures(IChartElement* element,
                                                                               int chartIndex) {
    if (!areProceduresPossible(element)) return {};
    // The parameter tells setup() which kind is meant: "1" for the own position, "0" for the
    // element.
    return {{chartIndex, "Holding", this, {{"cpos", element ? "0" : "1"}}}};
}

/// The bearing to a fix that is far enough away to turn to, else the heading.
double HoldingProcedureFactory::proposeCourse(const IChartElement* fix) const {
    const std::optional<ChartPosition> position = findOwnPosition(*context.sensorManager);
    // Within the diameter of a turn the bearing to the fix says little about the course on which
    // the aircraft can reach it.
    const double turnDiameter = 2 * calcTurnRadius(getGroundSpeedKnots(), standardTurnRate);
    if (position && fix && calcDistance2(*position, fix->getPosition()) >= turnDiameter)
        return calcBearing2(*position, fix->getPosition());
    // Without a known heading the proposal is 0.
    return findOwnHeading(*context.sensorManager).value_or(0);
}

IProcedureFactory::SetupResult HoldingProcedureFactory::setup(IndicatedProcedure& offer,
                                                              IChartElement* element) {
    // The parameter outweighs the element, which is ignored if the offer is for the own position.
    const IChartElement* const fix = offer.getParameter("cpos") == "1" ? nullptr : element;
    atPresentPosition_ = !fix;
    const std::optional<ChartPosition> position = findOwnPosition(*context.sensorManager);
    // Only a holding at the own position needs one. For a fix the position may be missing, and the
    // default stands in for it.
    if (atPresentPosition_ && !position) {
        tellAndWait(context, L"There is no position to hold at.");
        return Cancelled;
    }
    presentPosition_ = position.value_or(ChartPosition{});
    chartIndex_ = offer.chartIndex;
    setGeneralStandardValues();

    // Only the course is proposed from the flight; leg length and side keep the defaults of
    // HoldingPattern, 2 miles and right turns.
    const SetupResult result = dialog_->run({.holdingCourse = proposeCourse(fix)});
    // Also read after a cancelled dialog, which does no harm as the next setup() overwrites it.
    pattern_ = dialog_->getPattern();
    // The aircraft has flown on meanwhile.
    presentPosition_ = findOwnPosition(*context.sensorManager).value_or(presentPosition_);
    return result;
}

// Uses what the last setup() stored, so that has to come first.
std::unique_ptr<IProcedure> HoldingProcedureFactory::Create() {
    if (!atPresentPosition_)
        return std::make_unique<HoldingProcedure>(context.chart, chartIndex_, pattern_, this);
    auto holding = std::make_unique<HoldingProcedure>(presentPosition_, pattern_, this);
    // The aircraft is at the place already. Without this the course would begin with an entry to
    // it.
    holding->dropEntry();
    return holding;
}

std::unique_ptr<IProcedure> HoldingProcedureFactory::CreateFromIni(IChart* chart, const IniFile* file,
                                                                   const std::string& section,
                                                                   unsigned index) {
    return std::make_unique<HoldingProcedure>(chart, file, section, index, this);
}
