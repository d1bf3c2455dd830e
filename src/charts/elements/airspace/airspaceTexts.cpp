#include "charts/elements/airspace/airspaceTexts.h"

#include <cstdio>

#include "charts/elements/AirspaceElement.h"
#include "charts/elements/airspace/classDescriptions.h"
#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/text/UnitConverter.h"

namespace {

constexpr std::string_view refLabels[] = {"AGL", "MSL", "FL"};

/// "6500 FL", or "FL65" where flight levels have their own form.
enum class LevelForm { Altitude, HundredsOfFeet };

std::string formatTop(const AirspaceElement& airspace, const units::UnitConverter& converter) {
    return formatAltitude(airspace.topFt, converter) + " " +
           AirspaceElement::getLabelForAltitudeReference(airspace.topReference);
}

std::string formatLimits(const AirspaceElement& airspace, const units::UnitConverter& converter,
                         LevelForm levelForm) {
    const auto format = [&](int feet, AirspaceElement::AltitudeReference reference, const char* gap) {
        if (levelForm == LevelForm::HundredsOfFeet && reference == AirspaceElement::FL)
            return "FL" + std::to_string(feet / 100);
        return formatAltitude(feet, converter) + gap +
               AirspaceElement::getLabelForAltitudeReference(reference);
    };
    const bool isUnlimited = airspace.topFt == AirspaceElement::noLimit;
    return (airspace.beginsAtSurface() ? "SFC" : format(airspace.bottomFt, airspace.bottomReference, "")) +
           " - " + (isUnlimited ? "UNL" : format(airspace.topFt, airspace.topReference, " "));
}

std::string labelTrafficPattern(const AirspaceElement& pattern, const char* separator,
                                const units::UnitConverter& converter) {
    const std::string label = "Traffic Pattern";
    return pattern.topFt == 0 ? label : label + separator + formatTop(pattern, converter);
}

/// Each is empty where the airspace has none.
struct RadioData {
    explicit RadioData(const AirspaceElement& airspace) {
        RemarksExtension extension;
        parseRemarksExtension(airspace.remarks, nullptr, &extension);
        code = extension[remarkKeys::transponderCode];
        monitor = extension[remarkKeys::monitorFrequency];
        frequency = extension[remarkKeys::frequency];
        if (!frequency.empty()) station = extension[remarkKeys::frequencyName];
    }

    std::string code, monitor, station, frequency;
};

std::string labelUnlessEmpty(const char* caption, const std::string& value) {
    return value.empty() ? "" : caption + value;
}

}  // namespace

std::string createLimitsLine(const AirspaceElement& airspace, const units::UnitConverter& converter) {
    if (airspace.isTrafficPattern()) return formatTop(airspace, converter);
    const bool isInFeet = converter.getDefaultUnit(units::ALTITUDE) == units::FT;
    return formatLimits(airspace, converter, isInFeet ? LevelForm::HundredsOfFeet : LevelForm::Altitude);
}

std::vector<std::string> createRadioLines(const AirspaceElement& airspace) {
    const RadioData radio(airspace);
    std::vector<std::string> lines{labelUnlessEmpty("Code: ", radio.code),
                                   labelUnlessEmpty("Monitor: ", radio.monitor),
                                   radio.station.empty() ? "" : radio.station + ": ", radio.frequency};
    std::erase(lines, "");
    return lines;
}

std::string createRadioLabel(const AirspaceElement& airspace) {
    const RadioData radio(airspace);
    if (airspace.airspaceClass != "RAS" || extractRASLocalType(airspace.name) != "TMZ")
        return (radio.station.empty() ? "" : radio.station + ":\n") + radio.frequency;
    const std::string code = labelUnlessEmpty("Code: ", radio.code);
    if (radio.monitor.empty()) return code;
    return (code.empty() ? "" : code + "\n") + "Monitor: " + radio.monitor + "\n";
}

std::string AirspaceElement::getLabelForAltitudeReference(AltitudeReference reference) {
    return std::string(getWord(refLabels, reference));
}

std::string AirspaceElement::createAltitudeLabel(const units::UnitConverter& converter) const {
    return "[" + formatLimits(*this, converter, LevelForm::Altitude) + "]";
}

std::string AirspaceElement::getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const {
    if (isTrafficPattern()) return longForm ? labelTrafficPattern(*this, "\n", converter) : airspaceClass;
    if (!longForm) return "Class " + airspaceClass;
    std::string label = excludes ? "EXCLUDED from " : "";
    label += "Class: " + airspaceClass + "\n" + createAltitudeLabel(converter);
    return name.empty() ? label : label + "\n" + name;
}

std::string AirspaceElement::createHTI(const units::UnitConverter& converter) const {
    std::string text;
    parseRemarksExtension(remarks, &text, nullptr);
    const RadioData radio(*this);

    DetailsPage page;
    page.addText(isTrafficPattern() ? labelTrafficPattern(*this, ": ", converter)
                                    : "Airspace " + getIndicatedLabel(true, converter));
    page.addRemarks(text);
    if (!radio.code.empty()) page.addText("Transponder Code: " + radio.code);
    if (!radio.monitor.empty()) page.addText("Monitor Frequency: " + radio.monitor);
    if (!radio.frequency.empty())
        page.addText((radio.station.empty() ? "Frequency" : radio.station) + ": " + radio.frequency);
    if (!isTrafficPattern()) {
        page.addHeading("Class description:");
        page.addText(describeAirspaceClass(airspaceClass));
        page.addText(
            "Please check the applicable laws and official publications to get detailed informations for a "
            "safe and lawful airspace usage.\n");
    }
    return page.toHTI();
}

std::string AirspaceElement::createDescriptionString() const {
    std::string text = "Ini: " + BasicElement::createDescriptionString();
    text += "\nClass: " + airspaceClass;
    text += "\nName: " + name;
    text += "\nRemarks: " + remarks;
    text += "\nTop: " + std::to_string(topFt) + getLabelForAltitudeReference(topReference);
    text += "\nBottom: " + std::to_string(bottomFt) + getLabelForAltitudeReference(bottomReference);
    text += "\n#Vertices: " + std::to_string(vertices.size());
    return text + "\n";
}

void AirspaceElement::print() const {
    IniFile ini;
    writeToIni(ini);
    for (std::size_t i = 0; i < vertices.size(); ++i) ini.removeSection(getVertexSection(i));
    ini.print();
    std::printf("bbAvail: %d bbArea: %s\n", boundingBox.valid,
                convertToString(boundingBox.areaSquareMetres).c_str());
    std::fflush(stdout);
}
