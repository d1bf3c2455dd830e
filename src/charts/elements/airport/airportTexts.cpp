// What an AirportElement tells of itself.

#include <cmath>

#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"

static std::string describeUse(const AirportElement& airport) {
    std::string text = airport.isPrivate ? "private " : "";
    text += airport.towered ? "towered " : "uncontrolled (or no known tower) ";
    if (airport.military) text += "military ";
    if (airport.closed) text += "closed ";
    text += airport.heliport ? "heliport" : "airport";
    if (airport.glider) text += " (special e.g. glider/ultralight activities)";
    return text;
}

static std::string warnOf(Accuracy accuracy) {
    constexpr std::string_view words[] = {"Unknown", "Low"};
    return "Warning: " + std::string(getWord(words, accuracy, "Medium")) + " accuracy.";
}

static std::string describeRunway(const Runway& runway, const units::UnitConverter& converter) {
    constexpr std::string_view surfaces[] = {"solid", "cracked", "grass", "water", "unknown surface"};
    const int unit = converter.getDefaultUnit(units::DISTANCE);
    const bool metric = unit == units::M || unit == units::KM;
    const auto formatSize = [metric](int feet) {
        return feet < 1 ? "unknown" : std::to_string(std::lround(feet * (metric ? metresPerFoot : 1)));
    };
    return formatSize(runway.lengthFt) + " x " + formatSize(runway.widthFt) + (metric ? " m" : " ft") + " (" +
           std::string(getWord(surfaces, runway.surface, surfaces[Runway::WATER])) + ")" +
           (runway.lighted ? "\nLights available" : "\nNo known lights available");
}

static std::string describePatternSide(const Runway& runway, bool end0) {
    constexpr std::string_view sides[] = {"right", "left"};
    return "RWY " + getRunwayEndLabel(runway, end0) + ": " +
           std::string(getWord(sides, runway.getEnd(end0).trafficPattern, "unknown"));
}

/// Empty when nothing is known of it.
static std::string describeTrafficPattern(const AirportElement& airport, const Runway& runway) {
    std::string text;
    if (airport.trafficPatternAltitudeFt >= 0)
        text += std::to_string(airport.trafficPatternAltitudeFt) + " feet; ";
    if (std::min(runway.ends[0].trafficPattern, runway.ends[1].trafficPattern) < RunwayEnd::UNKNOWN_PATTERN)
        text += describePatternSide(runway, true) + ", " + describePatternSide(runway, false);
    return text;
}

static std::string getShownRemarks(const std::string& remarks) {
    std::string text;
    RemarksExtension extension;
    parseRemarksExtension(remarks, &text, &extension);
    if (extension.contains(remarkKeys::iataCode)) text += "\nIATA Code: " + extension[remarkKeys::iataCode];
    return text;
}

std::string AirportElement::getIndicatedLabel(bool longForm, const units::UnitConverter&) const {
    if (!longForm) return identifier.empty() ? name : identifier;
    return (identifier.empty() ? name : identifier + " - " + name) +
           (heliport ? " - Heliport" : " - Airport");
}

std::string AirportElement::createHTI(const units::UnitConverter& converter) const {
    DetailsPage page;
    page.addText(describeUse(*this));
    if (accuracy < GOOD_ACCURACY) page.addHeading(warnOf(accuracy));
    const std::string elevation =
        elevationFt == unknownElevation ? "-" : formatAltitudeWithUnit(elevationFt, converter);
    page.addHeading("Elevation: " + elevation + " ");
    for (const Runway& runway : runways) {
        page.addHeading("RWY: " + getRunwayEndLabel(runway, true) + "-" + getRunwayEndLabel(runway, false));
        page.addText(describeRunway(runway, converter));
        const std::string pattern = describeTrafficPattern(*this, runway);
        if (!pattern.empty()) page.addText("Traffic pattern: " + pattern);
    }
    if (!fuel.empty()) page.addHeading("Fuel: " + fuel);
    if (!remarks.empty()) page.addRemarksSection(getShownRemarks(remarks));
    return page.toHTI();
}

FrequencyMap AirportElement::getNavFrequencies() const {
    FrequencyMap frequencies;
    for (const Runway& runway : runways)
        for (const bool end0 : {true, false})
            for (const Approach& approach : runway.getEnd(end0).approaches)
                frequencies["RWY " + getRunwayEndLabel(runway, end0) + " " + approach.name].push_back(
                    approach.frequency);
    return frequencies;
}
