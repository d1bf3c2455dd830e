// How an AirportElement knows another source's description of itself, and what it takes from it.

#include <algorithm>

#include "charts/elements/AirportElement.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/geo/geodesy.h"

// How far apart two descriptions of one airport may lie.
constexpr double sameHelipadMetres = 5;
constexpr double sameSiteMetres = 100;
constexpr double sameNameMetres = 1500;
constexpr double sameIdentifierMetres = 9000;

static bool holds(const FrequencyMap& groups, const Frequency& frequency) {
    return std::ranges::any_of(
        groups, [&](const auto& group) { return std::ranges::count(group.second, frequency) > 0; });
}

static void mergeFrequencies(FrequencyMap& groups, const FrequencyMap& others) {
    if (groups.empty()) {
        groups = others;
        return;
    }
    for (const auto& [label, frequencies] : others)
        for (const Frequency& frequency : frequencies)
            if (!holds(groups, frequency)) groups[label].push_back(frequency);
}

/// Whether even the worst of the other runways is more accurate than the best of these.
static bool areAllBetter(const std::vector<Runway>& others, const std::vector<Runway>& runways) {
    Accuracy worstOther = GOOD_ACCURACY, best = UNKNOWN_ACCURACY;
    for (const Runway& runway : others) worstOther = std::min(worstOther, runway.accuracy);
    for (const Runway& runway : runways) best = std::max(best, runway.accuracy);
    return !others.empty() && worstOther > best;
}

bool AirportElement::equals(const IChartElement& element) const {
    const auto* other = elementCast<AirportElement>(&element);
    if (!other) return false;
    const double metres = calcDistance2(position, other->position);
    const bool sameIdentifier = identifier == other->identifier;
    if (heliport && other->heliport) return metres < (sameIdentifier ? sameSiteMetres : sameHelipadMetres);
    if (closed != other->closed || heliport != other->heliport) return false;
    if (sameIdentifier) return metres < (identifier.empty() ? sameNameMetres : sameIdentifierMetres);
    const bool knownByName = identifier.empty() && !name.empty() && name == other->name;
    return metres < (knownByName ? sameNameMetres : sameSiteMetres);
}

void AirportElement::merge(const IChartElement& element) {
    const auto* other = elementCast<AirportElement>(&element);
    if (!other) return;
    if (elevationFt == unknownElevation && other->elevationFt != unknownElevation) {
        elevationFt = other->elevationFt;
        accuracy = other->accuracy;
    }
    remarks = mergeRemarksWithExtensions(remarks, " ", other->remarks);
    if (name.empty()) name = other->name;
    if (fuel.empty()) fuel = other->fuel;
    mergeFrequencies(comFrequencies, other->comFrequencies);
    if (runways.empty() || areAllBetter(other->runways, runways)) runways = other->runways;
    for (const auto flag : {&AirportElement::heliport, &AirportElement::isPrivate, &AirportElement::glider,
                            &AirportElement::towered, &AirportElement::military})
        if (!(this->*flag)) this->*flag = other->*flag;
    OnFieldsChanged();
}
