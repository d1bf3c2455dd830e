/*
 * Describes an obstacle in a label and a details page, stores it, and packs the altitude of its
 * top into the kind info. Heights are kept in feet throughout; the texts convert them with the
 * caller's converter, and the kind info converts them to metres. Saving and loading share one list
 * of fields for the record and one list of keys for the ini file.
 */
#include "charts/elements/ObstructionElement.h"

#include <cstdio>

#include "charts/elements/altitudeCodes.h"
#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"
#include "foundation/geo/units.h"

// Reading walks through the same list as writing, so fields can't be reordered without breaking
// existing records.
static void obstructionFields(auto record, auto& obstruction) {
    record.latitudeFirst(obstruction.position);
    record(obstruction.group, obstruction.heightAglFt, obstruction.topMslFt, obstruction.knownLighting,
           obstruction.accuratePosition, obstruction.remarks);
}

static void obstructionKeys(const auto& keys, auto& obstruction) {
    keys.position(obstruction.position);
    // The three bools go through flag(), the numbers and the remarks through the plain call.
    keys.flag("Group", obstruction.group);
    keys("AGL", obstruction.heightAglFt);
    keys("MSL", obstruction.topMslFt);
    keys.flag("knownLighting", obstruction.knownLighting);
    keys.flag("accuratePosition", obstruction.accuratePosition);
    keys("Rem", obstruction.remarks);
}

std::string ObstructionElement::getIndicatedLabel(bool longForm,
                                                  const units::UnitConverter& converter) const {
    // The long form gives the altitude of the top above sea level, not the height above ground.
    return longForm ? formatAltitude(topMslFt, converter) + " MSL - Obstruction" : "Obstruction";
}

std::string ObstructionElement::createHTI(const units::UnitConverter& converter) const {
    const std::string lights = knownLighting ? "Lights available" : "No lights available";
    DetailsPage page;
    // Only a doubtful position is mentioned; an accurate one leaves just the sentence about the
    // lights.
    page.addText(accuratePosition ? lights : lights + ", position may be inaccurate");
    page.addHeading("Altitude MSL: " + formatAltitudeWithUnit(topMslFt, converter));
    page.addHeading("Altitude AGL: " + formatAltitudeWithUnit(heightAglFt, converter));
    page.addRemarks(remarks);
    std::string hypertext = page.toHTI();
    std::puts(hypertext.c_str());
    return hypertext;
}

unsigned ObstructionElement::getKindInfo() const {
    // The encoder takes metres: a top at 1000 ft goes in as 304.8.
    return encode16BitObstacleAltitude(topMslFt * metresPerFoot);
}

void ObstructionElement::setDefaults() { *this = {}; }

void ObstructionElement::write(ByteWriter& record) const {
    obstructionFields(RecordWriter(record, type), *this);
}

void ObstructionElement::readFromBuffer(ByteReader& record) {
    obstructionFields(RecordReader(record), *this);
}

void ObstructionElement::writeToIni(IniFile& ini) const {
    obstructionKeys(KeyWriter(ini), *this);
    writeDescriptor(ini);
}

void ObstructionElement::setFromIni(const IniFile& ini) { obstructionKeys(KeyReader(ini), *this); }
