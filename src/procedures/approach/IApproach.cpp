#include "procedures/approach/IApproach.h"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <limits>
#include <tuple>
#include <utility>

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "foundation/geo/units.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/lines.h"
#include "procedures/procedureRecord.h"
#include "shell/Context.h"
#include "shell/IScreen.h"

constexpr int untilDismissed = -1;
constexpr double savedMetres = 60;  // six digits may move a saved place by as much

static std::string getSavedName(const Runway& runway, bool isEnd0) {
    return convertStringToUpper(stripSpaces(runway.getEnd(isEnd0).name));
}

/// The end with that name, else the one nearest to the threshold. Runways change their order with the data.
/// In a field that was moved another end may be nearer: one that lands the same way goes first.
static std::optional<AppRunway> findRunwayAgain(IChart& chart, int airportId, const std::string& name,
                                                const ChartPosition& threshold, double course) {
    const AirportElement* airport = elementCast<AirportElement>(chart.getChartElement(airportId));
    if (!airport) return std::nullopt;
    std::optional<AppRunway> best;
    std::tuple<bool, bool, double> least;  // whether it has another name, lands another way, and its distance
    for (int index = 0; index < std::ssize(airport->runways); ++index) {
        for (const bool isEnd0 : {true, false}) {
            const Runway& runway = airport->runways[index];
            const AppRunway end = AppRunway::of(airportId, *airport, index, isEnd0);
            const bool isOther = !name.empty() && getSavedName(runway, isEnd0) != name;
            ChartPosition position;
            selectThreshholdPosition(*airport, runway, isEnd0, position);
            const double distance = calcDistance2(position, threshold);
            const bool isOtherWay = distance > savedMetres && std::abs(Angle180(end.direction - course)) > 45;
            const std::tuple rating(isOther, isOtherWay, distance);
            if (best && !(rating < least)) continue;
            best = end;
            least = rating;
        }
    }
    return best;
}

IApproach::IApproach(Context& context, const AppRunway& runway, const FinalApproachFix& fix,
                     IProcedureFactory* factory)
    : IProcedure(factory), context(context) {
    setTarget(context.chart, runway.airportId);
    init(runway);
    setFix(fix);
}

IApproach::IApproach(Context& context, const IniFile* file, const std::string& section, unsigned index,
                     IProcedureFactory* factory)
    : IProcedure(context.chart, factory, file, section, index), context(context) {
    const ProcedureReader record(*file, section, index);
    fafAlt = record.getNumber("fafAlt");
    fafPos = record.getPosition("fafPos");
    const ChartPosition savedThreshold = record.getPosition("threshold");
    init(locationType == LOCATION_CHART_ELEMENT
             ? findRunwayAgain(*context.chart, locationChartIndex, record.getText("threshold.name"),
                               savedThreshold, calcBearing2(fafPos, savedThreshold))
             : std::nullopt);
    if (runway) restoreFix(savedThreshold);
    fafAlt += getRiseSince(record);
}

IApproach::~IApproach() {
    if (!context.screen) return;
    for (const void* owner :
         std::initializer_list<const void*>{&thresholdWarning_, &accuracyWarning_, &invalidOwner_})
        context.screen->removeMessage(owner);
}

void IApproach::init(const std::optional<AppRunway>& end) {
    const AirportElement* const airport = end ? end->findAirport(context.chart) : nullptr;
    int elevationFt = AirportElement::unknownElevation;
    if (airport) selectThreshholdElevation(*airport, end->getRunway(*airport), end->isEnd0, elevationFt);
    // Taken for a height, the mark of an unknown elevation would lead into the ground.
    if (elevationFt == AirportElement::unknownElevation) {
        context.screen->setMessage(&invalidOwner_,
                                   L"Invalid Approach Procedure: Airport or runway not found.", IScreen::RED,
                                   untilDismissed);
        return;
    }

    context.screen->removeMessage(&invalidOwner_);
    runway = end;
    const Runway& data = end->getRunway(*airport);
    accuracy_ = std::min(airport->accuracy, data.accuracy);
    runwayLengthKnown_ = data.lengthFt > 0;
    endName_ = getSavedName(data, end->isEnd0);
    runwayCount_ = airport->runways.size();
    name_ = "App: RWY " + getRunwayEndLabel(data, end->isEnd0) + " " + airport->identifier;
    thresholdKnown_ = data.hasThreshold(end->isEnd0);
    ChartPosition threshold0, threshold1;
    selectAndCorrectThresholdPositions(*airport, data, threshold0, threshold1);
    threshold = end->isEnd0 ? threshold0 : threshold1;
    selectThreshholdPosition(*airport, data, !end->isEnd0, farThreshold);
    thresholdElevation = elevationFt * metresPerFoot;
}

void IApproach::setFix(const FinalApproachFix& fix) {
    if (const auto* byDistance = std::get_if<FinalApproachFix::ByDistance>(&fix.place)) {
        placeFix(byDistance->course, byDistance->distanceNm * metresPerNauticalMile);
    } else if (const auto* byElement = std::get_if<FinalApproachFix::ByElement>(&fix.place)) {
        const IChartElement* element =
            context.chart ? context.chart->getChartElement(byElement->elementId) : nullptr;
        if (!element) return;
        fafPos = element->getPosition();
    } else {
        fafPos = std::get<ChartPosition>(fix.place);
    }
    fafAlt = fix.altitude;
}

void IApproach::placeFix(double courseToThreshold, double metres) {
    fafPos = moveAlong(threshold, courseToThreshold, -metres);
    fafPos.longitude = Angle180(fafPos.longitude);  // saved as 351.234, -8.76567 would lose 30 m
}

/// Of a saved FAF only its distance counts: the runway may have been corrected since, and six digits may
/// leave the FAF 55 m beside the centreline, which widens a circuit on the other side.
void IApproach::restoreFix(const ChartPosition& savedThreshold) {
    constexpr double farthestMetres = 20000;  // fields are found again nearby only
    const double moved = calcDistance2(savedThreshold, threshold);
    const bool wasElsewhere = moved > savedMetres && moved < farthestMetres;
    const ChartPosition saved = fafPos;
    placeFix(runway->direction, calcDistance2(wasElsewhere ? savedThreshold : threshold, saved));
    if (calcDistance2(saved, fafPos) < savedMetres) savedFafPos_ = saved;
}

double IApproach::getRiseSince(const ProcedureReader& saved) const {
    constexpr double roundingMetres = 1;
    if (!runway || saved.getText("threshold.elevation").empty()) return 0;
    const double rise = thresholdElevation - saved.getNumber("threshold.elevation");
    return std::abs(rise) < roundingMetres ? 0 : rise;
}

void IApproach::renumberTarget(int chartIndex) {
    IProcedure::renumberTarget(chartIndex);
    if (runway) runway->airportId = chartIndex;
}

/// Whether the field has lost the runway, and this is only the most similar of the others. One that was given
/// another name or course is still the same.
bool IApproach::isReplaced(const AppRunway& end, const AirportElement& airport) const {
    constexpr double similarDegrees = 20;
    const bool hasName = !endName_.empty() && getSavedName(end.getRunway(airport), end.isEnd0) == endName_;
    return airport.runways.size() < runwayCount_ && !hasName &&
           std::abs(Angle180(end.direction - runway->direction)) > similarDegrees;
}

bool IApproach::renewTarget(IChart& chart) {
    IProcedure::renewTarget(chart);
    if (!runway) return false;
    const auto end = findRunwayAgain(chart, runway->airportId, endName_, threshold, runway->direction);
    if (!end || isReplaced(*end, *end->findAirport(&chart))) {
        runway->runwayIndex = AppRunway::gone;  // the course stays
        return false;
    }
    const auto locate = [this] { return std::tuple(threshold, farThreshold, thresholdElevation); };
    const auto former = locate();
    const auto [formerThreshold, formerFarThreshold, formerElevation] = former;
    const double formerDirection = runway->direction;
    init(end);
    if (locate() == former) return false;
    const FlatVector final = -toFlat(formerThreshold, fafPos);
    placeFix(courseOf(final) + runway->direction - formerDirection, final.getLength());
    savedFafPos_.reset();
    raise(thresholdElevation - formerElevation);
    return true;
}

void IApproach::insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const {
    IProcedure::insertInIni(chart, file, section, index);
    ProcedureWriter record(*file, section, index);
    record.setNumber("fafAlt", fafAlt);
    record.setPosition("fafPos", savedFafPos_.value_or(fafPos));
    if (runway) {
        ChartPosition position = threshold;
        if (const AirportElement* airport = runway->findAirport(chart))
            selectThreshholdPosition(*airport, runway->getRunway(*airport), runway->isEnd0, position);
        record.setPosition("threshold", position);
        record.setText("threshold.name", endName_);
        record.setNumber("threshold.elevation", thresholdElevation);
    }
    record.setText("appId", getAppId());
}

/// Once: the course is laid anew by itself, when the pilot has long tapped it away.
void IApproach::warn(std::wstring& told, const std::wstring& text) {
    if (told == text) return;
    told = text;
    context.screen->removeMessage(&told);
    if (text.empty()) return;
    context.screen->setMessage(&told, text, IScreen::RED, untilDismissed);
    std::cout << convertWStringToUtf8String(text) << '\n';
}

void IApproach::warnOfDoubtfulData() {
    std::wstring text;
    if (!thresholdKnown_) {
        text = L"THRESHOLD POSITION UNKNOWN:\nusing extrapolated position";
        if (!runwayLengthKnown_) text += L"\nRUNWAY LENGTH UNKNOWN";
    }
    warn(thresholdWarning_, text);
    const std::wstring level = accuracy_ == UNKNOWN_ACCURACY ? L"unknown"
                               : accuracy_ == LOW_ACCURACY   ? L"low"
                                                             : L"medium";
    warn(accuracyWarning_,
         accuracy_ < GOOD_ACCURACY ? L"WARNING: Approach procedure\nwith " + level + L" accuracy" : L"");
}

CourseList IApproach::calcFinalSegment() {
    warnOfDoubtfulData();
    constexpr double tolerances = 1.5, uncheckedMetres = 20;
    const double margin = checkAltitude ? tolerances * altitudeTolerance : uncheckedMetres;
    return calcLine(fafPos, threshold, fafAlt, thresholdElevation + margin, 1, false);
}

CourseList::const_iterator IApproach::findNext(const CourseList& list, const CourseElement& aircraft,
                                               double besideMetres, double steeperByFactor) const {
    constexpr double usualSlope = 0.08, widestDeg = 30;
    const double finalSlope =
        (fafAlt - thresholdElevation) / std::max(calcDistance2(fafPos, threshold), samePlaceMetres);
    const double steepest = steeperByFactor * std::max(finalSlope, usualSlope);
    auto next = list.end();
    double nearest = std::numeric_limits<double>::max();
    for (auto point = list.begin(); point != list.end(); ++point) {
        const double metres = calcDistance2(aircraft.position, point->position);
        const double aside = Angle180(calcBearing2(aircraft.position, point->position) - point->course);
        const double descent = point->isEntry ? 0 : steepest * metres;
        if (metres < nearest && std::abs(aside) < widestDeg &&
            metres * std::abs(std::sin(aside / degreesPerRadian)) < besideMetres &&
            std::abs(Angle180(aircraft.course - point->course)) < widestDeg &&
            aircraft.altitude - point->altitude <= descent) {
            next = point;
            nearest = metres;
        }
    }
    return next;
}
