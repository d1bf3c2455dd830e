/*
 * Stores, loads and describes airways, which run between two positions and have up to three
 * altitude limits. One field list and one key list serve both writing and reading. Nothing derived
 * is kept, so reading needs no further step: getPosition() works out the middle on each call.
 */
#include "charts/elements/AirwayElement.h"

#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"
#include "foundation/math/angles.h"

static void airwayFields(auto record, auto& airway) {
    record(airway.start, airway.end, airway.oneDirection, airway.name, airway.remarks);
    // Each limit is stored as its altitude followed by its flag, also when it isn't available. The
    // order of the three belongs to the record's layout.
    for (auto* limit : {&airway.mea, &airway.moca, &airway.maa}) record(limit->altitudeFt, limit->available);
    record(airway.highAltitudeUse, airway.lowAltitudeUse);
}

static void airwayKeys(const auto& keys, auto& airway) {
    // The second argument tells the two ends apart in the file's one set of keys.
    keys.position(airway.start, "start");
    keys.position(airway.end, "end");
    keys("Name", airway.name);
    keys("Rem", airway.remarks);
    keys.flag("SD", airway.oneDirection);
    keys("mea", airway.mea.altitudeFt);
    keys.flag("meaAvail", airway.mea.available);
    keys("moca", airway.moca.altitudeFt);
    keys.flag("mocaAvail", airway.moca.available);
    keys("maa", airway.maa.altitudeFt);
    keys.flag("maaAvail", airway.maa.available);
    keys.flag("highAltUsage", airway.highAltitudeUse);
    keys.flag("lowAltUsage", airway.lowAltitudeUse);
}

// From 179° to -179° the difference is 2°, so the middle is at 180°; a plain mean of the
// longitudes would give 0°, on the other side of the earth.
ChartPosition AirwayElement::getPosition() const {
    // The short way round, also across the 180° meridian.
    return {start.longitude + transformLongitude(end.longitude, start.longitude) / 2,
            (start.latitude + end.latitude) / 2};
}

std::string AirwayElement::getIndicatedLabel(bool longForm, const units::UnitConverter&) const {
    return longForm ? name + " - Airway" : name;
}

std::string AirwayElement::createHTI(const units::UnitConverter& converter) const {
    DetailsPage page;
    // A limit without its flag gets no line at all, whatever altitude it holds.
    const auto addLimit = [&](const char* caption, const Limit& limit) {
        if (limit.available) page.addText(caption + formatAltitude(limit.altitudeFt, converter) + " msl");
    };
    addLimit("MEA (min. enroute altitude): ", mea);
    addLimit("MOCA (min. obstruction clearence altitude): ", moca);
    addLimit("MAA (max. authorized altitude): ", maa);
    // The high flag is looked at first. Without it the text is "low"; with it, the low flag
    // decides between "high and low" and "high".
    const std::string use = !highAltitudeUse ? "low" : lowAltitudeUse ? "high and low" : "high";
    page.addText("Airway is used for " + use + " altitudes.");
    page.addRemarks(remarks);
    return page.toHTI();
}

// Use at both levels sets both bits; an airway with neither flag gives 0.
unsigned AirwayElement::getKindInfo() const {
    return (highAltitudeUse ? highAltitudeBit : 0) | (lowAltitudeUse ? lowAltitudeBit : 0);
}

// Resets everything, including both ends, whereas an airspace keeps its vertices.
void AirwayElement::setDefaults() { *this = {}; }

void AirwayElement::write(ByteWriter& record) const { airwayFields(RecordWriter(record, type), *this); }

void AirwayElement::readFromBuffer(ByteReader& record) { airwayFields(RecordReader(record), *this); }

void AirwayElement::writeToIni(IniFile& ini) const {
    airwayKeys(KeyWriter(ini), *this);
    writeDescriptor(ini);
}

void AirwayElement::setFromIni(const IniFile& ini) { airwayKeys(KeyReader(ini), *this); }
