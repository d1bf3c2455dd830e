// What an AirspaceElement tells of itself.

#include <cstdio>

#include "charts/elements/AirspaceElement.h"
#include "charts/elements/airspace/classDescriptions.h"
#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"
#include "charts/elements/remarksEncoding.h"

constexpr std::string_view refLabels[] = {"AGL", "MSL", "FL"};

static std::string formatTop(const AirspaceElement& airspace, const units::UnitConverter& converter) {
    return formatAltitude(airspace.topFt, converter) + " " +
           AirspaceElement::getLabelForAltitudeReference(airspace.topReference);
}

static std::string labelTrafficPattern(const AirspaceElement& pattern, const char* separator,
                                       const units::UnitConverter& converter) {
    const std::string label = "Traffic Pattern";
    return pattern.topFt == 0 ? label : label + separator + formatTop(pattern, converter);
}

static void addRadioLines(DetailsPage& page, RemarksExtension extension) {
    const auto addLine = [&](const std::string& caption, const char* key) {
        if (!extension[key].empty()) page.addText(caption + ": " + extension[key]);
    };
    addLine("Transponder Code", remarkKeys::transponderCode);
    addLine("Monitor Frequency", remarkKeys::monitorFrequency);
    const std::string& station = extension[remarkKeys::frequencyName];
    addLine(station.empty() ? "Frequency" : station, remarkKeys::frequency);
}

std::string AirspaceElement::getLabelForAltitudeReference(AltitudeReference reference) {
    return std::string(getWord(refLabels, reference));
}

std::string AirspaceElement::createAltitudeLabel(const units::UnitConverter& converter) const {
    const std::string lower = beginsAtSurface() ? "SFC"
                                                : formatAltitude(bottomFt, converter) +
                                                      getLabelForAltitudeReference(bottomReference);
    return "[" + lower + " - " + (topFt == noLimit ? "UNL" : formatTop(*this, converter)) + "]";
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
    RemarksExtension extension;
    parseRemarksExtension(remarks, &text, &extension);

    DetailsPage page;
    page.addText(isTrafficPattern() ? labelTrafficPattern(*this, ": ", converter)
                                    : "Airspace " + getIndicatedLabel(true, converter));
    page.addRemarks(text);
    addRadioLines(page, std::move(extension));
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
