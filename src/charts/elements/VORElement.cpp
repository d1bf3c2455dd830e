/*
 * Handles stations that may combine VOR and TACAN equipment. The kind decides which frequencies
 * are offered, and merging two reports of a station can raise it to one that covers both. Fields
 * common to navaids are saved, loaded and merged in part by the base; the functions here add the
 * frequency, the service stations, the channel and the kind.
 */
#include "charts/elements/VORElement.h"

#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"

static void vorFields(auto record, auto& vor) {
    record.latitudeFirst(vor.position);
    record(vor.frequency, vor.identifier, vor.name, vor.flightServiceStations, vor.remarks, vor.kind,
           vor.tacanChannel, vor.highAltitudeUse, vor.lowAltitudeUse, vor.usedByAirways,
           vor.magneticVariationDeg);
}

// The kind is missing here because it is stored as a word, which writeToIni() and setFromIni()
// handle themselves.
static void vorKeys(const auto& keys, auto& vor) {
    keys("MHZ", vor.frequency.megahertz);
    keys("KHZ", vor.frequency.thousandths);
    keys("FSS", vor.flightServiceStations);
    keys("Tacan", vor.tacanChannel);
}

static bool hasVOR(VORElement::Kind kind) {
    return kind == VORElement::PLAIN_VOR || kind == VORElement::VORTAC || kind == VORElement::VORDME;
}

// VORDME doesn't count, so such a station offers no TACAN entry.
static bool hasTACAN(VORElement::Kind kind) {
    return kind == VORElement::VORTAC || kind == VORElement::TACAN;
}

/// The kind that has the equipment of both.
static VORElement::Kind mergeKinds(VORElement::Kind kind, VORElement::Kind other) {
    // The equipment may be spread over the two: TACAN with VORDME gives VORTAC, just as PLAIN_VOR
    // with TACAN does.
    if ((hasVOR(kind) || hasVOR(other)) && (hasTACAN(kind) || hasTACAN(other))) return VORElement::VORTAC;
    // No pair of VOR and TACAN is left here, so the one possible gain is DME: PLAIN_VOR with
    // VORDME gives VORDME. Otherwise the own kind stays.
    return other == VORElement::VORDME ? other : kind;
}

std::string VORElement::getKindName() const {
    return std::string(getWord(vorTypeNames, kind, vorTypeNames[PLAIN_VOR]));
}

std::string VORElement::getIndicatedLabel(bool longForm, const units::UnitConverter&) const {
    return longForm ? identifier + " - " + name + " - " + getKindName() : identifier;
}

std::string VORElement::createHTI(const units::UnitConverter&) const {
    DetailsPage page;
    // The placeholder appears only if there is nothing else to show; a channel alone is enough to
    // suppress it.
    if (remarks.empty() && flightServiceStations.empty() && tacanChannel.empty())
        page.addText(DetailsPage::noDescription);
    if (!tacanChannel.empty()) page.addText("Tacan channel: " + tacanChannel);
    if (!flightServiceStations.empty()) {
        page.addHeading("FSS:");
        page.addText(splitEntries(flightServiceStations));
    }
    page.addText("");
    page.addRemarks(remarks);
    return page.toHTI();
}

FrequencyMap VORElement::getNavFrequencies() const {
    FrequencyMap frequencies;
    // The tests aren't exclusive: a VORTAC gets both entries, and a kind outside the enum gets
    // none.
    if (hasVOR(kind)) frequencies["VOR"] = {frequency};
    // The channel is part of the key, since the Frequency beside it is a default one.
    if (hasTACAN(kind)) frequencies["TACAN: " + tacanChannel] = {Frequency{}};
    return frequencies;
}

void VORElement::setDefaults() { *this = {}; }

void VORElement::write(ByteWriter& record) const { vorFields(RecordWriter(record, type), *this); }

void VORElement::readFromBuffer(ByteReader& record) { vorFields(RecordReader(record), *this); }

void VORElement::writeToIni(IniFile& ini) const {
    writeSharedKeys(ini);
    vorKeys(KeyWriter(ini), *this);
    ini.set("", "VORType", getKindName());
}

void VORElement::setFromIni(const IniFile& ini) {
    readSharedKeys(ini);
    vorKeys(KeyReader(ini), *this);
    // A missing or unknown word becomes PLAIN_VOR. As getKindName() writes "VOR" for an unknown
    // number, such a kind turns into PLAIN_VOR on its way through an ini file.
    kind = findWord(vorTypeNames, ini.get("", "VORType"), PLAIN_VOR);
}

void VORElement::merge(const IChartElement& element) {
    const auto* other = elementCast<VORElement>(&element);
    if (!other) return;
    mergeSharedFields(*other);
    if (name == noName) name = other->name;
    // Both parts are replaced together, even if just one is missing. Otherwise the megahertz of
    // one station could end up with the thousandths of the other.
    if (frequency.megahertz == 0 || frequency.thousandths == -1) frequency = other->frequency;
    mergeText(flightServiceStations, other->flightServiceStations);
    if (tacanChannel.empty()) tacanChannel = other->tacanChannel;
    kind = mergeKinds(kind, other->kind);
}
