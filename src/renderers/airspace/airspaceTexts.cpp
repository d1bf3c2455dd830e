/*
 * Composes the texts for an airspace's vertical limits and for the radio data kept in its remarks.
 * Both radio functions start from a RadioData, which parses the remarks afresh on each call.
 * createRadioLines returns the items one by one, createRadioLabel a single text with line breaks.
 */
#include "renderers/airspace/airspaceTexts.h"

#include "charts/elements/AirspaceElement.h"
#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/text/UnitConverter.h"

namespace {

/// Each is empty where the airspace has none.
struct RadioData {
    explicit RadioData(const AirspaceElement& airspace) {
        RemarksExtension extension;
        parseRemarksExtension(airspace.remarks, nullptr, &extension);
        // The caption is added only to a value that isn't empty, so callers can test the result
        // with empty() and never get a bare "Code: ".
        const auto read = [&](const char* key, const char* caption = "") {
            const auto found = extension.find(key);
            return found == extension.end() || found->second.empty() ? "" : caption + found->second;
        };
        code = read(remarkKeys::transponderCode, "Code: ");
        monitor = read(remarkKeys::monitorFrequency, "Monitor: ");
        frequency = read(remarkKeys::frequency);
        // A station is read only along with a frequency, so its name never appears alone.
        if (!frequency.empty()) station = read(remarkKeys::frequencyName);
    }

    std::string code, monitor, station, frequency;
};

}  // namespace

std::string createLimitsLine(const AirspaceElement& airspace, const units::UnitConverter& converter) {
    const auto plainly = [&](int feet, AirspaceElement::AltitudeReference reference, const char* gap) {
        return formatAltitude(feet, converter) + gap +
               AirspaceElement::getLabelForAltitudeReference(reference);
    };
    const auto format = [&](int feet, AirspaceElement::AltitudeReference reference, const char* gap) {
        // Flight levels count hundreds of feet: 19500 becomes "FL195", and a remainder is dropped.
        // With another altitude unit, the height is converted and written with its reference.
        const bool isLevel =
            reference == AirspaceElement::FL && converter.getDefaultUnit(units::ALTITUDE) == units::FT;
        return isLevel ? "FL" + std::to_string(feet / 100) : plainly(feet, reference, gap);
    };
    // A traffic pattern shows just its top, and never in the FL form.
    if (airspace.isTrafficPattern()) return plainly(airspace.topFt, airspace.topReference, " ");
    // noLimit is a marker and not a height, so it mustn't reach the formatting. From the surface
    // to 19500 feet FL reads "SFC - FL195", without a limit "SFC - UNL".
    const bool isUnlimited = airspace.topFt == AirspaceElement::noLimit;
    return (airspace.beginsAtSurface() ? "SFC" : format(airspace.bottomFt, airspace.bottomReference, "")) +
           " - " + (isUnlimited ? "UNL" : format(airspace.topFt, airspace.topReference, " "));
}

std::vector<std::string> createRadioLines(const AirspaceElement& airspace) {
    const RadioData radio(airspace);
    std::vector<std::string> lines{radio.code, radio.monitor,
                                   radio.station.empty() ? "" : radio.station + ": ", radio.frequency};
    // Drops the items that the airspace lacks and keeps the order of the rest. Station and
    // frequency remain separate entries, such as "Tower: " and "118.3".
    std::erase(lines, "");
    return lines;
}

std::string createRadioLabel(const AirspaceElement& airspace) {
    const RadioData radio(airspace);
    // Only a RAS whose local type is TMZ is labelled with code and monitor frequency; the others
    // show station and frequency.
    if (airspace.airspaceClass != "RAS" || extractRASLocalType(airspace.name) != "TMZ")
        return (radio.station.empty() ? "" : radio.station + ":\n") + radio.frequency;
    if (radio.monitor.empty()) return radio.code;
    return (radio.code.empty() ? "" : radio.code + "\n") + radio.monitor + "\n";
}
