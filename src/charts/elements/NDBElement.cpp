/*
 * Gives a beacon its texts, its stored forms and its rule for merging. The binary record lists its
 * fields here in full, while the ini side leaves most keys to the navaid base and adds the
 * frequency. Merging works the same way: the base handles the shared fields, then the frequency
 * follows.
 */
#include "charts/elements/NDBElement.h"

#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"

static void ndbFields(auto record, auto& ndb) {
    record.latitudeFirst(ndb.position);
    record(ndb.frequencyKHz, ndb.identifier, ndb.name, ndb.remarks, ndb.highAltitudeUse, ndb.lowAltitudeUse,
           ndb.usedByAirways, ndb.magneticVariationDeg);
}

std::string NDBElement::getFormattedFrequency() const {
    // Pads with zeros: 7 becomes "007", 50 becomes "050", and 350 stays as it is.
    return (frequencyKHz < 10 ? "00" : frequencyKHz < 100 ? "0" : "") + std::to_string(frequencyKHz);
}

std::string NDBElement::getIndicatedLabel(bool longForm, const units::UnitConverter&) const {
    return longForm ? identifier + " - " + name + " - NDB" : identifier;
}

std::string NDBElement::createHTI(const units::UnitConverter&) const {
    return DetailsPage::ofRemarks(remarks);
}

FrequencyMap NDBElement::getNavFrequencies() const {
    // The frequency is in the key, as in "NDB: 350 khz"; the Frequency beside it is a default one
    // that carries no value of the beacon.
    return {{"NDB: " + std::to_string(frequencyKHz) + " khz", {Frequency{}}}};
}

void NDBElement::setDefaults() { *this = {}; }

void NDBElement::write(ByteWriter& record) const { ndbFields(RecordWriter(record, type), *this); }

void NDBElement::readFromBuffer(ByteReader& record) { ndbFields(RecordReader(record), *this); }

void NDBElement::writeToIni(IniFile& ini) const {
    writeSharedKeys(ini);
    ini.set("", "Freq", std::to_string(frequencyKHz));
}

void NDBElement::setFromIni(const IniFile& ini) {
    readSharedKeys(ini);
    frequencyKHz = ini.getInt("", "Freq");
}

void NDBElement::merge(const IChartElement& element) {
    const auto* other = elementCast<NDBElement>(&element);
    if (!other) return;
    mergeSharedFields(*other);
    // Fills a gap but never overrules: 0 merged with 350 gives 350, while 350 merged with 360
    // stays 350.
    if (frequencyKHz == 0 || frequencyKHz == -1) frequencyKHz = other->frequencyKHz;
}
