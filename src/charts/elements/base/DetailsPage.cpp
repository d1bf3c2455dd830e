/*
 * Assembles hypertext pages row by row and formats altitudes for them. Texts pass through
 * makeHTIText() before they join the rows, while the commands around them are added raw.
 */
#include "charts/elements/base/DetailsPage.h"

#include <cmath>

#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/hypertext/hti.h"

std::string DetailsPage::ofRemarks(std::string_view remarks) {
    if (remarks.empty()) return makeHTIText(noDescription);
    DetailsPage page;
    page.addRemarks(remarks);
    return page.toHTI();
}

void DetailsPage::addText(std::string_view text) { addRow(makeHTIText(text)); }

void DetailsPage::addHeading(std::string_view text) {
    addRow(R"(\S1\0\135\255\0\)" + makeHTIText(text) + "\\n");
}

void DetailsPage::addRemarks(std::string_view remarks) {
    if (!remarks.empty()) addRemarksSection(remarks);
}

void DetailsPage::addRemarksSection(std::string_view remarks) {
    addHeading("Remarks:");
    // Here "\\n" is a backslash and an n, as two characters in the data; both it and the entry
    // separator become real line feeds.
    addText(replaceString(splitEntries(remarks), "\\n", "\n"));
}

void DetailsPage::addRow(const std::string& command) {
    // The backslash stands just between rows: A and B give A\B, which toHTI() then frames.
    if (!rows_.empty()) rows_ += '\\';
    rows_ += command;
}

std::string splitEntries(std::string_view text) { return replaceString(text, ";          ", "\n"); }

std::string formatAltitude(int feet, const units::UnitConverter& converter) {
    // Rounds to the nearest whole number, halves away from zero.
    return std::to_string(std::llround(converter.convertToDefaultUnit(units::ALTITUDE, feet, units::FT)));
}

std::string formatAltitudeWithUnit(int feet, const units::UnitConverter& converter) {
    return formatAltitude(feet, converter) + " " +
           convertWStringToUtf8String(converter.getDefaultUnitLabel(units::ALTITUDE));
}
